/*
 * Packs the day records into a short text and unpacks them again. Both directions go through a
 * plain string with one digit per day, where a digit's index is the number of days since 1 January
 * of the first year. CompressWithRLE and DecompressWithRLE must therefore agree on that start and
 * on whole years.
 */
#include "activities/daily/DailyRecordString.h"
#include "engine/base/Parse.h"
#include "engine/base/Text.h"
#include <algorithm>

using namespace std::chrono;

static constexpr int watchedBit = 1, passedBit = 2;

static sys_days NewYear(int number) { return year(number) / January / 1; }
// The first date must not be the later one, or the negative count wraps to a huge size.
static std::size_t DaysBetween(sys_days from, sys_days to) { return std::size_t((to - from).count()); }

static std::string RunLengthEncode(const std::string &digits)
{
    std::string code;
    for(std::size_t start = 0, end = 0; start < digits.size(); start = end)
    {
        // The last run has no other digit after it, so npos is cut to the length. "0020" becomes
        // "0|2|2|1|0|1".
        end = std::min(digits.find_first_not_of(digits[start], start), digits.size());
        code += (start ? "|" : "") + digits.substr(start, 1) + "|" + std::to_string(end - start);
    }
    return code;
}

// Expands no more than `limit` digits. Empty if the code is malformed.
static std::string RunLengthDecode(std::string_view code, std::size_t limit)
{
    const std::vector<std::string> parts = Split(code, '|');
    if(parts.size() % 2 != 0)
        return {};
    std::string digits;
    for(std::size_t i = 0; i < parts.size(); i += 2)
    {
        const std::optional<std::size_t> count = Parse<std::size_t>(parts[i + 1]);
        if(!count || parts[i].empty() || !std::isxdigit(static_cast<unsigned char>(parts[i][0])))
            return {};
        // The string stays within the limit, so the subtraction cannot wrap, and a huge count adds
        // only what still fits.
        digits.append(std::min(*count, limit - digits.size()), parts[i][0]);
    }
    return digits;
}

static DailyLevelRecords DecompressWithoutRLE(const std::string &digits, int first)
{
    const sys_days start = NewYear(first);
    // The day after the last digit shows which year is not full. From 2024, 366 digits reach 1
    // January 2025 and are all read, while 365 reach 31 December 2024 and give no records.
    const int firstIncomplete = int(CalendarDay(start + days(digits.size())).year());
    DailyLevelRecords records;
    for(std::size_t i = 0, count = DaysBetween(start, NewYear(firstIncomplete)); i < count; ++i)
        if(digits[i] != '0')
        {
            // RunLengthDecode lets only hexadecimal digits through, so stoi cannot fail here. Bits
            // above the two flags are ignored.
            const int bits = std::stoi(digits.substr(i, 1), nullptr, 16);
            records[start + days(i)] = {.IsWatchAd = (bits & watchedBit) != 0, .IsPassed = (bits & passedBit) != 0};
        }
    return records;
}

std::string DailyRecordString::CompressWithRLE(const DailyLevelRecords &records)
{
    if(records.empty())
        return {};
    const int first = int(records.begin()->first.year()), last = int(records.rbegin()->first.year());
    // Days without a record stay '0' and get no entry when the text is read back.
    std::string digits(DaysBetween(NewYear(first), NewYear(last + 1)), '0');
    for(const auto &[date, record] : records)
        digits.at(DaysBetween(NewYear(first), date)) = char('0' + record.IsPassed * passedBit + record.IsWatchAd * watchedBit);
    return Format("{0}-{1}:", first, last) + RunLengthEncode(digits);
}

DailyLevelRecords DailyRecordString::DecompressWithRLE(std::string_view text)
{
    const std::size_t colon = text.find(':');
    const std::vector<std::string> header = Split(text.substr(0, colon), '-');
    if(colon == text.npos || header.size() != 2)
        return {};
    const int first = Parse<int>(header[0]).value_or(0), last = Parse<int>(header[1]).value_or(0);
    if(first < firstYear || last < first || last > lastYear)
        return {};
    return DecompressWithoutRLE(RunLengthDecode(text.substr(colon + 1), DaysBetween(NewYear(first), NewYear(last + 1))), first);
}
