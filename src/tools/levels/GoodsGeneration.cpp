#include "tools/levels/GoodsGeneration.h"
#include "data/levels/MapData.h"
#include "engine/base/Random.h"
#include <algorithm>

static constexpr int goodHeight = 5;

using Blocks = std::vector<LogicBlock>;

// Those without a box, the lowest first
static std::vector<Rect> GetNormalBoardRects(const MapData &map)
{
    std::vector<Rect> free;
    for(const LogicBlock &shelf : map.logicMap[0].blocks)
        if(std::none_of(map.logicMap[1].blocks.begin(), map.logicMap[1].blocks.end(), [&](const LogicBlock &box) {
               return box.ract.y == shelf.ract.y + 1 && box.ract.x >= shelf.ract.x && box.ract.x < shelf.ract.Right();
           }))
            free.push_back(shelf.ract);
    std::stable_sort(free.begin(), free.end(), [](const Rect &a, const Rect &b) { return a.y < b.y; });
    return free;
}

static void FillBoxes(MapData &map, Blocks &pool, int passes, Random &random)
{
    for(int pass = 0; pass < passes; ++pass)
    {
        LogicLevel layer;
        for(const LogicBlock &box : map.logicMap[1].blocks)
        {
            if(pool.empty())
                break;
            const int at = random.Range(0, int(pool.size()));
            LogicBlock &goods = layer.blocks.emplace_back(pool[at]);
            goods.ract.x = box.ract.x;
            goods.ract.y = box.ract.y;
            pool.erase(pool.begin() + at);
        }
        if(!layer.blocks.empty())
            map.logicMap.push_back(layer);
    }
}

static Blocks FillShelf(const Rect &shelf, Blocks &pool, int maxGap, Random &random)
{
    Blocks row;
    int room = int(shelf.width) - random.Range(0, maxGap + 1);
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
        if(const int gap = random.Range(0, maxGap + 1); gap < room)
            room -= gap;
    }
    if(!row.empty()) // into the middle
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

void AutoGenerateMap(MapData &map, const GoodsRequest &request, Random &random)
{
    map.logicMap.resize(2);
    Blocks pool;
    for(std::size_t i = 0; i < request.goods.size(); ++i)
        pool.insert(pool.end(), request.goods[i], {.ract = {0, 0, float(GoodsRequest::narrowest + i), goodHeight}});
    random.Shuffle(pool);

    FillBoxes(map, pool, request.boxGoods, random);
    if(map.logicMap.size() == 2)
        map.AddLevel();
    for(const Rect &shelf : GetNormalBoardRects(map))
    {
        const Blocks row = FillShelf(shelf, pool, request.maxGap, random);
        map.logicMap[2].blocks.insert(map.logicMap[2].blocks.end(), row.begin(), row.end());
    }
    map.blockTypeKinds.Clear();
    for(std::size_t i = 0; i < request.kinds.size(); ++i)
        if(const int width = int(GoodsRequest::narrowest + i); HasGoods(map, width))
            map.ChangeValue(width, request.kinds[i]);
}
