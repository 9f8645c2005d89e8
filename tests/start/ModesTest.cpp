/*
 * Covers what lies beside the main road: three modes that are opened directly and won with the
 * magnet, and the room that a festival lends to some levels. Both tests first wait until the level
 * of the first start can be played.
 */
#include "data/DataManager.h"
#include "data/LevelData.h"
#include "data/PlayerHpData.h"
#include "frame/TimeComponent.h"
#include "game/FestivalRoom.h"
#include "tests/start/PlayTest.h"

TEST_F(PlayTest, DailyDungeonAndInstanceLevelsOpenEndAndTellTheirActivity)
{
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }, 30));
    const DataManager &data = GameEntry::DataManager();
    const int level = data.LevelData.levelIndex;
    const struct
    {
        GameMode mode;
        int row;
        bool costHp;
    } cases[] = {{GameMode::daily, GameController::GetLevelId({.year = 2028, .month = 2, .day = 29}), true},
                 {GameMode::dungeon, 1, false},
                 {GameMode::instance, 101, true}};
    for(const auto &[mode, row, costHp] : cases)
    {
        SCOPED_TRACE(int(mode));
        ASSERT_GT(row, 0);
        int told = 0;
        // A win adds 1 and a loss 100, so the sum shows the result and the number of calls: 1 is
        // one win, 2 would be a win told twice, 100 a loss.
        Levels().Open({.mode = mode, .row = row, .costHp = costHp, .left = [&](bool isWon) { told += isWon ? 1 : 100; }});
        // The level before may still be playable for a moment, so the mode has to match as well.
        ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick() && Levels().GetCurentGameMode() == mode; }));
        while(!Levels().GetLevel()->isGameOver)
            Levels().GetLevel()->MagnetBlock(mode == GameMode::daily);
        EXPECT_TRUE(WaitFor([&] { return told > 0; }));
        EXPECT_EQ(told, 1);
        EXPECT_EQ(data.LevelData.levelIndex, level) << "the main road does not go on";
        EXPECT_TRUE(WaitFor([&] { return Shows(UISortingOrder::MainMenu_UIView) && !Shows(UISortingOrder::ChangeSceneUI_UIView); }));
    }
    // 2027 has no February 29th, so there is no level for it. The leap year 2028 above has one.
    EXPECT_EQ(GameController::GetLevelId({.year = 2027, .month = 2, .day = 29}), 0);
}

TEST_F(PlayTest, AFestivalHasARoomOfItsOwnForSomeLevels)
{
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }, 30));
    EXPECT_EQ(FestivalRoom::GetFestivalBgModelName(20), "");
    game.device.utc = 1'798'300'000; // December 26th 2026
    GameEntry::TimeComponent().CorrectTime(std::int64_t(game.device.utc));
    EXPECT_EQ(FestivalRoom::GetFestivalBgModelName(5), "") << "beginners keep the room they know";
    std::string rooms;
    for(int won = 0; won < 6; ++won)
    {
        // Asked before the count goes up, so the first sign stands for no level won. The room
        // stays for counts 0 to 2, is gone for 3 and 4 and is back at 5.
        rooms += FestivalRoom::GetFestivalBgModelName(20).empty() ? '.' : 'X';
        FestivalRoom::AddFestivalBgModelCount();
    }
    EXPECT_EQ(rooms, "XXX..X");
}
