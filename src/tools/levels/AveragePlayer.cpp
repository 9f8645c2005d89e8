#include "tools/levels/AveragePlayer.h"
#include "engine/base/Random.h"
#include "game/board/ShelfLine.h"
#include "game/play/Level.h"
#include <algorithm>

static constexpr int triple = 1000; // value of a triple that can be completed now

static int CountKind(const Goods &goods, int id)
{
    return int(std::count_if(goods.begin(), goods.end(), [&](const Block *block) { return block->blockId == id; }));
}

// The value of the goods that this one hides, which is highest if nothing else hides them. A falling shelf only reveals more when a whole
// layer is gone.
static int Uncovered(const Board &board, const Block &block)
{
    if(const ShelfLine *shelf = block.shelfLine)
    {
        const Goods &layer = shelf->multiBlocks.at(shelf->LayerOf(block));
        const auto left = std::count_if(layer.begin(), layer.end(), [](const Block *good) { return !good->isRemoved; });
        return 8 * (int(shelf->layerDepth.size()) - 1) + 12 / std::max(1, int(left));
    }
    int value = 0;
    if(board.blocks.size() > 1)
        for(const Block *behind : board.blocks[1])
            if(IsRectCross(behind->ract, block.ract))
                value += std::count_if(board.blocks[0].begin(), board.blocks[0].end(),
                                       [&](const Block *before) { return IsRectCross(before->ract, behind->ract); }) == 1
                             ? 6
                             : 2;
    for(const Goods &box : board.boxBlocks)
        if(!box.empty() && box[0] == &block)
            value += 3 * (int(box.size()) - 1);
    return value;
}

// Bombs matter shortly before they explode. Goods that open tray locks get a small bonus.
static int Pressing(const Level &level, const Block &block)
{
    const int *bomb = level.board.bombBlocks.Find(const_cast<Block *>(&block));
    const GameTargetRecord *target = level.IsBottomLockMode() ? level.conveyorTargets.Find(block.blockId) : nullptr;
    return (bomb && *bomb == 1 ? 2 * triple : 0) + (target && target->logicNum > 0 ? 20 : 0);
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

Block *TapLikeAPlayer(const Level &level, Random &random)
{
    if(!random.Chance(0.1f))
        return TapWithCare(level, random);
    const Goods reachable = Reachable(level);
    return reachable.empty() ? nullptr : random.Pick(reachable);
}

Block *TapWithCare(const Level &level, Random &random)
{
    const Goods reachable = Reachable(level);
    Block *best = nullptr;
    float most = 0;
    const int room = level.GetGameOverNum() - level.tray.GetBottomBlockNum();
    for(Block *block : reachable)
    {
        const int taken = CountKind(level.tray.bottomBlocks, block->blockId), inReach = CountKind(reachable, block->blockId);
        const int missing = 3 - taken % 3;
        const int plan = inReach >= missing && missing <= room ? triple - 100 * missing : 60 * taken + 10 * inReach;
        if(const float value = float(plan + Pressing(level, *block) + Uncovered(level.board, *block)) + random.Value();
           !best || value > most)
            best = block, most = value;
    }
    // On belt levels it can be better to wait for the missing good.
    return level.belt && most < triple / 2 && level.tray.GetBottomBlockNum() > 1 ? nullptr : best;
}
