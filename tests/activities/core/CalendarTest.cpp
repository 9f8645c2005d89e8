/*
 * Checks when the calendar opens and ends the periods of activities: by plan, level, country, the
 * player's own finishing and a corrected clock. Plan rewrites one column of the table before the
 * start, Diary records the events, and LiveGame moves the time, where day 20 is noon UTC of the
 * 20th. A turntable period ends by itself, whereas a BattlePass period outlasts its time until
 * ManualFinishActivity is called and holds the next one back.
 */
#include "activities/core/ActivityManager.h"
#include "data/tables/ActivityOpenInfo.h"
#include "data/tables/ActivityUnlockInfo.h"
#include "tests/support/LiveGame.h"
#include <gtest/gtest.h>

namespace
{
// Plans one activity for every day, and records its events.
struct Diary : Trackable
{
    explicit Diary(ActivityType type) : type(type) {}

    // Called while the game is being prepared, so that events of the start itself are recorded
    // too. The handlers refer to this object, which the tests therefore declare before the game.
    void Listen()
    {
        GameEntry::Event().Subscribe(*this, &Diary::OnOpen);
        GameEntry::Event().Subscribe(*this, &Diary::OnEnd);
        GameEntry::Event().Subscribe(*this, &Diary::OnWait);
    }
    void OnOpen(const OpenActivityEventArg &event) { Note(event.ActivityType, "open "); }
    void OnEnd(const ActivityEndEventArg &event) { Note(event.ActivityType, "end "); }
    void OnWait(const ManualFinishedActivityEndEventArg &event) { Note(event.ActivityType, "over "); }
    // Ignores other activities and a repetition of the last word: open, open, end is kept as "open
    // end ".
    void Note(ActivityType which, const char *word)
    {
        if(which == type && !text.ends_with(word))
            text += word;
    }
    std::string Take() { return std::exchange(text, ""); }

    ActivityType type;
    std::string text;
};

// Fills the column that cell points to: from20 on the 20th to 22nd of January, from23 on the rest
// of that month, and nothing on other days. The year is not looked at.
void Plan(PlayerGame &game, std::string ActivityOpenInfo::*cell, const std::string &from20, const std::string &from23)
{
    for(auto &[id, row] : game.config.activityOpenInfoDic.Change())
        row.*cell = row.month > 1 || row.day < 20 ? "" : row.day < 23 ? from20 : from23;
}
}

TEST(Calendar, OneThatEndsByItselfLastsExactlyItsTime)
{
    Diary diary(ActivityType::ActivityTurnTable);
    LiveGame live({.day = 20, .level = 30}, [&](PlayerGame &game) {
        Plan(game, &ActivityOpenInfo::ActivityTurnTable, "2026,1,20,12/2026,1,22,6", "");
        diary.Listen();
    });
    ActivityManager &calendar = GameEntry::ActivityManager();
    EXPECT_FALSE(calendar.Current(diary.type)) << "not in its first second";
    live.game.Pass(2.1);
    ASSERT_TRUE(calendar.Current(diary.type));
    EXPECT_EQ(diary.Take(), "open ");
    live.GoTo(21.5);
    EXPECT_TRUE(calendar.Current(diary.type)) << "over midnight";
    live.GoTo(22.75 + 0.001);
    EXPECT_FALSE(calendar.Current(diary.type));
    EXPECT_EQ(diary.Take(), "end ");
}

TEST(Calendar, OneThatThePlayerFinishesHoldsTheNextOneBack)
{
    Diary diary(ActivityType::BattlePass);
    TemporaryFolder disk;
    const auto plan = [&](PlayerGame &game) {
        Plan(game, &ActivityOpenInfo::BattlePass, "2026,1,20,0/2026,1,22,0", "2026,1,23,0/2026,1,30,0");
        diary.Listen();
    };
    {
        LiveGame live({.file = disk / "player", .day = 20, .level = 30}, plan);
        live.GoTo(22.6);
        // The planned time has passed, yet the period stays current, and the event is "over"
        // instead of "end".
        EXPECT_TRUE(GameEntry::ActivityManager().Current(diary.type)) << "its rewards wait";
        EXPECT_EQ(diary.Take(), "over ");
    }
    LiveGame live({.file = disk / "player", .day = 24}, plan);
    live.game.Pass(2);
    // Day 24 lies in the second period, but the first is still the current one. Finishing it
    // brings the period of the 23rd, which starts 3 days after that of the 20th, and the new one
    // is announced before the old one's end.
    const std::int64_t begin = GameEntry::ActivityManager().Current(diary.type)->StartTime;
    EXPECT_EQ(diary.Take(), "over ");
    EXPECT_TRUE(GameEntry::ActivityManager().ManualFinishActivity(diary.type));
    live.game.Pass(2);
    EXPECT_EQ(GameEntry::ActivityManager().Current(diary.type)->StartTime - begin, 3 * 86400);
    EXPECT_EQ(diary.Take(), "open end ");
}

TEST(Calendar, OpensByLevelAndCountry)
{
    // Level 8 is enough and 7 is not. A closed list shuts its members out, and an open list admits
    // its members alone. The last case has both: US is not on the closed list and may play,
    // although the open list lacks it.
    struct Case
    {
        const char *country, *closed, *open;
        int level;
        bool shows;
    } cases[] = {
        {"US", "", "", 7, false},  {"US", "", "", 8, true},    {"US", "US", "", 8, false},
        {"US", "DE", "", 8, true}, {"US", "", "DE", 8, false}, {"US", "DE", "FR", 8, true},
    };
    for(const Case &one : cases)
    {
        LiveGame live({.day = 20, .level = one.level, .country = one.country}, [&](PlayerGame &game) {
            Plan(game, &ActivityOpenInfo::ActivityTurnTable, "2026,1,20,0/2026,1,22,0", "");
            ActivityUnlockInfo &rules = game.config.activityUnlockInfoDic.Change()[30];
            // An empty text must give an empty list, since a list with one empty name would no
            // longer be empty.
            rules.closeCountry = *one.closed ? std::vector<std::string>{one.closed} : std::vector<std::string>{};
            rules.openCountry = *one.open ? std::vector<std::string>{one.open} : std::vector<std::string>{};
        });
        EXPECT_EQ(GameEntry::ActivityManager().Current(ActivityType::ActivityTurnTable) != nullptr, one.shows)
            << one.level << " closed " << one.closed << " open " << one.open;
    }
}

TEST(Calendar, ALoginFromAClosedCountryEndsWhatIsOpen)
{
    Diary diary(ActivityType::ActivityTurnTable);
    LiveGame live({.day = 20, .level = 30}, [&](PlayerGame &game) {
        Plan(game, &ActivityOpenInfo::ActivityTurnTable, "2026,1,20,0/2026,1,22,0", "");
        game.config.activityUnlockInfoDic.Change()[30].closeCountry = {"DE"};
        diary.Listen();
    });
    // The region changes after the start, when the period is already open, so the login has to end
    // it.
    live.game.data.RegionData.CurRegionCode = "DE";
    live.game.user.LoggedIn.Fire();
    EXPECT_FALSE(GameEntry::ActivityManager().Current(diary.type));
    live.game.Pass(2);
    EXPECT_EQ(diary.Take(), "open end ");
}

TEST(Calendar, OneThatWasFinishedEarlyStaysAwayOverNightAndAfterARestart)
{
    TemporaryFolder disk;
    const auto plan = [](PlayerGame &game) {
        Plan(game, &ActivityOpenInfo::BattlePass, "2026,1,20,0/2026,1,23,0", "2026,1,23,0/2026,1,30,0");
    };
    {
        LiveGame live({.file = disk / "player", .day = 20, .level = 30}, plan);
        // Returns false here, where the next period is not due yet, but still ends the current
        // one, as the checks on days 21 and 22 show.
        EXPECT_FALSE(GameEntry::ActivityManager().ManualFinishActivity(ActivityType::BattlePass));
        live.GoTo(21);
        EXPECT_FALSE(GameEntry::ActivityManager().Current(ActivityType::BattlePass));
    }
    LiveGame live({.file = disk / "player", .day = 22}, plan);
    EXPECT_FALSE(GameEntry::ActivityManager().Current(ActivityType::BattlePass));
    live.GoTo(23);
    EXPECT_TRUE(GameEntry::ActivityManager().Current(ActivityType::BattlePass));
}

TEST(Calendar, PeriodsOpenedWhileTheClockWasAheadAreClosedAgain)
{
    constexpr double day = 40;
    // Gives the periods that are open after a start on startDay; the clock is corrected on the way
    // unless correctedTo is 0.
    const auto openKinds = [](double startDay, std::int64_t correctedTo) {
        LiveGame live({.day = startDay, .level = 60});
        live.game.Pass(1.1);
        if(correctedTo)
            GameEntry::TimeComponent().CorrectTime(correctedTo);
        live.game.Pass(2.1);
        return GameEntry::ActivityManager().CurrentActivityTimeInfo();
    };
    const auto usual = openKinds(day, 0);
    // Makes sure that day 300 has other periods than day 40, or the next comparison would prove
    // nothing. There, 40 days after newYear less half a day is noon of day 40, the same moment at
    // which the usual game starts.
    EXPECT_NE(openKinds(300, 0), usual);
    EXPECT_TRUE(openKinds(300, std::int64_t(LiveGame::newYear + day * 86400 - 43200)) == usual);
}

TEST(Calendar, ADayWithoutPlanEndsNothingEarly)
{
    LiveGame live({.day = 5600, .level = 30}); // behind the last row
    EXPECT_TRUE(GameEntry::ActivityManager().CurrentActivityTimeInfo().empty());
    // Crosses a midnight between two days without a row. Nothing is compared afterwards; getting
    // through is the test.
    live.GoTo(5601);
}

TEST(CalendarYears, ReachToTheEndOf2040)
{
    ConfigManager config(CONTENT_DIR);
    // Covers the first and last day of the plan, ends and beginnings of years, and a 29 February.
    // One day past the end the search gives null.
    for(const int date : {20260101, 20281231, 20290101, 20320229, 20401231})
    {
        const ActivityOpenInfo *day = config.FindActivityOpenInfo(TimeComponent::DateAsInt(date));
        ASSERT_TRUE(day) << date;
        EXPECT_EQ(day->id, date);
        EXPECT_FALSE(day->StarChest.empty()) << date;
    }
    EXPECT_FALSE(config.FindActivityOpenInfo(TimeComponent::DateAsInt(20410101)));
}
