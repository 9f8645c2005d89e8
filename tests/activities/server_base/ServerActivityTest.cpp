/*
 * Plays a server-timed activity through opening, scoring, relaunching, ending and the start of its
 * next period. A small activity that holds points and counts its openings and endings sits on the
 * real base class, and the fixtures relaunch the game at chosen times to see what survives.
 * Progress exists twice, as saved text on the device and as the server's copy, so several tests
 * damage or replace the text to tell the two apart. The last test lets periods begin while a level
 * or a window is open.
 */
#include "activities/core/ServerActivity.h"
#include "activities/core/ActivityManager.h"
#include "engine/base/LogListener.h"
#include "frame/Device.h"
#include "net/protocol/Messages.pb.h"
#include "tests/support/ServerPlayTest.h"
#include "tools/play/WindowCloser.h"

namespace
{
struct PointsData : ActivityData
{
    int points = 0;

    // Raises a negative total to 0, so -3 becomes 0; there is no upper bound.
    void Clamp() override { points = std::max(points, 0); }
    // Passes the base's members on first, then its own. A field that is added to the struct but
    // not named here stays unknown to the visitor.
    static void Members(auto &&member)
    {
        ActivityData::Members(member);
        member("points", &PointsData::points);
    }
};

struct PointsActivity final : ServerActivity<PointsData>
{
    explicit PointsActivity(ActivityType type) : type(type) {}
    ActivityType GetActivityType() const override { return type; }
    const PlayerSetting<std::string> &SaveKey() const override { return key; }
    // Points are reset here and nowhere else in this class, so a period that shows 0 points after
    // an earlier one had some has really been opened.
    void OnOpenActivity() override
    {
        Data().opening = true;
        Data().points = 0;
        ++opened;
    }
    // Leaves the points as they are: a period that is prolonged after its end must go on with
    // them, and one that awaits its settlement must still show them.
    void OnEndActivity() override
    {
        Data().opening = false;
        ++ended;
    }
    void OnServerClosed() override { OnClientInit(); }
    // Each call asks for a save. A second call right after the first is too soon for another
    // upload, but its points still reach the saved text and survive a relaunch.
    void Score(int points)
    {
        Data().points += points;
        SaveToServer();
    }

    using ServerActivity::ActivityClosed;
    static constexpr PlayerSetting<std::string> key{"PointsActivity"};
    const ActivityType type;
    // Counted per object, and each Launch makes a new one, so the tests read how often something
    // happened since the last launch.
    int opened = 0, ended = 0;
};

// A race runs from January 13th to 15th and finishes by itself. A pass lasts a month and is finished by hand.
template <ActivityType kind> struct PeriodTest : ServerPlayTest
{
    PeriodTest() : ServerPlayTest({.level = 30, .now = Noon(2026, 1, 13)}) { Launch(); }
    // A method of its own because gtest's ASSERT macros work only in functions that return void,
    // which a constructor is not. The activity has to exist before the game starts.
    void Launch()
    {
        activity.emplace(kind);
        ASSERT_TRUE(game.Start());
        game.Pass(0.2);
    }
    void LaunchAt(double utc)
    {
        // The old activity goes before the game it belongs to is replaced; Launch then builds a
        // new one that knows only what was stored.
        activity.reset();
        RelaunchAt(utc);
        Launch();
    }
    // As if the player had begun it under another calendar.
    void BeginAnother(const std::string &id, double end)
    {
        // The id and the end are written before Score, whose save then stores them together with
        // the 5 points.
        activity->Data().id = id;
        activity->Data().finishTime = std::int64_t(end);
        activity->Score(5);
        game.Pass(0.1);
    }
    // Hands the list straight to the manager, so its effect can be checked on the next line
    // without letting time pass.
    void List(const pb::Events &list) { GameEntry::ActivityManager().OnActivityList({200, list.SerializeAsString()}, true); }
    static pb::Event &Add(pb::Events &list, const std::string &id)
    {
        // The event stays owned by the list. The returned reference lets a caller add to it or
        // overwrite the 1000 seconds.
        pb::Event &event = *list.add_events();
        event.set_id(id);
        event.set_type(int(kind));
        event.set_remaining_seconds(1000);
        return event;
    }

    std::optional<PointsActivity> activity;
};
using TimedPeriod = PeriodTest<ActivityType::Race>;
using SettledPeriod = PeriodTest<ActivityType::BattlePass>;

struct NewPeriods : ServerPlayTest
{
    NewPeriods() : ServerPlayTest({.level = 60, .now = Noon(2026, 1, 12), .allActivities = true}) { game.Start(); }

    static bool Runs(ActivityType type) { return ActivityBase::Find(type)->ActivityCanShow(); }
    // Goes to one second after the next midnight and plays on for 70 seconds, which gives a new
    // period time to do any harm. From noon on the 12th, three calls lead to the 13th, 14th and
    // 15th.
    void PassMidnight()
    {
        SkipTo(double(TimeComponent::GetUnixTimeStampOfNextDay()) + 1);
        game.Pass(70);
    }
};
}

TEST_F(TimedPeriod, OpensUploadsEndsAndStartsAgain)
{
    ASSERT_TRUE(activity->ActivityCanOpen());
    // Noon minus 43200 seconds is the midnight that begins the 16th, so the whole of the 15th
    // belongs to the race.
    EXPECT_NEAR(double(activity->Face().endTime), Noon(2026, 1, 16) - 43200, 2);
    EXPECT_TRUE(GameEntry::ActivityManager().ActivityCanShow(ActivityType::Race));
    activity->Score(3);
    activity->Score(4); // too soon for another upload
    game.Pass(0.2);

    LaunchAt(Noon(2026, 1, 14));
    EXPECT_EQ(activity->Data().points, 7);
    EXPECT_EQ(activity->opened, 0);

    // Up to here the device has 7 points and the server 3, since only the first save was uploaded.
    // With the text unreadable, the relaunch has to take the server's 3.
    SaveText(PointsActivity::key, "damaged");
    game.Pass(0.1);
    LaunchAt(Noon(2026, 1, 14) + 60);
    EXPECT_EQ(activity->Data().points, 3) << "the server's copy";

    SkipTo(Noon(2026, 1, 16));
    game.Pass(3);
    EXPECT_EQ(activity->ended, 1);
    EXPECT_FALSE(activity->ActivityCanShow());

    LaunchAt(Noon(2026, 1, 31));
    EXPECT_TRUE(activity->ActivityCanOpen());
    EXPECT_EQ(activity->Data().points, 0);
}

// Both listed races differ from the running one. The first ends it and opens with 0 points, while
// the second overlaps and is passed over. The same list again must change nothing, which the 2
// points show.
TEST_F(TimedPeriod, AnotherIdInTheSameRunIsAnotherPeriod)
{
    activity->Score(5);
    game.Pass(0.2);
    pb::Events list;
    Add(list, "first");
    Add(list, "overlapping");
    List(list);
    EXPECT_EQ(activity->ended, 1);
    EXPECT_EQ(activity->Data().id, "first");
    EXPECT_EQ(activity->Data().points, 0);

    activity->Data().points = 2;
    List(list);
    EXPECT_EQ(activity->Data().points, 2);
    EXPECT_TRUE(activity->ActivityCanOpen());
}

// As after an update of the game whose calendar begins the races a day later.
TEST_F(TimedPeriod, ABegunPeriodOutlastsItsCalendarAndTheNextBeginsAfterIt)
{
    // The calendar's own id is read now, because BeginAnother overwrites it in the activity's
    // data.
    const std::string id = "8-1768176000", listed = activity->Data().id;
    const double end = Noon(2026, 1, 14) - 3600;
    BeginAnother(id, end);

    LaunchAt(end - 7200);
    EXPECT_EQ(std::pair(activity->Data().id, activity->Data().points), std::pair(id, 5));
    EXPECT_NEAR(double(activity->GetActivityEndTime()), end, 2);
    EXPECT_FALSE(activity->ActivityOutOfDate());
    // Brings the total to 7 and uploads it, so the server must also keep progress for an id that
    // its calendar does not list.
    activity->Score(2);
    game.Pass(0.2);
    SaveText(PointsActivity::key, "damaged");
    game.Pass(0.1);
    LaunchAt(end - 7200 + 60);
    EXPECT_EQ(std::pair(activity->Data().id, activity->Data().points), std::pair(id, 7)) << "the server's copy";

    // At the end, 11:00 on the 14th, the listed race still has 37 hours to run, so it opens at
    // once.
    SkipTo(end + 1);
    game.Pass(2);
    EXPECT_EQ(activity->ended, 1);
    EXPECT_EQ(std::pair(activity->Data().id, activity->Data().points), std::pair(listed, 0));
    LaunchAt(end + 3600);
    EXPECT_EQ(activity->Data().id, listed);
    EXPECT_EQ(activity->opened, 0);
}

TEST_F(TimedPeriod, OneThatIsNearlyOverWhenTheBegunOneEndsIsLeftOut)
{
    // The begun race ends at noon on the 15th, when the listed one has only 12 hours left. That is
    // too little to open it, and a relaunch does not change this.
    const double end = Noon(2026, 1, 15);
    BeginAnother("8-1768176000", end);
    LaunchAt(end - 3600);
    SkipTo(end + 1);
    game.Pass(2);
    EXPECT_EQ(activity->ended, 1);
    for(const double later : {60, 3600})
    {
        EXPECT_FALSE(activity->ActivityCanShow());
        LaunchAt(end + later);
    }
    LaunchAt(Noon(2026, 1, 31));
    EXPECT_TRUE(activity->ActivityCanOpen());
}

TEST_F(TimedPeriod, OneThatIsMadeLongerIsSoForWhoHasBegunIt)
{
    // The new end is read from the activity both while it runs and after relaunches, and must lie
    // two days after the first one each time.
    const std::int64_t end = activity->GetActivityEndTime(), later = end + 2 * TimeComponent::day;
    activity->Score(5);
    game.Pass(0.2);
    GiveMoreTime();
    Skip(10);
    activity->Score(1);
    game.Pass(0.2);
    EXPECT_NEAR(double(activity->GetActivityEndTime()), double(later), 2) << "while it is played";

    StartServer(game.device.utc); // the calendar of before
    // The second time is an hour past the end that the calendar gives, so the race is open there
    // only because its longer end was kept.
    for(const double time : {Noon(2026, 1, 14), double(end) + 3600})
    {
        LaunchAt(time);
        EXPECT_NEAR(double(activity->GetActivityEndTime()), double(later), 2);
        EXPECT_EQ(activity->Data().points, 6);
        EXPECT_TRUE(activity->ActivityCanOpen());
    }
}

TEST_F(TimedPeriod, OneThatAWrongDateHasEndedGoesOn)
{
    activity->Score(5);
    game.Pass(0.1);
    for(const double wrong : {Noon(2026, 1, 16), Noon(2026, 1, 31), Noon(2026, 1, 4)}) // a day without a race, and two others
    {
        LaunchAt(wrong);
        // A different race may be open on the wrong day, but not with these 5 points. On a day
        // without a race the points may remain, as long as it is closed.
        EXPECT_FALSE(activity->ActivityCanOpen() && activity->Data().points);
        // Returns to the right date after each wrong one, so the progress must outlive every
        // detour, including one that opens another race.
        LaunchAt(Noon(2026, 1, 14));
        EXPECT_TRUE(activity->ActivityCanOpen());
        EXPECT_EQ(activity->Data().points, 5);
    }
}

TEST_F(TimedPeriod, OneThatIsMadeLongerAfterItsEndGoesOn)
{
    activity->Score(5);
    SkipTo(Noon(2026, 1, 16));
    game.Pass(2);
    EXPECT_EQ(activity->ended, 1);
    pb::Events list;
    // The same id with time left means the ended race itself goes on, unlike a new id, which would
    // open with 0 points.
    Add(list, activity->Data().id).set_remaining_seconds(2 * TimeComponent::day);
    List(list);
    EXPECT_TRUE(activity->ActivityCanOpen());
    EXPECT_EQ(activity->Data().points, 5);
}

TEST_F(TimedPeriod, AnExcludedVersionIsToldThatItIsClosed)
{
    pb::Events list;
    Add(list, activity->Data().id).add_exclude(GameEntry::Device().GetAppVersion());
    List(list);
    EXPECT_TRUE(activity->ActivityClosed);
    // Finishing by hand acknowledges the closing. The same list then neither reports it again nor
    // brings the activity back.
    activity->ManualFinish();
    List(list);
    EXPECT_FALSE(activity->ActivityClosed);
    EXPECT_FALSE(activity->ActivityExist());
}

TEST_F(SettledPeriod, EverySeasonThatEndsInOneRunWaitsForItsSettlement)
{
    // There is no relaunch here, so the endings add up: January's pass has ended by February 1st
    // (2 - 1 = 1) and February's by March 1st (3 - 1 = 2).
    for(const int month : {2, 3})
    {
        activity->Score(month);
        game.Pass(0.2);
        SkipTo(Noon(2026, month, 1));
        game.Pass(2);
        EXPECT_EQ(activity->ended, month - 1);
        EXPECT_TRUE(activity->ActivityOutOfDate());
        EXPECT_EQ(activity->Data().points, month);

        activity->ManualFinish();
        EXPECT_TRUE(activity->ActivityCanOpen());
        EXPECT_FALSE(activity->ActivityOutOfDate());
        EXPECT_EQ(activity->Data().points, 0);
    }
}

TEST_F(SettledPeriod, AnEndedSeasonIsNotOpenedAgainAndTheNextKeepsItsServerCopy)
{
    activity->Score(5);
    game.Pass(0.2);
    LaunchAt(Noon(2026, 2, 2));
    EXPECT_EQ(activity->ended, 1);
    // Taken after the January pass was marked as ended but before it is settled.
    const std::string january = ReadText(PointsActivity::key);
    activity->ManualFinish();
    // Ten seconds apart from the earlier saves, the 9 points are uploaded, and they are later
    // needed from the server when the text is replaced.
    Skip(10);
    activity->Score(9);
    game.Pass(0.2);

    SaveText(PointsActivity::key, january); // a second device that was last used before the settlement
    game.Pass(0.1);
    LaunchAt(Noon(2026, 2, 3));
    // The restored text already says that January has ended, so it is neither opened nor ended a
    // second time. Settling it then leads to February's 9 points on the server.
    EXPECT_EQ(activity->opened + activity->ended, 0);
    EXPECT_EQ(activity->Data().points, 5);
    activity->ManualFinish();
    EXPECT_EQ(activity->Data().points, 9);
}

TEST_F(SettledPeriod, OneThatIsMadeLongerAfterItsEndGoesOnBeforeTheNext)
{
    activity->Score(5);
    game.Pass(0.2);
    LaunchAt(Noon(2026, 2, 1));
    EXPECT_TRUE(activity->ActivityOutOfDate());
    GiveMoreTime();
    LaunchAt(Noon(2026, 2, 1) + 3600);
    // The 5 points prove that this is January's pass and not a fresh one for February.
    EXPECT_EQ(activity->Data().points, 5);
    EXPECT_TRUE(activity->ActivityCanOpen());
    EXPECT_FALSE(activity->ActivityOutOfDate());
}

TEST_F(SettledPeriod, OutlastsTheServer)
{
    server.reset();
    // Scored without a server, so these points can come back later only from the device's saved
    // text.
    activity->Score(5);
    Skip(3600);
    EXPECT_TRUE(activity->ActivityCanOpen());

    LaunchAt(Noon(2026, 1, 14));
    EXPECT_FALSE(activity->ActivityCanShow()) << "dormant without a list";

    StartServer(Noon(2026, 1, 15));
    LaunchAt(Noon(2026, 1, 15));
    EXPECT_EQ(activity->Data().points, 5);
}

// A race begins on the 13th and a club treasure on the 15th.
TEST_F(NewPeriods, BeginWithoutDisturbingALevelOrAWindow)
{
    // Watches from the very start, so the count at the end covers errors of the whole test.
    const Log::Watch log;
    ReturnHome();
    player.EnterNextLevel();
    // Only compared, never used: the same address after midnight means the level was not replaced.
    const Level *const level = Levels().GetLevel();
    EXPECT_FALSE(Runs(ActivityType::Race));
    PassMidnight();
    EXPECT_EQ(Levels().GetLevel(), level);
    EXPECT_TRUE(Levels().CanPropClick());
    ClearLevel();
    ReturnHome();
    EXPECT_TRUE(Runs(ActivityType::Race));

    PassMidnight();
    ReturnHome();
    ActivityBase::Find(ActivityType::Race)->SelectOpenUI();
    game.Pass(1);
    const auto window = WindowCloser::TopWindow();
    // Without this, two missing windows would compare as equal below.
    ASSERT_TRUE(window);
    EXPECT_FALSE(Runs(ActivityType::ActivityTeamShopping));
    PassMidnight();
    EXPECT_EQ(WindowCloser::TopWindow(), window);
    ReturnHome();
    EXPECT_TRUE(Runs(ActivityType::ActivityTeamShopping));
    EXPECT_EQ(log.errors, 0) << log.text;
}
