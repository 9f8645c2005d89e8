/*
 * Checks that the picture follows the rules of a level for each special mechanic, and at the end
 * for every map under random play. A test starts a map, taps goods through the Level, lets a
 * measured time pass and compares the scene with the state of the level. The rules change at the
 * tap while the picture catches up over many frames, so the waits are chosen to look into the
 * middle of an animation or past its end. Longer or shorter animations therefore need other waits
 * here.
 */
#include "tests/game/MapScene.h"
#include "tests/support/TestMaps.h"

namespace
{
struct Mechanic : MapScene
{
    Mechanic() { UseTestMaps(tables.files); }

    // Throws when no good fits, so that the test fails with a message and callers can rely on the
    // reference. Goods that are in front but cannot be lifted are passed over.
    Block &Takeable(const std::function<bool(const Block &)> &wanted = [](const Block &) { return true; })
    {
        for(Block *block : level->board.FrontGoods())
            if(level->CanLift(*block) && wanted(*block))
                return *block;
        throw std::runtime_error("there is no such good to take");
    }
    Block &On(const ShelfLine *line)
    {
        return Takeable([line](const Block &block) { return block.shelfLine == line; });
    }
    // Asks the view what a finger at the good's place would hit, so a good that is hidden behind
    // another one does not count as found.
    bool IsFound(const Block &block) const { return view.GoodAt(view.ScreenPlace(block)) == &block; }
    // The good must be drawn, because the result of HolderOf is used without a check.
    Vec2 PixelOf(const Block &block) const
    {
        const Vec3 pixel = view.Camera().ToScreen(HolderOf(block)->WorldPosition());
        return {pixel.x, pixel.y};
    }
    bool StandsInSlot(const Block &block, int slot) const
    {
        const Vec2 off = PixelOf(block) - view.SlotPlace(slot);
        // The narrow limit of 5 pixels sideways tells the slots apart; the height may differ by up
        // to 45.
        return std::abs(off.x) < 5 && std::abs(off.y) < 45;
    }
};
}

TEST_F(Mechanic, ShelvesAreAwayUntilTheOpeningBringsThemRowByRow)
{
    const MapData map = Load(58); // nine rows
    // Counts shelves from one row up to but not including another: between(0, 16) takes a shelf at
    // row 8 and leaves out one at row 16.
    const auto between = [&](float from, float to) {
        return std::size_t(
            std::ranges::count_if(map.logicMap[0].blocks, [=](const auto &board) { return board.ract.y >= from && board.ract.y < to; }));
    };
    Build(58, map);
    EXPECT_EQ(Seen("DropBoard").size(), between(61, 999)) << "those above row 60 take no part";
    EXPECT_NEAR(view.PlayOpeningAnimation(), 0.8f, 0.001f);
    EXPECT_EQ(Heard(SoundType::kaichangxialuo), 1);
    Wait(0.17f);
    // After 0.17 seconds only the shelves below row 16 have joined those that were there from the
    // start.
    EXPECT_EQ(Seen("DropBoard").size(), between(61, 999) + between(0, 16));
    Wait(0.35f);
    Save("opening");
    Wait(1);
    view.InitCamera({540, 1320}, false);
    Save("tower");
    for(const Block *block : level->board.FrontGoods())
        EXPECT_TRUE(!level->CanLift(*block) || (IsFound(*block) && block->Row() < map.mapSize.y)) << "what waits above cannot be taken";
    const auto countFound = [this] {
        return std::ranges::count_if(level->board.FrontGoods(), [this](auto *good) { return IsFound(*good); });
    };
    const auto all = countFound();
    // The last argument reserves 200 pixels for the HUD. Fewer goods must be found than before,
    // yet the loop below allows this loss only for rows at or above the height of the map.
    view.InitCamera({540, 1320}, false, 200);
    EXPECT_LT(countFound(), all) << "a finger on the HUD finds nothing behind it";
    for(const Block *block : level->board.FrontGoods())
        EXPECT_TRUE(IsFound(*block) || block->Row() >= map.mapSize.y);
}

TEST_F(Mechanic, BoxesPopUpWhenTheShelvesHaveComeDown)
{
    MapData map = Load(10);
    // Turns a shelf into one that drops in, so that the opening has something for the box to wait
    // for.
    map.logicMap[0].blocks.back().type = LogicBlockType::DropShelfBlock;
    map.overScreenRow = 8;
    Build(10, map);
    const Block &boxed = *level->board.boxBlocks[0][0];
    EXPECT_NEAR(view.PlayOpeningAnimation(), 0.2f, 0.001f);
    Wait(0.15f);
    // The shelves need 0.2 seconds. At 0.15 no box may be seen, at 0.3 it must be there, and at
    // 0.8 it has grown to full size.
    EXPECT_EQ(Seen("Box").size(), 0u);
    Wait(0.15f);
    EXPECT_EQ(Seen("Box").size(), 1u);
    Wait(0.5f);
    EXPECT_EQ(HolderOf(boxed)->Scale(), Vec3(1));
}

TEST_F(Mechanic, AnEmptyShelfCavesInOthersFallAndUndoLiftsThem)
{
    Level &game = Start(13);
    const auto &standing = game.shelves->Standing();
    // Both shelves stand in the same column, so the upper one has to come down when the lower one
    // is gone.
    const ShelfLine *const low = standing[1];
    const ShelfLine *const above =
        *std::ranges::find_if(standing, [low](const ShelfLine *line) { return line->y > low->y && line->x == low->x; });
    // Leaves one good on the shelf, so that the next tap is the one that makes it cave in.
    while(low->UnclickedCount() > 1)
        game.BlockClick(On(low));
    Wait(1);
    const Block &rider = On(above);
    const float before = view.ScreenPlace(rider).y;
    Block &last = On(low);
    game.BlockClick(last, false, false);
    Wait(0.12f);
    Save("shelf-falls");
    // At 0.12 seconds the shelf has broken but nothing has landed; the knock must follow before
    // 0.27.
    EXPECT_EQ(std::pair(Heard(SoundType::geposui), Heard(SoundType::gefangzhi)), std::pair(1, 0));
    Wait(0.15f);
    EXPECT_EQ(Heard(SoundType::gefangzhi), 1) << "five shelves land with one knock";
    // Screen places grow upwards, so a good that has fallen has a smaller y.
    EXPECT_LT(view.ScreenPlace(rider).y, before - 100);
    Wait(1);

    // One undo has to bring back both the good and its shelf, and lift the rider to where it
    // stood.
    ASSERT_TRUE(game.RevertBlock());
    Wait(0.5f);
    Save("shelf-rises");
    Wait(1);
    EXPECT_NEAR(view.ScreenPlace(rider).y, before, 0.1f);
    EXPECT_TRUE(IsFound(last));
}

// From the narrowest phone to a maximised window, while goods rest, fly to the tray and return.
TEST_F(Mechanic, GoodsStayInTheirSlotsWhenTheWindowChangesItsSize)
{
    Level &game = Start(24);
    // Taking only kinds that are not in the tray yet keeps triples from forming and puts each new
    // good behind the resting ones.
    const auto isNew = [&](const Block &block) { return !std::ranges::count(game.tray.bottomBlocks, block.blockId, &Block::blockId); };
    const Vec2 sizes[] = {{540, 1260}, {1600, 900}, {900, 1200}, {720, 1280}};
    for(const Vec2 size : sizes)
    {
        const int resting = game.tray.GetBottomBlockNum();
        Block &flying = Takeable(isNew);
        game.BlockClick(flying);
        Wait(0.05f);
        // The window changes while the good is in the air. One frame later the resting goods must
        // be in their new slots, and the flying one must end in its slot of the new layout, not of
        // the old.
        view.InitCamera(size, false);
        Wait(0.01f);
        for(int slot = 0; slot < resting; ++slot)
            EXPECT_TRUE(StandsInSlot(*game.tray.bottomBlocks[std::size_t(slot)], slot)) << size.x << ", slot " << slot;
        Wait(1);
        EXPECT_TRUE(StandsInSlot(flying, resting)) << size.x;
        Save(Format("tray-{0}", size.x));
    }
    ASSERT_TRUE(game.RevertBlock());
    Wait(0.3f);
    // The same again on the way back: the good must find its shelf in a window that changed during
    // the flight.
    view.InitCamera({1280, 720}, false);
    Wait(1.5f);
    EXPECT_TRUE(std::ranges::all_of(game.board.FrontGoods(), [&](Block *good) { return !game.CanLift(*good) || IsFound(*good); }));
}

TEST_F(Mechanic, TheTrayCoversNoNumberOfLayers)
{
    for(const int map : {6, 13}) // of both scales
    {
        Start(map);
        for(const Vec2 size : {Vec2{540, 1260}, Vec2{720, 1280}, Vec2{900, 1200}, Vec2{1600, 900}})
        {
            view.InitCamera(size, false);
            // The top edge is derived from the distance between two slots, so it scales with the
            // window: with slots 100 pixels apart it lies 70 pixels above slot 0.
            const float trayTop = view.SlotPlace(0).y + 0.7f * (view.SlotPlace(1).x - view.SlotPlace(0).x);
            // The point one unit below the middle of the badge is measured, since its lower part
            // would be covered first.
            for(const scene::Node *badge : Seen("tfLayer"))
                EXPECT_GT(view.Camera().ToScreen(badge->ToWorld(Vec3(0, -1, 0))).y, trayTop) << map << ", " << size.x;
        }
    }
}

TEST_F(Mechanic, TheBeltReachesBeyondTheScreenAndCarriesAllItsGoods)
{
    Level &game = Start(54);
    // Runs on through all window sizes, because the belt is given a point in time and not a step.
    double clock = 0;
    for(const Vec2 size : {Vec2{720, 1280}, Vec2{1600, 900}, Vec2{540, 1260}, Vec2{1600, 900}})
    {
        view.InitCamera(size, false);
        // Sixty frames move the belt by 12 seconds but the animations by only one, so many goods
        // pass in a short test.
        for(int frame = 0; frame < 60; ++frame, clock += 0.2)
            game.RunBelt(clock), view.Step(1 / 60.f);
        Save(Format("belt-{0}", size.x));
        const scene::Node &belt = *Seen("Conveyor").at(0);
        for(const float end : {-27.5f, 27.5f})
        {
            const float x = view.Camera().ToScreen(belt.ToWorld(Vec3(end, 0, 0))).x;
            EXPECT_TRUE(end < 0 ? x <= 0 : x >= size.x) << size.x << ": " << x;
        }
        // There may be several rails, so the outermost ends of all of them are compared with the
        // edges of the screen.
        float left = size.x, right = 0;
        for(const scene::Node *rail : Seen("ConveyorRail"))
        {
            left = std::min(left, view.Camera().ToScreen(rail->ToWorld(Vec3(-27, 0, 0))).x);
            right = std::max(right, view.Camera().ToScreen(rail->ToWorld(Vec3(27, 0, 0))).x);
        }
        EXPECT_TRUE(left <= 0 && right >= size.x) << size.x << ": the rail reaches from " << left << " to " << right;
        // A last of 0 means that no good has been measured yet. Goods that are not drawn are
        // skipped, so a hole in the row shows up as a wide gap.
        float gap = 0, last = 0; // in pixels, from good to good
        for(const Block *block : game.belt->conveyorblocks)
            if(HolderOf(*block))
            {
                const float x = PixelOf(*block).x;
                gap = std::max(gap, last ? std::abs(last - x) : 0);
                last = x;
            }
        // The limit is the width of twelve map units in pixels, which makes it fit each window.
        EXPECT_LT(gap, view.ScreenArea(Rect{0, 0, 12, 1}).width) << size.x << ": goods are missing";
    }
}

TEST_F(Mechanic, AnUndoneGoodFliesBackInFrontOfTheTrayAndCanBeTakenOnItsWay)
{
    Level &game = Start(24);
    Block &good = Takeable();
    const auto depth = [&] { return view.Camera().ToScreen(HolderOf(good)->WorldPosition()).z; };
    game.BlockClick(good);
    Wait(1);
    // Taken while the good rests in the tray, as the measure for its depth on the way back and for
    // its size after the second take.
    const float inTray = depth(), size = HolderOf(good)->Scale().y;
    ASSERT_TRUE(game.RevertBlock());
    Wait(0.5f);
    EXPECT_NEAR(depth(), inTray, 0.5f);

    // Starts the good's movement anew and taps it before it has arrived; the tap must win and
    // bring it to slot 0 at tray size.
    view.TweenGoodPosition(good, true);
    game.BlockClick(good);
    Wait(1.5f);
    EXPECT_TRUE(StandsInSlot(good, 0));
    EXPECT_NEAR(HolderOf(good)->Scale().y, size, 0.001f);

    ASSERT_TRUE(game.RevertBlock());
    Wait(1.5f);
    EXPECT_TRUE(IsFound(good));
    // On the shelf the scale must be exactly 1 again, with nothing left over from the tray.
    EXPECT_EQ(HolderOf(good)->Scale().y, 1);
}

TEST_F(Mechanic, PlanksBreakOneByOneAndTheLabelGoesWithTheLast)
{
    Level &game = Start(51, {.offersVideo = true});
    ShelfLine &line = *game.functions->FirstLocked();
    const Vec2 label = *view.PlaceOfADIcon(line);
    EXPECT_EQ(view.LockLabelAt(label), &line);
    // The label answers only near its own place, not 200 pixels above it.
    EXPECT_EQ(view.LockLabelAt(label + Vec2{0, 200}), nullptr);
    Save("locked");
    game.functions->AutoBreakBoardLock();
    Wait(0.15f);
    Save("plank-breaks");
    Wait(1);
    EXPECT_EQ(Seen("BoardBreakAnimation").size(), 1u);
    game.functions->AutoBreakBoardLock();
    // Asked without a wait in between: the label must stop answering at once, though the last
    // plank is still breaking.
    EXPECT_EQ(view.LockLabelAt(label), nullptr);
    Wait(1);
    EXPECT_EQ(Seen("BoardBreakAnimation").size() + Seen("BoxLock").size(), 0u);
    EXPECT_EQ(Heard(SoundType::muban), 2);

    // Start replaces the level, so game and line must not be used from here on. The label's place
    // is still good, being a copy.
    Start(51);
    EXPECT_EQ(view.LockLabelAt(label), nullptr) << "where no video is offered";
}

TEST_F(Mechanic, TiedGoodsWaitForTheirRibbonAndNothingFallsOnThem)
{
    Level &game = Start(32);
    // The lowest tied shelf is taken.
    const ShelfLine *const line = *std::ranges::min_element(game.functions->linkBoards, {}, &ShelfLine::y);
    Block &tapped = On(line);
    const Vec2 place = PixelOf(tapped);
    Save("tied");
    game.BlockClick(tapped);
    Wait(0.3f);
    Save("ribbon-flies");
    // At 0.3 seconds the ribbon is still in the way, so the good has not moved at all and nothing
    // has sounded, but the view must say that it is busy.
    EXPECT_EQ(PixelOf(tapped), place);
    EXPECT_FALSE(view.Settled());
    EXPECT_EQ(sounds.size(), 0u);
    Wait(1.5f);
    EXPECT_EQ(Seen("LinkFlower").size(), 1u);
    // One tap brings three goods into the tray, and each needs a node in the scene, even one that
    // stood behind others.
    ASSERT_EQ(game.tray.GetBottomBlockNum(), 3);
    for(int slot = 0; slot < 3; ++slot)
        EXPECT_TRUE(HolderOf(*game.tray.bottomBlocks[slot]) && StandsInSlot(*game.tray.bottomBlocks[slot], slot)) << "also from the depth";
}

TEST_F(Mechanic, CurtainsFollowEachTapAndDoNotComeBackWithTheirShelf)
{
    Level &game = Start(72);
    Save("curtains");
    // A shelf without a curtain is chosen, so that the curtains move because of the tap alone.
    game.BlockClick(Takeable([&](const Block &block) { return !game.functions->curtainShelfDic.Contains(block.shelfLine); }));
    Wait(0.1f);
    Save("curtains-move");
    EXPECT_EQ(Heard(SoundType::switch1), 1);

    // The flag is true for an open curtain, and only goods behind an open one can be taken.
    const ShelfLine *const line = std::ranges::find_if(game.functions->curtainShelfDic, [](const auto &c) { return c.second; })->first;
    while(line->UnclickedCount())
        game.BlockClick(On(line), false, false);
    game.RevertBlock();
    Wait(1.5f);
    // The emptied shelf returns with the undone good but without its curtain, so just one curtain
    // is left in the scene.
    EXPECT_EQ(Seen("Curtain").size(), 1u);
    EXPECT_TRUE(IsFound(On(line)));
}

TEST_F(Mechanic, CurtainsThatWouldAllCloseBlinkInstead)
{
    Level &game = Start(72);
    OrderedMap<ShelfLine *, bool> &curtains = game.functions->curtainShelfDic;
    // Collected anew after each tap, because goods that were removed and shelves that no longer
    // stand have to drop out.
    const auto plain = [&] {
        Goods goods;
        for(const ShelfLine *line : game.shelves->Standing())
            if(!curtains.Contains(const_cast<ShelfLine *>(line)))
                std::ranges::copy_if(line->TotalBlocks(), std::back_inserter(goods), [](const Block *good) { return !good->isRemoved; });
        return goods;
    };
    for(Goods goods = plain(); !goods.empty(); goods = plain()) // each tap opens the curtains, except the last one
    {
        // The flags are set by hand before every tap. With several goods left the curtains are
        // closed and the tap opens them; with the last one they are open, and closing them would
        // leave no good to take.
        for(auto &[line, open] : curtains)
            open = goods.size() == 1;
        Wait(goods.size() == 1 ? 1 : 0);
        // Forgets the earlier switches, so that the sound counted below belongs to the last tap.
        sounds.clear();
        game.BlockClick(*goods[0], false, false);
    }
    const auto reach = [this] { return Seen("Curtain").at(0)->Find("leftBoard/board")->Scale().x; };
    EXPECT_EQ(Heard(SoundType::switch1), 1);
    Wait(0.19f);
    // A blink closes almost fully by 0.19 seconds and is nearly open again by 0.49.
    EXPECT_GT(reach(), 0.9f);
    Wait(0.3f);
    EXPECT_LT(reach(), 0.1f);
}

TEST_F(Mechanic, TrayLocksOpenFromTheRightInTheLookOfTheirTheme)
{
    const std::pair<LevelLook, const char *> looks[] = {
        {{GameMode::dungeon, 1}, "BottomLockDefaultPrefab"},     {{GameMode::dungeon, 2}, "BottomLockPrefab"},
        {{GameMode::dungeon, 3}, "AutumnBottomLockPrefab"},      {{GameMode::dungeon, 4}, "HalloweenBottomLockPrefab"},
        {{GameMode::dungeon, 5}, "BottomLockPrefabChristmas"},   {{GameMode::instance, 1, 0}, "BottomLockPrefab"},
        {{GameMode::instance, 1, 1}, "BottomLockDefaultPrefab"},
    };
    for(const auto &[look, model] : looks)
    {
        SCOPED_TRACE(model);
        Level &game = Start(62, look);
        Block &good = Takeable();
        game.BlockClick(good);
        if(look.lookType == 5)
            game.AddOneZone();
        auto &[kind, target] = *game.conveyorTargets.begin();
        // The level already counts 0 while the picture still shows 3; ShowTarget lets the picture
        // catch up, which opens a lock.
        target = {.logicNum = 0, .showNum = 3};
        game.ShowTarget(kind);
        Wait(0.6f);
        // Both instance rows have look type 1 and would overwrite the first picture of the
        // dungeon.
        if(look.mode == GameMode::dungeon)
            Save("tray-lock-" + std::to_string(look.lookType));
        EXPECT_EQ(Seen(model).size(), 2u);
        // Locks take up the slots on the left, so the good stands behind two of them in slot 2 and
        // moves to slot 1 when one has opened.
        EXPECT_TRUE(StandsInSlot(good, 2));
        Wait(1);
        EXPECT_EQ(Seen(model).size(), 1u);
        EXPECT_TRUE(StandsInSlot(good, 1));
    }
}

TEST_F(Mechanic, ABombWarnsExplodesAndIsBackAsAPlainGood)
{
    Level &game = Start(135);
    Block &bomb = Takeable([&](const Block &block) { return game.board.bombBlocks.Contains(const_cast<Block *>(&block)); });
    const auto plain = [&](const Block &block) { return !game.board.bombBlocks.Contains(const_cast<Block *>(&block)); };
    // Sets the counter so that the first of two other takes makes the bomb warn and the second
    // makes it explode.
    game.board.bombBlocks[&bomb] = 2;
    game.BlockClick(Takeable(plain));
    Wait(0.45f);
    Save("bomb-warns");
    EXPECT_GT(HolderOf(bomb)->Find("Bomb/MyCanvas")->Position().y, 0);

    game.BlockClick(Takeable(plain));
    Wait(1);
    EXPECT_EQ(game.failedType, FailedType::BombExplode);
    // After the explosion the good is not drawn, but the Block lives on, so the reference can be
    // used again after the revival.
    EXPECT_EQ(HolderOf(bomb), nullptr);
    GoOnAfterFailure(game);
    Wait(1);
    EXPECT_FALSE(game.isGameOver);
    ASSERT_TRUE(IsFound(bomb));
    EXPECT_EQ(HolderOf(bomb)->Find("Bomb"), nullptr);
}

TEST_F(Mechanic, FoilAndIceWearOffStepByStep)
{
    Level &game = Start(49);
    // Foiled goods are left alone, so that their foil wears off through the takes of others.
    const auto plain = [&](const Block &block) { return !game.board.goldBlocks.Contains(const_cast<Block *>(&block)); };
    for(int step = 0; step < 3; ++step)
    {
        Save("covers-" + std::to_string(step));
        game.BlockClick(Takeable(plain));
        Wait(0.5f);
    }
    EXPECT_EQ(Seen("iceMode").size(), game.board.iceBlocks.Size());
    // Equal numbers alone would also hold if no ice had melted.
    EXPECT_LT(game.board.iceBlocks.Size(), 9u);
}

TEST_F(Mechanic, AGoodOfTheBeltGoesBackToItsBeginningAndComesAgain)
{
    Level &game = Start(54);
    double clock = 0;
    // Moves belt and view by the same sixtieth of a second, so flights and belt keep their true
    // relation. The end is fixed before the loop, because clock itself advances.
    const auto run = [&](double seconds) {
        for(const double end = clock + seconds; clock < end; clock += 1 / 60.)
            game.RunBelt(clock), view.Step(1 / 60.f);
    };
    const double step = levels.at(54).conveyorTimeSpace;
    run(7.2 * step);
    Save("belt");
    Block &good = *game.belt->conveyorblocks[1];
    ASSERT_TRUE(IsFound(good));
    game.BlockClick(good);
    run(1);
    game.RevertBlock();
    run(1.1);
    // The beginning of the belt lies beyond the left edge, so the good is either not drawn or has
    // a negative x.
    EXPECT_TRUE(!HolderOf(good) || PixelOf(good).x < 0) << "it has left the tray";
    // Six more steps of the belt bring it back into view, where it must answer a finger again.
    run(6 * step);
    EXPECT_TRUE(IsFound(good));
}

TEST_F(Mechanic, AMagnetCarriesItsTripleOffBeforeTheLevelMayEnd)
{
    // Must be set before Start, because the level is dealt under these rules.
    rules.magnets = 3;
    Level &game = Start(21);
    int collected = 0;
    view.collected.Set([&](Vec2) { ++collected; });
    Block &first = Takeable([](const Block &block) { return block.blockType == BlockType::normalBlock; });
    game.BlockClick(first);
    // A different kind gives the two goods slots of their own, 0 and 1, so that it shows when the
    // first one leaves.
    Block &second =
        Takeable([&](const Block &block) { return block.blockType == BlockType::normalBlock && block.blockId != first.blockId; });
    game.BlockClick(second);
    Wait(1);
    game.BlockClick(Takeable([](const Block &block) { return block.blockType == BlockType::magnetBlock; }));
    Wait(0.02f);
    game.AutoMagnetBlock();
    Wait(0.3f);
    // The second good may not slide to slot 0 while the first still stands there: not at 0.32
    // seconds, but by 0.67.
    EXPECT_TRUE(StandsInSlot(second, 1)) << "the first has not taken off yet";
    Wait(0.35f);
    EXPECT_TRUE(StandsInSlot(second, 0));
    Save("magnet");
    // The triple is still on its way, so the view must not count as settled until it has gone.
    EXPECT_FALSE(view.Settled());
    Wait(0.5f);
    EXPECT_TRUE(view.Settled());
    game.ReviveRevertBlockCo(); // brings a magnet of its own for two triples
    Wait(0.7f);
    EXPECT_EQ(Seen("Magnet").size(), 1u);
    EXPECT_EQ(collected, 2);
}

TEST_F(Mechanic, FestivalsHaveTheirRoomsAndAnUnknownOneTheUsual)
{
    for(const auto &[room, shown, index] : {std::tuple("RoomXmas", "RoomXmas", 67),
                                            {"RoomValentine", "RoomValentine", 21},
                                            {"RoomHalloween", "RoomHalloween", 61},
                                            {"RoomOnTheMoon", "DefaultBackgroundModel", 1}})
    {
        // Changed before Start, because the view is shown this same row.
        levels.at(index).BgMode = room;
        Start(index);
        EXPECT_EQ(Seen(shown).size(), 1u) << room;
        if(index > 1)
            Save(room);
    }
}

// Taps that are sometimes faster than the animations. In every frame, each good in reach or in the tray must be drawn exactly once; after a
// pause, all goods in reach must answer a tap; and at the end nothing may be left.
TEST_F(MapScene, ThePictureOfEveryMapKeepsUpWithRandomHands)
{
    int mostCalls = 0, busiest = 0;
    for(const auto &level : levels)
    {
        const int index = level.first;
        // Every fourth map is played with magnets.
        rules.magnets = index % 4 ? 0 : 3;
        rules.SetDifficulty(tables, level.second.DynamicDifficult);
        Level &game = Build(index, Load(index), {.offersVideo = true}, {.N29 = index % 5 == 0});
        // Waits for the opening and no longer, so the first taps may meet a picture that is still
        // moving.
        Wait(view.PlayOpeningAnimation());
        // Pauses have a generator of their own and use up no numbers of the one that deals the
        // level.
        Random pace(std::uint64_t(index) + 1000);
        PlayAtRandom(game, view, std::uint64_t(index) + 500, [&] {
            // Lets the picture of a target catch up wherever it shows more than the level still
            // counts.
            for(const auto &[kind, target] : game.conveyorTargets)
                if(target.showNum > target.logicNum)
                    game.ShowTarget(kind);
            // A rest lasts 16 steps of 0.1, so 1.6 seconds, enough for flights to end; otherwise
            // at most 0.15 seconds pass between taps.
            const bool rests = pace.Chance(0.04f);
            for(int frames = rests ? 16 : pace.Range(0, 3); frames > 0; --frames)
                view.Step(rests ? 0.1f : 0.05f);

            // A multiset keeps duplicates, so a good that is drawn twice is noticed as well as one
            // that is missing.
            std::multiset<const Block *> drawn;
            for(const scene::Node *root : Seen("AABBBox"))
                drawn.insert(std::any_cast<Block *>(root->data));
            // A good in the tray may be missing from the picture only between fast taps and while
            // it still has a shelf line; after a rest there is no excuse.
            for(const Block *block : game.tray.bottomBlocks)
                EXPECT_TRUE(drawn.contains(block) || (block->shelfLine && !rests)) << "a good in the tray is not drawn";
            // Without a rest, or once the level is over, the list is empty and this check is left
            // out.
            for(const Block *block : rests && !game.isGameOver ? game.board.FrontGoods() : Goods())
                EXPECT_TRUE(!game.CanLift(*block) ||
                            (drawn.count(block) == 1 && view.IsMouseSuspensionBlock(*block, view.ScreenPlace(*block))))
                    << "a good cannot be found";
            view.Draw(true);
            const auto faces = [&](const Block *good) { // from another side, a turning good needs a draw call of its own
                const scene::Node *holder = HolderOf(*good);
                return !holder || (holder->WorldRotation() * Vec3(0, 0, -1)).z > 0.8f;
            };
            // Frames in which a good in the tray is still turning are left out, since they would
            // raise the count for a short moment only.
            if(view.DrawCalls() > mostCalls && std::ranges::all_of(game.tray.bottomBlocks, faces))
                mostCalls = view.DrawCalls(), busiest = index;
        });
        Wait(3);
        EXPECT_TRUE(view.Settled());
        for(const scene::Node *root : Seen("AABBBox"))
        {
            const Block &block = *std::any_cast<Block *>(root->data);
            // On a belt level goods may remain in the scene at the end; elsewhere only magnets
            // may.
            EXPECT_TRUE(game.belt || block.blockType == BlockType::magnetBlock) << "a good is left in the picture";
        }
        // Shelves that are gone must have left the picture too, so there is one such node for each
        // shelf still standing.
        EXPECT_EQ(Seen("LeftBottom").size(), game.shelves->Standing().size());
        ASSERT_FALSE(HasFailure()) << "map " << index;
    }
    // The limit applies to the worst frame of all maps, and the message names the map it came
    // from.
    EXPECT_LE(mostCalls, 60) << "map " << busiest;
    RecordProperty("most draw calls", mostCalls);
}
