/*
 * Feeds goods onto the belt and computes where they are from the clock alone. A good's ract.x is
 * fixed when it is added and counts steps, not grid units; Way turns it into a distance that grows
 * with time. Goods that were given back go first, then random kinds.
 */
#include "game/props/Belt.h"
#include "engine/base/Random.h"
#include "game/board/Board.h"
#include <algorithm>

static constexpr float gap = 3; // distance between two goods

Block *Belt::GenerateConveyorBlock(double clock, const Kinds &kinds)
{
    if(clock < due)
        return nullptr;
    Block *next = nullptr;
    if(!revertConveyorblocks.empty())
    {
        next = revertConveyorblocks.front();
        revertConveyorblocks.erase(revertConveyorblocks.begin());
    }
    else if(const int id = GetNextBlock(kinds()))
    {
        next = &board.NewBlock();
        *next = board.IdFindBlock.at(id);
    }
    if(!next)
        return nullptr;
    const float steps = (next->ract.width + gap) / Step;
    // The good's own width is used because it follows to the left of the previous one. With width
    // 3 the step is (3 + 3) / 6 = 1, which leaves a gap of 3. place and due advance together, so a
    // late call does not change the spacing; without a good neither advances, and the next call
    // tries again.
    place += steps;
    due += steps * conveyorTimeSpace;
    next->ract.x = place;
    next->ract.y = Row;
    conveyorblocks.push_back(next);
    return next;
}

Block &Belt::Make(int id, double clock)
{
    Block &block = board.NewBlock();
    block = board.IdFindBlock.at(id);
    // Set after the copy, which would overwrite it. At 2.5 steps x becomes 2 and Way gives 15 - 18
    // = -3, so the good starts less than one step before the belt's start. The id must be in
    // IdFindBlock, or at() throws.
    block.ract.x = float(int(clock / conveyorTimeSpace));
    block.ract.y = Row;
    conveyorblocks.push_back(&block);
    return block;
}

bool Belt::Holds(const Block &block) const
{
    return std::find(conveyorblocks.begin(), conveyorblocks.end(), &block) != conveyorblocks.end();
}

float Belt::Way(const Block &block, double clock) const { return Step * float(clock / conveyorTimeSpace) - Step * (block.ract.x + 1); }

// Positions of a good's left edge relative to the middle of the cupboard.
static constexpr float enters = -14.2f, leaves = 11.8f;

bool Belt::IsConveyorBlockInScreen(const Block &block, double clock) const
{
    // With the default lead of 24.2, a good is in view while its Way is above 10 and below 36.
    return Way(block, clock) - lead > enters && !HasPassed(block, clock);
}

bool Belt::HasPassed(const Block &block, double clock) const { return Way(block, clock) - lead >= leaves; }

// Prefers kinds that the player can use, adds others if there are too few, and avoids repeating the last kind.
int Belt::GetNextBlock(std::vector<int> ids)
{
    std::erase_if(ids, [&](int id) { return id == Block::MagnetId || id == Block::TimeId || !board.IdFindBlock.contains(id); });
    const std::size_t useful = ids.size();
    // One useful kind, say 7, gets two more from the samples, say 3 and 5. If 7 was also the last
    // pick, it is dropped below and 3 or 5 is chosen. With 5 to 8 useful kinds a repeat is
    // allowed.
    std::size_t more = useful == 0 ? 4 : useful <= 4 ? 2 : 0;
    for(const auto &[id, sample] : board.IdFindBlock)
        if(more && std::find(ids.begin(), ids.end(), id) == ids.end())
        {
            ids.push_back(id);
            --more;
        }
    if(ids.size() > 1 && (useful < 5 || useful > 8))
        std::erase(ids, lastRandomId);
    // GenerateConveyorBlock treats 0 as no good.
    if(ids.empty())
        return 0;
    return lastRandomId = random.Pick(ids);
}
