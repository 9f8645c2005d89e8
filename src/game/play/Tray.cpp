/*
 * Keeps the goods in tray order beside two lists in the order of taking; Insert and Remove update
 * all three together, while GetEliminateBlockGroups only reports triples and leaves their removal
 * to the caller.
 */
#include "game/play/Tray.h"
#include <algorithm>
#include <set>

// Next to the rightmost good of its kind, or at the end.
int Tray::GetBottomBlockIndex(const Block &block) const
{
    // Searching from the right finds the end of a run: in 5 7 7 9, another 7 gets slot 3.
    for(int slot = GetBottomBlockNum(); slot > 0; --slot)
        if(bottomBlocks[slot - 1]->blockId == block.blockId)
            return slot;
    return GetBottomBlockNum();
}

int Tray::Insert(Block &block)
{
    const int slot = GetBottomBlockIndex(block);
    bottomBlocks.insert(bottomBlocks.begin() + slot, &block);
    withdrawBlocks.push_back(&block);
    withdrawPropBlocks.push_back(&block);
    return slot;
}

bool Tray::Remove(Block &block)
{
    std::erase(withdrawBlocks, &block);
    std::erase(withdrawPropBlocks, &block);
    return std::erase(bottomBlocks, &block) > 0;
}

std::vector<Tray::Triple> Tray::GetEliminateBlockGroups() const
{
    std::vector<Triple> groups;
    for(int i = 0; i + 3 <= GetBottomBlockNum();)
    {
        const Triple triple = {bottomBlocks[i], bottomBlocks[i + 1], bottomBlocks[i + 2]};
        const bool equal = triple[0]->blockId == triple[1]->blockId && triple[1]->blockId == triple[2]->blockId;
        if(equal)
            groups.push_back(triple);
        // Skipping a whole match keeps a good out of two triples: 7 7 7 7 gives one triple, while
        // 5 7 7 7 matches at index 1.
        i += equal ? 3 : 1;
    }
    return groups;
}

bool Tray::Holds(const Block &block) const { return std::find(bottomBlocks.begin(), bottomBlocks.end(), &block) != bottomBlocks.end(); }

int Tray::GetBottomBlockKindsNum() const
{
    std::set<int> kinds;
    for(const Block *block : bottomBlocks)
        kinds.insert(block->blockId);
    return int(kinds.size());
}
