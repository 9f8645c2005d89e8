/*
 * Keeps count of the goods of a level while it is played, and plays levels at random to put the
 * count to the test. AccountsOf sits between the level and a listener: its overrides update the
 * counters from events, then call the base. Open must be given the map before play starts, since
 * Check compares what it finds in the level with the total that begins there. PlayAtRandom calls
 * Check after each step and stops once the test has a failure.
 */
#pragma once
#include "engine/base/Random.h"
#include "game/play/Level.h"
#include "game/play/LevelListener.h"
#include <algorithm>
#include <functional>
#include <gtest/gtest.h>
#include <set>

// Checks that every good of a level is in exactly one place and none is lost. Events are passed on to the base listener.
template <class Listener> class AccountsOf : public Listener
{
public:
    using Listener::Listener;

    void Open(const MapData &map)
    {
        total = triples = pulled = 0;
        returning.clear();
        for(std::size_t i = 2; i < map.logicMap.size(); ++i)
            total += int(map.logicMap[i].blocks.size());
    }

    void OnTriple(const Tray::Triple &triple) override
    {
        ++triples;
        Listener::OnTriple(triple);
    }
    void OnMagnet(Block &block, bool fromTray) override
    {
        ++pulled;
        Listener::OnMagnet(block, fromTray);
    }
    void OnBelt(Block &block) override // a new one, or one that was put back
    {
        // For a good on its way back, which total already counts, erase returns 1 and nothing is
        // added; for a new one it returns 0 and total grows by 1.
        total += !returning.erase(&block);
        Listener::OnBelt(block);
    }
    void OnRevert(Block &block) override
    {
        // A good sent back to the belt is held here until OnBelt reports it, so that Check does
        // not miss it in between.
        if(block.Row() == Belt::Row)
            returning.insert(&block);
        Listener::OnRevert(block);
    }
    void OnSpecialTake(Block &block) override
    {
        ++magnets;
        Listener::OnSpecialTake(block);
    }
    void OnBombExplode(Block &block) override
    {
        ++explosions;
        Listener::OnBombExplode(block);
    }

    void Check(const Level &level) const
    {
        // A multiset keeps a good that is found twice, so that its size then differs from that of
        // the set made of it.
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
        // Triples and pulled goods have left the level: of 60 goods, 2 triples and 1 pulled leave
        // 60 - 6 - 1 = 53 to be found.
        EXPECT_EQ(int(found.size()) + 3 * triples + pulled, total);
        for(const Goods &layer : level.board.blocks)
            for(std::size_t i = 0; i < layer.size(); ++i)
                for(std::size_t k = i + 1; k < layer.size(); ++k)
                    EXPECT_FALSE(IsRectCross(layer[i]->ract, layer[k]->ract)) << "two goods of a layer overlap";
        CheckShelves(level);
        EXPECT_TRUE(level.isGameOver || level.belt ||
                    std::ranges::any_of(level.board.FrontGoods(), [&](const Block *block) { return level.CanLift(*block); }))
            << "the level goes on, and nothing can be taken";
    }

    int total = 0, triples = 0, pulled = 0;
    int magnets = 0, explosions = 0; // magnets: taken, and still to work

private:
    static void CheckShelves(const Level &level)
    {
        for(const Goods &layer : level.board.blocks)
            for(const Block *block : layer)
                if(const ShelfLine *line = block->shelfLine)
                {
                    EXPECT_TRUE(level.shelves->Stands(*line) && line->Contains(*block) && !block->isRemoved && block->Row() == line->y + 1)
                        << "a good does not stand on its shelf";
                    EXPECT_TRUE(line->DepthOf(*block) > 0 || &layer == &level.board.blocks[0]) << "a good is seen, but not in front";
                }
        // A shelf compared with itself passes by a == b. Two on the same y need room between them:
        // with x = 0 and width = 3, the next may start at 4 but not at 3.
        for(const ShelfLine *a : level.shelves->Standing())
            for(const ShelfLine *b : level.shelves->Standing())
                EXPECT_TRUE(a == b || a->y != b->y || a->x + a->width < b->x || b->x + b->width < a->x) << "two shelves in one place";
    }

    std::set<const Block *> returning; // to the belt
};
using Accounts = AccountsOf<LevelListener>;

// Does what the window of a lost level does when the player goes on.
inline void GoOnAfterFailure(Level &level)
{
    // The kind of failure picks one of three ways: a locked shelf and a bomb have their own, and
    // the others take ReviveRevertBlockCo. Call this only while the level is over.
    if(level.failedType == FailedType::lock_shelf)
        return level.LockBoardRestartGame();
    if(level.failedType != FailedType::BombExplode)
        return level.ReviveRevertBlockCo();
    level.Continue();
    level.RevertBlock();
    level.CheckGameOver();
}

// Taps goods and uses props at random until the level is won, and checks the accounts after each step. `between` lets time pass after each
// step.
template <class Listener> void PlayAtRandom(
    Level &level, AccountsOf<Listener> &accounts, std::uint64_t seed, const std::function<void()> &between = [] {})
{
    Random hand(seed);
    int steps = 0;
    for(; steps < 2000 && !level.IsWon(); ++steps)
    {
        if(const int explosions = accounts.explosions; level.isGameOver)
        {
            GoOnAfterFailure(level);
            EXPECT_EQ(accounts.explosions, explosions) << "a bomb went off while the level was saved";
        }
        // The step number serves as the belt's time, here and for IsConveyorBlockInScreen below,
        // so both speak of the same moment.
        level.RunBelt(steps);
        Goods front = level.board.FrontGoods();
        if(level.belt)
            std::ranges::copy_if(level.belt->conveyorblocks, std::back_inserter(front),
                                 [&](const Block *block) { return level.belt->IsConveyorBlockInScreen(*block, steps); });
        // The level can still be over after GoOnAfterFailure; -1 then lets the step pass without a
        // move. The numbers 0 to 3 use a prop, the others tap a good.
        switch(level.isGameOver ? -1 : hand.Range(0, 20))
        {
        case -1:
            break;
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
                level.BlockClick(*block);
            for(; accounts.magnets > 0; --accounts.magnets)
                level.AutoMagnetBlock();
        }
        accounts.Check(level);
        between();
        // HasFailure also sees failures from earlier in the same test, so a run started after one
        // stops at its first step.
        if(testing::Test::HasFailure())
            FAIL() << "seed " << seed << ", step " << steps;
    }
    EXPECT_LT(steps, 2000) << "seed " << seed << ": the level never ended";
}
