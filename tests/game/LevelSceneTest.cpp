/*
 * Builds levels in code with goods from the model bundle and checks the scene that shows them:
 * taps, room for a notch, hanging shelves, a belt and long runs of hasty moves. The level gets the
 * scene as its listener, so moves reach the picture by themselves, while Show puts a level on
 * display and Step moves time on. Several tests save pictures at chosen moments besides their
 * checks.
 */
#include "data/tables/GameInfo.h"
#include "data/tables/GoodModelInfo.h"
#include "engine/base/Random.h"
#include "engine/graphics/Texture.h"
#include "engine/scene/Models.h"
#include "game/play/Level.h"
#include "tests/game/MapScene.h"

namespace
{
struct SceneTest : testing::Test
{
    // The comma makes OffScreen() run before the models are loaded, so the window and its graphics
    // context exist by then.
    SceneTest() : models((OffScreen(), scene::Models::Load(CONTENT_DIR "/goods.bundle")))
    {
        for(const scene::ModelData &model : models->List())
            if(!model.series.empty())
                goods.push_back({.id = int(goods.size()) + 1,
                                 .modeName = model.node.name,
                                 .modeSeries = 1,
                                 .modeHeight = model.height,
                                 .modeWidth = model.width,
                                 .isCanGold = model.gold});
        // The rules hold pointers into goods, so this runs after the list is complete. Adding a
        // good later could move the list and leave the pointers dangling.
        for(const GoodModelInfo &good : goods)
            rules.models.push_back(&good);
        rules.allModels = rules.shuffleSeries = true;
        info.modeSeries = {1};
        info.shelfMaterial = "ShelfWood";
        info.shelfLineMaterial = "ShelfWoodEdge";
    }

    // Full shelves, three layers deep.
    MapData FullMap(bool box)
    {
        MapData map(Vec2{29, 40});
        map.logicMap.resize(5);
        map.boardAngles.resize(5);
        map.boardAxis.resize(5);
        // The widths of each row add up to 29, the width of a shelf, and each row has four goods 3
        // wide, three 4 wide and one 5 wide.
        static constexpr int rows[3][8] = {{3, 4, 3, 5, 4, 3, 3, 4}, {4, 3, 3, 4, 5, 3, 4, 3}, {3, 3, 4, 3, 5, 4, 4, 3}};
        for(int row = 0; row < 5; ++row)
        {
            map.logicMap[0].blocks.push_back({{0, row * 8.f, 29, 1}, LogicBlockType::ShelfBlock});
            for(int layer = 0; layer < 3; ++layer)
            {
                float x = 0;
                // Shifting the row by the layer puts different widths behind one another on the
                // same shelf.
                for(const int width : rows[(row + layer) % 3])
                    map.logicMap[2 + layer].blocks.push_back({{x, row * 8.f + 1, float(width), 5}}), x += float(width);
            }
        }
        if(box)
            map.logicMap[1].blocks.push_back({{0, 1, 7, 7}, LogicBlockType::BoxBlock});
        // Fifteen filled rows give 60 goods 3 wide, 45 of 4 and 15 of 5. All three numbers are
        // multiples of three, and the 15 are just enough for five kinds of three.
        map.blockTypeKinds[3] = map.blockTypeKinds[4] = map.blockTypeKinds[5] = 5;
        return map;
    }

    void Start(Vec2 screen, bool box = false)
    {
        view.InitCamera(screen, false);
        level = std::make_unique<Level>(FullMap(box), info, rules, LevelGroups(), random, view);
        view.Show(*level, info);
    }
    void Wait(float seconds)
    {
        for(float passed = 0; passed < seconds; passed += 1 / 60.f)
            view.Step(1 / 60.f);
    }

    std::shared_ptr<const scene::Models> models;
    std::vector<GoodModelInfo> goods;
    DealingRules rules;
    GameInfo info;
    Random random;
    LevelScene view{models};
    // Declared last and so destroyed first, while the random source and the scene that it was
    // given still exist.
    std::unique_ptr<Level> level;
};
}

TEST_F(SceneTest, ATapFindsItsGoodAndTheTrayShowsWhatTheRulesSay)
{
    info.goldGoodNum = 6;
    for(const Vec2 screen : {Vec2{1080, 1920}, Vec2{1280, 1920}, Vec2{1080, 2376}})
    {
        Start(screen, true);
        int found = 0;
        for(const Block *block : level->board.FrontGoods())
            found += view.GoodAt(view.ScreenPlace(*block)) == block;
        EXPECT_GE(found, int(level->board.FrontGoods().size()) - 2) << screen.x << " x " << screen.y;
        // The clicks come 0.05 seconds apart, so goods are still flying when the first picture is
        // saved and the tray must not be settled yet.
        for(int i = 0; i < 5; ++i)
        {
            level->BlockClick(*level->board.blocks[0][i * 3]);
            Wait(0.05f);
        }
        SaveScene(view, "play-flight-" + std::to_string(int(screen.x)) + "x" + std::to_string(int(screen.y)));
        EXPECT_FALSE(view.tray.Settled());
        Wait(2);
        EXPECT_TRUE(view.tray.Settled());
        SaveScene(view, "play-" + std::to_string(int(screen.x)) + "x" + std::to_string(int(screen.y)));
    }
}

TEST_F(SceneTest, TheCupboardMakesRoomForANotchAndTheTrayStays)
{
    const Vec2 screen = {1080, 1920};
    Start(screen);
    const auto area = [&] { return view.ScreenArea(level->board.FrontGoods()); };
    const Rect before = area();
    const Vec2 slot = view.SlotPlace(0);
    // A notch of 224 still fits above the goods, so nothing moves. One of 440 does not: the upper
    // edge goes to 1920 - 440 = 1480 while the lower edge and the tray keep their places.
    view.InitCamera(screen, false, 224);
    EXPECT_EQ(area().Bottom(), before.Bottom()) << "there was room enough";
    view.InitCamera(screen, false, 440);
    EXPECT_NEAR(area().Bottom(), screen.y - 440, 8);
    EXPECT_NEAR(area().y, before.y, 10);
    EXPECT_NEAR((view.SlotPlace(0) - slot).Length(), 0, 0.5);
}

TEST_F(SceneTest, HangingShelvesWithLocksRibbonsAndCurtains)
{
    MapData map(Vec2{29, 40});
    map.overScreenRow = 8;
    map.logicMap.resize(4);
    int i = 0;
    for(int row = 0; row < 40; row += 8)
        for(const float x : {0.f, 10.f, 20.f})
        {
            map.logicMap[0].blocks.push_back({{x, float(row), 9, 1}, LogicBlockType::DropShelfBlock});
            for(int k = 0; k < 6; ++k)
                map.logicMap[3 - k / 3].blocks.push_back({{x + 3 * float(k % 3), float(row + 1), 3, 5}});
            // The kind runs through 1, 2, 3, 4, 0 over the fifteen shelves, and 4 is turned into
            // 0, so two shelves in five are plain. Kind 1 gets the number 3, the others 0 or 1.
            const int kind = ++i % 5;
            map.shelfFunctionRecords.push_back({ShelfFunctionType(kind > 3 ? 0 : kind), kind == 1 ? 3 : i % 2});
        }
    map.boardAngles.resize(i);
    map.boardAxis.resize(i);
    map.blockTypeKinds[3] = 10;
    info.dropShelfName = "xialuo_full";
    view.InitCamera({1080, 1920}, false);
    level = std::make_unique<Level>(map, info, rules, LevelGroups(), random, view);
    view.Show(*level, info);
    const float opening = view.PlayOpeningAnimation();
    // Half of the opening is let pass, so that the picture shows the shelves on their way.
    Wait(opening / 2);
    SaveScene(view, "opening");
    Wait(1);
    SaveScene(view, "hanging-shelves");
    for(int taps = 0; taps < 9; ++taps)
        level->MagnetBlock(false);
    Wait(3);
    SaveScene(view, "hanging-shelves-later");
    EXPECT_TRUE(view.tray.Settled());
}

TEST_F(SceneTest, ABeltInTheLowestRowAndWishesInTheTray)
{
    MapData map = FullMap(false);
    map.logicMap[0].blocks.erase(map.logicMap[0].blocks.begin());
    // The lowest shelf is gone, so its goods, which stand at y 1, must go from the three goods
    // layers as well. The next row starts at y 9 and stays.
    for(std::size_t i = 2; i < map.logicMap.size(); ++i)
        std::erase_if(map.logicMap[i].blocks, [](const LogicBlock &block) { return block.ract.y < 8; });
    info.conveyorTimeSpace = 2;
    info.conveyorTargetNum = 2;
    info.specialMode = {goods[0].id, goods[1].id};
    info.targetEliminate = {3, 3};
    view.InitCamera({1080, 1920}, false);
    level = std::make_unique<Level>(map, info, rules, LevelGroups(), random, view);
    view.Show(*level, info);
    for(float clock = 0; clock < 14; clock += 1 / 60.f)
    {
        // The belt is given the time since the start, the view the length of a step.
        level->RunBelt(clock);
        view.Step(1 / 60.f);
    }
    SaveScene(view, "belt");
}

// Taps faster than the animations. All of them must end, and only existing goods may stay visible.
TEST_F(SceneTest, PicturesCatchUpWithFastHands)
{
    for(std::uint64_t seed = 1; seed <= 12; ++seed)
    {
        random.Seed(seed);
        Start({1080, 1920}, seed % 2);
        for(int i = 0; i < 600 && !level->IsWon(); ++i)
        {
            // A revive lets the run go on after a lost game, so the moves are not cut short by a
            // full tray.
            if(level->isGameOver)
                level->ReviveRevertBlockCo();
            const Goods front = level->board.FrontGoods();
            switch(random.Range(0, 30))
            {
            case 0:
                level->RevertBlock();
                break;
            case 1:
                level->MagnetBlock(false);
                break;
            case 2:
                level->RemapBlock();
                break;
            case 3:
                level->AddOneZone();
                break;
            default:
                if(!front.empty() && level->IsBlockCanClick(*front[0]))
                    level->BlockClick(*random.Pick(front));
            }
            // The step may be zero, so several moves can fall into the same frame before the
            // picture has moved at all.
            view.Step(float(random.Range(0, 6)) / 60);
        }
        Wait(4);
        EXPECT_TRUE(view.tray.Settled()) << seed;
        const scene::Node &container = *view.Camera().Parent()->Find("GoodsContainer");
        int seen = 0;
        for(int i = 0; i < container.ChildCount(); ++i)
            seen += container.Child(i).name == "AABBBox";
        // What should be visible: the goods in the tray, those of the first three layers and one
        // for each box that is not empty. Deeper layers and the rest of a box have no node, so a
        // leftover from an animation that was cut off raises the count. The minimum covers boards
        // with fewer than three layers.
        int expected = level->tray.GetBottomBlockNum();
        for(std::size_t k = 0; k < std::min<std::size_t>(3, level->board.blocks.size()); ++k)
            expected += int(level->board.blocks[k].size());
        for(const ::Goods &box : level->board.boxBlocks)
            expected += !box.empty();
        EXPECT_EQ(seen, expected) << seed;
    }
}
