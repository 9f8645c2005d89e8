#include "data/tables/DifficultyLevelConfig.h"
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
    EXPECT_GE(levels.size(), 168u);
    for(const auto &[index, levelInfo] : levels)
    {
        const MapData map = MapData_Json::LoadLogicMapDataByIndex(tables.files, index);
        for(const auto &[rule, text] : LevelCheckUtils::Check(map))
            ADD_FAILURE() << "map " << index << ": " << rule->name << ": " << text;
        EXPECT_NO_THROW(LevelCheckUtils::RequirePlayable(map, levelInfo, rules)) << index;
    }
    for(const auto &[day, row] : *tables.dailyLevelInfoDic)
        EXPECT_TRUE(levels.contains(row.mapDataIndex)) << "day " << day;
}

// Each with and without magnets, and under the rules of every test group.
TEST_F(Maps, EndWhateverIsTappedAndUsed)
{
    const char *const rounds = std::getenv("ROUNDS");
    for(const auto &[index, levelInfo] : levels)
        for(int round = 0; round < (rounds ? std::atoi(rounds) : 2); ++round)
        {
            const MapData map = Load(index);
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
            for(const auto *lists : {&level.board.blocks, &level.board.boxBlocks})
                for(const Goods &goods : *lists)
                    for(const Block *block : goods)
                        ++counts[block->blockId];
            for(const auto &[kind, count] : counts)
                ASSERT_TRUE(kind > 0 && count % 3 == 0) << "map " << index << " at difficulty " << id;
            EXPECT_EQ(level.regionLog.starts_with("区域0: 宽度"), !level.belt && !level.IsBottomLockMode()) << index;
        }
    }
}
