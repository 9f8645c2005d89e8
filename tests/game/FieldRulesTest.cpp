/*
 * Plays levels in a scene and checks that the picture keeps up with the rules as time passes;
 * plain tests of geometry, curves, tweens and ring places come along with them. A scene test
 * starts a level by number, acts on it with clicks, undo, shuffle or revive, lets time run with
 * Wait and then reads the nodes that hold the goods. The board changes at once while the nodes
 * follow later, so the waits between an action and its check matter.
 */
#include "game/board/BoardGeometry.h"
#include "game/view/ShuffleRings.h"
#include "tests/game/MapScene.h"
#include "tests/support/TestMaps.h"

namespace
{
struct Field : MapScene
{
    Field() { UseTestMaps(tables.files); }

    Goods InReach() const
    {
        Goods goods = level->board.FrontGoods();
        std::erase_if(goods, [&](const Block *good) { return !level->CanLift(*good); });
        return goods;
    }
    // Aims to fill the tray without clearing it: the next tap goes to the reachable kind that the
    // tray holds least of, so with A, A and B inside, a C is taken before a second B. The limit of
    // 200 taps ends the loop in case the game neither ends nor runs out of goods.
    void FillTray()
    {
        const auto inTray = [&](const Block *good) { return std::ranges::count(level->tray.bottomBlocks, good->blockId, &Block::blockId); };
        for(int taps = 0; taps < 200 && !level->isGameOver && !InReach().empty(); ++taps)
            level->BlockClick(*std::ranges::min(InReach(), {}, inTray));
    }
};
}

TEST(BoardGeometry, ABackThatStartsBesideTheFirstBoxStandsAtTheWall)
{
    MapData map;
    map.mapSize = {29, 40};
    map.logicMap.resize(1);
    map.AddBlock(0, {.ract = {1, 0, 6, 1}, .type = LogicBlockType::ShelfBlock});
    EXPECT_EQ(BoardGeometry(map).GetBlockRealPosition({0, 0, 29, 1}, BoardGeometry::Depth).z, BoardGeometry::Depth);
}

TEST(Curves, RunFromZeroToOneThroughKnownPoints)
{
    for(int curve = 0; curve < 32; ++curve)
    {
        EXPECT_NEAR(UseCurve(Curve(curve), 0), 0, 1e-5) << curve;
        EXPECT_NEAR(UseCurve(Curve(curve), 1), 1, 1e-5) << curve;
    }
    // Points between the ends, where a wrong formula shows. Curve(99) lies beyond the 32 curves
    // tried above and must act as 3x² - 2x³: at 0.25 that is 0.1875 - 0.03125 = 0.15625.
    const struct
    {
        Curve curve;
        float x, value;
    } cases[] = {{Curve::easeOutBack, 0.5f, 1.0876975f},    {Curve::easeInOutBack, 0.5f, 1.0876975f},
                 {Curve::easeOutBounce, 0.5f, 0.765625f},   {Curve::easeOutBounce, 0.9f, 0.988125f},
                 {Curve::easeInOutQuint, 0.25f, 0.015625f}, {Curve::easeOutElastic, 0.3f, 0.875f},
                 {Curve::easeInOutCirc, 0.7f, 0.9f},        {Curve(99), 0.25f, 0.15625f}};
    for(const auto &[curve, x, value] : cases)
        EXPECT_NEAR(UseCurve(curve, x), value, 1e-4) << int(curve);
}

TEST(NodeTweens, ADropWithASpringLandsAndReboundsTwiceEachTimeLower)
{
    scene::Node shelf;
    shelf.SetPosition({0, 10, 0});
    NodeTweens tweens;
    int landings = 0;
    tweens.TweenDropPositionFunction(
        shelf, {}, [&] { ++landings; }, true);
    std::vector<float> peaks;
    float last = 10, before = 10;
    for(int step = 0; step < 500; ++step)
    {
        tweens.Step(0.001f);
        const float height = shelf.Position().y;
        // A peak is a sample higher than both its neighbours, after the first landing. Since
        // before and last both begin at 10, the start of the fall cannot look like one.
        if(landings && last > before && last > height)
            peaks.push_back(last);
        before = std::exchange(last, height);
    }
    EXPECT_EQ(landings, 1);
    ASSERT_EQ(peaks.size(), 2u);
    // A rebound reaches 0.28 squared of the height before it: 10 gives 0.784, and that gives about
    // 0.061.
    EXPECT_NEAR(peaks[0], 10 * 0.28f * 0.28f, 0.01f);
    EXPECT_NEAR(peaks[1], peaks[0] * 0.28f * 0.28f, 0.01f);
    EXPECT_EQ(shelf.Position(), Vec3());
}

TEST(ShuffleRings, HoldNineTwentyEightAndFortySevenGoodsAndThenRepeat)
{
    std::map<int, int> byRadius;
    for(const Vec3 &place : FindCirclePoints(100, {29, 40}))
        ++byRadius[int(std::round(std::hypot(place.x - 12.9f, place.y - 22)))];
    // Rings at radius 4, 8 and 12 take 9 + 28 + 47 = 84 places. The pattern then starts over
    // further out, so the last 16 are a full ring of 9 and the first 7 of the next 28.
    EXPECT_EQ(byRadius, (std::map<int, int>{{4, 9}, {8, 28}, {12, 47}, {16, 9}, {20, 7}}));
}

TEST_F(Field, AReviveOnABeltAlwaysFreesTwoPlaces)
{
    for(std::uint64_t seed = 1; seed <= 30; ++seed)
    {
        LevelListener nobody;
        random.Seed(seed);
        level = std::make_unique<Level>(Load(23), levels.at(23), rules, LevelGroups(), random, nobody);
        FillTray();
        level->ReviveRevertBlockCo();
        EXPECT_LE(level->tray.GetBottomBlockNum(), 5) << seed;
    }
}

TEST_F(Field, AnUndoneGoodSparklesWhenItIsHome)
{
    Level &game = Start(30);
    std::vector<Vec2> sparkles;
    view.returned.Set([&](Vec2 pixel) { sparkles.push_back(pixel); });
    Block &good = *InReach().front();
    game.BlockClick(good);
    Wait(1.2f);
    game.RevertBlock();
    // The good is still on its way 0.9 seconds after the undo and home by 1.3, so the one sparkle
    // must fall between the two checks.
    Wait(0.9f);
    EXPECT_TRUE(sparkles.empty());
    Wait(0.4f);
    ASSERT_EQ(sparkles.size(), 1u);
    EXPECT_LT((sparkles[0] - view.ScreenPlace(good)).Length(), 5);
    EXPECT_NEAR(HolderOf(good)->Position().y, 0, 1e-3);
}

TEST_F(Field, ABoxHidesItsNextGoodForAMoment)
{
    Level &game = Start(30);
    // This refers to the good itself and not to its place in the list, so it stays the same good
    // after the head of the box is taken.
    const Block &next = *game.board.boxBlocks.at(0).at(1);
    game.BlockClick(*game.board.boxBlocks[0][0]);
    Wait(0.1f);
    game.BlockClick(*game.board.blocks[0][0]); // another refresh does not hurry it
    EXPECT_FALSE(HolderOf(next));
    Wait(0.2f);
    ASSERT_TRUE(HolderOf(next));
    const float low = HolderOf(next)->WorldPosition().y;
    Wait(1);
    EXPECT_GT(HolderOf(next)->WorldPosition().y, low + 0.5f);
}

TEST_F(Field, ATapOnAnIcedGoodThatHasJustAppearedInItsBoxLeavesItWhole)
{
    Level &game = Start(30);
    Block &next = *game.board.boxBlocks.at(0).at(1);
    game.board.iceBlocks[&next] = 3;
    game.BlockClick(*game.board.boxBlocks[0][0]);
    // After a quarter of a second the good has its node but may still be growing. A wobble that
    // took the scale of this moment as the one to return to would leave it small.
    Wait(0.25f);
    view.Wobble(next);
    Wait(1);
    EXPECT_EQ(HolderOf(next)->Scale(), Vec3(1));
}

TEST_F(Field, TheNextLayerOfAHangingShelfGlidesForward)
{
    Level &game = Start(13);
    const auto standing = game.shelves->Standing();
    const ShelfLine &shelf = **std::ranges::find_if(standing, &ShelfLine::isMultiLayer);
    const Block &behind = *shelf.multiBlocks.at(shelf.layerDepth.at(1)).front();
    // The reachable goods are gathered once, before the first click, so goods of the second layer
    // that come free meanwhile are not tapped.
    for(Block *good : InReach())
        if(good->shelfLine == &shelf)
            game.BlockClick(*good);
    Wait(0.2f);
    Save("layer-glides");
    const float depth = HolderOf(behind)->WorldPosition().z;
    Wait(1);
    EXPECT_GT(depth - HolderOf(behind)->WorldPosition().z, 4);
}

TEST_F(Field, AThirdLayerThatIsUncoveredAtOnceStartsClearOfTheBackWall)
{
    Level &game = Start(102);
    const auto standing = game.shelves->Standing();
    const ShelfLine &shelf = **std::ranges::find_if(standing, [](const ShelfLine *line) { return line->layerDepth.size() >= 3; });
    const Block &third = *shelf.multiBlocks.at(shelf.layerDepth.at(2)).front();
    // Nothing waits between the two passes, so the third layer comes to the front while the second
    // is still moving. layerDepth[0] is read again in each pass to get the foremost layer left,
    // and its goods are copied because the clicks take them out of the list.
    for(int layer = 0; layer < 2; ++layer)
        for(Block *good : Goods(shelf.multiBlocks.at(shelf.layerDepth[0])))
            game.BlockClick(*good, true);
    ASSERT_TRUE(HolderOf(third));
    EXPECT_LE(HolderOf(third)->Parent()->Position().z, 6);
}

TEST_F(Field, GoodsInTheTrayKeepTurningTogetherAlsoThoseThatCameLater)
{
    Level &game = Start(30);
    Vec3 before;
    for(int second = 0; second < 40; ++second) // a whole turn takes 36
    {
        const Goods goods = InReach();
        // Taking kinds that are not yet in the tray keeps three alike from clearing, so the count
        // climbs at seconds 0, 5, 10, 15, 20 and 25 to six.
        const auto isNew = [&](const Block *good) { return !std::ranges::count(game.tray.bottomBlocks, good->blockId, &Block::blockId); };
        if(const auto next = std::ranges::find_if(goods, isNew);
           second % 5 == 0 && next != goods.end() && game.tray.GetBottomBlockNum() < 6)
            game.BlockClick(**next);
        Wait(1);
        const auto faceOf = [&](const Block *good) { return HolderOf(*good)->WorldRotation() * Vec3(0, 0, 1); };
        const Vec3 face = faceOf(game.tray.bottomBlocks.front());
        for(const Block *good : game.tray.bottomBlocks)
            EXPECT_NEAR(glm::dot(faceOf(good), face), 1, 1e-4) << second;
        // A turn in 36 seconds is 10 degrees a second. For two level unit vectors the y of their
        // cross product is the sine of the angle between them, about 0.174, and its sign tells the
        // direction. Second 0 has no earlier face to compare with.
        if(second > 0)
            EXPECT_NEAR(glm::cross(before, face).y, std::sin(glm::radians(10.f)), 0.02f) << second;
        before = face;
    }
    EXPECT_EQ(game.tray.GetBottomBlockNum(), 6);
}

TEST_F(Field, ATapOnACoveredGoodShakesTheGoodsBeforeIt)
{
    Level &game = Start(59);
    const auto isTilted = [&](const Block *good) { return std::abs((HolderOf(*good)->WorldRotation() * Vec3(1, 0, 0)).y) > 0.01f; };
    const Goods &front = game.board.blocks[0], &behind = game.board.blocks[1];
    const Block &covered = *behind.front();
    view.Wobble(covered);
    Wait(0.03f);
    EXPECT_TRUE(isTilted(&covered));
    const auto shaken = std::ranges::count_if(front, isTilted);
    EXPECT_GT(shaken, 0);
    EXPECT_LE(shaken, 2);
}

TEST_F(Field, AReviveTakesTheKindsThatItsWindowShows)
{
    Level &game = Start(24);
    // On even taps the kind must be new to the tray, on odd ones it may be there once already. No
    // kind gets beyond two, so nothing clears and seven goods are expected to end the game.
    for(int taps = 0; taps < 7; ++taps)
        for(Block *good : InReach())
            if(std::ranges::count(game.tray.bottomBlocks, good->blockId, &Block::blockId) < 1 + taps % 2)
            {
                game.BlockClick(*good);
                break;
            }
    ASSERT_TRUE(game.isGameOver);
    Goods kept = game.tray.bottomBlocks;
    // The announced kinds and the tray must both be read before the revive, which changes the
    // tray.
    const std::vector<int> shown = game.KindsThatAReviveTakes();
    std::erase_if(kept, [&](const Block *good) { return std::ranges::count(shown, good->blockId); });
    game.ReviveRevertBlockCo();
    EXPECT_EQ(game.tray.bottomBlocks, kept);
}

TEST_F(Field, GoodsComeBackFromTheRingsOfAShuffle)
{
    Level &game = Start(30);
    const std::vector<Goods> boxes = game.board.boxBlocks;
    Wait(view.GatherInRings(game.board.FrontGoods()));
    Save("shuffle-rings");
    game.RemapBlock();
    EXPECT_TRUE(view.IsAnimation());
    for(std::size_t box = 0; box < boxes.size(); ++box)
        for(std::size_t i = 0; i < boxes[box].size(); ++i)
            EXPECT_NE(game.board.boxBlocks[box][i], boxes[box][i]);
    Wait(0.5f);
    EXPECT_FALSE(view.IsAnimation());
    for(const Block *good : InReach())
    {
        EXPECT_EQ(HolderOf(*good)->Scale(), Vec3(1));
        // A good's size sits on the parent of its holder, with the width used for the depth as
        // well, while the holder itself returns to 1.
        EXPECT_EQ(HolderOf(*good)->Parent()->Scale(), Vec3(good->ract.width, good->ract.height, good->ract.width));
    }
}

TEST_F(Field, WhateverWasDoneTheGoodsStandAsInAFreshPicture)
{
    for(int index = 20; index < 80; index += 6)
    {
        Level &game = Start(index);
        // The wait stands in the loop header so that a move skipped by continue also lets time
        // pass. Otherwise a running animation would use up the remaining moves without getting
        // nearer to its end.
        for(int move = 0; move < 40 && !game.isGameOver; ++move, Wait(0.02f * float(random.Range(0, 12))))
        {
            // Kind 1 without a usable undo ends in the last branch too. There a good is first
            // tweened with true, then with false for kind 3 and clicked for the others, which
            // tries both ways out of that state.
            const int kind = random.Range(0, 10);
            if(view.IsAnimation() || InReach().empty())
                continue;
            Block &good = *random.Pick(InReach());
            if(kind == 0)
                game.RemapBlock();
            else if(kind == 1 && game.IsRevertUsable())
                game.RevertBlock();
            else if(kind == 2)
                view.Wobble(*game.board.blocks.back().front());
            else
            {
                view.TweenGoodPosition(good, true);
                kind == 3 ? view.TweenGoodPosition(good, false) : game.BlockClick(good);
            }
        }
        if(game.isGameOver && game.failedType == FailedType::BombExplode) // which hides the bomb
            continue;
        Wait(3);
        // One corner in world space stands for position, turn and size together, so a wrong scale
        // is noticed as well as a wrong place.
        const auto places = [&] {
            std::map<const Block *, Vec3> corners;
            for(const Block *front : game.board.FrontGoods())
                if(const scene::Node *holder = HolderOf(*front))
                    corners[front] = holder->ToWorld(Vec3(1));
            return corners;
        };
        const auto before = places();
        view.Show(game, levels.at(index));
        Wait(view.PlayOpeningAnimation() + 2);
        const auto fresh = places();
        EXPECT_EQ(before.size(), fresh.size()) << index;
        for(const auto &[front, corner] : fresh)
            EXPECT_TRUE(before.contains(front) && glm::length(before.at(front) - corner) < 0.02f) << index << ": " << front->ract.x;
    }
}

TEST_F(Field, AGoodThatAGuideUncoversDuringAShuffleHasItsSize)
{
    Level &game = Start(30);
    // Holds the goods in front on the shelves before the shuffle; those behind the box heads after
    // it are added below. A good found twice has thus moved from a shelf into the hidden part of a
    // box.
    Goods shown = game.board.blocks[0];
    game.RemapBlock();
    for(const Goods &box : game.board.boxBlocks)
        shown.insert(shown.end(), box.begin() + 1, box.end());
    const auto moved = std::ranges::find_if(shown, [&](Block *good) { return std::ranges::count(shown, good) == 2; });
    ASSERT_NE(moved, shown.end()) << "none has come from a shelf into a box";
    Block &good = **moved;
    game.BringToBoxHead(good);
    Wait(1);
    EXPECT_EQ(HolderOf(good)->Parent()->Scale(), Vec3(good.ract.width, good.ract.height, good.ract.width));
}

TEST_F(Field, ALevelsRowChoosesBackBoardsOrAPrebuiltShelf)
{
    // A reference into the table, so that the changes below reach the next Start.
    GameInfo &row = levels.at(4);
    Start(4);
    const std::size_t shelves = Seen("Board").size();
    const float height = HolderOf(*InReach().front())->WorldPosition().y;
    row.boardThickness = 5;
    Start(4);
    EXPECT_EQ(Seen("Board").size(), 2 * shelves);
    Save("back-boards");

    row.shelfMode = "PaintedShelf";
    row.shelfHeight = 1.5f;
    Start(4);
    EXPECT_TRUE(Seen("Board").empty());
    EXPECT_EQ(Seen("PaintedShelf").size(), 1u);
    EXPECT_NEAR(HolderOf(*InReach().front())->WorldPosition().y, height + 0.5f * BoardGeometry(Load(4)).GetUnifyScale(), 0.01f);
    Block &watch = *InReach().front();
    watch.blockId = Block::TimeId;
    watch.blockType = BlockType::timeBlock;
    view.Show(*level, row);
    Wait(0.5f);
    EXPECT_EQ(Seen("TimeBloom").size(), 1u);
    Save("prebuilt-shelf");
}

TEST_F(Field, BoardsChangeTheirTextureButNotToAnUnknownOne)
{
    Start(4);
    const scene::Material &wood = Seen("Board").at(0)->Find("Cube")->material;
    const int before = wood.texture;
    view.ChangeBoardTexture("none such", "");
    EXPECT_EQ(wood.texture, before);
    view.ChangeBoardTexture("金皮收缩-0", "");
    EXPECT_NE(wood.texture, before);
}
