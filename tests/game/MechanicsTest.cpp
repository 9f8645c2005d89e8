/*
 * Plays small hand-built boards of hanging shelves and checks how taps, magnets, reverts, revives
 * and shuffles act together with locks, curtains, ties, covers, bombs and a belt. A test changes
 * the map, rules or info of its Hanging first and then calls Start, which reseeds the random
 * source, builds the Level from those fields and looks up its shelf lines. Start may be called
 * again on the same object; that replaces the level, so blocks, lines and level references from
 * before are dead. The last test plays 300 seeded boards with random shelf functions.
 */
#include "data/tables/GameInfo.h"
#include "data/tables/GoodModelInfo.h"
#include "engine/base/Random.h"
#include "game/play/Level.h"
#include "game/play/LevelListener.h"
#include "tests/game/Accounts.h"
#include <algorithm>
#include <gtest/gtest.h>
#include <span>

namespace
{
// Three hanging shelves in a column and one beside them, three goods a layer, two layers.
struct Hanging : Accounts
{
    Hanging()
    {
        map = MapData(Vec2{29, 40});
        map.overScreenRow = 8;
        map.logicMap.resize(4);
        // This order fixes the index by which the tests name a shelf: 0, 1 and 2 are the column
        // from the bottom up, 3 is the one beside it. shelfFunctionRecords and lines use the same
        // index.
        for(const Rect shelf : {Rect{0, 0, 9, 1}, Rect{0, 8, 9, 1}, Rect{0, 16, 9, 1}, Rect{12, 0, 9, 1}})
        {
            map.logicMap[0].blocks.push_back({shelf, LogicBlockType::DropShelfBlock});
            // Good i of shelf s lands at index 3 * s + i of its layer, one row above the shelf.
            // Both layers together hold 24 goods, which is eight triples.
            for(int layer = 0; layer < 2; ++layer)
                for(int i = 0; i < 3; ++i)
                    map.logicMap[2 + layer].blocks.push_back({{shelf.x + 3 * float(i), shelf.y + 1, 3, 5}});
        }
        map.shelfFunctionRecords.resize(4);
        map.blockTypeKinds[3] = 0;
        for(int id = 1; id <= 8; ++id)
            models.push_back(
                {.id = id, .modeName = "good" + std::to_string(id), .modeSeries = 1, .modeHeight = 4, .modeWidth = 3, .isCanGold = 1});
        // The rules keep pointers into models, so this runs only after the vector is full; a later
        // push_back could reallocate it and leave them dangling.
        for(const GoodModelInfo &model : models)
            rules.models.push_back(&model);
        rules.allModels = true;
        info.modeSeries = {1};
    }
    Level &Start(std::uint64_t seed = 1)
    {
        // Seeding on each call makes the deal depend on the seed and the map, not on what an
        // earlier level drew.
        random.Seed(seed);
        Open(map);
        level = std::make_unique<Level>(map, info, rules, LevelGroups(), random, *this);
        // The lines are found by their map entries while every shelf is still where the map puts
        // it. After a fall a line's y differs from its entry, so tests go through this array.
        for(int i = 0; i < 4; ++i)
            lines[i] = level->shelves->GetShelfLineByRact(map.logicMap[0].blocks[i]);
        return *level;
    }
    // Gives the first good at depth 0 that is still there, so asking again after a take gives the
    // next one. An empty shelf throws, which ends the test instead of handing out a bad reference.
    Block &FrontOf(const ShelfLine &line)
    {
        for(Block *block : line.TotalBlocks())
            if(!block->isRemoved && line.DepthOf(*block) == 0)
                return *block;
        throw std::runtime_error("an empty shelf");
    }
    // By magnets, so that the tray stays free.
    void Empty(ShelfLine &line)
    {
        // Each round asks for the front good afresh: three rounds clear the near layer, three more
        // the one behind. The good just taken is the last of withdrawBlocks and leaves the tray at
        // once, so it neither fills the tray nor forms a triple there.
        while(!line.IsAllBlockRemoved())
        {
            level->BlockClick(FrontOf(line), true, false);
            level->tray.Remove(*level->tray.withdrawBlocks.back());
        }
    }

    MapData map;
    std::vector<GoodModelInfo> models;
    DealingRules rules;
    GameInfo info;
    Random random;
    // Declared after the map, rules, info and random it is built from, so it is destroyed before
    // them.
    std::unique_ptr<Level> level;
    ShelfLine *lines[4] = {};
};
}

TEST(HangingShelves, FallWhenOneBelowIsEmptyAndRiseWhenItsGoodComesBack)
{
    Hanging game;
    Level &level = game.Start();
    auto &[low, middle, high, beside] = game.lines;
    // The good kept for last is a front one, so the magnet clicks below also take the layer behind
    // it while it still stands there.
    Block &last = game.FrontOf(*low);
    for(Block *block : low->TotalBlocks())
        if(block != &last)
        {
            level.BlockClick(*block, true, false);
            level.tray.Remove(*block);
        }
    EXPECT_EQ(middle->y, 8);
    // This good stays in the tray, unlike the five before it, so that RevertBlock has something to
    // bring back. Shelves above drop by one place, 8 to 0 and 16 to 8; the one beside is not in
    // the column and stays.
    level.BlockClick(last, true, false);
    EXPECT_EQ(middle->y, 0);
    EXPECT_EQ(high->y, 8);
    EXPECT_EQ(beside->y, 0);
    // Goods travel with their shelf: one row above y 0 is row 1, where this good began at row 9.
    EXPECT_EQ(game.FrontOf(*middle).Row(), 1);

    EXPECT_TRUE(level.RevertBlock());
    EXPECT_EQ(middle->y, 8);
    EXPECT_EQ(high->y, 16);
    EXPECT_TRUE(level.CanLift(last));
}

TEST(HangingShelves, StandStillInAPrebuiltShelf)
{
    Hanging game;
    // With a named shelfMode the level has no hanging shelves of its own, so the lines are of no
    // use here.
    game.info.shelfMode = "PaintedShelf";
    EXPECT_TRUE(game.Start().shelves->Empty());
    // Only the third shelf's map entry moves, from 16 to 40. In a mode without falling shelves the
    // level refuses to be built.
    game.map.logicMap[0].blocks[2].ract.y = 40;
    EXPECT_THROW(game.Start(), std::runtime_error) << "nothing would bring its goods down";
}

TEST(HangingShelves, OnlyTheNearestLayerCanBeTaken)
{
    Hanging game;
    Level &level = game.Start();
    int takeable = 0;
    for(const Block *block : game.lines[0]->TotalBlocks())
        takeable += level.CanLift(*block);
    EXPECT_EQ(takeable, 3);
    level.BlockClick(game.FrontOf(*game.lines[0]));
    takeable = 0;
    // Taken goods stay in TotalBlocks, so they have to be left out by isRemoved.
    for(const Block *block : game.lines[0]->TotalBlocks())
        takeable += !block->isRemoved && level.CanLift(*block);
    EXPECT_EQ(takeable, 2) << "the good behind waits until the whole layer is gone";
}

TEST(LockedShelf, OpensWithTriplesAndLosesWhenNothingElseIsLeft)
{
    Hanging game;
    // The number is how many triples the lock takes. Each magnet below removes one triple, so the
    // count goes from 2 to 1, still shut, and then to 0, open.
    game.map.shelfFunctionRecords[2] = {ShelfFunctionType::LockShelf, 2};
    Level &level = game.Start();
    Block &locked = game.FrontOf(*game.lines[2]);
    EXPECT_FALSE(level.CanLift(locked));
    level.MagnetBlock(false);
    EXPECT_FALSE(level.CanLift(locked));
    level.MagnetBlock(false);
    EXPECT_TRUE(level.CanLift(game.FrontOf(*game.lines[2])));

    // Thirty triples are more than the eight the board holds, so this lock can't be worn down.
    // Once the other three shelves are empty nothing can be lifted, and the loss is put down to
    // the lock.
    game.map.shelfFunctionRecords[2].shelfFunctionNum = 30;
    Level &hard = game.Start();
    for(int i : {0, 1, 3})
        game.Empty(*game.lines[i]);
    hard.CheckGameOver();
    EXPECT_TRUE(hard.isGameOver);
    EXPECT_EQ(hard.failedType, FailedType::lock_shelf);
    hard.LockBoardRestartGame();
    EXPECT_FALSE(hard.isGameOver);
    EXPECT_TRUE(hard.CanLift(game.FrontOf(*game.lines[2])));
}

TEST(TiedShelf, GivesAllItsGoodsAtOnce)
{
    Hanging game;
    game.map.shelfFunctionRecords[3] = {ShelfFunctionType::LinkShelf, 0};
    Level &level = game.Start();
    const int before = level.GetCurrentAllBlockNum();
    // One tap takes the near layer and the layer behind it, 3 + 3 goods, although a plain shelf
    // would give up just the tapped one.
    level.BlockClick(game.FrontOf(*game.lines[3]));
    EXPECT_TRUE(game.lines[3]->IsAllBlockRemoved());
    EXPECT_EQ((before - level.board.Count()), 6);
}

TEST(Curtains, ChangeWithEveryGoodTakenElsewhereAndNeverCloseAll)
{
    Hanging game;
    // The number is the curtain's state at the start: 1 is open, 0 is closed.
    game.map.shelfFunctionRecords[0] = {ShelfFunctionType::CurtainShelf, 1};
    game.map.shelfFunctionRecords[3] = {ShelfFunctionType::CurtainShelf, 0};
    Level &level = game.Start();
    Block &open = game.FrontOf(*game.lines[0]), &closed = game.FrontOf(*game.lines[3]);
    EXPECT_TRUE(level.CanLift(open));
    EXPECT_FALSE(level.CanLift(closed));
    level.BlockClick(game.FrontOf(*game.lines[1]));
    EXPECT_FALSE(level.CanLift(open));
    EXPECT_TRUE(level.CanLift(closed));
    // The first tap, on a shelf without a curtain, turned both over. This one comes from a
    // curtained shelf and turns only the other, so both end up open.
    level.BlockClick(closed);
    EXPECT_TRUE(level.CanLift(open));
    EXPECT_TRUE(level.CanLift(game.FrontOf(*game.lines[3]))) << "its own curtain does not move";
}

TEST(Curtains, OpenWhenTheLastFreeShelfIsGone)
{
    Hanging game;
    game.map.shelfFunctionRecords[3] = {ShelfFunctionType::CurtainShelf, 0};
    Level &level = game.Start();
    // Eighteen goods go, an even number, so turning with each of them would leave this curtain
    // closed as it began. It has to open for the other reason, that no free shelf is left.
    for(int i : {0, 1, 2})
        game.Empty(*game.lines[i]);
    EXPECT_TRUE(level.CanLift(game.FrontOf(*game.lines[3])));
}

TEST(Covers, WearOffOnlyInSightAndFoilOnceForAWholeTiedShelf)
{
    Hanging game;
    game.map.shelfFunctionRecords[3] = {ShelfFunctionType::LinkShelf, 0};
    Level &level = game.Start();
    // Taking this good makes a gap in the near layer, so the good behind it at the same x has
    // nothing directly in front while its layer is still hidden.
    Block &taken = game.FrontOf(*game.lines[0]);
    level.BlockClick(taken, true, false);
    level.tray.Remove(taken);
    const Goods goods = game.lines[0]->TotalBlocks();
    Block *const behind = *std::ranges::find_if(goods, [&](const Block *b) { return b != &taken && b->ract.x == taken.ract.x; });
    Block *const golden = &game.FrontOf(*game.lines[1]), *const iced = &game.FrontOf(*game.lines[2]);
    // The gold must lose just one step for the whole tap on the tied shelf, 4 to 3, while the same
    // tap uses up all three steps of the ice in sight. The ice on the hidden good must not change.
    level.board.goldBlocks[golden] = 4;
    level.board.iceBlocks[behind] = level.board.iceBlocks[iced] = 3;

    level.BlockClick(game.FrontOf(*game.lines[3]));
    EXPECT_EQ(level.board.goldBlocks[golden], 3);
    EXPECT_FALSE(level.board.iceBlocks.Contains(iced));
    EXPECT_EQ(level.board.iceBlocks[behind], 3) << "nothing stands before it, but its layer is not shown yet";
}

TEST(Covers, IceGivesWayWhenNothingElseCanBeTaken)
{
    Hanging game;
    Level &level = game.Start();
    for(int i : {0, 1, 2})
        game.Empty(*game.lines[i]);
    Block &last = game.FrontOf(*game.lines[3]);
    // Five goods get ice: two beside the last free one and three behind. While that one can be
    // taken, CheckGameOver must leave all five alone.
    for(Block *block : game.lines[3]->TotalBlocks())
        if(block != &last)
            level.board.iceBlocks[block] = 3;
    level.CheckGameOver();
    EXPECT_EQ(level.board.iceBlocks.Size(), 5u);
    // Now only iced goods remain. The two in the near layer are freed so that play can go on, 5 to
    // 3.
    level.BlockClick(last);
    EXPECT_TRUE(level.CanLift(game.FrontOf(*game.lines[3])));
    EXPECT_EQ(level.board.iceBlocks.Size(), 3u) << "the layer behind keeps its ice";
}

TEST(LockedShelf, AReviveThatTakesTheLastFreeGoodsLosesByTheLock)
{
    Hanging game;
    game.map.shelfFunctionRecords[2] = {ShelfFunctionType::LockShelf, 30};
    Level &level = game.Start();
    for(int i : {0, 1, 3})
        game.Empty(*game.lines[i]);
    for(int kind = 0; Block * block : game.lines[2]->TotalBlocks()) // so that the magnet finds only two of them
        block->blockId = ++kind;
    // The loss is declared by hand with an empty tray. The revive has to lift it, and the new loss
    // must carry the lock as its reason; isGameOver alone would look the same had the revive done
    // nothing.
    level.Fail(FailedType::out_of_space);
    level.ReviveRevertBlockCo();
    EXPECT_TRUE(level.isGameOver);
    EXPECT_EQ(level.failedType, FailedType::lock_shelf);
}

TEST(LockedShelf, ATripleChipsTheLockBeforeShelvesFall)
{
    struct Order : LevelListener
    {
        // Keeps the row of the shelf at the latest chip, so after two triples it tells about the
        // second. It stays -1 if no lock was chipped.
        void OnLock(ShelfLine &line, int) override { rowWhenChipped = line.y; }
        int rowWhenChipped = -1;
    } order;
    Hanging game;
    game.map.shelfFunctionRecords[1] = {ShelfFunctionType::LockShelf, 5};
    // Built without Start so that order is the listener; game.lines therefore stays null and the
    // shelves are looked up here.
    Level level(game.map, game.info, game.rules, {}, game.random, order);
    const ShelfLine &low = *level.shelves->GetShelfLineByRact(game.map.logicMap[0].blocks[0]), &locked = *level.functions->FirstLocked();
    for(int taken = 0; taken < 6; ++taken) // two triples, the second of which empties the shelf
    {
        // Giving each front good the same kind just before its tap makes every three taps a
        // triple, whatever was dealt.
        game.FrontOf(low).blockId = 1;
        level.BlockClick(game.FrontOf(low));
    }
    // The second triple both chips the lock and empties the shelf below. Row 8 at the chip and row
    // 0 afterwards prove the order.
    EXPECT_EQ(order.rowWhenChipped, 8);
    EXPECT_EQ(locked.y, 0);
}

TEST(Bombs, CountTapsButNoMagnetsAndNoRevive)
{
    Hanging game;
    game.map.shelfFunctionRecords[2] = {ShelfFunctionType::LockShelf, 5};
    Level &level = game.Start();
    // Every front good is a bomb with 2 left. The one tap brings them to 1; if the magnet or the
    // revive counted as well, they would go lower.
    for(Block *block : level.board.FrontGoods())
        level.board.bombBlocks[block] = 2;
    level.BlockClick(game.FrontOf(*game.lines[0]));
    level.MagnetBlock(false);
    level.Fail(FailedType::out_of_space);
    level.ReviveRevertBlockCo();
    EXPECT_FALSE(level.isGameOver);
    EXPECT_EQ(level.functions->GetUnlockBoardCnt(), 2) << "each of their triples breaks a lock";
    for(const auto &[block, left] : level.board.bombBlocks)
        EXPECT_EQ(left, 1);
    // Without this check the loop above would pass with no bombs left to look at.
    EXPECT_FALSE(level.board.bombBlocks.Empty());
}

// Moves the map's entries in place and before the level is built, so it may be called only once
// for each Hanging.
static Level &StartWithBelt(Hanging &game)
{
    for(LogicLevel &layer : game.map.logicMap) // the belt takes the lowest row
        for(LogicBlock &entry : layer.blocks)
            entry.ract.y += 8;
    game.info.conveyorTimeSpace = 2;
    game.info.specialMode = {1, 2};
    game.info.targetEliminate = {6, 3};
    return game.Start();
}

TEST(Belt, StartsWithOneGoodThatIsNotInSightYet)
{
    Hanging game;
    Level &level = StartWithBelt(game);
    for(const double clock : {0., 0.1, 0.2})
        level.RunBelt(clock);
    ASSERT_EQ(level.belt->conveyorblocks.size(), 1u);
    EXPECT_FALSE(level.belt->IsConveyorBlockInScreen(*level.belt->conveyorblocks[0], 0.2));
}

TEST(Belt, BringsWhatIsWishedForUntilAllOfItIsFound)
{
    Hanging game;
    Level &level = StartWithBelt(game);
    // With a belt the count is of the goods wished for, 6 + 3, and not of those on the shelves.
    EXPECT_EQ(level.GetCurrentAllBlockNum(), 9);
    // RunBelt takes the time itself, not a step. The limit of 600 keeps a belt that never brings
    // the right goods from looping forever; IsWon then fails.
    for(double clock = 0; clock < 600 && !level.isGameOver; clock += 0.1)
    {
        const std::size_t before = level.belt->conveyorblocks.size();
        level.RunBelt(clock);
        if(level.belt->conveyorblocks.size() == before)
            continue;
        Block &next = *level.belt->conveyorblocks.back();
        // A good is tapped only while its kind is still wanted, so the tray isn't filled with
        // others. Contains comes first because Find's result is dereferenced.
        if(level.conveyorTargets.Contains(next.blockId) && level.conveyorTargets.Find(next.blockId)->logicNum > 0)
        {
            EXPECT_TRUE(level.CanLift(next));
            level.BlockClick(next);
        }
    }
    EXPECT_TRUE(level.IsWon());
}

TEST(HangingShelves, AShuffleLeavesIceInItsPlaceAndGoldOnItsGood)
{
    Hanging game;
    int moved = 0;
    for(int seed = 1; seed <= 10; ++seed)
    {
        Level &level = game.Start(std::uint64_t(seed));
        Block &iced = game.FrontOf(*game.lines[0]), &golden = game.FrontOf(*game.lines[1]);
        // Copies, because the shuffle changes the rectangles of the blocks themselves.
        const Rect icy = iced.ract, shiny = golden.ract;
        level.board.iceBlocks[&iced] = 2;
        level.board.goldBlocks[&golden] = 4;
        level.RemapBlock();
        ASSERT_EQ(level.board.iceBlocks.Size(), 1u);
        const auto &[now, left] = *level.board.iceBlocks.begin();
        // The ice may now belong to another block, but the place and the count of 2 must be the
        // old ones. Gold is checked the other way round, by its block.
        EXPECT_EQ(std::tuple(now->ract.x, now->ract.y, left), std::tuple(icy.x, icy.y, 2));
        EXPECT_TRUE(level.board.goldBlocks.Contains(&golden));
        // A shuffle may happen to leave a good where it was, which proves nothing, so at least one
        // of the ten seeds must move both.
        moved += now != &iced && golden.ract != shiny;
        game.Check(level);
    }
    EXPECT_GT(moved, 0);
}

// Each level ends, and no good is lost or shown in two places.
TEST(HangingShelves, RandomHandsAlwaysReachAnEnd)
{
    for(std::uint64_t seed = 1; seed <= 300; ++seed)
    {
        Hanging game;
        Random hand(seed);
        // Even seeds may change shelves 0 to 2, odd ones 1 to 3. Seed 6 leaves shelf 3 free, and
        // below it also gets ice, as 6 % 3 is 0, and a bomb in logicMap[2], as 6 % 5 is 1.
        for(ShelfFunctionRecord &record : std::span(game.map.shelfFunctionRecords).subspan(seed % 2, 3)) // one is free to begin with
            if(hand.Chance(0.5f))
                record = {ShelfFunctionType(hand.Range(1, 4)), hand.Range(0, 3)};
        if(seed % 3 == 0)
            game.map.logicMap[3].blocks[4].blockFunctionType = BlockFunctionType::IceBlock;
        if(LogicBlock &good = game.map.logicMap[2 + seed % 2].blocks[7]; seed % 5 < 2)
            good.blockFunctionType = BlockFunctionType::BombBlock, good.blockFunctionNum = 3;
        PlayAtRandom(game.Start(seed), game, seed);
        // A failed check inside PlayAtRandom doesn't end this test, so it stops here at the first
        // bad seed.
        ASSERT_FALSE(HasFailure());
    }
}
