#pragma once
#include <string>

// What time it is outside the game: what the player's device says, which the player may have set. Whoever needs it is given one, so
// that a test can live through a year or a reboot. Frame time is the Scheduler's.
class WallClock
{
public:
    virtual ~WallClock() = default;
    virtual double Utc() const = 0;                  // seconds since 1970
    virtual double SinceBoot() const = 0;            // seconds, those asleep included; nobody can set it
    virtual std::string BootId() const = 0;          // another one after every start of the device
    virtual int ZoneOffset(long long utc) const = 0; // seconds that local clocks are ahead at that moment

    long long ToUtc(long long local) const // when local clocks show this, as seconds since 1970
    {
        return local - ZoneOffset(local - ZoneOffset(local));
    }
};

class SystemClock final : public WallClock
{
public:
    double Utc() const override;
    double SinceBoot() const override;
    std::string BootId() const override;
    int ZoneOffset(long long utc) const override;
};

// Stands still unless told otherwise.
class SettableClock final : public WallClock
{
public:
    double utc = 1'750'000'000, sinceBoot = 5000; // June 15th 2025, 15:06:40
    int boots = 1, zoneOffset = 0;
    long long summerBegins = 0, summerEnds = 0; // between these, local clocks are an hour further

    void Pass(double seconds)
    {
        utc += seconds;
        sinceBoot += seconds;
    }
    void Reboot(double secondsOff)
    {
        utc += secondsOff;
        sinceBoot = 0;
        ++boots;
    }

    double Utc() const override { return utc; }
    double SinceBoot() const override { return sinceBoot; }
    std::string BootId() const override { return std::to_string(boots); }
    int ZoneOffset(long long moment) const override { return zoneOffset + (moment >= summerBegins && moment < summerEnds ? 3600 : 0); }
};
