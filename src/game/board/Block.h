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

// A good. At any time it is in exactly one place: a layer of the board, a box, the belt or the tray.
struct Block
{
    static constexpr int MagnetId = 1000, TimeId = 2000;

    int blockId = 0; // the kind; three equal ones vanish together
    Rect ract;       // in grid units: left column, lower row, width, height
    BlockType blockType = BlockType::normalBlock;
    ShelfLine *shelfLine = nullptr; // the falling shelf it stands on
    bool isRemoved = false;         // taken from that shelf
    BlockFunctionType blockFunctionType = BlockFunctionType::NoFunction;
    int blockFunctionNum = 0; // initial count of a bomb
    int fixedGroupId = 0;     // if not 0, all goods with this id are of the same kind
    bool isExtrusion = false; // a magnet stands in front of it

    int Row() const { return int(ract.y); }
    int Width() const { return int(ract.width); }
};

using Goods = std::vector<Block *>;

// Rows are counted upwards.
inline float Top(const Rect &ract) { return ract.y + ract.height; }

// Whether the rectangles overlap. Touching edges do not count.
inline bool IsRectCross(const Rect &a, const Rect &b) { return a.x < b.Right() && a.Right() > b.x && a.y < Top(b) && Top(a) > b.y; }
