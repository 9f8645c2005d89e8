#include "data/tables/GameInfo.h"
#include "data/tables/GoodModelInfo.h"
#include "engine/base/Random.h"
#include "game/play/Level.h"
#include "game/play/LevelListener.h"
#include <algorithm>
#include <gtest/gtest.h>
#include <set>

namespace
{
// Three hanging shelves in a column and one beside them, three goods a layer, two layers.
struct Hanging : LevelListener
{
    Hanging()
    {
        map = MapData(Vec2{29, 40});
        map.overScreenRow = 8;
        map.logicMap.resize(4);
        for(const Rect shelf : {Rect{0, 0, 9, 1}, Rect{0, 8, 9, 1}, Rect{0, 16, 9, 1}, Rect{12, 0, 9, 1}})
        {
            map.logicMap[0].blocks.push_back({shelf, LogicBlockType::DropShelfBlock});
            for(int layer = 0; layer < 2; ++layer)
                for(int i = 0; i < 3; ++i)
                    map.logicMap[2 + layer].blocks.push_back({{shelf.x + 3 * float(i), shelf.y + 1, 3, 5}});
        }
        map.shelfFunctionRecords.resize(4);
        map.blockTypeKinds[3] = 0;
        for(int id = 1; id <= 8; ++id)
            models.push_back(
                {.id = id, .modeName = "good" + std::to_string(id), .modeSeries = 1, .modeHeight = 4, .modeWidth = 3, .isCanGold = 1});
        for(const GoodModelInfo &model : models)
            rules.models.push_back(&model);
        rules.allModels = true;
        info.modeSeries = {1};
    }
    Level &Start(std::uint64_t seed = 1)
    {
        random.Seed(seed);
        level = std::make_unique<Level>(map, info, rules, LevelGroups(), random, *this);
        for(int i = 0; i < 4; ++i)
            lines[i] = level->shelves->On(map.logicMap[0].blocks[i]);
        return *level;
    }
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
    std::unique_ptr<Level> level;
    ShelfLine *lines[4] = {};
};
}

TEST(HangingShelves, FallWhenOneBelowIsEmptyAndRiseWhenItsGoodComesBack)
{
    Hanging game;
    Level &level = game.Start();
    auto &[low, middle, high, beside] = game.lines;
    Block &last = game.FrontOf(*low);
    for(Block *block : low->TotalBlocks())
        if(block != &last)
        {
            level.BlockClick(*block, true, false);
            level.tray.Remove(*block);
        }
    EXPECT_EQ(middle->y, 8);
    level.BlockClick(last, true, false);
    EXPECT_EQ(middle->y, 0);
    EXPECT_EQ(high->y, 8);
    EXPECT_EQ(beside->y, 0);
    EXPECT_EQ(game.FrontOf(*middle).Row(), 1);

    EXPECT_TRUE(level.RevertBlock());
    EXPECT_EQ(middle->y, 8);
    EXPECT_EQ(high->y, 16);
    EXPECT_TRUE(level.CanLift(last));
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
    for(const Block *block : game.lines[0]->TotalBlocks())
        takeable += !block->isRemoved && level.CanLift(*block);
    EXPECT_EQ(takeable, 2) << "the good behind waits until the whole layer is gone";
}

TEST(LockedShelf, OpensWithTriplesAndLosesWhenNothingElseIsLeft)
{
    Hanging game;
    game.map.shelfFunctionRecords[2] = {ShelfFunctionType::LockShelf, 2};
    Level &level = game.Start();
    Block &locked = game.FrontOf(*game.lines[2]);
    EXPECT_FALSE(level.CanLift(locked));
    level.MagnetBlock(false);
    EXPECT_FALSE(level.CanLift(locked));
    level.MagnetBlock(false);
    EXPECT_TRUE(level.CanLift(game.FrontOf(*game.lines[2])));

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
    level.BlockClick(game.FrontOf(*game.lines[3]));
    EXPECT_TRUE(game.lines[3]->IsAllBlockRemoved());
    EXPECT_EQ((before - level.board.Count()), 6);
}

TEST(Curtains, ChangeWithEveryGoodTakenElsewhereAndNeverCloseAll)
{
    Hanging game;
    game.map.shelfFunctionRecords[0] = {ShelfFunctionType::CurtainShelf, 1};
    game.map.shelfFunctionRecords[3] = {ShelfFunctionType::CurtainShelf, 0};
    Level &level = game.Start();
    Block &open = game.FrontOf(*game.lines[0]), &closed = game.FrontOf(*game.lines[3]);
    EXPECT_TRUE(level.CanLift(open));
    EXPECT_FALSE(level.CanLift(closed));
    level.BlockClick(game.FrontOf(*game.lines[1]));
    EXPECT_FALSE(level.CanLift(open));
    EXPECT_TRUE(level.CanLift(closed));
    level.BlockClick(closed);
    EXPECT_TRUE(level.CanLift(open));
}

TEST(Belt, BringsWhatIsWishedForUntilAllOfItIsFound)
{
    Hanging game;
    game.info.conveyorTimeSpace = 2;
    game.info.specialMode = {1, 2};
    game.info.targetEliminate = {6, 3};
    Level &level = game.Start();
    EXPECT_EQ(level.GetCurrentAllBlockNum(), 9);
    for(double clock = 0; clock < 600 && !level.isGameOver; clock += 0.1)
    {
        const std::size_t before = level.belt->conveyorblocks.size();
        level.RunBelt(clock);
        if(level.belt->conveyorblocks.size() == before)
            continue;
        Block &next = *level.belt->conveyorblocks.back();
        if(level.conveyorTargets.Contains(next.blockId) && level.conveyorTargets.Find(next.blockId)->logicNum > 0)
        {
            EXPECT_TRUE(level.CanLift(next));
            level.BlockClick(next);
        }
    }
    EXPECT_TRUE(level.IsWon());
}

// All of it together, by careless hands: each level ends, and no good is lost or shown in two places.
TEST(HangingShelves, RandomHandsAlwaysReachAnEnd)
{
    for(std::uint64_t seed = 1; seed <= 300; ++seed)
    {
        Hanging game;
        Random hand(seed);
        for(ShelfFunctionRecord &record : game.map.shelfFunctionRecords)
            if(hand.Chance(0.4f))
                record = {ShelfFunctionType(hand.Range(1, 4)), hand.Range(0, 3)};
        if(seed % 3 == 0)
            game.map.logicMap[3].blocks[4].blockFunctionType = BlockFunctionType::IceBlock;
        Level &level = game.Start(seed);
        int steps = 0;
        for(; steps < 3000 && !level.IsWon(); ++steps)
        {
            if(level.isGameOver)
                level.failedType == FailedType::lock_shelf ? level.LockBoardRestartGame() : level.Revive();
            Goods can;
            for(Block *block : level.board.FrontGoods())
                if(level.CanLift(*block) && level.IsBlockCanClick(*block))
                    can.push_back(block);
            switch(hand.Range(0, 25))
            {
            case 0:
                level.RevertBlock();
                break;
            case 1:
                level.MagnetBlock(false);
                break;
            case 2:
                level.RemapBlock();
                break;
            default:
                if(!can.empty())
                    level.BlockClick(*hand.Pick(can));
            }
            std::set<const Block *> found;
            std::size_t count = 0;
            for(const Goods &layer : level.board.blocks)
                for(const Block *block : layer)
                {
                    found.insert(block);
                    ++count;
                    ASSERT_TRUE(block->shelfLine && block->shelfLine->Contains(*block)) << "seed " << seed;
                    ASSERT_EQ(block->Row(), block->shelfLine->y + 1) << "seed " << seed << ": a good does not stand on its shelf";
                    ASSERT_FALSE(block->isRemoved) << "seed " << seed;
                }
            ASSERT_EQ(found.size(), count) << "seed " << seed;
            const auto &standing = level.shelves->Standing();
            for(const ShelfLine *a : standing)
                for(const ShelfLine *b : standing)
                    ASSERT_TRUE(a == b || a->y != b->y || a->x + a->width < b->x || b->x + b->width < a->x)
                        << "seed " << seed << ": two shelves in one place";
        }
        EXPECT_LT(steps, 3000) << "seed " << seed << " never ended";
    }
}
