#pragma once
#include "frame/GameEntry.h"
#include <cstdint>
#include <string>
#include <string_view>

class WallClock;

// A date and time of day as a clock on the wall shows it.
struct DateTime
{
    int year = 1970, month = 1, day = 1, hour = 0, minute = 0, second = 0;
    int dayOfWeek = 4; // 0 is Sunday
    bool operator==(const DateTime &) const = default;
};

// The time of the game, which every timer goes by: the server's whenever it answers, else the device's as of the first start. Setting the
// device's clock does not move it. Time goes on while the game is closed and while the device is off.
class TimeComponent
{
public:
    static constexpr int day = 86400, hour = 3600, minute = 60;

    explicit TimeComponent(const WallClock &device);
    void StartTime(); // from here on it can be read
    void StartCheckDay();
    void CorrectTime(std::int64_t serverTime);               // seconds since 1970
    void SetClientTestMode(bool on) { clientTestMode = on; } // developers: the device's clock rules

    // Of the running game, in seconds since 1970
    static std::int64_t Ts();
    static std::int64_t GetUnixTimeStamp();                     // the device's clock, which the player may have set
    static std::int64_t GetTimeStampOfNextDay(std::int64_t ts); // local midnight
    static std::int64_t GetTimeStampOfNextDay() { return GetTimeStampOfNextDay(Ts()); }
    static std::int64_t GetUnixTimeStampOfNextDay(std::int64_t ts); // midnight UTC
    static std::int64_t GetUnixTimeStampOfNextDay() { return GetUnixTimeStampOfNextDay(Ts()); }

    // Dates. A time may also be given in milliseconds.
    static DateTime Now() { return GetDateTime(Ts()); }
    static DateTime UTCNow() { return GetUniversalDateTime(Ts()); }
    static DateTime GetDateTime(std::int64_t ts); // local
    static DateTime GetUniversalDateTime(std::int64_t ts);
    static std::int64_t GetDateStamp(const DateTime &local);
    static std::int64_t GetUniversalDateStamp(const DateTime &utc);
    static int GetTimeZone(); // whole hours that local clocks are ahead in winter
    static int DaySince1970(const DateTime &date);
    static std::int64_t CfgStrToTimeStamp(std::string_view text); // "year,month,day,hour" UTC, as tables write it

    static std::string RetMonthString(const DateTime &date); // its short name in the player's language

    // Durations, in seconds
    static std::string GetTimeStringLimitTime(double seconds);    // "1d 1h", "1h 02m ", "2m 05s"
    static std::string GetTimeStringInfiniteTime(double seconds); // "1d 1h", "1:02:05", "2:05"
    static std::string GetRewardTimeString(double seconds);       // "1h30m"

private:
    std::int64_t Elapsed() const;
    void Anchor();
    Task<> Tick();
    Task<> CheckDay();

    const WallClock &device;
    std::int64_t systemOpenTime = 0; // the game's time when the device was started
    bool clientTestMode = false;
    Scope routines;
    GameEntry::Registered<TimeComponent> registered{*this};
};
