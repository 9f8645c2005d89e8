/*
 * Checks the game's clock against a device whose date, time since boot and boot count are set by
 * hand. StartTime builds the time from the saved settings and the device, CorrectByDevice then
 * weighs the device's date, and CorrectTime sets the time of a server. Tests that span several
 * starts make a new SmallGame on the same folder, so the saved settings are what links them. The
 * later tests cover local midnights, weekdays and the texts for durations.
 */
#include "frame/GameUtils.h"
#include "frame/LanguageDataComponent.h"
#include "tests/frame/SmallGame.h"
#include "tests/support/TemporaryFolder.h"
#include <cmath>
#include <gtest/gtest.h>

using namespace PlayerSettingEnum;

TEST(Clock, GoesOnFromWhatWasSaved)
{
    constexpr std::int64_t open = 1'700'000'000;
    struct Case
    {
        const char *what;
        // saved is the game's time at the moment the device booted and elapsed the time since boot
        // when last saved, so their sum is the last time known. In the same boot the time is saved
        // + sinceBoot, here open + 6000. After a reboot with a date that can't be used it is the
        // last time known plus the new sinceBoot: open + 5000 + 100. -1 stands for nothing saved.
        std::int64_t saved, elapsed;
        const char *boot;
        double utc, sinceBoot;
        std::int64_t now;
    } cases[] = {
        {"first start", -1, -1, "", 1'750'000'000, 300, 1'750'000'000},
        {"closed for a while, device clock put forward", open, 5000, "1", 1'900'000'000, 6000, open + 6000},
        {"closed for a while, device clock put back", open, 5000, "1", 1'600'000'000, 6000, open + 6000},
        {"device restarted", open, 5000, "0", open + 10'000, 100, open + 10'000},
        {"device off overnight, on for longer than before", open, 5000, "0", open + 50'000, 7000, open + 50'000},
        {"device restarted, its clock put back", open, 5000, "0", 1'600'000'000, 100, open + 5100},
        {"restarted, saved before starts were told apart", open, 5000, "", open + 10'000, 100, open + 10'000},
        {"device restarted with a date in 2099", open, 5000, "0", 4'070'908'800, 100, open + 5100},
        {"first started with a date in 2099, which is right again", 4'070'908'800, 5000, "1", 1'750'000'000, 6000, 1'750'000'000},
    };
    for(const Case &one : cases)
    {
        SmallGame game;
        game.device.utc = one.utc;
        game.device.sinceBoot = one.sinceBoot;
        game.settings.SaveSetting(SystemOpenTime, one.saved);
        game.settings.SaveSetting(SystemElapsedTime, one.elapsed);
        game.settings.SaveSetting(SystemBootId, one.boot);
        game.clock.StartTime();
        EXPECT_EQ(TimeComponent::Ts(), one.now) << one.what;
        // Once started, the clock follows the time since boot: the date jumps back 5000 s, yet 60
        // s have passed.
        game.device.utc -= 5000;
        game.device.sinceBoot += 60;
        EXPECT_EQ(TimeComponent::Ts(), one.now + 60) << one.what;
    }
}

// The game's own server takes the time from the device.
TEST(Clock, IsCorrectedByTheDeviceAfterARebootOnly)
{
    constexpr std::int64_t right = 1'800'000'000, last = right + 35 * 86400;
    struct Case
    {
        const char *what, *lastBoot;
        double utc;
        std::int64_t now;
    } cases[] = {
        {"a day later", "0", last + 86400, last + 86400},
        {"put back while the device is on", "1", right, last + 100},
        {"put forward while the device is on", "1", last + 86400, last + 100},
        {"the device has lost its date", "0", 946'684'800, last + 5100},
    };
    for(const Case &one : cases)
    {
        SmallGame game;
        game.device.utc = one.utc;
        game.device.sinceBoot = 5100;
        // Together with the 5000 below, this makes last the latest time known. In the same boot
        // the result is last - 5000 + 5100 = last + 100, whatever the device's date says.
        game.settings.SaveSetting(SystemOpenTime, last - 5000);
        game.settings.SaveSetting(SystemElapsedTime, 5000);
        game.settings.SaveSetting(SystemBootId, one.lastBoot);
        game.clock.StartTime();
        game.clock.CorrectByDevice();
        EXPECT_EQ(TimeComponent::Ts(), one.now) << one.what;
    }
}

// The days are those of the device's date and of the game's clock at each start.
TEST(Clock, OneStartWithADateThatIsBehindDoesNotMoveIt)
{
    struct Case
    {
        const char *what;
        // One date per start. A date ahead is taken at once. One that falls behind is held off at
        // first and believed when the next start is behind as well: 92 gives 101, the second 92
        // gives 92. The two need not be equal, as after 121 the dates 102 and 103 lead to 103.
        // After a single start ahead, a date that fits the days before it is taken right away:
        // 101, 121, 102.
        std::vector<double> device, game;
        bool reboots = true; // before each start, otherwise only before the first three
    } cases[] = {
        {"behind once", {100, 101, 92, 102}, {100, 101, 101, 102}},
        {"behind twice", {100, 101, 92, 92, 103}, {100, 101, 101, 92, 103}},
        {"behind, right, behind", {100, 101, 61, 102, 62, 103}, {100, 101, 101, 102, 102, 103}},
        {"behind at the first reboot", {100, 92, 102}, {100, 100, 102}},
        {"ahead at the first start", {121, 102, 103}, {121, 121, 103}},
        {"ahead once", {100, 101, 121, 102, 93, 103}, {100, 101, 121, 102, 102, 103}},
        {"ahead for long", {100, 121, 122, 103, 104}, {100, 121, 122, 122, 104}},
        {"put right while the device is on", {100, 101, 92, 102}, {100, 101, 101, 102}, false},
        {"put back for good", {100, 101, 92, 92, 50}, {100, 101, 101, 92, 92}, false},
    };
    for(const Case &one : cases)
    {
        // One folder for each case, shared by its starts, so that what a start has saved is found
        // by the next and not by another case.
        const TemporaryFolder disk;
        std::vector<double> days;
        for(std::size_t start = 0; start < one.device.size(); ++start)
        {
            SmallGame game(disk / "player");
            // Without reboots the count stays at 2 from the third start on, so later starts see
            // the same boot.
            game.device.boots = one.reboots ? int(start) : int(std::min<std::size_t>(start, 2));
            game.device.utc = 1'800'000'000 + one.device[start] * TimeComponent::day;
            game.device.sinceBoot += 10 * double(start);
            game.clock.StartTime();
            game.clock.CorrectByDevice();
            // Rounding hides the seconds that the starts add; only whole days are compared.
            days.push_back(std::round(double(TimeComponent::Ts() - 1'800'000'000) / TimeComponent::day));
            game.Pass(2);
        }
        EXPECT_EQ(days, one.game) << one.what;
    }
}

// As a laptop with an empty battery: it has a date of its own at each boot, until the network tells the right one.
TEST(Clock, TakesADateThatTheDeviceGetsWhileTheGameRuns)
{
    const TemporaryFolder disk;
    double right = 1'800'000'000;
    // The list is worked out once, before right moves on. The last two dates are therefore the
    // same, 11 and 12 days behind the right one of their turn.
    for(const double lost : {right, 946'684'800., right - 9 * 86400, right - 9 * 86400})
    {
        SmallGame game(disk / "player");
        // right grows by a day each turn, so each start is a new boot.
        game.device.boots = int(right / 86400);
        game.device.utc = lost;
        game.clock.StartTime();
        game.clock.CorrectByDevice();
        game.device.utc = right;
        // A jump after a start with a wrong date is taken as the correction. The next jump is not,
        // nor is the first one when the date was right from the beginning.
        game.Pass(2);
        EXPECT_NEAR(double(TimeComponent::Ts()), right, 3) << lost;
        game.device.utc += 86400; // by the player
        game.Pass(2);
        // The tolerance has to cover the two times two seconds that have passed since right was
        // set.
        EXPECT_NEAR(double(TimeComponent::Ts()), right, 5) << lost;
        right += 86400;
    }
}

TEST(Clock, FollowsTheServer)
{
    SmallGame game;
    game.clock.StartTime();
    game.clock.CorrectTime(1'800'000'000);
    EXPECT_EQ(TimeComponent::Ts(), 1'800'000'000);
    game.Pass(30, 0.5);
    EXPECT_EQ(TimeComponent::Ts(), 1'800'000'030);

    // In this mode the server's time is ignored and the device's date shows through, cut to whole
    // seconds.
    game.clock.SetClientTestMode(true);
    EXPECT_EQ(TimeComponent::Ts(), std::int64_t(game.device.utc));
}

TEST(Clock, NoticesANewDayOnce)
{
    SmallGame game;
    game.clock.StartTime();
    game.clock.StartCheckDay();
    const int today = game.settings.ReadSetting(TimeDay);
    EXPECT_EQ(today, GameUtils::DaySince1970(TimeComponent::Now()));
    // Moves the device to two seconds before midnight without running frames. The 1.5 s after it
    // stay within the day, and the next 2 s cross into the new one.
    game.device.Pass(double(TimeComponent::GetTimeStampOfNextDay() - TimeComponent::Ts() - 2));
    game.Pass(1.5, 0.5);
    EXPECT_EQ(game.settings.ReadSetting(TimeDay), today);
    game.Pass(2, 0.5);
    EXPECT_EQ(game.settings.ReadSetting(TimeDay), today + 1);
}

namespace
{
// Two hours ahead in summer, one in winter. In 2025 the clocks change on March 30th and October 26th, at 01:00 UTC.
struct CentralEurope : WallClock
{
    double Utc() const override { return 1'750'000'000; }
    double SinceBoot() const override { return 100; }
    std::string BootId() const override { return "1"; }
    // Summer includes its first second and excludes its last bound, which is already winter time.
    int ZoneOffset(long long utc) const override { return utc >= 1'743'296'400 && utc < 1'761'440'400 ? 7200 : 3600; }
};
}

TEST(Clock, KnowsLocalMidnightInSummerAndWinter)
{
    SmallGame game;
    const CentralEurope device;
    // Made after the game, so that the static functions work with this device and its zone.
    TimeComponent clock(device);
    struct Case
    {
        DateTime now;
        double hoursToMidnight;
    } cases[] = {
        {{.year = 2025, .month = 7, .day = 1, .hour = 0, .minute = 30}, 23.5}, // an hour in which winter time is still yesterday
        {{.year = 2025, .month = 1, .day = 15, .hour = 0, .minute = 30}, 23.5},
        {{.year = 2025, .month = 7, .day = 1, .hour = 23, .minute = 30}, 0.5},
        {{.year = 2025, .month = 3, .day = 30, .hour = 0, .minute = 0}, 23},  // a short day
        {{.year = 2025, .month = 10, .day = 26, .hour = 0, .minute = 0}, 25}, // a long one
        {{.year = 2024, .month = 12, .day = 31, .hour = 12, .minute = 0}, 12},
    };
    for(const Case &one : cases)
    {
        // The stamp is in UTC while the date is local, so the distance to the next midnight shows
        // whether each end used its own offset. On March 30th the offset grows by an hour and 23
        // are left; on October 26th there are 25.
        const std::int64_t now = TimeComponent::GetDateStamp(one.now), next = TimeComponent::GetTimeStampOfNextDay(now);
        DateTime back = TimeComponent::GetDateTime(now * 1000);
        // The table leaves the weekday out, so it is taken over before the whole dates are
        // compared.
        back.dayOfWeek = one.now.dayOfWeek;
        EXPECT_EQ(back, one.now);
        EXPECT_EQ(double(next - now) / 3600, one.hoursToMidnight) << one.now.month << '/' << one.now.day;
    }
    // Given in seconds here and in milliseconds above; both are understood. This is a Sunday, day
    // 0.
    EXPECT_EQ(TimeComponent::GetDateTime(1'750'000'000).dayOfWeek, 0);
    // This one and the next go by UTC, not by the local zone: the result is midnight UTC, and the
    // text means 15:00 UTC.
    EXPECT_EQ(TimeComponent::GetUnixTimeStampOfNextDay(1'750'000'000), 1'750'032'000);
    EXPECT_EQ(TimeComponent::CfgStrToTimeStamp("2025,6,15,15"), 1'749'999'600);
}

TEST(Clock, WritesDurations)
{
    const LanguageDataComponent english({});
    struct Case
    {
        // Fractions are cut off: 125.9 is 2m 05s. The limit form drops seconds from an hour on and
        // keeps a space at its end; the reward form leaves out units that are zero, so 0 gives an
        // empty text.
        double seconds;
        const char *limit, *infinite, *reward;
    } cases[] = {
        {0, "0m 00s", "0:00", ""},
        {125.9, "2m 05s", "2:05", "2m5s"},
        {3725, "1h 02m ", "1:02:05", "1h2m5s"},
        {5400, "1h 30m ", "1:30:00", "1h30m"},
        {86399, "23h 59m ", "23:59:59", "23h59m59s"},
        {90061, "1d 1h", "1d 1h", "1d1h1m1s"},
    };
    for(const Case &one : cases)
    {
        EXPECT_EQ(TimeComponent::GetTimeStringLimitTime(one.seconds), one.limit);
        EXPECT_EQ(TimeComponent::GetTimeStringInfiniteTime(one.seconds), one.infinite);
        EXPECT_EQ(TimeComponent::GetRewardTimeString(one.seconds), one.reward);
    }
}

TEST(Clock, WritesDurationsWithFixedWidths)
{
    const LanguageDataComponent english({});
    EXPECT_EQ(TimeComponent::TimeFormat(90061), "1d1h");
    // The larger unit needs more than its bound: exactly a day is still in hours, and exactly an
    // hour still in minutes.
    EXPECT_EQ(TimeComponent::TimeFormat(86400), "24h0m");
    EXPECT_EQ(TimeComponent::TimeFormat(3600), "60:00");
    EXPECT_EQ(TimeComponent::GetTimeCountForma(90125), "25:02:05");
    EXPECT_EQ(TimeComponent::GetTimeString(125.9), "02:05");
    // 90119 is a day, an hour and 119 s. These make two minutes here, while the forms above cut
    // off what is left over.
    EXPECT_EQ(TimeComponent::GetTimeStringDHM(90119), "01d01h02m");
}

TEST(Clock, FindsTheNextWeekday)
{
    SmallGame game;
    game.clock.StartTime();
    game.clock.CorrectTime(TimeComponent::GetDateStamp({.year = 2025, .month = 12, .day = 31, .hour = 10, .minute = 30})); // a Wednesday
    struct Case
    {
        // 0 is Sunday. The current minute still counts, so 10:30 on Wednesday is today, while
        // 10:29 is a week later. Thursday 0:00 is the next day, across the end of the year.
        int weekday, hour, minute, date;
    } cases[] = {{3, 10, 30, 20251231}, {3, 10, 29, 20260107}, {4, 0, 0, 20260101}, {0, 0, 0, 20260104}, {2, 23, 0, 20260106}};
    for(const auto &[weekday, hour, minute, date] : cases)
    {
        const DateTime next = TimeComponent::GetNextWeekday(weekday, hour, minute);
        EXPECT_EQ(TimeComponent::DateAsInt(next), date);
        EXPECT_EQ(TimeComponent::DateAsInt(date).dayOfWeek, weekday);
    }
}

TEST(Clock, TellsTheZoneWhenThePlayerLeaves)
{
    struct Case
    {
        // Half hours are cut towards zero, so -3:30 gives -3 and not -4.
        int offset, hours;
    } cases[] = {{0, 0}, {5 * 3600 + 1800, 5}, {-3 * 3600 - 1800, -3}};
    for(const Case &one : cases)
    {
        SmallGame game;
        game.device.zoneOffset = one.offset;
        game.game.OnFocus(true);
        // Gaining focus leaves the setting alone; only losing it writes the zone.
        EXPECT_EQ(game.settings.ReadSetting(UserTimeZone), 0);
        game.game.OnFocus(false);
        EXPECT_EQ(game.settings.ReadSetting(UserTimeZone), one.hours);
    }
}
