#include "engine/base/WallClock.h"
#include <cstdlib>
#include <gtest/gtest.h>

TEST(WallClock, FollowsTheRulesOfTheLocalZone)
{
    const char *before = std::getenv("TZ");
    const std::string saved = before ? before : "";
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
    const SystemClock clock;
    const struct
    {
        long long local, utc;
    } cases[] = {
        {1735689600, 1735686000}, // January 1st 2025, midnight
        {1751328000, 1751320800}, // July 1st 2025, midnight
        {1743310800, 1743303600}, // March 30th 2025, 5 o'clock, two hours after the change
        {1761444000, 1761440400}, // October 26th 2025, 2 o'clock: it comes twice, the winter one holds
    };
    for(const auto &[local, utc] : cases)
    {
        EXPECT_EQ(clock.ToUtc(local) + clock.ZoneOffset(clock.ToUtc(local)), local);
        EXPECT_EQ(clock.ToUtc(local), utc) << local;
    }
    before ? setenv("TZ", saved.c_str(), 1) : unsetenv("TZ");
    EXPECT_GT(clock.SinceBoot(), 0);
    EXPECT_FALSE(clock.BootId().empty());
}
