/*
 * Checks the validator that writes reports about all levels, and the tools that take over maps
 * from an editor. The fixture gives each test its own tables and an empty folder, where the
 * validator leaves its reports and where a test puts edited maps. A test changes the tables or
 * files first, runs the tool, and then searches the written text. The expected texts are parts of
 * the Chinese reports, so a new wording there has to be repeated here.
 */
#include "data/levels/MapData.h"
#include "data/tables/ConfigTables.h"
#include "data/tables/DailyLevelInfo.h"
#include "data/tables/DungeonLevelInfo.h"
#include "data/tables/EncryptUtils.h"
#include "data/tables/GoodModelInfo.h"
#include "data/tables/LevelInfo.h"
#include "data/tables/ModelCollectionInfo.h"
#include "data/tables/UnlockModesInfo.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "game/board/LevelCheckUtils.h"
#include "tests/support/TemporaryFolder.h"
#include "tests/support/TestMaps.h"
#include "tools/levels/EditedLevels.h"
#include "tools/levels/GoodsGeneration.h"
#include "tools/levels/LevelValidator.h"
#include "tools/levels/MapDataTools.h"
#include <gtest/gtest.h>

struct Validators : testing::Test
{
    void CheckAll()
    {
        validator.CheckModeNum();
        validator.CheckDailyModeNum(12);
        validator.CheckDungeonModeNum();
        validator.CheckCollectModeNum();
    }
    std::string Read(const char *name)
    {
        Bytes bytes;
        ReadFile(folder / name, bytes);
        return {bytes.begin(), bytes.end()};
    }
    void Write(const char *name, const std::string &text) { WriteFile(folder / name, text.data(), text.size()); }
    void ExpectIn(const char *report, const std::string &text) { EXPECT_NE(Read(report).find(text), std::string::npos) << text; }

    // Shelves on rows 0 and 16, and a box on row 3 beside them.
    static MapData Furniture()
    {
        // There are no goods yet; a test adds its own or lets a generator do it.
        MapData map({29, 40});
        for(const Rect &shelf : {Rect{0, 0, 9, 1}, Rect{0, 16, 9, 1}, Rect{20, 3, 6, 1}})
            map.AddBlock(0, {.ract = shelf, .type = LogicBlockType::ShelfBlock});
        map.AddBlock(1, {.ract = {20, 4, 6, 6}, .type = LogicBlockType::BoxBlock});
        return map;
    }

    // The order matters: the validator is constructed from the tables and the path of the folder,
    // so both have to exist before it.
    TemporaryFolder folder;
    ConfigTables tables{CONTENT_DIR};
    LevelValidator validator{tables, folder.path.string()};
};

TEST_F(Validators, PassWhatTheGameShips)
{
    CheckAll();
    EXPECT_EQ(validator.Findings(), 0) << "levels break a rule; `build/tools validate FOLDER` writes the reports that name them";
    // Counted from the shipped map itself, so that the expected line stays right when a designer
    // redraws map 1.
    const std::size_t goods = LevelCheckUtils::FindAllGoodsBlock(MapData_Json::LoadLogicMapDataByIndex(tables.files, 1)).size();
    EXPECT_TRUE(
        Read("关卡检查数据.txt").starts_with(Format("关卡表:LevelInfo1\n关卡文件:1\n第1关:   编辑器关卡号:1 共有{0}个快\n", goods)));
    EXPECT_TRUE(Read("每日关卡检查数据.txt").starts_with("2026年1月1日   编辑器关卡号:"));
}

TEST_F(Validators, NameWhatIsWrong)
{
    MapData map = Furniture();
    map.AddLevel();
    // The first stands on the shelf of row 0 and the second in the box. The third has nothing
    // beneath it, so the report names it by layer 2, row 9 and column 3.5.
    for(const Rect &goods : {Rect{0, 1, 3, 5}, Rect{21, 4, 3, 5}, Rect{3.5f, 9, 3, 5}})
        map.AddBlock(2, {.ract = goods});
    // Asks for width 9, of which the map has no goods; the reports then say that 2 are lacking.
    map.ChangeValue(9, 2);
    const std::string file = EncryptUtils::AESEncrypt(MapData_Json::ToMapData_Json(map));
    // This has to come before UseTestMaps, which keeps the present function and asks it for names
    // that it does not know. In the other order, the assignment would drop the test maps.
    tables.files.updated = [&](const std::string &name) { return name == "900" ? std::optional(file) : std::nullopt; };
    UseTestMaps(tables.files);
    tables.levelInfoDic.Change()[1].mapDataIndex = tables.dailyLevelInfoDic.Change()[1].mapDataIndex = 900;
    // No map has the number 901, so the report has to call its file lost and go on with the other
    // levels.
    tables.levelInfoDic.Change()[2].mapDataIndex = 901;
    tables.dungeonLevelInfoDic.Change()[1].mapDataIndex = 900;
    std::vector<int> &special = tables.dungeonLevelInfoDic.Change()[2].specialMode;
    const int repeated = special.at(1) = special.at(0);
    std::vector<int> &unlocked = tables.unlockModesInfoDic.Change().begin()->second.unlockModes;
    // The second entry becomes a copy of the first: {5, 8} would turn into {5, 5}. One change thus
    // causes two findings, 5 as repeated and 8 as impossible to unlock.
    const int lost = std::exchange(unlocked.at(1), unlocked.at(0));
    tables.goodModelInfoDic.Change()[7777].id = 7777;
    CheckAll();

    ExpectIn("关卡检查数据.txt",
             "关卡文件:900  第2层的第9行第3.5列的块悬空! 第16行第0列的木板上没有物品! 高度为:16的货架和下方货架间距不为8!\n"
             "第1关:   编辑器关卡号:900 共有3个快  宽度为9的块差2个\n关卡表:LevelInfo1\n关卡文件901丢失！\n关卡表");
    ExpectIn("每日关卡检查数据.txt", "1日   编辑器关卡号:900 共有3个快  宽度为9的块差2个\n");
    ExpectIn("副本关卡检查数据.txt", "  表中模型没有模型宽度为9的块！\n");
    ExpectIn("副本关卡检查数据.txt", Format("  模型ID:{0}重复使用！  模型宽度为", repeated));
    ExpectIn("收集物品检查数据.txt", Format("  模型ID:{0}重复使用！", unlocked[0]));
    ExpectIn("收集物品检查数据.txt", Format("  模型ID:{0}无法解锁！", lost));
    ExpectIn("收集物品检查数据.txt", "\n  模型ID:7777 方块收集配表中没有！\n");
}

TEST_F(Validators, AnUnplayableOrDamagedEditedMapLeavesTheRecipesMapInPlace)
{
    // This map is intact but has no goods, so it cannot be played; the second file cannot even be
    // read as a map.
    Write("1.txt", EncryptUtils::AESEncrypt(MapData_Json::ToMapData_Json(Furniture())));
    Write("2.txt", "damaged");
    std::map<std::string, Bytes> packed;
    EXPECT_GE(PackEditedLevels(folder.path.string(), packed).size(), 4u);
    EXPECT_TRUE(packed.empty());
}

TEST_F(Validators, AFileThatCannotBeConvertedIsLoggedAndTheOthersAreConverted)
{
    Write("1.txt", "{broken}");
    Write("2.txt", MapData_Json::ToFullText(Furniture()));
    // The watch has to exist before the conversion, to collect what is logged during it.
    const Log::Watch log;
    MapDataTools::Convert(folder.path.string(), true);
    EXPECT_TRUE(log.text.starts_with("转换失败：" + folder / "1.txt"));
    // The broken file comes first and keeps its text, so the success of file 2 shows that the
    // conversion went on after the failure.
    EXPECT_EQ(Read("1.txt"), "{broken}");
    EXPECT_TRUE(MapData_Json::IsShort(Read("2.txt")));
}

TEST_F(Validators, TheOlderGeneratorStacksLayersUntilNothingMoreFits)
{
    MapData map = Furniture();
    Random random;
    AutoGenerateMapOld(map, {.goods = {0, 15}, .kinds = {0, 2}, .boxGoods = 1}, random);
    std::vector<std::size_t> sizes;
    for(const LogicLevel &layer : map.logicMap)
        sizes.push_back(layer.blocks.size());
    // Three shelves and one box come first, then the goods: 2 + 6 + 7 = 15, all that were asked
    // for.
    EXPECT_EQ(sizes, (std::vector<std::size_t>{3, 1, 2, 6, 7}));

    // Without shelves no goods can be placed. Those of the first run have to disappear as well,
    // which leaves just the two layers of furniture.
    map.logicMap[0].blocks.clear();
    AutoGenerateMapOld(map, {.goods = {0, 15}}, random);
    EXPECT_EQ(map.logicMap.size(), 2u);
}
