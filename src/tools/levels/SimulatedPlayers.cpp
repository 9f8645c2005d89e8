#include "tools/levels/SimulatedPlayers.h"
#include "engine/base/Contains.h"
#include "engine/base/Random.h"
#include "game/board/ShelfLine.h"
#include "game/play/Level.h"
#include <algorithm>

static constexpr int triple = 1000; // value of a triple that can be completed now

static int CountKind(const Goods &goods, int id)
{
    return int(std::count_if(goods.begin(), goods.end(), [&](const Block *block) { return block->blockId == id; }));
}

static Goods Reachable(const Level &level)
{
    Goods goods = level.board.FrontGoods();
    std::erase_if(goods, [&](const Block *block) { return !level.CanLift(*block); });
    if(level.belt)
        for(Block *block : level.belt->conveyorblocks)
            if(level.belt->IsConveyorBlockInScreen(*block, level.BeltClock()))
                goods.push_back(block);
    return goods;
}

// The value of what appears when the good is taken. Goods in the second layer of a standing shelf can be seen between the front ones, so
// their kinds count; what a box or a falling shelf hides is only a number.
static float Uncovered(const PlayerModel &player, const Level &level, const Goods &seen, const Block &block)
{
    if(player.foresight == Foresight::None)
        return 0;
    const Board &board = level.board;
    if(const ShelfLine *shelf = block.shelfLine)
    {
        const Goods &layer = shelf->multiBlocks.at(shelf->LayerOf(block));
        const auto left = std::count_if(layer.begin(), layer.end(), [](const Block *good) { return !good->isRemoved; });
        return 8 * float(shelf->layerDepth.size() - 1) + 12 / float(std::max<std::ptrdiff_t>(1, left));
    }
    float value = 0;
    if(board.blocks.size() > 1)
        for(const Block *behind : board.blocks[1])
            if(IsRectCross(behind->ract, block.ract))
            {
                const bool isFreed = std::ranges::count_if(board.blocks[0], [&](const Block *before) {
                                         return IsRectCross(before->ract, behind->ract);
                                     }) == 1;
                const int useful = player.foresight == Foresight::Number
                                       ? 0
                                       : 30 * CountKind(level.tray.bottomBlocks, behind->blockId) + 8 * CountKind(seen, behind->blockId);
                value += isFreed ? 6 + float(useful) : 2;
            }
    for(const Goods &box : board.boxBlocks)
        if(player.foresight == Foresight::Kinds && !box.empty() && box[0] == &block)
            value += 3 * float(box.size() - 1);
    return value;
}

// Bombs matter shortly before they explode. Goods that the belt wants or that open tray locks get a small bonus.
static int Pressing(const Level &level, const Block &block)
{
    const int *bomb = level.board.bombBlocks.Find(const_cast<Block *>(&block));
    const GameTargetRecord *target = level.conveyorTargets.Find(block.blockId);
    return (bomb && *bomb <= 3 ? 2 * triple : 0) + (target && target->logicNum > 0 ? 20 : 0);
}

Block *ChooseTap(const PlayerModel &player, const Level &level, Random &random)
{
    const Goods reachable = Reachable(level);
    if(reachable.empty())
        return nullptr;
    if(random.Chance(player.slips))
        return random.Pick(reachable);

    // Looks again before taking a good that completes nothing.
    constexpr int looks = 2;
    const int room = level.GetGameOverNum() - level.GetUnCollectedGoodLogicNum() - level.tray.GetBottomBlockNum();
    Goods seen;
    Block *best = nullptr;
    float most = 0;
    for(int look = 0; look < looks && most < float(triple) / 2; ++look)
    {
        for(Block *block : reachable)
            if(!Contains(seen, block) && random.Chance(player.notices))
                seen.push_back(block);
        best = nullptr;
        for(Block *block : seen.empty() ? reachable : seen)
        {
            const int taken = CountKind(level.tray.bottomBlocks, block->blockId), inReach = CountKind(seen, block->blockId);
            const int missing = 3 - taken % 3;
            const int plan = inReach >= missing && missing <= room ? triple - 100 * missing : 60 * taken + 10 * inReach;
            const float value = float(plan + Pressing(level, *block)) + Uncovered(player, level, seen, *block) + random.Value();
            if(!best || value > most)
                best = block, most = value;
        }
    }
    // On belt levels it can be better to wait for the missing good.
    return level.belt && most < float(triple) / 2 && level.tray.GetBottomBlockNum() > 1 ? nullptr : best;
}

Block *TapWithCare(const Level &level, Random &random)
{
    static constexpr PlayerModel careful{"", 1, 0, 1, Foresight::Kinds};
    return ChooseTap(careful, level, random);
}
