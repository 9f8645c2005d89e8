/*
 * Fills a layout with goods drawn from one pool. In a map, layer 0 holds the shelves, layer 1 the
 * boxes, and goods start at layer 2. Both generators build the pool, cut the map down to its first
 * two layers, serve the boxes and then the shelves, and set the kinds last. A good leaves the pool
 * when it is placed, so what is left at the end is dropped.
 */
#include "tools/levels/GoodsGeneration.h"
#include "data/levels/MapData.h"
#include <algorithm>
#include <stdexcept>

static constexpr int goodHeight = 5;

using Blocks = std::vector<LogicBlock>;

// A box belongs to a shelf if it stands one unit above it and its left edge lies within the shelf;
// the right end no longer counts.
static bool IsBoxInShelf(const MapData &map, const Rect &shelf)
{
    return std::any_of(map.logicMap[1].blocks.begin(), map.logicMap[1].blocks.end(), [&](const LogicBlock &box) {
        return box.ract.y == shelf.y + 1 && box.ract.x >= shelf.x && box.ract.x < shelf.Right();
    });
}

// The shelves without a box, in the order of the layout.
static std::vector<Rect> GetNormalBoardRects(const MapData &map)
{
    std::vector<Rect> free;
    for(const LogicBlock &shelf : map.logicMap[0].blocks)
        if(!IsBoxInShelf(map, shelf.ract))
            free.push_back(shelf.ract);
    return free;
}

// Builds the goods without a position, the narrowest first. It must run before the map is changed,
// because its exception promises an untouched layout.
static Blocks MakePool(const GoodsRequest &request)
{
    const auto least = [](const auto &numbers) { return *std::min_element(numbers.begin(), numbers.end()); };
    if(std::min({least(request.goods), least(request.kinds), request.boxGoods, request.maxGap}) < 0)
        throw std::invalid_argument("counts and gaps cannot be negative");
    Blocks pool;
    for(std::size_t i = 0; i < request.goods.size(); ++i)
        pool.insert(pool.end(), request.goods[i], {.ract = {0, 0, float(GoodsRequest::narrowest + i), goodHeight}});
    return pool;
}

// Each pass puts one good into every box and creates one layer.
static std::vector<LogicLevel> FillBoxes(const MapData &map, Blocks &pool, int passes, Random &random)
{
    std::vector<LogicLevel> layers;
    for(int pass = 0; pass < passes; ++pass)
    {
        LogicLevel layer;
        for(const LogicBlock &box : map.logicMap[1].blocks)
        {
            if(pool.empty())
                break;
            // The result is used as an index, so Range must exclude its upper bound.
            const int at = random.Range(0, int(pool.size()));
            LogicBlock &goods = layer.blocks.emplace_back(pool[at]);
            goods.ract.x = box.ract.x;
            goods.ract.y = box.ract.y;
            pool.erase(pool.begin() + at);
        }
        // Once the pool is empty, further passes create nothing, so there may be fewer layers than
        // passes.
        if(!layer.blocks.empty())
            layers.push_back(layer);
    }
    return layers;
}

// Walks once through the pool from its end and takes each good that still fits; wider ones stay
// for the next shelf. `room` is the number of columns left up to the right end. On a shelf 10 wide
// without gaps, goods of 4 and 4 leave 2 columns, a good of 3 is skipped, and centring moves the
// row by (0 + 2) / 2 = 1.
static Blocks FillShelf(const Rect &shelf, Blocks &pool, int maxGap, Random &random)
{
    Blocks row;
    int room = int(shelf.width) - random.Range(0, maxGap + 1);
    // Going backwards, erasing an entry does not shift those still to be visited.
    for(std::size_t i = pool.size(); i-- > 0;)
    {
        LogicBlock goods = pool[i];
        const int width = int(goods.ract.width);
        if(room < width)
            continue;
        goods.ract.x = shelf.x + int(shelf.width) - room;
        goods.ract.y = shelf.y + 1;
        row.push_back(goods);
        pool.erase(pool.begin() + i);
        room -= width;
        // A gap that would use up the remaining room is left out.
        if(const int gap = random.Range(0, maxGap + 1); gap < room)
            room -= gap;
    }
    if(!row.empty()) // centres the row
    {
        const int left = int(row.front().ract.x - shelf.x), right = int(shelf.Right() - row.back().ract.Right());
        for(LogicBlock &goods : row)
            goods.ract.x += (left + right) / 2 - left;
    }
    return row;
}

static bool HasGoods(const MapData &map, int width)
{
    const auto isSo = [&](const LogicBlock &goods) { return int(goods.ract.width) == width; };
    return std::any_of(map.logicMap.begin() + 2, map.logicMap.end(),
                       [&](const LogicLevel &layer) { return std::any_of(layer.blocks.begin(), layer.blocks.end(), isSo); });
}

// Has to run after the goods are placed: a width that found no room gets no kinds, whatever the
// request says.
static void SetKinds(MapData &map, const GoodsRequest &request)
{
    map.blockTypeKinds.Clear();
    for(std::size_t i = 0; i < request.kinds.size(); ++i)
        if(const int width = int(GoodsRequest::narrowest + i); HasGoods(map, width))
            map.ChangeValue(width, request.kinds[i]);
}

// `more` must be a different list, as a vector cannot insert a range of its own elements.
template <class T> static void Append(std::vector<T> &list, const std::vector<T> &more)
{
    list.insert(list.end(), more.begin(), more.end());
}

void AutoGenerateMap(MapData &map, const GoodsRequest &request, Random &random)
{
    Blocks pool = MakePool(request);
    // FillShelf takes goods in pool order, so without shuffling the widest would always come
    // first.
    random.Shuffle(pool);
    map.logicMap.resize(2);
    Append(map.logicMap, FillBoxes(map, pool, request.boxGoods, random));
    // The shelf goods go into layer 2, which does not exist yet if the boxes received nothing.
    if(map.logicMap.size() == 2)
        map.AddLevel();
    std::vector<Rect> shelves = GetNormalBoardRects(map);
    // Shelves with a smaller y choose first and are the last to stay empty when goods run out.
    std::stable_sort(shelves.begin(), shelves.end(), [](const Rect &a, const Rect &b) { return a.y < b.y; });
    for(const Rect &shelf : shelves)
        Append(map.logicMap[2].blocks, FillShelf(shelf, pool, request.maxGap, random));
    SetKinds(map, request);
}

// Places random goods with a fixed gap, then distributes the remaining space between them.
static Blocks FillShelfEvenly(const Rect &shelf, Blocks &pool, int gap, Random &random)
{
    Blocks row;
    float x = shelf.x;
    while(shelf.Right() - x >= GoodsRequest::narrowest && !pool.empty())
    {
        const int at = random.Range(0, int(pool.size()));
        // The first pick that does not fit ends the row, even if a narrower good would fit.
        if(x + pool[at].ract.width > shelf.Right())
            break;
        LogicBlock &goods = row.emplace_back(pool[at]);
        pool.erase(pool.begin() + at);
        goods.ract.x = x;
        goods.ract.y = shelf.y + 1;
        x += goods.ract.width + float(gap);
    }
    // The free columns are split into one part before each good and one after the last. Five
    // columns and two goods give three parts of 2, 2 and 1, which are then shuffled.
    const int room = std::max(0, int(shelf.Right() - x)), count = int(row.size()) + 1;
    std::vector<int> parts;
    for(int i = 0; i < count; ++i)
        parts.push_back(room / count + (i < room % count));
    RemapList(parts, random);
    int shift = 0;
    // `shift` adds up, because a good moves by all parts to its left: parts 2, 1, 2 move the first
    // good by 2 and the second by 3.
    for(std::size_t i = 0; i < row.size(); ++i)
        row[i].ract.x += float(shift += parts[i]);
    return row;
}

void AutoGenerateMapOld(MapData &map, const GoodsRequest &request, Random &random)
{
    Blocks pool = MakePool(request);
    map.logicMap.resize(2);
    std::vector<LogicLevel> boxLayers = FillBoxes(map, pool, request.boxGoods, random), shelfLayers;
    while(!pool.empty())
    {
        LogicLevel layer;
        for(const Rect &shelf : GetNormalBoardRects(map))
            Append(layer.blocks, FillShelfEvenly(shelf, pool, request.maxGap, random));
        // Goods wider than every shelf would otherwise keep the loop running forever.
        if(layer.blocks.empty())
            break;
        shelfLayers.push_back(layer);
    }
    const bool moreInBoxes = boxLayers.size() > shelfLayers.size();
    // The shorter list is merged into the longer one, so that index i exists in both.
    std::vector<LogicLevel> &merged = moreInBoxes ? boxLayers : shelfLayers, &other = moreInBoxes ? shelfLayers : boxLayers;
    for(std::size_t i = 0; i < other.size(); ++i)
        Append(merged[i].blocks, other[i].blocks);
    // The order is reversed: the layer filled first gets the highest index.
    map.logicMap.insert(map.logicMap.end(), merged.rbegin(), merged.rend());
    SetKinds(map, request);
}
