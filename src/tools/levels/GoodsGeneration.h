#pragma once
#include "engine/base/Random.h"
#include <array>

struct MapData;

// What the level editor asks for. Entries stand for goods 2, 3, ... 6 wide.
struct GoodsRequest
{
    static constexpr int narrowest = 2;
    std::array<int, 5> goods{}, kinds{};
    int boxGoods = 0; // in each box
    int maxGap = 0;   // free columns between goods on a shelf, at most
};

// Replaces all goods of a layout with new ones in its boxes and on its free shelves. Goods without room are dropped. A negative number in
// the request throws std::invalid_argument and leaves the layout as it is.
void AutoGenerateMap(MapData &map, const GoodsRequest &request, Random &random);

// The same with a fixed gap, and with further layers behind full shelves until all goods are placed.
void AutoGenerateMapOld(MapData &map, const GoodsRequest &request, Random &random);

// Swaps every item with a random one.
template <class T> void RemapList(std::vector<T> &list, Random &random)
{
    for(T &item : list)
        std::swap(item, random.Pick(list));
}
