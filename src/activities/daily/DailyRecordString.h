#pragma once
#include <chrono>
#include <map>
#include <string>
#include <string_view>

using CalendarDay = std::chrono::year_month_day;
using CalendarMonth = std::chrono::year_month;

struct DailyLevelRecord
{
    bool IsWatchAd = false; // a video was watched to unlock the day
    bool IsPassed = false;

    bool operator==(const DailyLevelRecord &) const = default;
    static void Members(auto &&member)
    {
        member("IsWatchAd", &DailyLevelRecord::IsWatchAd);
        member("IsPassed", &DailyLevelRecord::IsPassed);
    }
};
using DailyLevelRecords = std::map<CalendarDay, DailyLevelRecord>;

// The text in which the days' records are saved and uploaded. It names the first and the last year, followed by one digit for each day of
// those years (2 * IsPassed + IsWatchAd) in run-length code. A win on 2 January 2024 alone is "2024-2024:0|1|2|1|0|364".
namespace DailyRecordString
{
// Only these years are read, which bounds the memory that a damaged text can claim.
inline constexpr int firstYear = 1970, lastYear = 2200;

std::string CompressWithRLE(const DailyLevelRecords &records);
// A malformed text has no records. One that is too short loses the years that it does not cover.
DailyLevelRecords DecompressWithRLE(std::string_view text);
}
