/*
 * Keeps a game clock that is the sum of the game time at which the device booted and the seconds
 * since then, and turns its timestamps into dates and texts. The boot time is set from the
 * settings at the start and moved when a server's time or an accepted date of the device arrives;
 * the seconds are saved while the game runs, so that the next start knows the last time seen.
 * Local dates are made by adding the zone's offset to a timestamp and reading the result as UTC.
 */
#include "frame/TimeComponent.h"
#include "engine/base/WallClock.h"
#include "frame/GameUtils.h"
#include "frame/LanguageDataComponent.h"
#include "frame/PlayerSettingComponent.h"
#include <algorithm>
#include <array>
#include <chrono>

using namespace PlayerSettingEnum;

// ---- the clock ----

TimeComponent::TimeComponent(const WallClock &device) : device(device) {}

std::int64_t TimeComponent::Elapsed() const { return std::int64_t(device.SinceBoot()); }

void TimeComponent::StartTime()
{
    // Must come before Tick, which overwrites the saved seconds that Anchor compares with.
    Anchor();
    routines.Run(Tick());
}

// The activities' calendar. A date outside of it means that the device's clock is wrong.
static constexpr std::int64_t calendarBegin = 1'767'225'600; // January 1st 2026
static constexpr std::int64_t calendarEnd = 2'240'611'200;   // January 1st 2041

// Continues from the saved time. After a reboot, the device's clock tells how long the device was off. Without a server, the game clock
// never goes back behind the last time seen.
void TimeComponent::Anchor()
{
    auto &settings = GameEntry::PlayerSettingComponent();
    const std::int64_t opened = settings.ReadSetting(SystemOpenTime), lastElapsed = settings.ReadSetting(SystemElapsedTime);
    const std::int64_t now = GetUnixTimeStamp(), last = lastSeen = opened + lastElapsed;
    const std::string lastBoot = settings.ReadSetting(SystemBootId), boot = device.BootId();
    // Fewer seconds since boot than were saved prove a restart. The boot's id also reveals one
    // after which the device has been on for longer than before; without a saved id, only the
    // seconds count.
    restarted = Elapsed() < lastElapsed || (!lastBoot.empty() && lastBoot != boot);

    // The clock then shows systemOpenTime + Elapsed(). If the last time seen was 1000 and the
    // device, on for 60 seconds, says 5000, the boot is set to 4940 and the clock shows 5000. If
    // the device says 900, the boot is set to 1000 and the clock shows 1060: the time it was off
    // is not counted.
    if(opened < 0 || last >= calendarEnd)
        systemOpenTime = now - Elapsed();
    else if(!restarted)
        systemOpenTime = opened;
    else if(now > last && now < calendarEnd)
        systemOpenTime = now - Elapsed();
    else
        systemOpenTime = last;

    // The three belong together: a new boot time beside old seconds would give a wrong last time
    // seen at the next start.
    settings.SaveSetting(SystemOpenTime, systemOpenTime);
    settings.SaveSetting(SystemElapsedTime, Elapsed());
    settings.SaveSetting(SystemBootId, boot);
}

// A device that has lost its date may get it from the network while the game runs.
Task<> TimeComponent::Tick()
{
    for(;;)
    {
        co_await RealSeconds(1);
        GameEntry::PlayerSettingComponent().SaveSetting(SystemElapsedTime, Elapsed());
        // Only a later date is tried again. CorrectByDevice has stored the doubt, and with it no
        // longer compares the date with the last time seen, so it would take an earlier one here
        // after a second.
        if(isDoubtful && GetUnixTimeStamp() > Ts())
            CorrectByDevice();
    }
}

// The answer names whole seconds and was on its way for a moment, so the last second is no difference.
void TimeComponent::CorrectTime(std::int64_t serverTime)
{
    // A clock at 1000 stays for an answer of 999 or 1000, but is set for 1001 or 998.
    if(const std::int64_t ahead = systemOpenTime + Elapsed() - serverTime; ahead == 0 || ahead == 1)
        return;
    systemOpenTime = serverTime - Elapsed();
    GameEntry::PlayerSettingComponent().SaveSetting(SystemOpenTime, systemOpenTime);
}

// By how many seconds the date of the last boot lay after the last time seen before it, or `inDoubt` if that date did not count.
static constexpr std::int64_t inDoubt = -1;
// With the default of 0, a date before the last time seen is in doubt.
static constexpr Long SystemPause{"SystemPause", 0};

void TimeComponent::CorrectByDevice()
{
    auto &settings = GameEntry::PlayerSettingComponent();
    const std::int64_t now = GetUnixTimeStamp(), back = lastSeen - now, pause = settings.ReadSetting(SystemPause);
    // While the device stays on, its date is not consulted, unless an earlier one is still in
    // doubt.
    if(!restarted && pause != inDoubt)
        return;
    // If the last restart moved the clock ahead by 86400 seconds, a date 86000 before the last
    // time seen is accepted, as it only takes that back. One 90000 before it is in doubt. After a
    // doubt, being in the calendar is enough.
    isDoubtful = now < calendarBegin || now >= calendarEnd || (pause != inDoubt && back > pause);
    // A step back is stored as 0; a step of one second would otherwise be stored as -1, which is
    // inDoubt.
    settings.SaveSetting(SystemPause, isDoubtful ? inDoubt : std::max<std::int64_t>(-back, 0));
    if(!isDoubtful)
        CorrectTime(now);
}

void TimeComponent::StartCheckDay() { routines.Run(CheckDay()); }

// Stores the number of the day. Activities have their own calendar, in UTC.
Task<> TimeComponent::CheckDay()
{
    // The wait is in the loop's header, so the first check is made at once and `continue` waits
    // too.
    for(;; co_await RealSeconds(1))
    {
        auto &settings = GameEntry::PlayerSettingComponent();
        const int today = GameUtils::DaySince1970(Now()), before = settings.ReadSetting(TimeDay);
        if(today == before)
            continue;
        // Saved before the call, and also when the day went back, so that each change is handled
        // once. A change from day 100 to 103 makes one call.
        settings.SaveSetting(TimeDay, today);
        if(before >= 0 && before < today) // not when a clock that was ahead has been corrected
            CorssDay();
    }
}

std::int64_t TimeComponent::Ts()
{
    const auto &clock = GameEntry::TimeComponent();
    return clock.clientTestMode ? GetUnixTimeStamp() : clock.systemOpenTime + clock.Elapsed();
}

std::int64_t TimeComponent::GetUnixTimeStamp() { return std::int64_t(GameEntry::TimeComponent().device.Utc()); }

// ---- dates ----

static std::int64_t ToSeconds(std::int64_t ts) { return ts >= 10'000'000'000 ? ts / 1000 : ts; }

// Rounds down to midnight, also before 1970.
static std::int64_t Midnight(std::int64_t ts)
{
    // The remainder of a negative number is negative: for -1 it is -1, and the result is -1 + 1 -
    // 86400 = -86400.
    const std::int64_t into = ts % TimeComponent::day;
    return ts - into - (into < 0 ? TimeComponent::day : 0);
}

DateTime TimeComponent::GetUniversalDateTime(std::int64_t ts)
{
    using namespace std::chrono;
    ts = ToSeconds(ts);
    const std::int64_t midnight = Midnight(ts);
    // Divides without a remainder, so days before 1970 are right too. `day`, `hour` and `minute`
    // are the constants of the class, in seconds.
    const sys_days date{days{midnight / day}};
    const year_month_day parts{date};
    const int rest = int(ts - midnight);
    return {.year = int(parts.year()),
            .month = int(unsigned(parts.month())),
            .day = int(unsigned(parts.day())),
            .hour = rest / hour,
            .minute = rest % hour / minute,
            .second = rest % minute,
            .dayOfWeek = int(weekday{date}.c_encoding())};
}

DateTime TimeComponent::GetDateTime(std::int64_t ts)
{
    // Converted first, because the offset is added in seconds.
    ts = ToSeconds(ts);
    return GetUniversalDateTime(ts + GameEntry::TimeComponent().device.ZoneOffset(ts));
}

int TimeComponent::GetTimeZone()
{
    const WallClock &device = GameEntry::TimeComponent().device;
    const std::int64_t now = GetUnixTimeStamp();
    // Summer time adds to the offset, so the smaller of two half a year apart is the standard one:
    // 3600 and 7200 give 1. Part of an hour is cut off, so 19800 gives 5.
    return std::min(device.ZoneOffset(now), device.ZoneOffset(now + 182 * day)) / hour;
}

int TimeComponent::GetDayStamp()
{
    const DateTime now = Now();
    // Where local time is ahead of UTC, local midnight still falls on the UTC day before: at two
    // hours ahead, January 2nd 1970 begins at 79200 and gives 0.
    return int(GetDateStamp({.year = now.year, .month = now.month, .day = now.day}) / day);
}

int TimeComponent::DateAsInt(const DateTime &date) { return date.year * 10000 + date.month * 100 + date.day; }

DateTime TimeComponent::DateAsInt(int dateAsInt)
{
    // 20250131 is split into 2025, 202501 % 100 = 1 and 31. The way through a timestamp fills in
    // the day of the week.
    return GetUniversalDateTime(GetUniversalDateStamp({.year = dateAsInt / 10000, .month = dateAsInt / 100 % 100, .day = dateAsInt % 100}));
}

DateTime TimeComponent::GetNextWeekday(int weekday, int atHour, int atMinute)
{
    const DateTime now = Now();
    // The 7 keeps the remainder positive: from Friday (5) to Monday (1), it is (1 - 5 + 7) % 7 =
    // 3.
    int days = (weekday - now.dayOfWeek + 7) % 7;
    if(days == 0 && now.hour * 60 + now.minute > atHour * 60 + atMinute)
        days = 7;
    const DateTime today{.year = now.year, .month = now.month, .day = now.day, .hour = atHour, .minute = atMinute};
    // Adding to the timestamp carries over the ends of months and years. The local date is treated
    // as UTC here, where each day has 86400 seconds.
    return GetUniversalDateTime(GetUniversalDateStamp(today) + days * day);
}

std::int64_t TimeComponent::GetTimeStampOfNextWeekday(int weekday, int atHour, int atMinute)
{
    return GetDateStamp(GetNextWeekday(weekday, atHour, atMinute));
}

std::int64_t TimeComponent::GetUniversalDateStamp(const DateTime &utc)
{
    return std::int64_t(GameUtils::DaySince1970(utc)) * day + utc.hour * hour + utc.minute * minute + utc.second;
}

std::int64_t TimeComponent::GetDateStamp(const DateTime &local)
{
    // The local date is first read as if it were UTC; the device then takes off the zone's offset.
    return GameEntry::TimeComponent().device.ToUtc(GetUniversalDateStamp(local));
}

// The result is later than ts: midnight itself gives the next midnight.
std::int64_t TimeComponent::GetUnixTimeStampOfNextDay(std::int64_t ts) { return Midnight(ToSeconds(ts)) + day; }

std::int64_t TimeComponent::GetTimeStampOfNextDay(std::int64_t ts)
{
    const WallClock &device = GameEntry::TimeComponent().device;
    ts = ToSeconds(ts);
    // ToUtc looks up the offset for the new midnight, which can differ from that at ts when summer
    // time begins or ends between them.
    return device.ToUtc(Midnight(ts + device.ZoneOffset(ts)) + day);
}

std::int64_t TimeComponent::CfgStrToTimeStamp(std::string_view text)
{
    std::array<int, 4> parts{1970, 1, 1, 0};
    const std::vector<std::string> words = Split(text, ',');
    // Parts left out keep their defaults, so "2026,3" is March 1st 2026 at 0:00. Words after the
    // fourth are ignored.
    for(std::size_t i = 0; i < std::min(words.size(), parts.size()); ++i)
        parts[i] = int(ToInteger(words[i], parts[i]));
    return GetUniversalDateStamp({.year = parts[0], .month = parts[1], .day = parts[2], .hour = parts[3]});
}

std::string TimeComponent::RetMonthString(const DateTime &date)
{
    // "May" is the key of the full name, which some languages write with a capital.
    static constexpr const char *months[] = {"Jan", "Feb", "Mar", "Apr", "May.", "Jun", "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
    // The month must be from 1 to 12, as it selects the entry directly.
    return GameEntry::LanguageData().GetLocalization(months[date.month - 1]);
}

// ---- durations ----

namespace
{
struct Parts
{
    // Fractions are cut off. 90061.7 becomes 90061 seconds in total, or 1 day, 1 hour, 1 minute
    // and 1 second.
    explicit Parts(double duration)
        : seconds(std::int64_t(duration)), days(seconds / 86400), h(seconds / 3600 % 24), m(seconds / 60 % 60), s(seconds % 60)
    {
    }
    // `seconds` must stay first: members are initialized in this order, and the others are
    // computed from it.
    std::int64_t seconds, days, h, m, s;
};
}

static std::string TwoDigits(std::int64_t number) { return (number < 10 ? "0" : "") + ToText(number); }

// A number with its unit in the player's language, such as "5h"
template <class Number> static std::string In(const std::string &unit, const Number &number)
{
    // The unit is itself the text key, and its translation places the number at {0}.
    return Format(GameEntry::LanguageData().GetLocalization(unit), number);
}
static constexpr const char *days = "{0}d", *hours = "{0}h", *minutes = "{0}m", *seconds = "{0}s";

// The last part of a count-down, "05s". Some languages write it without the zero.
static std::string InTwoDigits(const std::string &unit, std::int64_t number) { return In(number < 10 ? "0" + unit : unit, number); }

std::string TimeComponent::GetTimeStringLimitTime(double duration)
{
    const Parts t(duration);
    if(t.days > 0)
        return In(days, t.days) + " " + In(hours, t.h);
    // Two minutes use the key "0{0}m", twelve use "{0}m".
    if(t.h > 0)
        return In(hours, t.h) + " " + InTwoDigits(minutes, t.m) + " ";
    return In(minutes, t.m) + " " + InTwoDigits(seconds, t.s);
}

std::string TimeComponent::GetTimeStringInfiniteTime(double duration)
{
    const Parts t(duration);
    if(t.days > 0)
        return In(days, t.days) + " " + In(hours, t.h);
    if(t.h > 0)
        return Format("{0}:{1}:{2}", t.h, TwoDigits(t.m), TwoDigits(t.s));
    return Format("{0}:{1}", t.m, TwoDigits(t.s));
}

std::string TimeComponent::GetRewardTimeString(double duration)
{
    const Parts t(duration);
    std::string text;
    // Units that are zero are left out, so 5400 gives "1h30m" and 0 gives an empty text.
    for(const auto &[number, unit] : {std::pair(t.days, days), std::pair(t.h, hours), std::pair(t.m, minutes), std::pair(t.s, seconds)})
        if(number)
            text += In(unit, number);
    return text;
}

std::string TimeComponent::TimeFormat(int duration)
{
    const Parts t(duration);
    if(duration > day)
        return In(days, t.days) + In(hours, t.h);
    // Exactly one day still comes here and reads "24h0m", hence the total hours instead of t.h.
    // Exactly one hour goes on to "60:00".
    if(duration > hour)
        return In(hours, t.seconds / hour) + In(minutes, t.m);
    return GetTimeString(duration);
}

std::string TimeComponent::GetTimeCountForma(int seconds)
{
    const Parts t(seconds);
    // Hours are not split into days: 90125 seconds give "25:02:05".
    return Format("{0}:{1}:{2}", TwoDigits(t.seconds / hour), TwoDigits(t.m), TwoDigits(t.s));
}

std::string TimeComponent::GetTimeString(double seconds)
{
    const Parts t(seconds);
    // Minutes run on past 59, so 3725 seconds give "62:05".
    return Format("{0}:{1}", TwoDigits(t.seconds / minute), TwoDigits(t.s));
}

std::string TimeComponent::GetTimeStringDHM(double duration)
{
    // The added second lets a count-down begin with its full value: 3599 seconds left still read
    // as one hour, not 59 minutes.
    const Parts t(duration + 1);
    return In(days, TwoDigits(t.days)) + In(hours, TwoDigits(t.h)) + In(minutes, TwoDigits(t.m));
}
