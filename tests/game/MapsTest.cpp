#include "data/tables/ConfigTables.h"
#include "data/tables/DailyLevelInfo.h"
#include "data/tables/DungeonLevelInfo.h"
#include "data/tables/GameInfo.h"
#include "data/tables/GoodModelInfo.h"
#include "data/tables/InstanceLevel.h"
#include "data/tables/Record.h"
#include "data/tables/UnlockModesInfo.h"
#include "game/board/LevelRules.h"
#include "game/play/GoodsSelection.h"
#include "tests/game/Accounts.h"
#include <map>

// The levels of the game as they are packed.
namespace
{
struct Maps : testing::Test
{
    Maps()
    {
        for(const auto &[id, model] : *tables.goodModelInfoDic)
            rules.models.push_back(&model);
        rules.allModels = true;
        Add(tables.levelInfoDic);
        Add(tables.dungeonLevelInfoDic);
        Add(tables.InstanceLevelDic);
    }
    template <class Row> void Add(const ConfigTable<Row> &table)
    {
        for(const auto &[id, row] : *table)
            levels.emplace(row.mapDataIndex, CloneAs<GameInfo>(row));
    }

    ConfigTables tables{CONTENT_DIR};
    DealingRules rules;
    std::map<int, GameInfo> levels; // the first one of each map
};
}

TEST_F(Maps, KeepAllRules)
{
    EXPECT_GE(levels.size(), 168u);
    for(const auto &[index, levelInfo] : levels)
    {
        const MapData map = MapData_Json::Load(tables.files, index);
        for(const auto &[rule, text] : LevelRules::Check(map))
            ADD_FAILURE() << "map " << index << ": " << rule->name << ": " << text;
        EXPECT_NO_THROW(LevelRules::RequirePlayable(map, levelInfo, rules)) << index;
    }
    for(const auto &[day, row] : *tables.dailyLevelInfoDic)
        EXPECT_TRUE(levels.contains(row.mapDataIndex)) << "day " << day;
}

TEST_F(Maps, EndWhateverIsTappedAndUsed)
{
    for(const auto &[index, levelInfo] : levels)
    {
        const MapData map = MapData_Json::Load(tables.files, index);
        Accounts accounts;
        for(std::size_t i = 2; i < map.logicMap.size(); ++i)
            accounts.total += int(map.logicMap[i].blocks.size());
        Random random(index);
        rules.magnets = index % 3 ? 0 : 3;
        Level level(map, levelInfo, rules, {}, random, accounts);
        PlayAtRandom(level, accounts, index);
        ASSERT_FALSE(HasFailure()) << "map " << index;
    }
}

// The first levels are there to be won.
TEST_F(Maps, OfBeginnersAreWonByAnybody)
{
    LevelListener nobody;
    for(int index = 1; index <= 10; ++index)
    {
        const MapData map = MapData_Json::Load(tables.files, index);
        rules.isFirstLevel = index == 1;
        int won = 0;
        for(int seed = 0; seed < 100; ++seed)
        {
            Random random(seed);
            Level level(map, levels.at(index), rules, {}, random, nobody);
            while(!level.isGameOver)
                level.BlockClick(*GoodsSelection(level, random).GetBlockByPriority());
            won += level.IsWon();
        }
        EXPECT_GE(won, 95) << "level " << index;
    }
}
