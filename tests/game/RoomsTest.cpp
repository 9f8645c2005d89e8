/*
 * Checks that the furniture and materials named in the level tables exist in the goods bundle, and
 * that a sample of levels and dungeons each show a different room. The second test sets the
 * difficulty and the unlocked goods first, then starts a map, looks for its room in the scene and
 * saves a picture.
 */
#include "data/tables/DailyLevelInfo.h"
#include "data/tables/UnlockModesInfo.h"
#include "tests/game/MapScene.h"
#include <set>
#include <sstream>

using Rooms = MapScene;

// A wrong name would silently fall back to the first room's furniture.
TEST_F(Rooms, EveryLevelNamesFurnitureThatExists)
{
    const auto models = scene::Models::Load(CONTENT_DIR "/goods.bundle");
    const auto check = [&](const auto &table) {
        for(const auto &[id, row] : *table)
        {
            // A model name may be empty, but a material has to be found in every row.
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

// Leaves the pictures mechanic-room-*.png to look at. MAPS="84 91" draws these maps instead, as mechanic-map-*.png.
TEST_F(Rooms, EveryTenthLevelAndEveryDungeonHasItsOwn)
{
    rules.allModels = false;
    const auto unlockFor = [&](int level) { // with the kinds of a player whose levels adapt, as most do
        rules.SetDifficulty(tables, levels.at(level).DynamicDifficult);
        // The list is built anew for each level. A row counts only once its level is passed, so
        // one keyed 10 is not yet in force at level 10.
        rules.unlocked.clear();
        for(const auto &[passed, row] : *tables.unlockModesInfoDic)
            if(passed < level)
                rules.unlocked.insert(rules.unlocked.end(), row.unlockModes.begin(), row.unlockModes.end());
    };
    if(const char *const wanted = std::getenv("MAPS"))
    {
        std::istringstream maps(wanted);
        for(int map = 0; maps >> map;)
        {
            unlockFor(map);
            Start(map);
            // Adding 1000 gives numbers of equal length, so files sort by map: 84 becomes 1084.
            Save(Format("map-{0}", 1000 + map));
        }
        return;
    }
    std::set<std::string> seen;
    const auto visit = [&](int map) {
        const std::string room = levels.at(map).BgMode;
        Start(map);
        EXPECT_TRUE(seen.insert(room).second) << room;
        EXPECT_EQ(Seen(room).size(), 1u) << room;
        Save("room-" + std::to_string(100 + seen.size()) + "-" + room);
    };
    for(int level = 10; level <= 120; level += 10)
    {
        unlockFor(level);
        visit(level);
    }
    // Dungeons keep the goods unlocked for level 120, the last one visited above.
    rules.SetDifficulty(tables, -1);
    for(const int id : {6, 13, 27, 41, 59})
    {
        const DungeonLevelInfo &row = tables.dungeonLevelInfoDic[id];
        // levels holds one row per map, perhaps another level's, so the dungeon's own row must be
        // in place before its room is compared.
        levels.at(row.mapDataIndex) = CloneAs<GameInfo>(row);
        visit(row.mapDataIndex);
    }
}
