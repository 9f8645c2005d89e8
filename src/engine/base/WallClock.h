#pragma once
#include <string>

// The device's clock, which the player may have changed. It is passed to those who need it, so that a test can simulate a year or a reboot.
// For frame time, see Scheduler.
class WallClock
{
public:
    virtual ~WallClock() = default;
    virtual double Utc() const = 0;                  // seconds since 1970
    virtual double SinceBoot() const = 0;            // seconds, including sleep; the player cannot change it
    virtual std::string BootId() const = 0;          // changes whenever the device starts
    virtual int ZoneOffset(long long utc) const = 0; // seconds by which local time is ahead of UTC at that moment

    long long ToUtc(long long local) const // converts local time to seconds since 1970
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

// A clock that only moves when a test tells it to.
class SettableClock final : public WallClock
{
public:
    double utc = 1'750'000'000, sinceBoot = 5000; // June 15th 2025, 15:06:40
    int boots = 1, zoneOffset = 0;
    long long summerBegins = 0, summerEnds = 0; // between these, local time is one more hour ahead

    void Pass(double seconds)
    {
        utc += seconds;
        sinceBoot += seconds;
    }

    double Utc() const override { return utc; }
    double SinceBoot() const override { return sinceBoot; }
    std::string BootId() const override { return std::to_string(boots); }
    int ZoneOffset(long long moment) const override { return zoneOffset + (moment >= summerBegins && moment < summerEnds ? 3600 : 0); }
};
