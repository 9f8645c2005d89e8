/*
 * Edits the layers of a map and answers geometric questions about their blocks. Blocks are
 * addressed by layer and index, and the searches deliver such indexes, which hold only until a
 * block is removed from that layer. A layer that does not exist throws.
 */
#include "data/levels/MapData.h"
#include <stdexcept>

void LogicLevel::RemoveBlock(int x, int y)
{
    // Positions are cut to whole numbers before comparing, so a block at 2.7 matches 2. Only the
    // first match goes.
    for(std::size_t i = 0; i < blocks.size(); ++i)
        if(int(blocks[i].ract.x) == x && int(blocks[i].ract.y) == y)
        {
            blocks.erase(blocks.begin() + i);
            return;
        }
}

void MapData::RemoveLevel()
{
    if(logicMap.empty())
        throw std::out_of_range("a map without layers");
    logicMap.pop_back();
}

void MapData::AddBlock(int level, const LogicBlock &block)
{
    // Shelves belong in layer 0 and boxes in layer 1, whatever layer the caller names; a box
    // therefore needs a map of at least two layers.
    switch(block.type)
    {
    case LogicBlockType::ShelfBlock:
    case LogicBlockType::DropShelfBlock:
        level = 0;
        break;
    case LogicBlockType::BoxBlock:
        level = 1;
        break;
    default:
        break;
    }
    logicMap.at(level).blocks.push_back(block);
}

void MapData::RemoveBlock(int level, int blockIndex)
{
    auto &blocks = logicMap.at(level).blocks;
    // Called only for its range check: it throws on a bad index, which erase would not detect.
    blocks.at(blockIndex);
    blocks.erase(blocks.begin() + blockIndex);
}

template <class Test> static bool FindFirst(const LogicLevel &level, int &blockIndex, Test test)
{
    for(blockIndex = 0; blockIndex < int(level.blocks.size()); ++blockIndex)
        if(test(level.blocks[blockIndex].ract))
            return true;
    // 0 is also a valid index, so only the returned bool tells a miss from a hit on the first
    // block.
    blockIndex = 0;
    return false;
}

bool MapData::IsRactCross(int level, const Rect &ract, int &blockIndex) const
{
    // The strict comparisons let rectangles share an edge without crossing: one that ends at x 2
    // does not cross one that starts there.
    return FindFirst(logicMap.at(level), blockIndex,
                     [&](const Rect &b) { return ract.x < b.Right() && ract.Right() > b.x && ract.y < b.Bottom() && ract.Bottom() > b.y; });
}

bool MapData::IsRactCross(int level, const Rect &ract) const
{
    int blockIndex = 0;
    return IsRactCross(level, ract, blockIndex);
}

bool MapData::IsRactInter(int level, const Rect &ract, int &blockIndex) const
{
    return FindFirst(logicMap.at(level), blockIndex, [&](const Rect &b) {
        // Here edges may coincide, but the whole rectangle has to lie within the block.
        return ract.x >= b.x && ract.Right() <= b.Right() && ract.y >= b.y && ract.Bottom() <= b.Bottom();
    });
}

bool MapData::IsRactInter(int level, const Rect &ract) const
{
    int blockIndex = 0;
    return IsRactInter(level, ract, blockIndex);
}

bool MapData::FindCurrentPositionBlockIndex(int x, int y, int &levelIndex, int &blockIndex) const
{
    // The cell of size 1 at x, y must fit entirely inside a block. Where layers overlap, the
    // lowest index wins.
    for(levelIndex = 0; levelIndex < int(logicMap.size()); ++levelIndex)
        if(IsRactInter(levelIndex, {float(x), float(y), 1, 1}, blockIndex))
            return true;
    levelIndex = blockIndex = 0;
    return false;
}
