#include "tools/levels/MapDrawing.h"
#include "data/levels/MapData.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "tools/levels/BoardPlaces.h"
#include "tools/levels/LevelRecipe.h"
#include "tools/levels/RecipeRules.h"
#include <algorithm>
#include <cmath>
#include <functional>
#include <numeric>
#include <stdexcept>

namespace
{
constexpr int shelfStep = 8, goodHeight = 5; // rows

// One layer of the goods on one board, the front one first.
struct Cell
{
    int board, layer;
    std::vector<int> widths;

    int Used() const { return std::accumulate(widths.begin(), widths.end(), 0); }
};

class Drawing
{
public:
    explicit Drawing(const LevelRecipe &recipe)
        : recipe(recipe), isFalling(recipe.board == "drop"), random(recipe.id),
          map({float(recipe.columns), float(shelfStep * (recipe.rows + (recipe.board == "belt")))})
    {
    }

    MapData Draw()
    {
        PlaceBoards();
        SetShelfFunctions();
        TakeGoods();
        TieKnots();
        FillBoxes();
        recipe.id == 1 ? FillRows() : FillBoards();
        Freeze(recipe.ice, BlockFunctionType::IceBlock, 0);
        Freeze(recipe.bombs, BlockFunctionType::BombBlock, recipe.bombCount);
        for(std::size_t i = layers.size(); i-- > 0;) // a file starts with the rear layer
            map.logicMap.push_back({std::move(layers[i])});
        for(std::size_t i = 0; i < std::size(LevelRecipe::Widths); ++i)
            if(recipe.counts.at(i))
                map.ChangeValue(LevelRecipe::Widths[i], recipe.kinds.at(i));
        return std::move(map);
    }

private:
    void AddBoard(int x, int row, int width)
    {
        map.AddBlock(0, {.ract = {float(x), float(row), float(width), 1},
                         .type = isFalling ? LogicBlockType::DropShelfBlock : LogicBlockType::ShelfBlock});
        map.boardAngles.push_back(0);
        map.boardAxis.push_back(0);
        map.shelfFunctionRecords.emplace_back();
    }

    // A belt takes the lowest row.
    void PlaceBoards()
    {
        const int lowest = recipe.board == "belt" ? shelfStep : 0;
        for(const BoardPlace &place : PlacesOf(recipe))
        {
            const int row = lowest + place.row * shelfStep;
            if(place.hasBox)
                map.AddBlock(1, {.ract = {float(place.x), float(row + 1), float(place.width), 6}, .type = LogicBlockType::BoxBlock});
            if(place.isKnot)
                knots.push_back({float(place.x), float(row), float(place.width), 1});
            for(int layer = 0; layer < place.layers && !place.hasBox && !place.isKnot; ++layer)
                cells.push_back({int(map.logicMap[0].blocks.size()), layer, {}});
            boardsInSight += place.row < recipe.rows;
            AddBoard(place.x, row, place.width);
        }
        if(isFalling)
            map.overScreenRow = std::max(1, recipe.above) * shelfStep;
    }

    const Rect &BoardOf(const Cell &cell) const { return map.logicMap[0].blocks[cell.board].ract; }

    void TakeGoods()
    {
        for(std::size_t i = 0; i < std::size(LevelRecipe::Widths); ++i)
            widths.insert(widths.end(), recipe.counts.at(i), LevelRecipe::Widths[i]);
    }

    LogicBlock &Place(std::size_t layer, int x, int row, int width)
    {
        if(layers.size() <= layer)
            layers.resize(layer + 1);
        return layers[layer].emplace_back(LogicBlock{.ract = {float(x), float(row), float(width), goodHeight}});
    }

    // Three stacks of three goods, with the same three kinds in another order each. Whoever takes them has five or six goods in the tray
    // before the first three match, but never more. Two stacks leave only four, but behind them stands a good that is missing elsewhere:
    // who has collected the others of its kind before has six, too.
    void TieKnots()
    {
        constexpr int depth = 3;
        int kinds = 0;
        for(const Rect &knot : knots)
        {
            const int stacks = int(knot.width) % 3 ? 2 : 3, width = int(knot.width) / stacks;
            for(int i = 0; i < depth * stacks; ++i)
                PlaceInKnot(knot, i / stacks, i % stacks, width).fixedGroupId = kinds + (i / stacks + i % stacks) % stacks + 1;
            if(stacks == 2)
                PlaceInKnot(knot, depth, 0, width);
            kinds += stacks;
        }
    }
    LogicBlock &PlaceInKnot(const Rect &knot, int layer, int stack, int width)
    {
        const auto good = std::ranges::find(widths, width);
        if(good == widths.end())
            throw std::runtime_error(Format("map {0}: a knot needs nine goods {1} wide, or seven if it has two stacks", recipe.id, width));
        widths.erase(good);
        return Place(layer, int(knot.x) + stack * width, int(knot.y) + 1, width);
    }

    // Puts one good per layer into each box.
    void FillBoxes()
    {
        const auto boxes = map.logicMap[1].blocks;
        for(int i = 0; i < recipe.boxGoods && !boxes.empty(); ++i)
        {
            const Rect &box = boxes[i % boxes.size()].ract;
            const std::size_t good = random.Range(0, int(widths.size()));
            Place(i / boxes.size(), int(box.x), int(box.y), widths[good]);
            widths.erase(widths.begin() + good);
        }
    }

    // Tries several random layouts, because densely filled shelves do not always work out.
    void FillBoards()
    {
        constexpr int triesForAThumb = 100;
        int tries = 0;
        while(!(isFalling ? TryToStack() : TryToFill()) || (tries < triesForAThumb && !SuitsAThumb()))
            if(++tries > 200)
                throw std::runtime_error(Format("map {0}: the boards have no room for all goods, or there are too few", recipe.id));
        for(Cell &cell : cells)
        {
            random.Shuffle(cell.widths);
            Spread(cell);
        }
    }

    // Fills the front layer first, because it is the most visible. The remaining goods go behind it, the widest first and each to the
    // emptiest place. The third layer can hardly be seen, so it only gets goods once the second is well filled.
    bool TryToFill()
    {
        std::vector<int> left = widths;
        std::vector<Cell *> fronts;
        for(Cell &cell : cells)
        {
            cell.widths.clear();
            if(cell.layer == 0)
                fronts.push_back(&cell);
        }
        random.Shuffle(fronts);
        float room = FrontRoom();
        for(Cell *cell : fronts)
        {
            FillCell(*cell, left, room, left.size());
            if(cell->widths.empty())
                return false;
        }
        std::ranges::sort(left, std::greater());
        return std::ranges::all_of(left, [this](int width) { return PutBehind(width); });
    }

    // Whether the median good in front is at least 7.5 mm wide on a phone, where the boards take 57 mm.
    bool SuitsAThumb() const
    {
        std::vector<int> front;
        for(const Cell &cell : cells)
            if(cell.layer == 0)
                front.insert(front.end(), cell.widths.begin(), cell.widths.end());
        std::ranges::sort(front);
        return float(front[front.size() / 2]) * 57 >= 7.5f * float(recipe.columns);
    }

    float FrontRoom() const // total width of the front layers
    {
        float room = 0;
        for(const Cell &cell : cells)
            room += cell.layer == 0 ? BoardOf(cell).width : 0;
        return room;
    }

    // Moves goods from the stock to the cell. A front layer gets its share of the stock by its part of `room`, which is then reduced.
    void FillCell(Cell &cell, std::vector<int> &stock, float &room, std::size_t most)
    {
        const float width = BoardOf(cell).width;
        const std::size_t share = cell.layer ? stock.size() : std::size_t(std::ceil(float(stock.size()) * width / room));
        cell.widths = PickRow(stock, int(width), std::min(share, most));
        room -= width;
        for(const int one : cell.widths)
            stock.erase(std::ranges::find(stock, one));
    }

    bool PutBehind(int width)
    {
        Cell *best = nullptr;
        float least = 0;
        for(Cell &cell : cells)
        {
            const float fill = (cell.Used() + width) / BoardOf(cell).width + 0.7f * float(cell.layer) + random.Range(0.f, 0.1f);
            if(cell.layer > 0 && cell.Used() + width <= BoardOf(cell).width && (!best || fill < least))
                best = &cell, least = fill;
        }
        if(best)
            best->widths.push_back(width);
        return best;
    }

    // For the first level: fills row by row and by width, so that three equal goods stand side by side.
    void FillRows()
    {
        for(std::size_t i = 0; i < widths.size(); ++i)
            cells[i / 3 % cells.size()].widths.push_back(widths[i]);
        for(Cell &cell : cells)
            Spread(cell);
    }

    // Falling shelves show one layer at a time. Fills all front layers first, then the further layers of one shelf after the other.
    bool TryToStack()
    {
        const int boards = int(map.logicMap[0].blocks.size());
        std::vector<int> rank(std::size_t(boards), 0);
        std::iota(rank.begin(), rank.end(), 0);
        random.Shuffle(rank);
        std::vector<Cell *> order;
        for(Cell &cell : cells)
            order.push_back(&cell);
        std::ranges::stable_sort(order, {}, [&](const Cell *cell) {
            const int turn = IsTied(cell->board) ? 0 : rank[cell->board];
            return cell->layer ? boards + turn * recipe.layers + cell->layer : turn;
        });

        std::vector<int> left = widths;
        std::vector<std::size_t> placed(rank.size());
        float room = FrontRoom();
        for(Cell *cell : order)
        {
            FillCell(*cell, left, room, IsTied(cell->board) ? 3 - placed[cell->board] : widths.size());
            placed[cell->board] += cell->widths.size();
            if(cell->layer == 0 && cell->widths.empty())
                return false;
        }
        return left.empty();
    }

    // A tap on a tied shelf takes all its goods at once, so it can hold at most three.
    bool IsTied(int board) const { return map.shelfFunctionRecords[board].shelfFunctionType == ShelfFunctionType::LinkShelf; }

    // Chooses the fullest of several random rows that fit into `room` columns.
    std::vector<int> PickRow(std::vector<int> stock, int room, std::size_t most)
    {
        Cell best{};
        for(int tries = 0; tries < 12; ++tries)
        {
            random.Shuffle(stock);
            Cell row{};
            for(const int width : stock)
                if(row.widths.size() < most && row.Used() + width <= room)
                    row.widths.push_back(width);
            if(row.Used() > best.Used())
                best = row;
        }
        return best.widths;
    }

    // Distributes the free width between the goods, with gaps that differ by one column at most.
    void Spread(Cell &cell)
    {
        const Rect &board = BoardOf(cell);
        const int count = int(cell.widths.size()) + 1, free = int(board.width) - cell.Used();
        std::vector<int> gaps;
        for(int i = 0; i < count; ++i)
            gaps.push_back(free / count + (i < free % count));
        random.Shuffle(gaps);
        int x = int(board.x);
        for(std::size_t i = 0; i < cell.widths.size(); ++i)
        {
            x += gaps[i];
            Place(cell.layer, x, int(board.y) + 1, cell.widths[i]);
            x += cell.widths[i];
        }
    }

    // Covers goods in the first two layers, and at most half of the front layer.
    void Freeze(int count, BlockFunctionType function, int number)
    {
        std::vector<LogicBlock *> plain;
        for(std::size_t layer = 0; layer < std::min<std::size_t>(2, layers.size()); ++layer)
            for(LogicBlock &good : layers[layer])
                if(good.blockFunctionType == BlockFunctionType::NoFunction && !map.IsRactInter(1, {good.ract.x, good.ract.y, 1, 1}))
                    plain.push_back(&good);
        random.Shuffle(plain);
        for(int i = 0; i < std::min(count, int(plain.size()) / 2); ++i)
        {
            plain[i]->blockFunctionType = function;
            plain[i]->blockFunctionNum = number;
        }
    }

    // Assigns locks, ties and curtains to different falling shelves that show a good. Uses the narrowest ones, so that most goods stay
    // visible.
    void SetShelfFunctions()
    {
        if(!isFalling)
            return;
        std::vector<int> free(std::size_t(boardsInSight), 0);
        std::iota(free.begin(), free.end(), 0);
        random.Shuffle(free);
        std::ranges::stable_sort(free, std::greater(), [this](int board) { return map.logicMap[0].blocks[board].ract.width; });
        const auto set = [&](ShelfFunctionType type, int number) {
            map.shelfFunctionRecords[free.back()] = {type, number};
            free.pop_back();
        };
        for(const int locks : recipe.locks)
            set(ShelfFunctionType::LockShelf, locks);
        for(int i = 0; i < recipe.links; ++i)
            set(ShelfFunctionType::LinkShelf, 0);
        for(int i = 0; i < recipe.curtains; ++i)
            set(ShelfFunctionType::CurtainShelf, i % 2);
    }

    const LevelRecipe &recipe;
    const bool isFalling;
    Random random;
    MapData map;
    int boardsInSight = 0;
    std::vector<Cell> cells;
    std::vector<Rect> knots;
    std::vector<int> widths; // of goods that have not been placed yet
    std::vector<std::vector<LogicBlock>> layers;
};
}

MapData DrawMap(const LevelRecipe &recipe)
{
    RequireDrawable(recipe);
    return Drawing(recipe).Draw();
}
