/*
 * Checks the rules of a level without drawing anything: how goods are dealt, which of them can be
 * lifted, how the tray forms triples, how a level is lost, revived and won, and how a take is
 * undone. A test makes a Game, changes its map, info or rules where it needs to, and only then
 * calls Start, because the Level is built from them at that moment. Game passes itself to the
 * Level as listener, so the Accounts it inherits follow the play. Play tries the tray alone, with
 * no level around it.
 */
#include "game/play/Level.h"
#include "data/tables/GameInfo.h"
#include "data/tables/GoodModelInfo.h"
#include "data/tables/ShelfRegionDifficultyModConfig.h"
#include "tests/game/Accounts.h"
#include <algorithm>
#include <gtest/gtest.h>
#include <set>

namespace
{
// Three shelves with three layers of goods three wide, nine kinds of three goods each; a box on the lowest shelf if asked for.
MapData SmallMap(bool box = false)
{
    MapData map(Vec2{29, 40});
    map.logicMap.resize(5);
    for(int row = 0; row < 24; row += 8)
    {
        map.logicMap[0].blocks.push_back({{0, float(row), 29, 1}, LogicBlockType::ShelfBlock});
        for(int layer = 0; layer < 3; ++layer)
            for(int i = 0; i < 3; ++i)
                map.logicMap[2 + layer].blocks.push_back({{float(10 + 3 * i), float(row + 1), 3, 5}});
    }
    if(box)
        map.logicMap[1].blocks.push_back({{10, 1, 6, 6}, LogicBlockType::BoxBlock});
    // With 0 here the 27 goods fall into nine kinds; tests write 1 or 4 over it before Start to
    // get fewer.
    map.blockTypeKinds[3] = 0;
    return map;
}

struct Game : Accounts
{
    explicit Game(MapData map = SmallMap(), std::uint64_t seed = 1) : random(seed)
    {
        for(int id = 1; id <= 12; ++id)
            models.push_back(
                {.id = id, .modeName = "good" + std::to_string(id), .modeSeries = 1, .modeHeight = 4, .modeWidth = 3, .isCanGold = 1});
        // Pointers into models are taken only once the vector is full, since a push_back that
        // reallocates would leave earlier ones dangling.
        for(const GoodModelInfo &model : models)
            rules.models.push_back(&model), rules.unlocked.push_back(model.id);
        info.modeSeries = {1};
        // Counting begins at index 2, because 0 and 1 hold shelves and boxes; SmallMap gives 9 + 9
        // + 9 = 27, with or without its box.
        for(std::size_t i = 2; i < map.logicMap.size(); ++i)
            total += int(map.logicMap[i].blocks.size());
        this->map = std::move(map);
    }
    Level &Start()
    {
        level = std::make_unique<Level>(map, info, rules, groups, random, *this);
        return *level;
    }
    Block *Front(int id) const
    {
        for(Block *block : level->board.FrontGoods())
            if(block->blockId == id)
                return block;
        return nullptr;
    }

    std::vector<GoodModelInfo> models;
    DealingRules rules;
    GameInfo info;
    LevelGroups groups;
    Random random;
    MapData map;
    // Declared last and therefore destroyed first, while the rules, the random numbers and the map
    // it was built with still exist.
    std::unique_ptr<Level> level;
};

// Goods without a board, named by letters.
std::string Play(const std::string &taps)
{
    // Given its full size at once, because the tray holds pointers to these elements and they must
    // not move.
    std::vector<Block> goods(taps.size());
    Tray tray;
    for(std::size_t i = 0; i < taps.size(); ++i)
    {
        goods[i].blockId = taps[i];
        tray.Insert(goods[i]);
        for(const Tray::Triple &triple : tray.GetEliminateBlockGroups())
            for(Block *block : triple)
                tray.Remove(*block);
    }
    std::string out;
    for(const Block *block : tray.bottomBlocks)
        out += char(block->blockId);
    return out;
}
}

TEST(Tray, EqualGoodsStandTogetherAndThreeVanish)
{
    // In "abcabcab" the sixth tap leaves aabbcc, the seventh completes aaa and leaves bbcc, the
    // eighth completes bbb and leaves cc.
    const struct
    {
        std::string taps, tray;
    } cases[] = {{"abcab", "aabbc"}, {"ababa", "bb"}, {"aabbccc", "aabb"}, {"abcabcab", "cc"}, {"aaaaaa", ""}};
    for(const auto &[taps, tray] : cases)
        EXPECT_EQ(Play(taps), tray) << taps;
}

TEST(Level, EveryKindHasAMultipleOfThreeAndAModelOfItsOwn)
{
    Game game;
    game.map.blockTypeKinds[3] = 4;
    Level &level = game.Start();
    std::map<int, int> counts;
    for(const Goods &layer : level.board.blocks)
        for(const Block *block : layer)
            ++counts[block->blockId];
    // 27 goods are nine triples. Four kinds get two triples each, and the ninth goes to kind 1,
    // which makes 9, 6, 6 and 6.
    EXPECT_EQ(counts, (std::map<int, int>{{1, 9}, {2, 6}, {3, 6}, {4, 6}}));
    std::set<std::string> models;
    for(int id = 1; id <= 4; ++id)
        models.insert(level.board.modeNames[id]);
    EXPECT_EQ(models.size(), 4u);
}

TEST(Level, GoodsBesideAFixedGroupHaveAKindToo)
{
    Game game;
    game.map.blockTypeKinds[3] = 1;
    for(int i = 0; i < 3; ++i)
        game.map.logicMap[2].blocks[i].fixedGroupId = 7;
    // The three goods of group 7 and the 24 others must show two kinds in all, although the map
    // asks for one.
    EXPECT_EQ(game.Start().board.GetCurrentAllBlockId().size(), 2u);
}

// Goods in front are of few kinds, and each region ends with whole triples.
TEST(Level, ADifficultySaysHowManyKindsMeet)
{
    Game game;
    const ShelfRegionDifficultyModConfig easy{.id = 1, .BlockCntLevel1 = 99, .TypeCnt = 1, .BlockCntLevel2 = -1};
    const ShelfRegionDifficultyModConfig hard{.id = 2, .BlockCntLevel1 = 1, .TypeDivisor = 3};
    game.rules.shelfRegions = {&easy, &hard};
    Level &level = game.Start();
    std::map<int, int> counts;
    std::set<int> front;
    for(const Goods &layer : level.board.blocks)
        for(const Block *block : layer)
        {
            ++counts[block->blockId];
            if(&layer == &level.board.blocks[0])
                front.insert(block->blockId);
        }
    for(const auto &[id, count] : counts)
    {
        EXPECT_GT(id, 0);
        EXPECT_EQ(count % 3, 0) << id;
    }
    // The nine goods in front share one kind, as the TypeCnt of easy demands, while the deeper
    // layers must bring the total to four or more.
    EXPECT_EQ(front.size(), 1u);
    EXPECT_GE(counts.size(), 4u);
}

TEST(Board, OnlyPlainGoodsInFrontAreOfferedToTheMagnetOfADailyLevel)
{
    Game game;
    Board &board = game.Start().board;
    // This copies the list but not the goods, so the changes below reach the blocks of the board
    // itself. Giving front[3] the kind of front[2] makes sure that a kind occurs twice, which a
    // list with repeats would betray.
    const Goods front = board.FrontGoods();
    front[0]->blockType = BlockType::timeBlock, front[0]->blockId = Block::TimeId;
    front[1]->blockType = BlockType::magnetBlock, front[1]->blockId = Block::MagnetId;
    front[3]->blockId = front[2]->blockId;
    std::set<int> plain;
    for(std::size_t i = 2; i < front.size(); ++i)
        plain.insert(front[i]->blockId);
    const std::vector<int> offered = board.GetCurrentFirstLevelBlockId();
    EXPECT_EQ(offered.size(), plain.size()) << "each kind once";
    EXPECT_EQ(std::set<int>(offered.begin(), offered.end()), plain);
}

TEST(Level, GoodsComeForwardWhenNothingStandsBeforeThem)
{
    Game game;
    Level &level = game.Start();
    ASSERT_EQ(level.board.blocks.size(), 3u);
    Block *const behind = *std::find_if(level.board.blocks[1].begin(), level.board.blocks[1].end(), [](const Block *b) {
        return b->ract.Corner() == Vec2{10, 1};
    });
    EXPECT_FALSE(level.CanLift(*behind));
    // Walks a copy, since a tap can take the good out of the very list that is being read.
    for(Block *block : Goods(level.board.blocks[0]))
        if(block->ract.Corner() == Vec2{10, 1})
            level.BlockClick(*block);
    EXPECT_TRUE(level.CanLift(*behind));
}

TEST(Level, AFullTrayLosesAndAnEmptyBoardWins)
{
    Game lost;
    Level &full = lost.Start();
    // Only the first good of each kind is tapped, so no triple can form and seven different goods
    // fill the tray. The limit of 40 rounds keeps the test from hanging if the level never ends.
    std::set<int> taken;
    for(int i = 0; i < 40 && !full.isGameOver; ++i)
        for(Block *block : full.board.FrontGoods())
            if(!full.isGameOver && taken.insert(block->blockId).second)
                full.BlockClick(*block);
    EXPECT_TRUE(full.isGameOver);
    EXPECT_FALSE(full.IsWon());
    EXPECT_EQ(full.tray.GetBottomBlockNum(), 7);
    EXPECT_EQ(full.GetNeedRevertGoodCount(), 3);

    full.ReviveRevertBlockCo();
    EXPECT_FALSE(full.isGameOver);
    EXPECT_LE(full.tray.GetBottomBlockNum(), 5);
    lost.Check(full);

    Game won;
    Level &level = won.Start();
    // Each call takes one triple off, so the 27 goods are gone after nine calls, and the emptied
    // board is what ends the loop.
    while(!level.isGameOver)
        level.MagnetBlock(false);
    EXPECT_TRUE(level.IsWon());
    EXPECT_EQ(won.triples, 9);
}

TEST(Level, PutBackGoesWhereItCameFromAndEndsWithATriple)
{
    Game game(SmallMap(true));
    Level &level = game.Start();
    EXPECT_FALSE(level.RevertBlock());
    const std::size_t inBox = level.board.boxBlocks[0].size();
    // References are kept because a good that is put back has to be the same object, and for the
    // box also at its old index.
    Block &first = *level.board.boxBlocks[0][0], &front = *level.board.blocks[0][0];
    level.BlockClick(first);
    level.BlockClick(front);
    // Takes are undone in reverse order: front was tapped last and returns first, then the good of
    // the box.
    EXPECT_TRUE(level.RevertBlock());
    EXPECT_TRUE(level.CanLift(front));
    EXPECT_TRUE(level.RevertBlock());
    EXPECT_EQ(level.board.boxBlocks[0].size(), inBox);
    EXPECT_EQ(level.board.boxBlocks[0][0], &first);
    game.Check(level);

    level.MagnetBlock(false);
    EXPECT_FALSE(level.IsRevertUsable());
}

TEST(Level, FoilWearsOffWithEveryOtherTakeAndIsAFindUnderTheFinger)
{
    Game game;
    game.info.goldGoodNum = 1;
    Level &level = game.Start();
    ASSERT_EQ(level.board.goldBlocks.Size(), 1u);
    Block *const gold = level.board.goldBlocks.begin()->first;
    // Digs down to the foiled good by tapping whatever overlaps it in the front layer. The tray
    // may fill up on the way, so the level is revived and the digging goes on.
    while(level.board.GetBlockLevelIndex(*gold) > 0) // covers out of the front layer keep
    {
        for(Block *block : Goods(level.board.blocks[0]))
            if(IsRectCross(block->ract, gold->ract))
                level.BlockClick(*block, true);
        if(level.isGameOver)
            level.ReviveRevertBlockCo();
    }
    // The taps that uncovered the good may already have worn its foil off. Both outcomes are
    // accepted, but a foil still there must count as one find when tapped.
    if(level.board.goldBlocks.Contains(gold))
    {
        level.BlockClick(*gold);
        EXPECT_EQ(level.collectGoldCount, 1);
    }
    EXPECT_TRUE(level.board.goldBlocks.Empty());
}

TEST(Level, RandomHandsNeverLoseAGood)
{
    // The remainders mix the features: seed 15 has a box, three foiled goods and the first two
    // groups switched on. The loop stops at the first seed that fails.
    for(std::uint64_t seed = 1; seed <= 300 && !HasFailure(); ++seed)
    {
        Game game(SmallMap(seed % 2), seed);
        game.info.goldGoodNum = int(seed % 4);
        game.groups = {seed % 3 == 0, seed % 5 == 0, seed % 7 == 0};
        PlayAtRandom(game.Start(), game, seed);
    }
}
