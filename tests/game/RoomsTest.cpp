#include "data/tables/DailyLevelInfo.h"
#include "data/tables/UnlockModesInfo.h"
#include "tests/game/MapScene.h"
#include <set>

using Rooms = MapScene;

// A wrong name would silently fall back to the first room's furniture.
TEST_F(Rooms, EveryLevelNamesFurnitureThatExists)
{
    const auto models = scene::Models::Load(CONTENT_DIR "/goods.bundle");
    const auto check = [&](const auto &table) {
        for(const auto &[id, row] : *table)
        {
            for(const std::string &model : {row.BgMode, row.dropShelfName, row.BoxMode})
                EXPECT_TRUE(model.empty() || models->Find(model)) << id << ": " << model;
            for(const std::string &material : {row.shelfMaterial, row.shelfLineMaterial})
                EXPECT_TRUE(models->FindMaterial(material)) << id << ": " << material;
        }
    };
    check(tables.levelInfoDic);
    check(tables.dailyLevelInfoDic);
    check(tables.dungeonLevelInfoDic);
    check(tables.InstanceLevelDic);
}

// Leaves the pictures mechanic-room-*.png to look at.
TEST_F(Rooms, EveryTenthLevelAndEveryDungeonHasItsOwn)
{
    std::set<std::string> seen;
    const auto visit = [&](int map) {
        const std::string room = levels.at(map).BgMode;
        Start(map);
        EXPECT_TRUE(seen.insert(room).second) << room;
        EXPECT_EQ(Seen(room).size(), 1u) << room;
        Save("room-" + std::to_string(100 + seen.size()) + "-" + room);
    };
    rules.allModels = false;
    for(int level = 10; level <= 120; level += 10)
    {
        rules.unlocked.clear();
        for(const auto &[passed, row] : *tables.unlockModesInfoDic)
            if(passed < level)
                rules.unlocked.insert(rules.unlocked.end(), row.unlockModes.begin(), row.unlockModes.end());
        visit(level);
    }
    for(const int id : {6, 13, 27, 41, 59})
    {
        const DungeonLevelInfo &row = tables.dungeonLevelInfoDic[id];
        levels.at(row.mapDataIndex) = CloneAs<GameInfo>(row);
        visit(row.mapDataIndex);
    }
}
