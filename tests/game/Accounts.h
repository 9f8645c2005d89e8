#pragma once
#include "engine/base/Random.h"
#include "game/play/Level.h"
#include "game/play/LevelListener.h"
#include <gtest/gtest.h>
#include <set>

// Keeps the books of a level: every good is in exactly one place, and none is lost.
class Accounts : public LevelListener
{
public:
    void OnTriple(const Tray::Triple &) override { ++triples; }
    void OnMagnet(Block &, bool) override { ++collected; }
    void OnBelt(Block &block) override // a new one, or one that was put back
    {
        total += !returning.erase(&block);
    }
    void OnRevert(Block &block) override
    {
        if(block.Row() == Belt::Row)
            returning.insert(&block);
    }

    void Check(const Level &level) const
    {
        std::multiset<const Block *> found;
        for(const auto *lists : {&level.board.blocks, &level.board.boxBlocks})
            for(const Goods &list : *lists)
                for(const Block *block : list)
                    if(block->blockType == BlockType::normalBlock)
                        found.insert(block);
        found.insert(level.tray.bottomBlocks.begin(), level.tray.bottomBlocks.end());
        found.insert(returning.begin(), returning.end());
        if(level.belt)
            found.insert(level.belt->conveyorblocks.begin(), level.belt->conveyorblocks.end());
        EXPECT_EQ(std::set<const Block *>(found.begin(), found.end()).size(), found.size()) << "a good is in two places";
        EXPECT_EQ(int(found.size()) + 3 * triples + collected, total);
        for(const Goods &layer : level.board.blocks)
            for(std::size_t i = 0; i < layer.size(); ++i)
                for(std::size_t k = i + 1; k < layer.size(); ++k)
                    EXPECT_FALSE(IsRectCross(layer[i]->ract, layer[k]->ract)) << "two goods of a layer overlap";
    }

    int total = 0, triples = 0, collected = 0;

private:
    std::set<const Block *> returning; // to the belt
};

// Whatever is tapped and used, in any order: the level ends, and the books are right all the time.
inline void PlayAtRandom(Level &level, const Accounts &accounts, std::uint64_t seed)
{
    Random hand(seed);
    int steps = 0;
    for(; steps < 2000 && !level.IsWon(); ++steps)
    {
        if(level.isGameOver)
            level.failedType == FailedType::lock_shelf ? level.LockBoardRestartGame() : level.Revive();
        level.RunBelt(steps);
        Goods front = level.board.FrontGoods();
        if(level.belt)
            front.insert(front.end(), level.belt->conveyorblocks.begin(), level.belt->conveyorblocks.end());
        switch(hand.Range(0, 20))
        {
        case 0:
            level.RevertBlock();
            break;
        case 1:
            level.MagnetBlock(seed % 2);
            break;
        case 2:
            level.RemapBlock();
            break;
        case 3:
            level.AddOneZone();
            break;
        default:
            if(Block *block = front.empty() ? nullptr : hand.Pick(front); block && level.CanLift(*block) && level.IsBlockCanClick(*block))
            {
                const bool isMagnet = block->blockType == BlockType::magnetBlock;
                level.BlockClick(*block);
                if(isMagnet)
                    level.AutoMagnetBlock();
            }
        }
        accounts.Check(level);
        if(testing::Test::HasFailure())
            FAIL() << "seed " << seed << ", step " << steps;
    }
    EXPECT_LT(steps, 2000) << "seed " << seed << ": the level never ended";
}
