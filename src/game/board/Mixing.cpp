/*
 * Deals the goods of a running board to new places in two ways. RemapNormalBlockNew3 counts the
 * goods of each shelf, trades box goods with the common pool, refills the shelves from the
 * shuffled pool and spreads the goods over the free width. RemapNormalBlockNew1 keeps the places
 * as they are and swaps goods of equal width pairwise, together with their covers and shelf
 * membership. Both change the blocks in place, collapse the layers afterwards and return the goods
 * from Seen.
 */
#include "game/board/Mixing.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "game/board/Board.h"
#include "game/board/ShelfLine.h"
#include <algorithm>

namespace
{
struct Place // the space above one shelf
{
    // `to` is the first column behind the shelf: a shelf at column 2 with width 6 gives 2 and 8,
    // so a good of width 3 at column 5 just fits.
    int row, from, to;
    bool Holds(const Rect &ract) const { return row == int(ract.y) && from <= int(ract.x) && int(ract.x) + int(ract.width) <= to; }
};

std::vector<Place> Places(const Board &board)
{
    // The places have the order of the shelves. GetBoardIndex returns positions in this list, and
    // the counts for FillBoards use the same index.
    std::vector<Place> places;
    for(const LogicBlock &shelf : board.mapData.logicMap[0].blocks)
        places.push_back({int(shelf.ract.y) + 1, int(shelf.ract.x), int(shelf.ract.Right())});
    return places;
}

// Index of the place that contains the good, or -1.
int GetBoardIndex(const std::vector<Place> &places, const Rect &ract)
{
    const auto place = std::ranges::find_if(places, [&](const Place &place) { return place.Holds(ract); });
    if(place != places.end())
        return int(place - places.begin());
    std::string boards;
    for(const Place &board : places)
        boards += Format("({0},{1},{2})", board.row, board.from, board.to);
    Log::Debug("板:{0}块:({1},{2},{3},{4})", boards, ract.x, ract.y, ract.width, ract.height);
    return -1;
}

bool FitsInto(const Rect &box, const Block &block) { return block.ract.width <= box.width; }

void PutInto(const Rect &box, Block &block)
{
    block.ract.x = box.x;
    block.ract.y = box.y;
}

// Shuffles all goods in boxes. Each box keeps its number of goods.
void RemapBoxBlock(Board &board, Random &random)
{
    Goods pool;
    for(const Goods &box : board.boxBlocks)
        pool.insert(pool.end(), box.begin(), box.end());
    random.Shuffle(pool);
    for(std::size_t i = 0; i < board.boxBlocks.size(); ++i)
        for(Block *&inside : board.boxBlocks[i])
        {
            // The pool was filled from these same slots, so it has exactly one good for each of
            // them.
            inside = pool.back();
            pool.pop_back();
            PutInto(board.boxs[i], *inside);
        }
}

// Swaps every good in a box with a random good of the pool that fits into the box.
void ExchangeBoxGoods(Board &board, Goods &pool, Random &random)
{
    for(std::size_t i = 0; i < board.boxBlocks.size(); ++i)
        for(Block *&inside : board.boxBlocks[i])
        {
            // Filtering a copy keeps the pool whole. A good that leaves a box joins the pool at
            // once and may be picked again for a later box.
            Goods fitting = pool;
            std::erase_if(fitting, [&](const Block *block) { return !FitsInto(board.boxs[i], *block); });
            if(fitting.empty())
                continue;
            Block *&outside = *std::ranges::find(pool, random.Pick(fitting));
            // The good from the box takes over the position of its partner, because FillBoards
            // leaves a good that it cannot place where it is. This must come before the swap,
            // after which both names refer to the other good.
            inside->ract.x = outside->ract.x;
            inside->ract.y = outside->ract.y;
            std::swap(inside, outside);
            PutInto(board.boxs[i], *inside);
        }
}

// Fills shelf after shelf, and then again in further layers, until all goods are placed. Each good starts in a layer of its own and moves
// forward later.
void FillBoards(Board &board, const std::vector<Place> &places, const std::vector<std::vector<int>> &counts, Goods pool)
{
    const auto put = [&](Block &block, int x, int row) {
        block.ract.x = float(x);
        block.ract.y = float(row);
        board.blocks.push_back({&block});
    };
    // A pass that places nothing ends the loop. Further passes are needed when goods did not fit
    // the first time, or stood on no shelf and so were not counted.
    for(bool placed = true; placed && !pool.empty();)
    {
        placed = false;
        for(const std::vector<int> &layer : counts)
            for(std::size_t k = 0; k < places.size(); ++k)
                for(int i = 0, x = places[k].from; i < layer[k]; ++i)
                {
                    // Takes the first good that fits into the rest of the shelf. On a shelf from 0
                    // to 6 with a count of 3 and widths 4, 3, 2 in the pool, 4 goes to column 0, 3
                    // would end at 7 and is passed over, and 2 goes to column 4. Then nothing
                    // fits, and 3 waits for another shelf or pass.
                    const auto fits =
                        std::find_if(pool.begin(), pool.end(), [&](const Block *block) { return x + block->Width() <= places[k].to; });
                    if(fits == pool.end())
                        break;
                    put(**fits, x, places[k].row);
                    x += (*fits)->Width();
                    pool.erase(fits);
                    placed = true;
                }
    }
    for(Block *block : pool) // too wide for all shelves that had goods, so it keeps its place
        board.blocks.push_back({block});
}

// Distributes the free width of the shelf randomly between the goods.
void Spread(Goods layer, const Place &place, Random &random)
{
    // `layer` is a copy, so goods of other shelves drop out of this list only; the pointers still
    // move the real goods.
    std::erase_if(layer, [&](const Block *block) { return !place.Holds(block->ract); });
    std::stable_sort(layer.begin(), layer.end(), [](const Block *a, const Block *b) { return a->ract.x < b->ract.x; });
    int free = place.to - place.from;
    for(const Block *block : layer)
        free -= block->Width();
    if(layer.empty() || free < 1)
        return;
    // There is one gap more than goods, as both ends count. With 10 columns and two goods of width
    // 3, 4 columns are free and the gaps are 2, 1, 1. Shuffled to 1, 2, 1, they put the goods at
    // columns 1 and 6 and leave one column at the right.
    const int count = int(layer.size()) + 1;
    std::vector<int> gaps;
    for(int i = 0; i < count; ++i)
        gaps.push_back(free / count + (i < free % count));
    random.Shuffle(gaps);
    int x = place.from;
    for(std::size_t i = 0; i < layer.size(); ++i)
    {
        x += gaps[i];
        layer[i]->ract.x = float(x);
        x += layer[i]->Width();
    }
}
}

static Goods Seen(const Board &board)
{
    Goods seen;
    // Takes up to three layers from the front, and from each box that is not empty its first good.
    for(std::size_t i = 0; i < std::min<std::size_t>(3, board.blocks.size()); ++i)
        seen.insert(seen.end(), board.blocks[i].begin(), board.blocks[i].end());
    for(const Goods &box : board.boxBlocks)
        if(!box.empty())
            seen.push_back(box[0]);
    return seen;
}

Goods RemapNormalBlockNew3(Board &board, Random &random)
{
    const std::vector<Place> places = Places(board);
    std::vector<std::vector<int>> counts;
    Goods pool;
    for(const Goods &layer : board.blocks)
    {
        std::vector<int> &onBoards = counts.emplace_back(places.size());
        // A good that stands on no shelf still joins the pool, but raises no count. The counting
        // must precede the exchange with the boxes, which moves goods.
        for(const Block *block : layer)
            if(const int index = GetBoardIndex(places, block->ract); index >= 0)
                ++onBoards[std::size_t(index)];
        pool.insert(pool.end(), layer.begin(), layer.end());
    }
    // Without goods on shelves there is nothing to trade, so the boxes are mixed among themselves.
    // The steps after this then find an empty pool.
    if(pool.empty())
        RemapBoxBlock(board, random);
    ExchangeBoxGoods(board, pool, random);
    random.Shuffle(pool);

    board.blocks.clear();
    FillBoards(board, places, counts, pool);
    // FillBoards gave each good its own layer. Spread shares the width between goods of one layer,
    // so the layers have to be gathered first.
    board.CollapseNormalBlock();
    for(const Goods &layer : board.blocks)
        for(const Place &place : places)
            Spread(layer, place, random);
    // Spreading has changed the columns, so the layers are collapsed again for the new positions
    // before Seen reads them.
    board.CollapseNormalBlock();

    return Seen(board);
}

// ---- hanging shelves ----

// Swaps the covers of two goods, so that each cover keeps its place.
static void ExchangeBlockFunc(OrderedMap<Block *, int> &covers, Block &a, Block &b)
{
    // The values are copied before the removals, after which the pointers from Find must not be
    // used. The flags tell a cover with the value 0 from no cover.
    const int *ofA = covers.Find(&a), *ofB = covers.Find(&b);
    const int leftA = ofA ? *ofA : 0, leftB = ofB ? *ofB : 0;
    const bool hadA = ofA, hadB = ofB;
    covers.Remove(&a);
    covers.Remove(&b);
    if(hadB)
        covers[&a] = leftB;
    if(hadA)
        covers[&b] = leftA;
}

// Ice and bombs pass to the partner in a swap while gold stays with its good, so swapping a
// covered good with a gold one would put the cover on the gold. Such pairs are refused.
static bool IsCanExchange(const Board &board, Block &a, Block &b)
{
    const auto IsCanExchangeWithFunBlock = [&](const OrderedMap<Block *, int> &covers) {
        return !(covers.Contains(&a) && board.goldBlocks.Contains(&b)) && !(covers.Contains(&b) && board.goldBlocks.Contains(&a));
    };
    return IsCanExchangeWithFunBlock(board.iceBlocks) && IsCanExchangeWithFunBlock(board.bombBlocks);
}

// A random index below `end`, other than the current one.
static int GetRandomIndex(Random &random, int end, int currentIndex) { return (currentIndex + random.Range(1, end)) % end; }

static void Exchange(Board &board, Block &a, Block &b)
{
    ExchangeBlockFunc(board.iceBlocks, a, b);
    ExchangeBlockFunc(board.bombBlocks, a, b);
    std::swap(a.ract.x, b.ract.x);
    std::swap(a.ract.y, b.ract.y);
    // Replaces both pointers in a single pass, so two goods in the same list change places and
    // neither is turned back.
    const auto swapIn = [&](Goods &goods) {
        for(Block *&block : goods)
            block = block == &a ? &b : block == &b ? &a : block;
    };
    for(Goods &layer : board.blocks)
        swapIn(layer);
    if(a.shelfLine)
        for(auto &[layer, goods] : a.shelfLine->multiBlocks)
            swapIn(goods);
    // If both goods hang on the same shelf, the first loop has already swapped them, and a second
    // pass would undo it. The shelf pointers are swapped last because both loops read them.
    if(b.shelfLine && b.shelfLine != a.shelfLine)
        for(auto &[layer, goods] : b.shelfLine->multiBlocks)
            swapIn(goods);
    std::swap(a.shelfLine, b.shelfLine);
}

Goods RemapNormalBlockNew1(Board &board, Random &random, bool all)
{
    // Goods of equal width can trade places without a check for room. Goods without a hanging
    // shelf take part even if `all` is not set. The test on y lets a shelf at y 79 in (79 / 8 = 9)
    // and keeps one at y 80 out.
    OrderedMap<int, Goods> byWidth;
    for(const Goods &layer : board.blocks)
        for(Block *block : layer)
            if(all || !block->shelfLine || block->shelfLine->y / 8 < 10)
                byWidth[block->Width()].push_back(block);
    for(auto &[width, goods] : byWidth)
        for(int i = 0; goods.size() > 1 && i < int(goods.size()); ++i)
        {
            // A group needs at least two goods here, since a single one has no partner. With 5
            // goods, index 3 and a draw of 4, the partner is (3 + 4) % 5 = 2.
            const int other = GetRandomIndex(random, int(goods.size()), i);
            if(IsCanExchange(board, *goods[i], *goods[other]))
                Exchange(board, *goods[i], *goods[other]);
        }

    // Goods in boxes stay among the boxes here; none is traded with a shelf.
    RemapBoxBlock(board, random);
    board.CollapseNormalBlock();
    return Seen(board);
}
