/*
 * Reads time, boot id and time zone from the Linux system.
 */
#include "engine/base/WallClock.h"
#include <ctime>
#include <fstream>

static double Read(clockid_t clock)
{
    timespec now{};
    clock_gettime(clock, &now);
    return double(now.tv_sec) + double(now.tv_nsec) / 1e9;
}

double SystemClock::Utc() const { return Read(CLOCK_REALTIME); }
// Unlike CLOCK_MONOTONIC, this one includes sleep.
double SystemClock::SinceBoot() const { return Read(CLOCK_BOOTTIME); }

std::string SystemClock::BootId() const
{
    std::string id;
    std::ifstream("/proc/sys/kernel/random/boot_id") >> id;
    return id;
}

int SystemClock::ZoneOffset(long long utc) const
{
    const std::time_t moment = utc;
    std::tm local{};
    // localtime_r need not notice a changed time zone by itself.
    tzset();
    return localtime_r(&moment, &local) ? int(local.tm_gmtoff) : 0;
}
