#pragma once
#include <array>

class Random;
struct MapData;

// What the level editor asks for. Entries stand for goods 2, 3, ... 6 wide.
struct GoodsRequest
{
    static constexpr int narrowest = 2;
    std::array<int, 5> goods{}, kinds{};
    int boxGoods = 0; // in each box
    int maxGap = 0;   // free columns between goods on a shelf, at most
};

// Fills the shelves and boxes of a layout with new goods; all that stood there goes. Goods without room are left out.
void AutoGenerateMap(MapData &map, const GoodsRequest &request, Random &random);
