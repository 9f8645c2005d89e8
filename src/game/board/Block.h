#pragma once
#include "data/levels/MapData.h"
#include "engine/base/Geometry.h"
#include <vector>

struct ShelfLine;

enum class BlockType
{
    normalBlock = 0,
    timeBlock = 1,
    magnetBlock = 2
};

// One good. It stands in one place only: a layer of the board, a box, the belt or the tray.
struct Block
{
    static constexpr int MagnetId = 1000, TimeId = 2000;

    int blockId = 0; // its kind: three equal ones beside each other vanish
    Rect ract;       // in grid units: left column, lower row, width, height
    BlockType blockType = BlockType::normalBlock;
    ShelfLine *shelfLine = nullptr; // the falling shelf it stands on
    bool isRemoved = false;         // taken from that shelf
    BlockFunctionType blockFunctionType = BlockFunctionType::NoFunction;
    int blockFunctionNum = 0; // the first count of a bomb
    int fixedGroupId = 0;     // not 0: all of this number are of one kind
    bool isExtrusion = false; // a magnet stands before it

    int Row() const { return int(ract.y); }
    int Width() const { return int(ract.width); }
};

using Goods = std::vector<Block *>;

// Rows count up.
inline float Top(const Rect &ract) { return ract.y + ract.height; }

// Whether they share ground; those that only touch do not.
inline bool IsRectCross(const Rect &a, const Rect &b) { return a.x < b.Right() && a.Right() > b.x && a.y < Top(b) && Top(a) > b.y; }
