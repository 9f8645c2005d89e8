/*
 * Leads a player through 150 stops in each time zone and compares the count-downs on the home
 * screen with what the activities do. ReadClocks turns each text into a span of absolute time in
 * which the end must lie, so readings from different stops and windows can be compared. GoOn
 * derives the next stop from the last readings. The helpers need the home screen, so GoOn and
 * CheckWindow finish by returning to it.
 */
#include "activities/core/ActivityManager.h"
#include "activities/video_coins/ActivityWatchAds.h"
#include "engine/gui/Text.h"
#include "frame/ui/UISortingOrder.h"
#include "tests/support/ServerPlayTest.h"
#include "tools/play/WindowCloser.h"
#include "ui/screens/home/HomePage.h"
#include "ui/screens/home/MainMenu_UIView.h"

// The calendar's days begin at midnight UTC, and the player's own days at local midnight. These tests read every clock at home as the
// player does, in several time zones, and watch what happens when it runs out.

namespace
{
struct Zone
{
    const char *name;
    double hours;               // ahead of UTC
    long long summerBegins = 0; // UTC; then local time is one more hour ahead
};

// "5h 03m" says that the end lies between these times.
struct CountDown
{
    std::int64_t earliest = 0, latest = 0;
    // Spans that overlap can mean the same end, even if one text shows minutes and the other
    // seconds.
    bool Agrees(const CountDown &other) const { return earliest <= other.latest && other.earliest <= latest; }
};
using Clocks = std::map<ActivityType, CountDown>;

struct HomeClocks : ServerPlayTest, testing::WithParamInterface<Zone>
{
    HomeClocks() : ServerPlayTest({.level = 120, .now = Noon(2026, 2, 7), .allActivities = true})
    {
        game.device.zoneOffset = int(GetParam().hours * TimeComponent::hour);
        game.device.summerBegins = GetParam().summerBegins;
        // A zone without summer time has 0 here, so its summer ended 200 days after the start of
        // 1970 and has no effect.
        game.device.summerEnds = GetParam().summerBegins + 200 * TimeComponent::day;
    }

    static void FindClocks(const gui::Object &object, std::vector<CountDown> &found)
    {
        int count = 0, rest = 0;
        char unit[2] = {}, smallUnit[2] = {};
        const auto *text = dynamic_cast<const gui::Text *>(&object);
        // A text is a clock only if all four parts are read. Each unit is one letter, and its
        // buffer needs a second place for the closing zero.
        if(text && text->OnScreen() && std::sscanf(text->GetText().c_str(), "%d%1[dhm] %d%1[hms]", &count, unit, &rest, smallUnit) == 4)
        {
            const auto seconds = [](char one) { return one == 'd' ? 86400 : one == 'h' ? 3600 : one == 'm' ? 60 : 1; };
            // "5h 03m" gives 5 * 3600 + 3 * 60 = 18180 seconds from now. The text hides up to one
            // more minute, so the span reaches from 18178 to 18240 seconds.
            const std::int64_t end = TimeComponent::Ts() + count * seconds(*unit) + rest * seconds(*smallUnit);
            found.push_back({end - 2, end + seconds(*smallUnit)}); // the text may be a second old
        }
        if(const auto *component = dynamic_cast<const gui::Component *>(&object))
            for(int i = 0; i < component->ChildCount(); ++i)
                FindClocks(component->ChildAt(i), found);
    }
    static std::vector<CountDown> ClocksOn(const gui::Object &object)
    {
        std::vector<CountDown> found;
        FindClocks(object, found);
        return found;
    }

    static const gui::Object *ButtonOf(ActivityType type)
    {
        // The clock of the golden goods is on the goal bar and not among the buttons. For other
        // types the result may be null, which ReadClocks skips.
        const HomePage &home = GameEntry::UIManager().GetUI<MainMenu_UIView>()->Middle();
        if(type == ActivityType::ActivityCollect)
            return &home.GoalBar();
        return home.buttons.GetButtonByType(type);
    }
    static Clocks ReadClocks()
    {
        Clocks clocks;
        for(const ActivityBase *activity : ActivityBase::All())
            if(const gui::Object *button = ButtonOf(activity->GetActivityType()))
                for(const CountDown &clock : ClocksOn(*button))
                    clocks[activity->GetActivityType()] = clock;
        return clocks;
    }

    // Stops ten minutes before the next clock runs out, and again right after it.
    void GoOn(const Clocks &clocks)
    {
        const std::int64_t now = TimeComponent::Ts();
        std::int64_t next = now + TimeComponent::day;
        // With 3600 seconds left, the stop comes after 3000. The 600 that remain there are below
        // 660, so the next stop is 5 seconds after the latest end. The 60 seconds between both
        // limits keep a slightly different reading from causing a tiny step. Without clocks, a
        // whole day passes.
        for(const auto &[type, clock] : clocks)
            next = std::min(next, clock.earliest > now + 660 ? clock.earliest - 600 : std::max(clock.latest, now) + 5);
        SkipTo(double(next));
        GameEntry::ActivityManager().RequestActivityOpen(); // as at each start
        game.Pass(1);
        ReturnHome();
    }

    void CheckWindow(ActivityType type, const CountDown &clock)
    {
        hand.Tap(*ButtonOf(type));
        game.Pass(2);
        const auto window = WindowCloser::TopWindow();
        ASSERT_TRUE(window) << ToName(type);
        for(const CountDown &inside : ClocksOn(*Shows(*window)->GetRootGcom()))
            EXPECT_TRUE(inside.Agrees(clock)) << "the window of " << ToName(type) << " shows another time than its button";
        ReturnHome();
    }
};
}

TEST_P(HomeClocks, RunOutWhenTheirActivityEnds)
{
    ASSERT_TRUE(game.Start());
    ActivityWatchAds &videos = GameEntry::DataManager().Get<ActivityWatchAds>();
    std::set<ActivityType> seen;
    Clocks before;
    for(int stop = 0; stop < 150; ++stop)
    {
        // Read before time moves on, so that a reset on the way shows up as a smaller number.
        const int watched = videos.watchProgress();
        GoOn(before);
        const std::int64_t now = TimeComponent::Ts();
        const Clocks clocks = ReadClocks();
        // Checks the spans of the previous stop. Inside a span either outcome is right, so just
        // moments outside it are judged. After it, the activity may have begun again if its new
        // clock ends later than now.
        for(const auto &[type, old] : before)
        {
            const auto clock = clocks.find(type);
            const std::string what = Format("{0} on {1}", ToName(type), TimeComponent::DateAsInt(TimeComponent::UTCNow()));
            if(now < old.earliest)
                EXPECT_TRUE(clock != clocks.end() && clock->second.Agrees(old)) << what << " ended before its clock";
            else if(now > old.latest)
                EXPECT_TRUE(clock == clocks.end() || clock->second.earliest > now) << what << " goes on after its clock";
            if(now < old.earliest && type == ActivityType::ActivityWatchAds)
                EXPECT_GE(videos.watchProgress(), watched) << what << " started again before its clock had run out";
        }
        // The window of each activity is compared once, when its first clock appears.
        for(const auto &[type, clock] : clocks)
            if(seen.insert(type).second)
                CheckWindow(type, clock);
        // Adds a video at each stop, so that there is progress which too early a reset would lose.
        if(clocks.contains(ActivityType::ActivityWatchAds) && !videos.IsComplete())
            videos.AddProgress();
        before = clocks;
    }
    EXPECT_GE(seen.size(), 19) << "all but the new player's offer";
}

// Local midnight falls at 8:00, 5:00, 18:30 and 11:00 UTC while no summer time applies, so the
// player's day and the calendar's part at different hours. The names become part of the test
// names, in which googletest allows no spaces.
INSTANTIATE_TEST_SUITE_P(In, HomeClocks,
                         testing::Values(Zone{"LosAngeles", -8}, Zone{"NewYork", -5, 1'772'953'200}, Zone{"Kolkata", 5.5},
                                         Zone{"Auckland", 13}),
                         [](const auto &zone) { return zone.param.name; });
