#pragma once
#include "frame/GameEntry.h"
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

class WallClock;

// A calendar date and time of day.
struct DateTime
{
    int year = 1970, month = 1, day = 1, hour = 0, minute = 0, second = 0;
    int dayOfWeek = 4; // 0 is Sunday
    bool operator==(const DateTime &) const = default;
};

// The game clock that all timers use. It follows the server's time when available, and keeps running while the game is closed or the device
// is off. The player cannot turn it: the device's date counts only at the first launch and after a restart of the device.
//
//   After a restart, the device's date is        The game clock
//   later than the last time seen                takes it
//   earlier, but the last one was ahead          takes it, if the restart before had moved the clock by at least as much
//   earlier otherwise, or not in the calendar    goes on. The next start takes its date, if that is in the calendar
//
// With a remote server, it never takes an earlier date.
class TimeComponent
{
public:
    static constexpr int day = 86400, hour = 3600, minute = 60;

    explicit TimeComponent(const WallClock &device);
    void StartTime(); // must be called before the clock is read
    void StartCheckDay();
    void CorrectTime(std::int64_t serverTime);               // seconds since 1970
    void CorrectByDevice();                                  // for a game that is its own time server
    void SendServerTime(std::int64_t /*milliseconds*/) {}    // a hook for the server's raw time; the clock does not use it
    void SetClientTestMode(bool on) { clientTestMode = on; } // for developers: follow the device's clock
    std::function<void()> CorssDay = [] {};                  // called on a new local day

    // Timestamps, in seconds since 1970
    static std::int64_t Ts();
    static std::int64_t GetUnixTimeStamp();                     // the device's clock, which the player may have set
    static std::int64_t GetTimeStampOfNextDay(std::int64_t ts); // local midnight
    static std::int64_t GetTimeStampOfNextDay() { return GetTimeStampOfNextDay(Ts()); }
    static std::int64_t GetUnixTimeStampOfNextDay(std::int64_t ts); // midnight UTC
    static std::int64_t GetUnixTimeStampOfNextDay() { return GetUnixTimeStampOfNextDay(Ts()); }

    // Dates. A timestamp may also be given in milliseconds.
    static DateTime Now() { return GetDateTime(Ts()); }
    static DateTime UTCNow() { return GetUniversalDateTime(Ts()); }
    static DateTime GetDateTime(std::int64_t ts); // local
    static DateTime GetUniversalDateTime(std::int64_t ts);
    static std::int64_t GetDateStamp(const DateTime &local);
    static std::int64_t GetUniversalDateStamp(const DateTime &utc);
    static int GetTimeZone();                   // standard offset from UTC in whole hours
    static int DateAsInt(const DateTime &date); // 20250131
    static DateTime DateAsInt(int dateAsInt);
    static std::int64_t CfgStrToTimeStamp(std::string_view text); // "year,month,day,hour" UTC, as tables write it

    static std::string RetMonthString(const DateTime &date); // the month's short name in the player's language

    // Durations, in seconds
    static std::string GetTimeStringLimitTime(double seconds);    // "1d 1h", "1h 02m ", "2m 05s"
    static std::string GetTimeStringInfiniteTime(double seconds); // "1d 1h", "1:02:05", "2:05"
    static std::string GetRewardTimeString(double seconds);       // "1h30m"
    static std::string GetTimeString(double seconds);             // "02:05", "62:05"

    // ---- reserved: nothing calls these ----

    static std::int64_t ClientNowSeconds() { return GetUnixTimeStamp(); }
    static int GetDayStamp(); // the UTC day number of today's local midnight
    static int InterstitialAdCountDownSeconds(int levelIndex) { return levelIndex < 30 ? 120 : 60; }

    // The next local occurrence of a weekday (0 is Sunday) at a time of day. The current minute still counts as today.
    static DateTime GetNextWeekday(int weekday, int atHour, int atMinute);
    static std::int64_t GetTimeStampOfNextWeekday(int weekday = 0, int atHour = 0, int atMinute = 0);

    static std::string TimeSimpleFormat(int seconds) { return GetRewardTimeString(seconds > 0 ? seconds : 0); }
    static std::string TimeFormat(int seconds);          // "1d1h", "1h2m", "02:05"
    static std::string GetTimeCountForma(int seconds);   // "25:02:05"
    static std::string GetTimeStringDHM(double seconds); // "01d01h02m"

private:
    std::int64_t Elapsed() const;
    void Anchor();
    Task<> Tick();
    Task<> CheckDay();

    const WallClock &device;
    std::int64_t systemOpenTime = 0; // game time at which the device booted
    std::int64_t lastSeen = 0;       // game time when the game last ran
    bool restarted = false;          // the device, since then
    bool isDoubtful = false;         // the device's date, which therefore does not count yet
    bool clientTestMode = false;
    Scope routines;
    GameEntry::Registered<TimeComponent> registered{*this};
};
