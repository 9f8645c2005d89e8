/*
 * Checks the tools that turn level recipes into maps, and the players that measure how hard those
 * maps are. Most tests take a recipe from the workshop, draw or prepare it, and let automatic
 * players try it many times; the results are compared with bounds wide enough for chance. The
 * others give small handmade input to one tool and compare the exact result: a table cell, a
 * report line, generated goods or a converted folder. Tests that write files do so in a temporary
 * folder.
 */
#include "data/levels/MapData.h"
#include "data/tables/ConfigTables.h"
#include "data/tables/Csv.h"
#include "data/tables/EncryptUtils.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Random.h"
#include "game/board/LevelCheckUtils.h"
#include "game/play/Level.h"
#include "game/play/LevelListener.h"
#include "tests/support/TemporaryFolder.h"
#include "tools/levels/BoardPlaces.h"
#include "tools/levels/GoodsGeneration.h"
#include "tools/levels/Judging.h"
#include "tools/levels/MapDataTools.h"
#include "tools/levels/MapDrawing.h"
#include "tools/levels/RecipeFiles.h"
#include "tools/levels/Tuning.h"
#include "tools/levels/Workshop.h"
#include <gtest/gtest.h>

namespace
{
// The tables are declared before the workshop because it is constructed from them. Each test gets
// a new fixture, so nothing that it changes here reaches another test.
struct Recipes : testing::Test
{
    ConfigTables tables{CONTENT_DIR};
    Workshop workshop{tables, SOURCE_DIR "/content/levels"};
};
}

TEST_F(Recipes, BecomeSoundMapsWithAllTheirGoods)
{
    for(const LevelRecipe &recipe : workshop.recipes)
    {
        const MapData map = DrawMap(recipe);
        // Drawing must not depend on chance or on an earlier call, or the measured rates would
        // belong to another map than the one in play.
        EXPECT_EQ(MapData_Json::ToMapData_Json(DrawMap(recipe)), MapData_Json::ToMapData_Json(map)) << "the same recipe, another map";
        for(const auto &[rule, text] : LevelCheckUtils::Check(map))
            ADD_FAILURE() << "map " << recipe.id << ": " << rule->name << ": " << text;
        std::map<int, int> counts;
        // Layers 0 and 1 hold the shelves and the boxes, so goods are counted from layer 2.
        for(std::size_t i = 2; i < map.logicMap.size(); ++i)
            for(const LogicBlock &good : map.logicMap[i].blocks)
                ++counts[int(good.ract.width)];
        // The two arrays run in parallel: counts[i] is the number of goods of width Widths[i]. A
        // width that the map lacks is counted as 0.
        for(std::size_t i = 0; i < recipe.counts.size(); ++i)
            EXPECT_EQ(counts[LevelRecipe::Widths[i]], recipe.counts[i]) << "map " << recipe.id;
    }
}

TEST_F(Recipes, ThatAskForTheImpossibleAreRefusedByName)
{
    // Each case spoils one property of a recipe that is otherwise valid, and names the rule that
    // has to object. A new rule gets a row here, with a map on which no other rule objects first.
    const struct
    {
        int map;
        std::string rule;
        void (*spoil)(LevelRecipe &);
    } cases[] = {
        {4, "KnotsHaveFixedKinds", [](LevelRecipe &r) { r.difficulty = 20; }},
        {12, "KnownBoard", [](LevelRecipe &r) { r.board = "wheel"; }},
        {12, "CountsAddUp", [](LevelRecipe &r) { r.counts.pop_back(); }},
        {12, "TowersFall", [](LevelRecipe &r) { r.above = 2; }},
        {12, "FunctionsHang", [](LevelRecipe &r) { r.curtains = 1; }},
        {12, "WishesRideTheBelt", [](LevelRecipe &r) { r.targets = 2; }},
        {12, "BoxesHoldGoods", [](LevelRecipe &r) { r.boxGoods = 6; }},
        {12, "OneCoverAGood", [](LevelRecipe &r) { r.ice = 50; }},
        {13, "OneFunctionAShelf", [](LevelRecipe &r) { r.links = 16; }},
        {13, "BoxesStand", [](LevelRecipe &r) { r.boxes = 1; }},
        {23, "TrayLocksLeaveRoom", [](LevelRecipe &r) { r.trayLocks = 1; }},
    };
    const Workshop own(tables, SOURCE_DIR "/tests/support/levels"); // whose rows no designer changes
    for(const auto &[map, rule, spoil] : cases)
        try
        {
            // A fresh copy for each case keeps the damage of one from reaching the next.
            LevelRecipe recipe = own.RecipeOf(map);
            spoil(recipe);
            DrawMap(recipe);
            // Reached only if DrawMap did not throw, so the recipe was accepted in spite of the
            // rule.
            ADD_FAILURE() << rule;
        }
        catch(const std::runtime_error &error)
        {
            // The message has to begin with the map and the rule, such as "map 12: CountsAddUp: ".
            // A refusal by another rule fails the test.
            EXPECT_TRUE(std::string(error.what()).starts_with(Format("map {0}: {1}: ", map, rule))) << error.what();
        }
}

// When it fails, the rules, a recipe or the tables have changed: `tools play --write` measures the levels again.
TEST_F(Recipes, AreWonAsOftenAsTheirMeasuredRatesSay)
{
    const std::string file = SOURCE_DIR "/content/levels/LevelRates.csv";
    Bytes text;
    std::vector<std::string> findings;
    ASSERT_TRUE(ReadFile(file, text));
    const auto rates = Csv::Read<LevelRates>(file, {reinterpret_cast<const char *>(text.data()), text.size()}, findings);
    ASSERT_EQ(rates.size(), workshop.recipes.size());
    // Playing takes long, so only the rows 0, 17, 34 and so on are tried. The comparison of sizes
    // above still notices a recipe that was added without a rate.
    for(std::size_t i = 0; i < rates.size(); i += 17)
    {
        const LevelRecipe &recipe = workshop.RecipeOf(rates[i].id);
        const Trial trial = workshop.PrepareAdapting(recipe);
        // A recipe with difficulty 0 leaves the choice to the tables; the value is then compared
        // with itself, which passes.
        EXPECT_EQ(trial.levelInfo.DynamicDifficult, recipe.difficulty ? recipe.difficulty : trial.levelInfo.DynamicDifficult)
            << "the tables are older than recipe " << recipe.id;
        // A measured rate of 70 accepts results from 55 to 85, since 100 games leave room for
        // chance.
        EXPECT_NEAR(FirstTriesWon(trial, averagePlayer, 100), rates[i].average, 15) << "map " << recipe.id;
    }
}

TEST_F(Recipes, OfBeginnersAreWonByAnybody)
{
    // The bound holds for each level by itself, so a hard one cannot hide behind nine easy ones.
    for(int level = 1; level <= 10; ++level)
        EXPECT_GE(FirstTriesWon(workshop.PrepareAdapting(workshop.RecipeOf(level)), carelessPlayer, 100), 88) << "level " << level;
}

TEST_F(Recipes, WithAKnotNearlyFillTheTrayOfWhoeverDoesNotLookAhead)
{
    for(const int map : {4, 5, 8, 9, 10})
    {
        // The entries count games by how full the tray became. Of 100 games, 40 that reached 5, 47
        // that reached 6 and 2 that reached 7 would pass: 87 is at least 85, and 2 is at most 3.
        const std::array<int, 8> games = FullestTrays(workshop.PrepareAdapting(workshop.RecipeOf(map)), averagePlayer, 100);
        EXPECT_GE(games[5] + games[6], 85) << "map " << map;
        EXPECT_LE(games[7], 3) << "map " << map;
    }
}

TEST_F(Recipes, AutomaticPlayCountsHiddenGoodsButNeverTapsOne)
{
    // Wraps the player under test, so that every tap of a whole game is checked. A null block is
    // accepted, as it means that the player taps nothing.
    const LevelPlayer checked = [](const Level &level, Random &random) {
        Block *block = TapByPriority(level, random);
        EXPECT_TRUE(!block || level.CanLift(*block));
        return block;
    };
    for(const int map : {47, 58, 67}) // ice, boxes, locks, shelves above the screen, four layers
        PlayOften(workshop.Prepare(workshop.RecipeOf(map)), checked, 5);

    // In front stand three goods of one kind and one of another, with the five others of that kind behind them.
    Trial trial = workshop.Prepare(workshop.RecipeOf(2));
    // The map is replaced, while the level information and the rules of recipe 2 stay in use.
    trial.map = MapData({29, 40});
    trial.map.logicMap.resize(8);
    trial.map.AddBlock(0, {.ract = {0, 0, 29, 1}, .type = LogicBlockType::ShelfBlock});
    for(const float x : {0.f, 3.f, 6.f})
        trial.map.AddBlock(7, {.ract = {x, 1, 3, 5}});
    // Six goods of width 4 stand at the same place in layers 2 to 7, so the one in layer 7 hides
    // the five others.
    for(int layer = 2; layer < 8; ++layer)
        trial.map.AddBlock(layer, {.ract = {20, 1, 4, 5}});
    // One kind for each of the two widths, so that goods of equal width match each other.
    trial.map.ChangeValue(3, 1);
    trial.map.ChangeValue(4, 1);
    Random random;
    LevelListener nobody;
    const Level level(trial.map, trial.levelInfo, trial.rules, {}, random, nobody);
    // Counting only what is visible would find three goods of width 3 against one of width 4. With
    // the hidden ones it is three against six, so the tap has to go to width 4.
    EXPECT_EQ(checked(level, random)->Width(), 4);
}

TEST_F(Recipes, OfTheFirstLevelPutThreeEqualGoodsSideBySide)
{
    const Trial trial = workshop.PrepareAdapting(workshop.RecipeOf(1));
    Random random;
    LevelListener nobody;
    const Level level(trial.map, trial.levelInfo, trial.rules, {}, random, nobody);
    Goods goods = level.board.blocks.at(0);
    // Sorting by row and then by column makes neighbours on a shelf follow each other, so each
    // group of three in the list is also one on the shelf.
    std::ranges::sort(goods, {}, [](const Block *good) { return std::pair(good->ract.y, good->ract.x); });
    // If the number of goods is no multiple of three, at() throws and the test fails.
    for(std::size_t i = 0; i < goods.size(); i += 3)
        EXPECT_TRUE(goods[i]->blockId == goods.at(i + 1)->blockId && goods[i]->blockId == goods.at(i + 2)->blockId) << i;
}

TEST_F(Recipes, AreTunedUntilPlayersWinAsOftenAsTheyShould)
{
    LevelRecipe recipe = workshop.RecipeOf(19);
    recipe.difficulty = 14; // far too easy
    recipe = Tune(workshop, recipe, 100);
    // The tuned recipe is prepared and played again, so the verdict does not rest on a figure from
    // Tune. A goal of 60 would accept 48 to 72.
    EXPECT_NEAR(FirstTriesWon(workshop.PrepareAdapting(recipe), averagePlayer, 200), recipe.passRate, 12);
}

TEST_F(Recipes, FollowADrawing)
{
    LevelRecipe recipe = workshop.RecipeOf(12);
    recipe.drawn = {"BBBBBB.=====================.", "..333333333...............==="}; // the lowest row first
    recipe.rows = 2;
    const std::vector<BoardPlace> places = PlacesOf(recipe);
    // Each row has 29 characters, one for each column. The six B give a box at column 0, the 21
    // equals signs a shelf at column 7 with the recipe's own layers, and the digits a shelf at
    // column 2 with 3 layers. The short shelf at the end of the second row is the fourth place.
    ASSERT_EQ(places.size(), 4u);
    EXPECT_TRUE(places[0].hasBox && places[0].x == 0 && places[0].width == 6);
    EXPECT_TRUE(places[1].x == 7 && places[1].width == 21 && places[1].layers == recipe.layers);
    EXPECT_TRUE(places[2].row == 1 && places[2].x == 2 && places[2].layers == 3);
    for(const char *const wrong : {"=====", "BBBBB.......................=", "==...........................",
                                   "=====3333....................", "x............................"})
    {
        recipe.drawn = {wrong};
        EXPECT_THROW(PlacesOf(recipe), std::runtime_error) << wrong;
    }
}

TEST(RecipeFile, OneCellChangesAndNothingElse)
{
    const TemporaryFolder folder;
    // The second row has an id that also begins with 1, so a search by prefix could hit it. The
    // quoted note with its comma has to come back exactly as it was.
    const std::string file = folder / "LevelRecipes.csv", before = "id,kinds,note\n1,2|3,\"a, b\"\n11,4|5,\n";
    WriteFile(file, before.data(), before.size());
    WriteCell(folder / "", 1, "kinds", "6|7");
    Bytes after;
    ReadFile(file, after);
    EXPECT_EQ(std::string(after.begin(), after.end()), "id,kinds,note\n1,6|7,\"a, b\"\n11,4|5,\n");
}

TEST(Report, CountsWinsAndHowFarFailedRunsCame)
{
    LevelTestData data;
    for(const float completion : {1.f, 1.f, 0.5f, 1.f, 1.f, 0.6f, 1.f, 1.f, 0.7f, 1.f})
        data.Add(completion);
    // Seven of ten runs are complete, which makes 70%. All ten together reach 7 + 0.5 + 0.6 + 0.7
    // = 8.8, on average 88%, and the three failed ones 1.8 / 3 = 60%.
    EXPECT_EQ(data.ToLine(57, 312), "57,312,10,7,70.00%,88.00%,60.00%\n");
    LevelTestData won;
    won.Add(1);
    // Without a failed run there is nothing to divide by, and the last column has to be 0.
    EXPECT_EQ(won.ToLine(1, 1), "1,1,1,1,100.00%,100.00%,0.00%\n");
}

TEST(Generation, LinesGoodsUpInTheMiddleOfFreeShelves)
{
    // The goods are 3 wide, and the space left over is halved and rounded down. Two on a shelf of
    // 10 leave 4, so they start at 2 and 5; one on a shelf of 6 leaves 3 and starts at 1. On a
    // shelf of 5 only one of three fits.
    const struct
    {
        int width, goods;
        std::vector<float> places;
    } cases[] = {{6, 1, {1}}, {10, 2, {2, 5}}, {9, 3, {0, 3, 6}}, {5, 3, {1}}};
    for(const auto &[width, goods, places] : cases)
    {
        MapData map({29, 40});
        map.AddBlock(0, {.ract = {0, 8, float(width), 1}, .type = LogicBlockType::ShelfBlock});
        // The second shelf is taken up by a box, so no goods may appear at its columns.
        map.AddBlock(0, {.ract = {20, 8, 6, 1}, .type = LogicBlockType::ShelfBlock});
        map.AddBlock(1, {.ract = {20, 9, 6, 6}, .type = LogicBlockType::BoxBlock});
        Random random;
        // The second run has to replace the goods of the first; if it added to them, there would
        // be more places or a fourth layer.
        for(int again = 0; again < 2; ++again)
            AutoGenerateMap(map, {.goods = {0, goods}, .kinds = {0, 1}}, random);
        std::vector<float> found;
        for(const LogicBlock &good : map.logicMap.at(2).blocks)
            found.push_back(good.ract.x);
        EXPECT_EQ(found, places) << width;
        EXPECT_EQ(map.logicMap.size(), 3u);
    }
}

TEST(EditorFolder, IsOnlyConvertedWhenNoFileIsEncrypted)
{
    const TemporaryFolder folder;
    MapData map({29, 40});
    map.AddLevel();
    map.AddBlock(0, {.ract = {0, 0, 29, 1}, .type = LogicBlockType::ShelfBlock});
    const std::string full = MapData_Json::ToFullText(map), hidden = EncryptUtils::AESEncrypt(full);
    const auto read = [&](const char *name) {
        Bytes bytes;
        ReadFile(folder / name, bytes);
        return std::string(bytes.begin(), bytes.end());
    };
    WriteFile(folder / "1.txt", full.data(), full.size());
    WriteFile(folder / "2.txt", hidden.data(), hidden.size());
    WriteFile(folder / "3.txt", full.data(), full.size());
    const std::string brief = MapData_Json::ToMapData_Json(MapData_Json::CreateFromJson(full));
    // File 2 is already encrypted, so the whole folder is refused. File 1 must stay as it was too,
    // which means that all files are examined before the first is written.
    EXPECT_THROW(MapDataTools::Convert(folder / "", true), std::runtime_error);
    EXPECT_EQ(read("1.txt"), full);
    EXPECT_EQ(read("2.txt"), hidden);
    EXPECT_EQ(read("3.txt"), full);
    // Loading, unlike converting, accepts an encrypted file. A number without a file gives an
    // empty result.
    EXPECT_EQ(MapDataTools::LoadMapData(folder / "", 2)->logicMap, map.logicMap);
    EXPECT_FALSE(MapDataTools::LoadMapData(folder / "", 4));

    std::remove((folder / "2.txt").c_str());
    MapDataTools::Convert(folder / "", true);
    EXPECT_EQ(read("1.txt"), brief);
    EXPECT_EQ(read("3.txt"), brief);
}
