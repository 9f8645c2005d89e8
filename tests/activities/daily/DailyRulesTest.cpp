/*
 * Tests the rules of the daily calendar and the weekday task without any windows. A LiveGame
 * starts on a chosen day of January 2026, wins are reported straight to the activities, and
 * payments and records are read back. Wins in the calendar are stored first and paid by a separate
 * PayPassedDay call, so a test can stop, restart or load a server save between the two. The stored
 * form of the calendar, a run-length text, is checked on its own first, and later tests compare
 * whole records with it.
 */
#include "activities/daily/ActivityDailyChallengeNew.h"
#include "activities/weekday/ActivityDayOfWeek.h"
#include "data/tables/DayOfWeekInfo.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/base/Log.h"
#include "tests/support/LiveGame.h"
#include <gtest/gtest.h>
#include <optional>

using namespace std::chrono_literals;
using DailyRecordString::CompressWithRLE;
using DailyRecordString::DecompressWithRLE;

static LiveGame::Start Player(double day = 10, const std::string &file = "")
{
    return {.file = file, .day = day, .level = 30, .activities = {ActivityType::DailyChallenge, ActivityType::DayOfWeek}};
}
static ActivityDailyChallengeNew &Daily() { return GameEntry::DataManager().Get<ActivityDailyChallengeNew>(); }
static ActivityDayOfWeek &Weekday() { return GameEntry::DataManager().Get<ActivityDayOfWeek>(); }
// Reports a win in December 2025, the month before the one the clock is set to. It pays nothing
// until PayPassedDay is called.
static void WinDay(int day) { Daily().DailyGameVictory({.year = 2025, .month = 12, .day = day}); }

static constexpr CalendarMonth december = 2025y / 12;
static constexpr double tuesday = 13, wednesday = 14, thursday = 15, friday = 16, monday = 19; // Tuesday and Friday have no task

TEST(DailyRecordString, IsExactInBothDirections)
{
    // After the span of years come pairs of a value and a number of days. The value adds 1 for the
    // first flag and 2 for the second, so {true, true} is 3. The days must fill the years exactly:
    // 0|1|2|1|0|364 is 1 + 1 + 364 = 366 for the leap year 2024. The first and last year are those
    // that hold records.
    const std::pair<std::string, DailyLevelRecords> cases[] = {
        {"", {}},
        {"2024-2024:0|1|2|1|0|364", {{2024y / 1 / 2, {false, true}}}},
        {"2024-2024:0|365|2|1", {{2024y / 12 / 31, {false, true}}}},
        {"2023-2025:0|364|3|1|0|366|1|1|0|364", {{2023y / 12 / 31, {true, true}}, {2025y / 1 / 1, {true, false}}}},
    };
    for(const auto &[text, records] : cases)
    {
        EXPECT_EQ(CompressWithRLE(records), text);
        EXPECT_TRUE(DecompressWithRLE(text) == records) << text;
    }
}

TEST(DailyRecordString, RefusesMalformedTextsWithinBounds)
{
    // The number is how many days survive. 700 days fill the 365 of 2023 and reach 335 days into
    // 2024, and the unfinished year is dropped. A count that is too long is cut at the end of the
    // span, while reversed, missing or huge spans give nothing at all.
    const std::pair<const char *, std::size_t> cases[] = {
        {"StringNew", 0},         {"2023-2023:", 0},
        {"2023-2023:0|365|2", 0}, {"2024-2023:2|999", 0},
        {"2023:2|365", 0},        {"2023-2023:2|-1", 0},
        {"2023-2023:|365", 0},    {"2023-2023:x|365", 0},
        {"2023-2024:2|700", 365}, {"2023-2023:2|999999999999", 365},
        {"1-9999:2|3000000", 0},  {"2023-2147483647:2|2000000000", 0},
    };
    for(const auto &[text, days] : cases)
        EXPECT_EQ(DecompressWithRLE(text).size(), days) << text;
}

TEST(DailyRules, PaysEveryWinOnceAndTheBoxesAtTheirThresholds)
{
    LiveGame live(Player());
    std::vector<int> boxDays;
    for(int day = 1; day <= 31; ++day)
    {
        WinDay(day);
        // Read after the win and before the payment, so the difference is what PayPassedDay gave.
        // On a box day the box adds its own coins, and just the day is noted.
        const int before = live.game.wallet.GoldCnt;
        if(Daily().PayPassedDay().value().boxes.empty())
        {
            EXPECT_EQ(live.game.wallet.GoldCnt, before + live.game.data.GameConfigData.GoldRewardPerDailyLevel);
        }
        else
            boxDays.push_back(day);
        // An empty result means that nothing is waiting, so a win can't be paid twice.
        EXPECT_FALSE(Daily().PayPassedDay());
    }
    EXPECT_EQ(boxDays, (std::vector{1, 3, 10, 28}));
}

TEST(DailyRules, AnUnpaidWinSurvivesARestartAndCatchesUpOnItsBoxes)
{
    const TemporaryFolder folder;
    const std::string file = folder / "player";
    {
        LiveGame live(Player(10, file));
        // Three wins in one month pass the thresholds 1 and 3. None is paid before the restart, so
        // a single payment, made for the last day won, has to bring both boxes.
        for(const int day : {1, 2, 31})
            WinDay(day);
        live.game.Pass(2);
    }
    LiveGame live(Player(11, file));
    EXPECT_FALSE(Daily().CanPlay(december / 2));
    const auto payment = Daily().PayPassedDay().value();
    EXPECT_TRUE(payment.day == december / 31);
    EXPECT_EQ(payment.boxes.size(), 2u);
}

TEST(DailyRules, ABoxWithoutItsRewardSetWaitsForIt)
{
    LiveGame live(Player());
    auto &sets = GameEntry::ConfigManager().rewardSetInfoDic.Change();
    const int id = Daily().GetThisMonthRewardIdList(december)[0];
    // This must be a copy, because the row itself is removed on the next line.
    const RewardSetInfo set = sets[id];
    sets.Remove(id);
    WinDay(1);
    EXPECT_TRUE(Daily().PayPassedDay().value().boxes.empty());
    sets[id] = set;
    // Two wins are no threshold of their own. The one box paid here is the first one, which stayed
    // due while its row was missing.
    WinDay(2);
    EXPECT_EQ(Daily().PayPassedDay().value().boxes.size(), 1u);
}

TEST(DailyRules, BothActivitiesComeBackFromTheServer)
{
    std::string upload;
    {
        LiveGame live(Player(wednesday));
        Daily().SetWatchAd({.year = 2025, .month = 12, .day = 2});
        WinDay(2);
        Daily().PayPassedDay();
        Weekday().UpdatePlayerProgress(1);
        // The upload is taken after the payment, so it carries the opened box as well as the win.
        upload = live.game.user.Saved.ToJson();
    }
    LiveGame live(Player(wednesday));
    live.game.user.Saved.Take(30, upload);
    // The second player has no save in common with the first. This win exists only locally, and
    // the login has to merge it with the server's record.
    WinDay(3);
    Daily().PostLoginCheck();
    // 335 empty days reach to 1 December; the 2nd has 3 for video and win, the 3rd has 2 for a
    // win, and 28 days remain: 335 + 1 + 1 + 28 = 365.
    EXPECT_EQ(Daily().Data.DailyRecordString, "2025-2025:0|335|3|1|2|1|0|28");
    EXPECT_EQ(Daily().GetThisMonthCompleteCount(december), 2);
    // The server's record counts the first box as opened, and the next one needs three wins.
    EXPECT_TRUE(Daily().PayPassedDay().value().boxes.empty());
    EXPECT_TRUE(Weekday().ActivityCanShow());
    EXPECT_EQ(Weekday().RealProgress, 1);
}

TEST(DailyRules, TheLegacyRecordMovesOnceAndKeepsWhatWasWonOffline)
{
    LiveGame live(Player(), [](PlayerGame &game) {
        ActivityDailyChallenge old;
        old.MonthlyCompleteCountDic = {{"202402", 1}, {"202403", -7}};
        // 29 February exists in 2024 and is kept. 31 February does not and must vanish, just as
        // the count of -7 must become 0.
        old.DailyRecordString = R"({"record":["29/02/2024 00:00:00","{\"IsPassed\":true}","31/02/2024","{\"IsPassed\":true}"]})";
        game.preferences.SetText("ActivityDailyChallenge", Json::Write(old));
    });
    WinDay(31);
    Daily().PostLoginCheck();
    EXPECT_FALSE(Daily().Data.HasChangeSaveJson) << "it waits for the server";

    // Once the save has been written out, the next login check may move the old record.
    live.game.user.Saved.ToJson();
    Daily().PostLoginCheck();
    // 59 empty days lead up to 29 February. The next 670 are the 306 left in 2024 and 364 of 2025,
    // and the final 2 is the win of 31 December.
    EXPECT_EQ(Daily().Data.DailyRecordString, "2024-2025:0|59|2|1|0|670|2|1");
    EXPECT_EQ(Daily().Data.MonthlyCompleteCountDic, (std::map<std::string, int>{{"202402", 1}, {"202403", 0}, {"202512", 1}}));
    EXPECT_TRUE(Daily().CheckPassDate());
    EXPECT_EQ(ReadText(PlayerSettingEnum::ActivityDailyChallenge).find("2024"), std::string::npos);
}

TEST(WeekdayRules, OnlyAGivenUpMainLevelBreaksARow)
{
    struct Case
    {
        double day;
        GameMode lost;
        int wins;
    } cases[] = {{wednesday, GameMode::normal, 1}, {thursday, GameMode::normal, 0}, {thursday, GameMode::daily, 1}};
    // Wednesday's task merely counts wins, so a lost level costs nothing. Thursday's needs them in
    // a row, and there a main level resets it to 0 while a daily one does not.
    for(const Case &one : cases)
    {
        LiveGame live(Player(one.day));
        Weekday().UpdatePlayerProgress(1);
        live.game.events.FireNow(LevelGiveUpEventArg{one.lost});
        EXPECT_EQ(Weekday().RealProgress, one.wins);
        // The button's coins are the reward in proportion to the wins: 1 win of 5 for 50 coins
        // would give 10. Taking the amount uses it up, so the second call returns 0.
        EXPECT_EQ(Weekday().TakeButtonProgress().count, one.wins * Weekday().RewardCoinNum / Weekday().TargetNum);
        EXPECT_EQ(Weekday().TakeButtonProgress().count, 0);
    }
}

TEST(WeekdayRules, PopsOnceThenUntilPaidAndStartsAgainOnItsNextDay)
{
    LiveGame live(Player(wednesday));
    EXPECT_TRUE(Weekday().AutoPopUp());
    EXPECT_FALSE(Weekday().AutoPopUp());
    EXPECT_FALSE(Weekday().ClaimReward());
    // Five wins reach Wednesday's target. From here the window may pop up again, until the reward
    // is claimed.
    Weekday().UpdatePlayerProgress(5);
    EXPECT_TRUE(Weekday().AutoPopUp());
    EXPECT_TRUE(Weekday().ClaimReward());
    EXPECT_FALSE(Weekday().ClaimReward());
    EXPECT_FALSE(Weekday().AutoPopUp());

    live.GoTo(friday);
    EXPECT_FALSE(Weekday().ActivityCanShow());
    live.GoTo(monday);
    EXPECT_TRUE(Weekday().AutoPopUp());
    EXPECT_EQ(Weekday().RealProgress, 0);
    EXPECT_EQ(Weekday().TargetNum, 4);
}

TEST(WeekdayRules, TheNextTaskBeginsInTheFirstSecondOfItsDay)
{
    LiveGame live(Player(tuesday));
    EXPECT_FALSE(Weekday().ActivityCanShow());
    // Thirteen whole days after New Year is midnight at the start of the 14th, and the clock lands
    // half a second past it. No other call tells the activity that the day has changed.
    live.game.device.Pass(LiveGame::newYear + (wednesday - 1) * 86400 + 0.5 - live.game.device.utc);
    EXPECT_TRUE(Weekday().ActivityCanShow());
    EXPECT_EQ(Weekday().TargetNum, 5);
}

// A player who taps "Next" after the last win does not see the window that pays.
TEST(WeekdayRules, AReachedTaskIsPaidWhateverFollows)
{
    const TemporaryFolder folder;
    const auto coins = [] { return GameEntry::DataManager().PlayerGameData.GoldCnt; };
    for(const bool restarts : {false, true})
    {
        const std::string file = folder / ToText(restarts);
        // The optional lets the first session be destroyed before the second opens the same save.
        std::optional<LiveGame> live(Player(thursday, file));
        ASSERT_TRUE(Weekday().ActivityCanShow());
        ASSERT_TRUE(Weekday().NeedsWinsInARow());
        // Four wins reach Thursday's target, so the loss that follows must no longer break the
        // row.
        Weekday().UpdatePlayerProgress(4);
        live->game.Lose();
        EXPECT_TRUE(Weekday().CheckFinish());
        // The reward is noted now, because the activity may hold another task once the day has
        // changed.
        const int before = coins(), reward = Weekday().RewardCoinNum;
        if(restarts)
        {
            live.reset();
            live.emplace(Player(thursday + 1, file));
            Weekday().PostLoginCheck();
        }
        else
            live->GoTo(thursday + 1);
        EXPECT_EQ(coins() - before, reward) << restarts;
        live->GoTo(thursday + 2);
        EXPECT_EQ(coins() - before, reward) << "once";
    }
}

TEST(WeekdayRules, ABegunTaskGoesOnAfterAnUpdateThatMovesItToAnotherDay)
{
    const TemporaryFolder folder;
    for(const bool moved : {false, true})
    {
        LiveGame live(Player(wednesday + moved * 0.1, folder / "player.db"), [=](PlayerGame &game) {
            if(moved)
                game.config.dayOfWeekInfoDic.Change()[4] = {.id = 4, .dayOfWeekEnum = 3};
        });
        ASSERT_TRUE(Weekday().ActivityCanShow());
        EXPECT_EQ(Weekday().RealProgress, moved * 2);
        Weekday().UpdatePlayerProgress(moved ? 3 : 2);
        EXPECT_EQ(Weekday().ClaimReward(), moved);
        live.game.Pass(1.1);
    }
}

TEST(WeekdayRules, AnUnreadableRecordIsReportedAndReplaced)
{
    // The watch has to exist before the game starts, since the record is read during the start.
    Log::Watch log;
    LiveGame live(Player(wednesday), [](PlayerGame &game) { game.preferences.SetText("ActivityDayOfWeek", "{broken"); });
    EXPECT_NE(log.text.find("Catch Read ActivityDayOfWeek Error (the record is unreadable)"), std::string::npos) << log.text;
    EXPECT_TRUE(Weekday().ActivityCanShow());
}

TEST(WeekdayRules, ADamagedRecordPaysNothingAndEndsAtMidnight)
{
    LiveGame live(Player(tuesday), [](PlayerGame &game) {
        // With a target of -3, no progress at all would count as finished and the 50 coins would
        // be due. The end time is far off, yet a new task has to begin on Wednesday.
        game.preferences.SetText("ActivityDayOfWeek", R"({"LatestActiveEndTime":99999999999,"TargetNum":-3,"RewardCoinNum":50})");
    });
    EXPECT_FALSE(Weekday().ActivityCanShow());
    EXPECT_FALSE(Weekday().ClaimReward());
    live.GoTo(wednesday);
    EXPECT_TRUE(Weekday().ActivityCanShow());
}

TEST(WeekdayRules, AMissingRowIsReportedAndHidesTheTask)
{
    Log::Watch log;
    LiveGame live(Player(wednesday), [](PlayerGame &game) { game.config.dayOfWeekInfoDic.Change().Remove(4); });
    EXPECT_NE(log.text.find("DayOfWeekInfo: the row of weekday 3 "), std::string::npos) << log.text;
    EXPECT_FALSE(Weekday().ActivityCanShow());
}
