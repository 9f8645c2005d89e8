/*
 * Runs over the real tables and maps to find data that breaks the rules of the game. The maps are
 * checked as they stand, then for the subjects of their lessons, by random play, and for whole
 * triples at each difficulty. Levels are built without a picture, either with a plain listener or
 * with Accounts that follow the play.
 */
#include "data/tables/DifficultyLevelConfig.h"
#include "data/tables/GameConfigInfo.h"
#include "game/board/LevelCheckUtils.h"
#include "tests/game/Accounts.h"
#include "tests/game/RealMaps.h"

namespace
{
struct Maps : testing::Test, RealMaps
{
};
}

TEST_F(Maps, KeepAllRules)
{
    // Without a lower bound, an empty table would pass, because the loop would have nothing to
    // check.
    EXPECT_GE(levels.size(), 168u);
    for(const auto &[index, levelInfo] : levels)
    {
        const MapData map = MapData_Json::LoadLogicMapDataByIndex(tables.files, index);
        // Broken rules are added as failures that do not stop the test, so one run lists them for
        // all maps.
        for(const auto &[rule, text] : LevelCheckUtils::Check(map))
            ADD_FAILURE() << "map " << index << ": " << rule->name << ": " << text;
        EXPECT_NO_THROW(LevelCheckUtils::RequirePlayable(map, levelInfo, rules)) << index;
    }
    for(const auto &[day, row] : *tables.dailyLevelInfoDic)
        EXPECT_TRUE(levels.contains(row.mapDataIndex)) << "day " << day;
}

// The lessons of the main road belong to fixed levels. One whose map lacks its subject would never be given.
TEST_F(Maps, HaveWhatTheirLevelExplains)
{
    // Each row ties a FieldName of the config table to a test of the built level.
    const struct
    {
        const char *field, *subject;
        bool (*isThere)(const Level &level);
    } lessons[] = {{"BoxGuideLevel", "boxes", [](const Level &level) { return !level.board.boxs.empty(); }},
                   {"LinkBlockLevel", "tied shelves", [](const Level &level) { return level.functions->IsLinkBoardMode(); }},
                   {"IceBlockLevel", "ice", [](const Level &level) { return level.board.IsIceBlockMode(); }},
                   {"LockBoardGuideLevel", "locked shelves", [](const Level &level) { return level.functions->IsLockBoardMode(); }}};
    LevelListener nobody;
    Random random;
    int checked = 0;
    for(const auto &[id, row] : *tables.gameConfigInfoDic)
        for(const auto &[field, subject, isThere] : lessons)
            if(row.FieldName == field)
            {
                const int number = row.LevelNum;
                EXPECT_TRUE(isThere(Level(Load(number), levels.at(number), rules, {}, random, nobody)))
                    << "level " << number << " explains " << subject << ", but its map has none";
                ++checked;
            }
    // A renamed or missing row would otherwise be skipped in silence; a repeated one would make
    // the count five.
    EXPECT_EQ(checked, 4);
}

// Each with and without magnets, and under the rules of every test group.
TEST_F(Maps, EndWhateverIsTappedAndUsed)
{
    // ROUNDS sets the number of rounds per map. The default of 2 gives one round without magnets
    // and one with; text that is no number counts as 0 and plays nothing.
    const char *const rounds = std::getenv("ROUNDS");
    for(const auto &[index, levelInfo] : levels)
        for(int round = 0; round < (rounds ? std::atoi(rounds) : 2); ++round)
        {
            const MapData map = Load(index);
            // Map 58 gets seed 58 in round 0 and 1058 in round 1.
            const std::uint64_t seed = std::uint64_t(index + 1000 * round);
            Accounts accounts;
            accounts.Open(map);
            Random random(seed);
            rules.magnets = round % 2 ? 3 : 0;
            Level level(map, levelInfo, rules, {random.Chance(0.5f), random.Chance(0.5f), random.Chance(0.5f)}, random, accounts);
            PlayAtRandom(level, accounts, seed);
            ASSERT_FALSE(HasFailure()) << "map " << index;
        }
}

TEST_F(Maps, AreDealtInWholeTriplesAtEveryDifficulty)
{
    LevelListener nobody;
    Random random;
    for(const auto &[id, difficulty] : *tables.DifficultyLevelConfigDic)
    {
        ASSERT_TRUE(rules.SetDifficulty(tables, id));
        for(int index = 11; index <= 120; ++index)
        {
            const Level level(Load(index), levels.at(index), rules, {}, random, nobody);
            std::map<int, int> counts;
            // Goods in boxes belong to the same triples, so both lists go into one count.
            for(const auto *lists : {&level.board.blocks, &level.board.boxBlocks})
                for(const Goods &goods : *lists)
                    for(const Block *block : goods)
                        ++counts[block->blockId];
            for(const auto &[kind, count] : counts)
                ASSERT_TRUE(kind > 0 && count % 3 == 0) << "map " << index << " at difficulty " << id;
            // Comparing the two conditions checks both ways: the log opens with region 0 when
            // there is neither belt nor tray lock, and must not when there is one.
            EXPECT_EQ(level.regionLog.starts_with("区域0: 宽度"), !level.belt && !level.IsBottomLockMode()) << index;
        }
    }
}
