#pragma once
#include "game/board/Block.h"
#include <array>
#include <vector>

// The places below the shelves. Equal goods are kept next to each other, and three of them vanish.
class Tray
{
public:
    using Triple = std::array<Block *, 3>; // from left to right

    int GetBottomBlockIndex(const Block &block) const; // the index at which it will be inserted
    int Insert(Block &block);
    bool Remove(Block &block);
    std::vector<Triple> GetEliminateBlockGroups() const;

    bool Holds(const Block &block) const;
    int GetBottomBlockNum() const { return int(bottomBlocks.size()); }
    int GetBottomBlockKindsNum() const; // reserved: nothing calls it

    Goods bottomBlocks;       // from left to right
    Goods withdrawBlocks;     // the same goods in the order in which they were taken
    Goods withdrawPropBlocks; // goods that undo can put back
};
