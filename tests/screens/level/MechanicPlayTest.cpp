/*
 * Plays levels through the real touch path and checks the board while they run. Open starts a
 * level and waits for its tested callback, which sets the started flag to true at the start and to
 * false at the end, won or lost. The random test reads that flag to tell when to revive and when
 * to go on to the next map. After each frame it counts the goods, so a lost or doubled good shows
 * up close to the step that caused it.
 */
#include "data/config/ConfigManager.h"
#include "data/tables/DungeonLevelInfo.h"
#include "data/tables/InstanceLevel.h"
#include "game/view/LevelScene.h"
#include "tests/support/PlayTest.h"
#include "tests/support/TestMaps.h"

namespace
{
struct MechanicPlay : PlayTest
{
    MechanicPlay() : PlayTest({.level = 51, .services = "ads=yes,500"}) {}

    Level &Open(LevelEntry entry)
    {
        GameEntry::DataManager().PlayerHpData.hp = 5;
        // The callback holds the flag weakly, so a call that comes after the fixture is gone does
        // nothing.
        entry.tested = [self = Weak<Flag>(started)](bool now) { // and no window follows
            if(self)
                self->is = now;
        };
        // Cleared before the level opens, or the wait below would end on the flag left by the
        // level before.
        started.is = false;
        Levels().Open(entry);
        EXPECT_TRUE(WaitFor([&] { return started.is; }));
        return *Levels().GetLevel();
    }
    void TapPixel(Vec2 pixel)
    {
        const gui::Stage &stage = game.app.stage;
        // Pixels count from the bottom and stage units from the top. With 2 pixels to a unit and a
        // stage 1000 units high, pixel height 500 becomes 1000 - 250 = 750.
        hand.Tap({pixel.x / stage.PixelsPerUnit(), stage.Size().y - pixel.y / stage.PixelsPerUnit()});
    }

    struct Flag : Trackable
    {
        bool is = false;
    } started;
};

// Without a belt, goods only vanish in threes.
void ExpectWholeTriples(const Level &level)
{
    std::map<int, int> counts;
    std::set<const Block *> found;
    // A copy, so that the boxes and the tray can be added to the board's stacks without touching
    // the level.
    std::vector<Goods> places = level.board.blocks;
    places.insert(places.end(), level.board.boxBlocks.begin(), level.board.boxBlocks.end());
    places.push_back(level.tray.bottomBlocks);
    for(const Goods &goods : places)
        for(const Block *block : goods)
        {
            EXPECT_TRUE(found.insert(block).second) << "a good is in two places";
            // A good of another type adds 0, so it is still checked for being in two places but
            // does not upset the triples.
            counts[block->blockId] += block->blockType == BlockType::normalBlock;
        }
    for(const auto &[kind, count] : counts)
        EXPECT_TRUE(level.belt || count % 3 == 0) << count << " of kind " << kind;
}
}

TEST_F(MechanicPlay, AVideoBringsTheHammerToALockedShelf)
{
    UseTestMaps(GameEntry::ConfigManager().files);
    ASSERT_TRUE(game.Start());
    game.Pass(5); // the first video is loaded
    const ShelfFunctions &functions = *Open({}).functions;
    game.Pass(1);
    TapPixel(*Levels().Picture().PlaceOfADIcon(*functions.FirstLocked()));
    game.Pass(0.9);
    hand.TakePicture("mechanic-hammer");
    // The count is still 2 while the hammer is at work and has to reach 0 within the next 3
    // seconds.
    EXPECT_EQ(functions.GetUnlockBoardCnt(), 2);
    EXPECT_TRUE(WaitFor([&] { return functions.GetUnlockBoardCnt() == 0 && Levels().CanPropClick(); }, 3));

    const ShelfFunctions &inDungeon = *Open({.mode = GameMode::dungeon, .row = 17}).functions;
    EXPECT_FALSE(Levels().Picture().PlaceOfADIcon(*inDungeon.FirstLocked()));
}

// Plays real levels by touch, with the level's clock running. MAPS=all takes every map instead of one of each kind.
TEST_F(MechanicPlay, RandomTapsPropsAndPausesEndEveryKindOfLevel)
{
    ASSERT_TRUE(game.Start());
    game.Pass(2);
    const ConfigManager &config = GameEntry::ConfigManager();
    std::map<int, LevelEntry> entries; // by map
    for(int id = 1; id <= 600; ++id)
        entries[id] = {.id = id};
    // Entries are keyed by map, so a dungeon or instance row replaces a normal level that has the
    // same map number. The look runs from 1 to 5: row 7 gets 1 + 7 % 5 = 3.
    for(const auto &[id, row] : *config.dungeonLevelInfoDic)
        entries[row.mapDataIndex] = {.mode = GameMode::dungeon, .row = id, .lookType = 1 + id % 5};
    for(const auto &[id, row] : *config.InstanceLevelDic)
        entries[row.mapDataIndex] = {.mode = GameMode::instance, .row = id};
    if(!std::getenv("MAPS"))
        std::erase_if(entries, [](const auto &entry) { return !std::set{47, 54, 58, 135, 435}.contains(entry.first); });

    const Log::Watch log;
    for(auto &[index, entry] : entries)
    {
        if(entry.mode == GameMode::normal) // with the goods that the player has by then
            GameEntry::DataManager().LevelData.SetLevelIndex(index);
        entry.magnetPropState = index % 2 ? 2 : 0;
        // The level and the finger are both seeded with the map number, so a map that fails can be
        // played again with the same choices.
        Levels().random.Seed(std::uint64_t(index));
        Level &level = Open(entry);
        Random finger{std::uint64_t(index)};
        int steps = 0;
        // A lost level does not end the loop, because it is revived below. The loop ends on a
        // reported win, on the first failure or after 3000 steps.
        for(; steps < 3000 && !(level.IsWon() && !started.is) && !HasFailure(); ++steps)
        {
            Goods goods = level.board.FrontGoods();
            if(level.belt)
                std::ranges::copy_if(level.belt->conveyorblocks, std::back_inserter(goods),
                                     [&](const Block *block) { return level.belt->IsConveyorBlockInScreen(*block, level.BeltClock()); });
            // Goods in rows at or above the clickable height are dropped, so that no step is spent
            // on a good out of reach.
            std::erase_if(goods, [&](const Block *block) { return block->Row() >= level.board.GetClickedHeightByMapSize(); });
            const int choice = finger.Range(0, 20);
            // Reads the flag and sets it again in one go, so that one loss is revived once. A win
            // has already ended the loop, so false means lost here.
            if(!std::exchange(started.is, true)) // lost
            {
                // Indexed by the value of failedType, so the order here has to follow that enum.
                static constexpr void (GameController::*revives[])() = {&GameController::ReviveRevertBlock,
                                                                        &GameController::BombRestartGame, &GameController::TimeRestartGame,
                                                                        &GameController::LockBoardRestartGame};
                const std::size_t bombs = level.board.bombBlocks.Size();
                const bool byMagnet = level.failedType == FailedType::out_of_space;
                (Levels().*revives[int(level.failedType)])();
                // Reviving after a full tray may use up bombs; the other ways must leave their
                // number as it was.
                EXPECT_TRUE(byMagnet || level.board.bombBlocks.Size() == bombs);
                EXPECT_FALSE(level.isGameOver && level.failedType == FailedType::BombExplode && !level.IsWon());
            }
            else if(choice < 5)
                Levels().UseProp(PropType(choice));
            else if(choice == 5)
            {
                Levels().PauseGame();
                game.Pass(0.2);
                Levels().StopPauseGame();
            }
            else if(!goods.empty())
                Tap(*finger.Pick(goods));
            // The wait is short and sometimes zero, so the next tap often lands while the last
            // move is still under way.
            for(int frames = finger.Range(0, 8); frames > 0; --frames)
            {
                game.Pass(Hand::frame);
                ExpectWholeTriples(level);
            }
        }
        ASSERT_TRUE(level.IsWon() && !HasFailure()) << "map " << index << " after " << steps << " steps";
    }
    EXPECT_EQ(log.text.find(" E "), std::string::npos) << log.text;
}
