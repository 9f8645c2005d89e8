/*
 * Checks three calendar and progress rules: which daily level a date gets, between which two
 * levels a collection step runs, and when a festival changes the room. The tests replace the
 * config rows or the device's time and then ask the rules directly, without playing a level.
 */
#include "data/config/ConfigManager.h"
#include "data/player/DataManager.h"
#include "data/player/LevelData.h"
#include "data/player/PlayerHpData.h"
#include "data/tables/UnlockModesInfo.h"
#include "frame/TimeComponent.h"
#include "game/flow/FestivalRoom.h"
#include "tests/support/PlayTest.h"

TEST_F(PlayTest, EveryYearPlaysTheDailyLevelsOfItsLike)
{
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }, 30));
    const auto row = [](int year, int month, int day) { return GameController::GetLevelId({.year = year, .month = month, .day = day}); };
    // 2025 and 2031 both begin on a Wednesday and are not leap years, while 2026 begins on a
    // Thursday. A date that does not exist gives 0.
    EXPECT_EQ(row(2025, 3, 1), row(2031, 3, 1));
    EXPECT_NE(row(2025, 3, 1), row(2026, 3, 1));
    EXPECT_GT(row(2028, 2, 29), 0);
    EXPECT_EQ(row(2027, 2, 29), 0);
}

TEST_F(PlayTest, ACollectionStepGoesFromOneLevelWithNewGoodsToTheNext)
{
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }, 30));
    auto &rows = GameEntry::ConfigManager().unlockModesInfoDic.Change();
    rows.Clear();
    for(const int level : {5, 7, 10, 20})
        rows[level] = {.id = level, .isCanShow = level != 7};
    // The last step lies strictly below the level, the next may be the level itself, and the
    // hidden row 7 is passed over: level 7 lies between 5 and 10. With no step on a side the
    // answer is 0.
    for(const auto &[level, last, next] : {std::tuple(5, 0, 5), {7, 5, 10}, {10, 5, 10}, {21, 20, 0}})
        EXPECT_EQ(std::pair(GameController::GetLastMaxNum(level), GameController::GetCollectMaxNum(level)), std::pair(last, next)) << level;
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
        // Asked before the win is counted, so the first letter stands for no wins: three levels
        // with the festival room, two without, then again.
        rooms += FestivalRoom::GetFestivalBgModelName(20).empty() ? '.' : 'X';
        FestivalRoom::AddFestivalBgModelCount();
    }
    EXPECT_EQ(rooms, "XXX..X");
}
