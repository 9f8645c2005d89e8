/*
 * Publishes a folder of changed tables, maps and bundles through the test server, then takes a new
 * player through levels 1 to 6 to see what of it reaches the game. Changed, Map and Goods start
 * from the content of this build and alter a few entries, Publish writes the results in the layout
 * of an update, and the fixture hands Publish to ServerPlayTest. Some published entries are
 * broken, so the test also shows what the game falls back to. After level 4 the updates folder is
 * deleted, and the later starts must play from the build alone.
 */
#include "activities/album/CollectionData.h"
#include "data/config/ConfigManager.h"
#include "data/levels/MapData.h"
#include "data/tables/BGCollectionInfo.h"
#include "data/tables/ConfigFiles.h"
#include "data/tables/EncryptUtils.h"
#include "data/tables/GoodModelInfo.h"
#include "data/tables/LevelInfo.h"
#include "data/tables/Record.h"
#include "data/tables/StoredTable.h"
#include "data/tables/UnlockModesInfo.h"
#include "engine/assets/Bundle.h"
#include "engine/assets/Records.h"
#include "engine/scene/Data.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GoodModels.h"
#include "net/protocol/UpdateArchive.h"
#include "tests/support/ServerPlayTest.h"

namespace
{
// newMap names the published map's table and is also the mapDataIndex of level 2, so both uses
// must keep the same number.
constexpr int newGood = 999, newPlace = 99, newMap = 9001;

// A table of this build with a few changes, as it is published.
template <class Row>
std::string Changed(ConfigFiles &files, const std::string &name, const std::function<void(std::map<int, Row> &)> &change)
{
    std::map<int, Row> rows;
    files.Read("Jsons", name, [&](const std::string &text) {
        Row row;
        StoredTable::Read(text, InfoOf<Row>(), &row, [&] {
            const int id = row.id;
            // The id is copied beforehand because an assignment evaluates its right side first,
            // and the exchange empties the row. Emptying it keeps values of one row from staying
            // in the next.
            rows[id] = std::exchange(row, {});
        });
    });
    change(rows);
    std::vector<std::shared_ptr<void>> list;
    for(const auto &[id, row] : rows)
        list.push_back(std::make_shared<Row>(row));
    return EncryptUtils::AESEncrypt(StoredTable::Write(InfoOf<Row>(), list));
}

std::string Map(ConfigFiles &files, int number, bool complete)
{
    MapData map = MapData_Json::LoadLogicMapDataByIndex(files, number);
    // Only one block goes and the text stays well formed, so neither decrypting nor parsing can
    // reveal the loss; the goods themselves have to be looked at.
    if(!complete)
        map.logicMap.back().blocks.pop_back();
    return EncryptUtils::AESEncrypt(MapData_Json::ToMapData_Json(map));
}

// An assertion that fails here leaves only this function, so Publish goes on with its next file.
void Write(const std::string &file, const auto &bytes) { ASSERT_TRUE(WriteFile(file, bytes.data(), bytes.size())); }

// The goods of this build and one more.
Bytes Goods()
{
    const auto bundle = Bundle::Load(CONTENT_DIR "/goods.bundle");
    std::map<std::string, Bytes> files = bundle->Files();
    scene::ModelsData models;
    // EXPECT rather than ASSERT, because a fatal assertion cannot return from a function that has
    // a result.
    EXPECT_TRUE(records::Read(files["models"], scene::modelsVersion, models));
    models.models.push_back(*std::ranges::find(models.models, "milk_carton", [](const auto &model) { return model.node.name; }));
    // Has to equal the modeName that Publish gives to the new row, as the name connects the good
    // with its model.
    models.models.back().node.name = "new_good";
    files["models"] = records::Write(scene::modelsVersion, models);
    return Bundle::Pack(files);
}

// A new good, which the first levels want, a new place and a new level. Map 3 lacks a good, the row of level 4 names a map that does not
// exist, and level 2 unlocks a place that does not exist either.
void Publish(const std::string &folder)
{
    ConfigFiles files(CONTENT_DIR);
    std::map<std::string, std::string> tables;
    tables["GoodModelInfo_Json"] = Changed<GoodModelInfo>(files, "GoodModelInfo_Json", [](auto &rows) {
        rows[newGood] = rows.begin()->second;
        rows[newGood].id = newGood;
        rows[newGood].modeName = "new_good";
    });
    tables["UnlockModesInfo_Json"] = Changed<UnlockModesInfo>(files, "UnlockModesInfo_Json", [](auto &rows) {
        rows[0].unlockModes.push_back(newGood);
        // Rows 1 and 2 are replaced whole, so their other fields fall back to defaults, while row
        // 0 keeps its goods and gains one.
        rows[1] = {.id = 1, .unlockBG = newPlace};
        rows[2] = {.id = 2, .unlockBG = 12345};
    });
    tables["BGCollectionInfo_Json"] = Changed<BGCollectionInfo>(files, "BGCollectionInfo_Json", [](auto &rows) {
        rows[newPlace] = rows[1];
        rows[newPlace].id = newPlace;
        rows[newPlace].bgName = "Home_New";
    });
    tables["LevelInfo(ASS)_Json"] = Changed<LevelInfo>(files, "LevelInfo(ASS)_Json", [](auto &rows) {
        for(const int level : {1, 2, 3})
            rows[level].specialMode.insert(rows[level].specialMode.begin(), newGood);
        rows[2].mapDataIndex = newMap;
        rows[4].mapDataIndex = 54321;
    });
    // A map's table is named by its bare number: a copy of map 5 goes out as "9001", and the
    // incomplete map takes the name "3" that the build uses too.
    tables[ToText(newMap)] = Map(files, 5, true);
    tables["3"] = Map(files, 3, false);

    std::filesystem::create_directories(folder + "/bundles");
    Write(folder + "/version", std::string("1"));
    Write(folder + "/tables.tar.gz", WriteUpdateArchive(tables));
    Write(folder + "/bundles/goods.bundle", Goods());
    // The new place is the shop's own file under another name, which must match the bgName of row
    // 99.
    const auto home = Bundle::Load(CONTENT_DIR "/home_cornershop.bundle");
    Write(folder + "/bundles/home_new.bundle", Bundle::Pack({{"Home_New", *home->Find("Home_CornerShop")}}));
}

struct ContentUpdate : ServerPlayTest
{
    ContentUpdate() : ServerPlayTest({.updates = Publish}) {}

    // Looks at the level that is open now, so it may be called only between entering a level and
    // coming home.
    bool Deals(const std::string &good)
    {
        const auto &names = Levels().GetLevel()->board.modeNames;
        return std::ranges::any_of(names, [&](const auto &entry) { return entry.second == good; });
    }
    void PlayOn(int level)
    {
        ASSERT_EQ(GameEntry::DataManager().LevelData.levelIndex, level);
        player.EnterNextLevel();
        ASSERT_EQ(Levels().GetPlayLevelIndex(), level);
    }
};
}

// Tables and goods arrive before the first level opens.
TEST_F(ContentUpdate, IsPlayedFromTheVeryFirstStart)
{
    ASSERT_FALSE(game.Start()) << "the first level opens by itself";
    ASSERT_TRUE(WaitFor([this] { return Levels().CanPropClick(); }, 30));
    EXPECT_TRUE(GameEntry::GoodModels().FindGood(newGood));
    Win();
    // Stops at the window of the unlocked place, so that its button can be pressed here and the
    // choice of place 99 be checked.
    ReturnHome(UISortingOrder::CollectUnLockUI_UIView);
    Press(UISortingOrder::CollectUnLockUI_UIView, "OKBtn");
    ReturnHome();
    EXPECT_EQ(GameEntry::DataManager().Get<::CollectionData>().GetSelectBGID(), newPlace);

    ASSERT_TRUE(Restart());
    PlayOn(2);
    EXPECT_EQ(Levels().GetMapDataIndex(), newMap);
    EXPECT_TRUE(Deals("new_good"));
    ClearLevel();
    ReturnHome();
    PlayOn(3); // the map of this build
    ClearLevel();
    ReturnHome();
    PlayOn(4); // the level before it
    EXPECT_EQ(Levels().GetMapDataIndex(), 3);
    ClearLevel();
    ReturnHome();
    EXPECT_EQ(GameEntry::DataManager().LevelData.levelIndex, 5);

    std::filesystem::remove_all(serverFolder / "updates"); // all of it is taken back, also the place that the player has chosen
    // Each level gets its own start, so the return to the build's maps has to hold beyond the
    // first start without updates.
    for(const int level : {5, 6})
    {
        ASSERT_TRUE(Restart());
        PlayOn(level);
        EXPECT_EQ(Levels().GetMapDataIndex(), level);
        EXPECT_FALSE(Deals("new_good"));
        ClearLevel();
        ReturnHome();
    }
}
