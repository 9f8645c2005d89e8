/*
 * Writes a level map as text and reads it back, in a short and a full form, then checks how
 * damaged and older texts are treated and what the map finds under a rectangle or a point. All
 * tests start from SampleMap. Two of them cut or replace pieces of its text, so a change to the
 * sample also changes the pieces to look for and the reasons expected.
 */
#include "data/levels/MapData.h"
#include "data/tables/ConfigFiles.h"
#include "data/tables/EncryptUtils.h"
#include "engine/base/Log.h"
#include <gtest/gtest.h>

static LogicBlock Make(LogicBlockType type, Rect ract) { return {.ract = ract, .type = type}; }

static MapData SampleMap()
{
    MapData map({29, 25});
    map.overScreenRow = 5;
    // A new map has two layers, boards and boxes. The third, number 2, has to be added before
    // goods can go there.
    map.AddLevel();
    // All three blocks name layer 2, but the type decides: the shelf ends up in layer 0 and the
    // box in layer 1. A rectangle is given as x, y, width and height.
    map.AddBlock(2, Make(LogicBlockType::ShelfBlock, {0, 0, 29, 1}));
    map.AddBlock(2, Make(LogicBlockType::BoxBlock, {3, 1, 7, 4}));
    map.AddBlock(2, {.ract = {10, 1, 3, 6}, .blockFunctionType = BlockFunctionType::BombBlock, .blockFunctionNum = 9, .fixedGroupId = 2});
    // These lists hold one entry for each board, and there is one board.
    map.boardAngles = {4};
    map.boardAxis = {1};
    map.shelfFunctionRecords = {{ShelfFunctionType::LockShelf, 2}};
    // Five of width 3 and one of width 4; the text keeps them as two lists, [3,4] and [5,1].
    map.ChangeValue(3, 5);
    map.ChangeValue(4, 1);
    return map;
}

static void ExpectSame(const MapData &a, const MapData &b)
{
    EXPECT_EQ(a.mapSize, b.mapSize);
    EXPECT_EQ(a.overScreenRow, b.overScreenRow);
    EXPECT_EQ(a.logicMap, b.logicMap);
    EXPECT_EQ(a.boardAngles, b.boardAngles);
    EXPECT_EQ(a.boardAxis, b.boardAxis);
    EXPECT_EQ(a.shelfFunctionRecords, b.shelfFunctionRecords);
    // Equal sizes, together with finding each width of a in b, prove that the two hold the same
    // widths. A failed ASSERT leaves this helper but not the test that called it.
    ASSERT_EQ(a.blockTypeKinds.Size(), b.blockTypeKinds.Size());
    for(const auto &[width, kinds] : a.blockTypeKinds)
        EXPECT_EQ(*b.blockTypeKinds.Find(width), kinds);
}

TEST(LevelFile, BothFormsGiveTheSameMap)
{
    using namespace MapData_Json;
    const MapData map = SampleMap();
    EXPECT_EQ(map.logicMap[0].blocks.size(), 1u) << "boards and boxes go to their own layers";
    EXPECT_EQ(map.logicMap[1].blocks.size(), 1u);
    EXPECT_TRUE(IsShort(ToMapData_Json(map)));
    EXPECT_FALSE(IsShort(ToFullText(map)));
    ExpectSame(CreateFromJson(ToMapData_Json(map)), map);
    ExpectSame(CreateFromJson(ToFullText(map)), map);
    // Pins the short form to the letter, with its field order and its empty lists.
    EXPECT_EQ(ToMapData_Json(MapData({2, 3})),
              R"({"mapSize":{"x":2,"y":3},"overScreenRow":0,"logicMap":[{"A":[]},{"A":[]}],"boardAngles":[],"boardAxis":[],)"
              R"("shelfFunctionRecords":[],"Key1List":[],"Value1List":[]})");
}

TEST(LevelFile, ADamagedOneIsRefusedByName)
{
    const std::string sound = MapData_Json::ToMapData_Json(SampleMap());
    // The first place where a piece occurs is replaced. "z":3 is first met in layer 2, since the
    // board is 29 wide and the box 7. The reason has to name the path to the value as well as what
    // was expected there.
    const struct
    {
        std::string from, to, reason;
    } cases[] = {
        {R"("x":29)", R"("x":0)", "mapSize.x: a whole number from 1 to 1000 is expected"},
        {R"("z":3)", R"("z":"3")", "logicMap[2].A[0].A.z: a number is expected"},
        {R"("z":3)", R"("z":1e30)", "logicMap[2].A[0].A.z: a number from 0 to 1000 is expected"},
        {R"("B":3)", R"("B":17)", "logicMap[1].A[0].B: a whole number from 0 to 4 is expected"},
        {R"("boardAngles":[4])", R"("boardAngles":[4,0])", "boardAngles: an entry for each of the 1 boards is expected"},
        {R"("boardAngles":[4])", R"("boardAngles":4)", "boardAngles: a list is expected"},
        {R"("Key1List":[3,4])", R"("Key1List":[3,3])", "Key1List: each width once is expected"},
        {R"("logicMap")", R"("map")", "logicMap: a layer of boards and one of boxes is expected"},
        {R"("mapSize")", "mapSize", "no JSON of a level"},
    };
    for(const auto &[from, to, reason] : cases)
    {
        std::string text = sound;
        // A piece that is not in the text would make replace throw, so a case gone stale is
        // reported by name here.
        ASSERT_NE(text.find(from), std::string::npos) << from;
        text.replace(text.find(from), from.size(), to);
        // This folder offers no level to fall back on, so refusing the updated copy has to end in
        // an exception.
        ConfigFiles files("/nowhere");
        files.updated = [&](const std::string &name) {
            return name == "12" ? std::optional(EncryptUtils::AESEncrypt(text)) : std::nullopt;
        };
        const Log::Watch log;
        EXPECT_THROW(MapData_Json::LoadLogicMapDataByIndex(files, 12), std::runtime_error);
        EXPECT_NE(log.text.find("LevelData/12: the updated copy is refused: " + reason), std::string::npos) << log.text;
    }
}

TEST(LevelFile, OldOnesMayKnowLessOfTheirBoards)
{
    std::string text = MapData_Json::ToMapData_Json(SampleMap());
    // Two fields are left out and one list is shortened. Missing board entries are filled with
    // defaults, one for the single board. Of widths 3 and 4 just the first still has a value, so
    // one kind is left.
    const std::pair<std::string, std::string> older[] = {
        {R"("boardAxis":[1],)", ""}, {R"("shelfFunctionRecords":[{"A":1,"B":2}],)", ""}, {R"("Value1List":[5,1])", R"("Value1List":[5])"}};
    for(const auto &[now, then] : older)
        text.replace(text.find(now), now.size(), then);
    const MapData map = MapData_Json::CreateFromJson(text);
    EXPECT_EQ(map.boardAxis, std::vector{0});
    EXPECT_EQ(map.shelfFunctionRecords, std::vector{ShelfFunctionRecord()});
    EXPECT_EQ(map.blockTypeKinds.Size(), 1u) << "the shorter list counts";
}

TEST(MapData, FindsWhatLiesUnderARectangle)
{
    const MapData map = SampleMap();
    // The block reaches from column 10 to 13, so a rectangle that begins at 13 shares no area with
    // it. The next one overlaps it by a single cell.
    EXPECT_FALSE(map.IsRactCross(2, {13, 1, 3, 6})) << "edges may touch";
    EXPECT_TRUE(map.IsRactCross(2, {12, 6, 3, 6}));
    EXPECT_TRUE(map.IsRactInter(2, {10, 1, 3, 6}));
    // Shifted by one column the rectangle still overlaps the block, but overlapping is not enough
    // for this question.
    EXPECT_FALSE(map.IsRactInter(2, {9, 1, 3, 6}));
    int level = 0, block = 0;
    EXPECT_TRUE(map.FindCurrentPositionBlockIndex(11, 3, level, block));
    EXPECT_EQ(level, 2);
    EXPECT_TRUE(map.FindCurrentPositionBlockIndex(11, 0, level, block));
    EXPECT_EQ(level, 0) << "boards come first";
    // The result alone tells that nothing was found: a level of 0 is also the layer of the boards.
    EXPECT_FALSE(map.FindCurrentPositionBlockIndex(28, 20, level, block));
    EXPECT_EQ(level, 0);
}
