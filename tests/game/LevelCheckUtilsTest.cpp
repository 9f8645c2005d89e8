/*
 * Checks the rules that a level has to meet before it is played, the conversion between maps and
 * editor layouts, and a dictionary with sorted keys. The rule cases start from one sound map,
 * spoil it and compare the names of the reported rules, so that map must stay free of findings
 * itself. It also goes through the conversion and back, and must return unchanged apart from the
 * order of its shelves.
 */
#include "game/board/LevelCheckUtils.h"
#include "data/levels/MapData.h"
#include "data/tables/GameInfo.h"
#include "data/tables/GoodModelInfo.h"
#include "engine/base/Random.h"
#include "game/board/LevelConverter.h"
#include "game/board/SortedKeyMultiDictionary.h"
#include "game/play/Level.h"
#include "game/play/LevelListener.h"
#include <functional>
#include <gtest/gtest.h>

// Adds a shelf together with its entries in the three lists that run parallel to the blocks of
// layer 0. Leaving one out would shift angles, axes or functions onto the wrong shelf.
static void AddBoard(MapData &map, Rect ract, LogicBlockType type, ShelfFunctionRecord function = {})
{
    map.AddBlock(0, {.ract = ract, .type = type});
    map.boardAngles.push_back(0);
    map.boardAxis.push_back(0);
    map.shelfFunctionRecords.push_back(function);
}

// A falling shelf over another one on the left, a fixed shelf and one with a box on the right, three goods on each; two layers.
static MapData SoundMap()
{
    MapData map({29, 40});
    map.overScreenRow = 8;
    map.logicMap.resize(4);
    AddBoard(map, {0, 0, 9, 1}, LogicBlockType::DropShelfBlock);
    AddBoard(map, {0, 8, 9, 1}, LogicBlockType::DropShelfBlock, {ShelfFunctionType::LockShelf, 2});
    AddBoard(map, {10, 0, 9, 1}, LogicBlockType::ShelfBlock);
    AddBoard(map, {20, 0, 6, 1}, LogicBlockType::ShelfBlock);
    map.AddBlock(1, {.ract = {20, 1, 6, 6}, .type = LogicBlockType::BoxBlock});
    for(int i = 0; i < 3; ++i)
    {
        map.logicMap[3].blocks.push_back({.ract = {float(3 * i), 1, 3, 5}});
        map.logicMap[3].blocks.push_back({.ract = {float(3 * i), 9, 3, 5}});
        map.logicMap[2].blocks.push_back({.ract = {float(10 + 3 * i), 1, 3, 5}});
    }
    map.logicMap[3].blocks.push_back({.ract = {20, 1, 4, 5}});
    map.logicMap[2].blocks.push_back({.ract = {20, 1, 4, 5}});
    map.logicMap[2].blocks.push_back({.ract = {12, 9, 4, 5}});
    AddBoard(map, {10, 8, 9, 1}, LogicBlockType::ShelfBlock);
    // The map holds nine goods 3 wide, enough for two kinds, and three goods 4 wide, enough for
    // one. Asking for two kinds of the latter is what breaks ThreeOfEachKind below.
    map.ChangeValue(3, 2);
    map.ChangeValue(4, 1);
    return map;
}

static std::string Names(const std::vector<LevelFinding> &findings)
{
    std::string names;
    // A rule is named once per finding, in the order reported, so three goods that break the same
    // rule give its name three times.
    for(const auto &[rule, text] : findings)
        names += (names.empty() ? "" : " ") + std::string(rule->name);
    return names;
}

TEST(LevelCheckUtils, EachIsNamedWhenItIsBroken)
{
    EXPECT_EQ(Names(LevelCheckUtils::Check(SoundMap())), "");
    const auto front = [](MapData &map) -> std::vector<LogicBlock> & { return map.logicMap[3].blocks; };
    const struct
    {
        std::string names;
        std::function<void(MapData &)> spoil;
    } cases[] = {
        {"HasContainers HasGoods",
         [](MapData &map) {
             map = MapData({29, 40});
         }},
        {"GoodsInThrees", [&](MapData &map) { front(map).erase(front(map).begin()); }},
        {"ThreeOfEachKind", [](MapData &map) { map.ChangeValue(4, 2); }},
        {"ContainerOnMap ContainerInUse",
         [](MapData &map) {
             // The shelf runs from 24 to 30 on a map 29 wide and carries no goods, hence two
             // findings.
             AddBoard(map, {24, 16, 6, 1}, LogicBlockType::ShelfBlock);
         }},
        {"DropShelfOnGround GoodsInContainer GoodsInContainer GoodsInContainer ContainerInUse",
         [](MapData &map) { map.logicMap[0].blocks[0].ract.y = 16; }},
        {"GoodsOnMap GoodsInContainer", [&](MapData &map) { front(map)[0].ract.x = 28; }},
        {"GroupsAreKinds GroupInThrees", [&](MapData &map) { front(map).back().fixedGroupId = 1, map.ChangeValue(4, 0); }},
        {"LockCount", [](MapData &map) { map.shelfFunctionRecords[1].shelfFunctionNum = 0; }},
        {"BombCount BombNumber", [&](MapData &map) { front(map)[0].blockFunctionType = BlockFunctionType::BombBlock; }},
        {"PlainGoodsInBox",
         [&](MapData &map) { front(map).back().blockFunctionType = BlockFunctionType::BombBlock, front(map).back().blockFunctionNum = 9; }},
        {"GoodsApart", [&](MapData &map) { front(map)[0].ract = front(map)[2].ract; }},
        {"RoomAboveScreen", [](MapData &map) { map.overScreenRow = 0; }},
        {"FunctionInSight",
         [](MapData &map) {
             // This shelf has goods in layer 2 but none in the front layer 3, unlike the shelf
             // that is locked in the sound map.
             map.shelfFunctionRecords[2] = {ShelfFunctionType::LockShelf, 1};
         }},
        {"", // the locked shelf is less deep than another
         [](MapData &map) {
             // The new layer 4 puts goods on the open shelf alone, so those of the locked shelf
             // are no longer in the map's front layer. That must not count as a fault.
             map.AddLevel();
             for(int i = 0; i < 3; ++i)
                 map.logicMap[4].blocks.push_back({.ract = {float(10 + 3 * i), 1, 3, 5}});
         }},
        {"ContainerOnMap GoodsOnMap GoodsOnMap ContainerInUse BoxOnShelf", [](MapData &map) { map.logicMap[1].blocks[0].ract.y = 0; }},
        {"LocksCanOpen", [](MapData &map) { map.shelfFunctionRecords[1].shelfFunctionNum = 4; }},
        {"SomethingToTake",
         [&](MapData &map) {
             for(LogicBlock &good : front(map))
                 good.blockFunctionType = BlockFunctionType::IceBlock;
         }},
    };
    for(const auto &[names, spoil] : cases)
    {
        // A fresh map for each case keeps the damage of one out of the next.
        MapData map = SoundMap();
        spoil(map);
        EXPECT_EQ(Names(LevelCheckUtils::Check(map)), names);
    }
}

TEST(LevelCheckUtils, FallingShelvesStandEightRowsApart)
{
    const auto findings = [](std::vector<int> rows) {
        EditLevelInfo level{.mapWidth = 60, .mapHeight = 82};
        // The layout counts in half steps of the map: row 7 becomes y 14, and a height of 16 spans
        // the eight rows that a falling shelf needs.
        for(const int row : rows)
            level.containerInfos.push_back({.x = 0, .y = 2 * row, .width = 20, .height = 16, .type = ContainerCell::DropShelf});
        std::string texts;
        // Warnings are left out of the text. These layouts have no goods at all, which is reported
        // each time and therefore leads the expected texts.
        for(const auto &[rule, text] : LevelCheckUtils::CheckLayout(level))
            if(rule->weight != LevelRule::Warning)
                texts += text + "\n";
        return texts;
    };
    const std::string noGoods = "There are no goods\n";
    EXPECT_EQ(findings({0, 8}), noGoods);
    EXPECT_EQ(findings({0, 7}), noGoods + "The falling shelf in row 7 must be 8 rows above the next one\n");
    EXPECT_EQ(findings({2}), noGoods + "The lowest falling shelf must stand on the ground\n");
}

TEST(LevelCheckUtils, StickyGoodsStandTogetherAndChainsLeaveOneFree)
{
    const auto check = [](std::vector<int> attachments) {
        EditLevelInfo level{.mapWidth = 60, .mapHeight = 82};
        level.containerInfos.push_back({.x = 0, .y = 0, .width = 60, .height = 16, .type = ContainerCell::Shelf});
        // A good 6 wide starts where the one before it ends (1, 7, 13, 19), so goods that follow
        // one another in the list touch, and the 0 in the first case makes a real gap.
        for(int i = 0; i < int(attachments.size()); ++i)
            level.goodsInfos.push_back({.x = 1 + 6 * i, .y = 1, .width = 6, .height = 10, .type = 1, .attachment = attachments[i]});
        return Names(LevelCheckUtils::CheckLayout(level));
    };
    EXPECT_EQ(check({3, 3, 0, 3}), "StickyTogether StickyTogether StickyTogether") << "each of the three tells of the gap";
    EXPECT_EQ(check({3, 3, 3, 0}), "");
    EXPECT_EQ(check({4, 4}), "ChainsLeaveOne ChainsLeaveOne");
    EXPECT_EQ(check({4, 0}), "");
}

TEST(LevelCheckUtils, AFaultyLevelIsRefusedBeforeItIsPlayed)
{
    const GoodModelInfo model{.id = 1, .modeName = "duck", .modeSeries = 1, .modeHeight = 4, .modeWidth = 4};
    DealingRules rules;
    // The one model is 4 wide, which suits the goods in the box, while the two kinds 3 wide find
    // none. The list holds a pointer, so the model has to outlive the rules.
    rules.models = {&model};
    GameInfo levelInfo;
    levelInfo.mapDataIndex = 12;
    LevelListener nobody;
    Random random;
    try
    {
        const Level level(SoundMap(), levelInfo, rules, {}, random, nobody);
        FAIL();
    }
    catch(const std::exception &error)
    {
        EXPECT_STREQ(error.what(), "level file 12: ModelForEachKind: 2 kinds of goods 3 wide are asked for, there are 0");
    }
}

TEST(LevelConverter, WidensContainersAndPutsBoxesOverTheirShelves)
{
    MapData map({29, 40});
    map.AddLevel();
    AddBoard(map, {4, 10, 6, 1}, LogicBlockType::ShelfBlock, {ShelfFunctionType::CurtainShelf, 1});
    map.AddBlock(2, {.ract = {5, 11, 3, 2}});
    const EditLevelInfo plain = *LevelConverter::ConvertToLevelInfo(map);
    ASSERT_EQ(plain.containerInfos.size(), 1u);
    const ContainerCell &shelf = plain.containerInfos[0];
    // Places and sizes double and the width gains 2 more: a shelf 6 wide at (4, 10) becomes 14
    // wide at (8, 20). The good at (5, 11) goes to 2 * 5 + 1 = 11 and 2 * 11 - 1 = 21, one step
    // above the shelf's own y.
    EXPECT_EQ(std::tuple(shelf.x, shelf.y, shelf.width, shelf.height, shelf.type), std::tuple(8, 20, 14, 16, 1));
    const GoodsCell &good = plain.goodsInfos[0];
    EXPECT_EQ(std::tuple(good.x, good.y, good.width, good.height), std::tuple(11, 21, 6, 4));
    EXPECT_TRUE(shelf.CanPutGoods(good.x, good.y, good.width, good.height));

    // The box takes the place of the shelf under it: one container is left, at the shelf's y of
    // 20, and its height of 14 covers the 6 rows of the box and the 1 of the shelf.
    map.AddBlock(1, {.ract = {4, 11, 6, 6}, .type = LogicBlockType::BoxBlock});
    const EditLevelInfo boxed = *LevelConverter::ConvertToLevelInfo(map);
    ASSERT_EQ(boxed.containerInfos.size(), 1u);
    const ContainerCell &box = boxed.containerInfos[0];
    EXPECT_EQ(std::tuple(box.x, box.y, box.width, box.height, box.type, box.attachment), std::tuple(8, 20, 14, 14, 2, 3));
    EXPECT_EQ(std::tuple(box.unitX, box.unitY, box.unitWidth, box.unitHeight), std::tuple(8, 20, 14, 4));
}

TEST(LevelConverter, GivesTheSameMapBack)
{
    const MapData map = SoundMap();
    MapData back = LevelConverter::ConvertToMapData(*LevelConverter::ConvertToLevelInfo(map));
    EXPECT_EQ(back.mapSize, map.mapSize);
    EXPECT_EQ(back.overScreenRow, map.overScreenRow);
    EXPECT_EQ(back.logicMap[1], map.logicMap[1]);
    EXPECT_EQ(back.logicMap[2], map.logicMap[2]);
    EXPECT_EQ(back.logicMap[3], map.logicMap[3]);
    // The way back gives the shelves in the order 3, 0, 1, 2, 4. Turning the first four by one
    // restores 0 to 4.
    std::rotate(back.logicMap[0].blocks.begin(), back.logicMap[0].blocks.begin() + 1,
                back.logicMap[0].blocks.begin() + 4); // under a box: first
    EXPECT_EQ(back.logicMap[0], map.logicMap[0]);
}

TEST(SortedKeyMultiDictionary, KeysHavePlacesInAscendingOrder)
{
    SortedKeyMultiDictionary<int, char> map;
    map.Add(5, 'a');
    map.Add(3, 'b');
    map.Add(5, 'c');
    EXPECT_EQ(std::pair(map.Count(), map.TotalCount()), std::pair(2, 3));
    EXPECT_EQ(map[5], (std::vector{'a', 'c'}));
    // An index outside the range gives the key 0 and no error, so 0 alone does not tell whether a
    // key is there.
    EXPECT_EQ(std::tuple(map.KeyOfIndex(0), map.KeyOfIndex(1), map.KeyOfIndex(2), map.KeyOfIndex(-1)), std::tuple(3, 5, 0, 0));
    // With the keys 3 and 5, IndexOfMinKey finds the last key not above its argument: 4 gives
    // index 0 and 2 gives -1. IndexOfMaxKey looks upwards, so 4 gives index 1 and 6 gives -1.
    EXPECT_EQ(std::tuple(map.IndexOfMinKey(4), map.IndexOfMinKey(5), map.IndexOfMinKey(2)), std::tuple(0, 1, -1));
    EXPECT_EQ(std::tuple(map.IndexOfMaxKey(4), map.IndexOfMaxKey(6), map.IndexOfKey(4)), std::tuple(1, -1, -1));
    EXPECT_TRUE(map.Remove(5, 'a'));
    EXPECT_FALSE(map.Remove(5, 'a'));
    // Taking the last value under a key must remove the key too.
    EXPECT_TRUE(map.Remove(5, 'c'));
    EXPECT_FALSE(map.Contains(5));
}
