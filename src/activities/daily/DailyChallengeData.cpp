/*
 * Turns dates into stored text and back, and saves, uploads and restores the legacy record as
 * JSON. The legacy days are nested twice: DailyRecordString is JSON whose list holds, after each
 * date, a further JSON text. ReadRecords unpacks both layers and takes a default where one cannot
 * be read.
 */
#include "activities/daily/DailyChallengeData.h"
#include "data/player/PlayerRecord.h"
#include "engine/base/Parse.h"
#include "engine/base/Text.h"
#include <cstdio>

std::string WriteStoredDate(CalendarDay date)
{
    char text[32];
    std::snprintf(text, sizeof text, "%04d-%02u-%02uT00:00:00", int(date.year()), unsigned(date.month()), unsigned(date.day()));
    return text;
}

std::optional<CalendarDay> ReadStoredDate(std::string_view text)
{
    // The time is cut off first, then a slash decides the order: "31/01/2024 00:00:00" gives 31,
    // 01 and 2024, with the year last.
    text = text.substr(0, text.find_first_of(" T"));
    const bool dayFirst = text.find('/') != text.npos;
    const std::vector<std::string> parts = Split(text, dayFirst ? '/' : '-');
    if(parts.size() != 3)
        return {};
    // A part that does not parse becomes 0, which the check below turns down, as it does 30
    // February and the year 1 of zeroDate.
    const int year = Parse<int>(parts[dayFirst ? 2 : 0]).value_or(0);
    const int month = Parse<std::uint8_t>(parts[1]).value_or(0), day = Parse<std::uint8_t>(parts[dayFirst ? 0 : 2]).value_or(0);
    const CalendarDay date = std::chrono::year(year) / month / day;
    if(year < DailyRecordString::firstYear || year > DailyRecordString::lastYear || !date.ok())
        return {};
    return date;
}

void DailyChallengeProgress::ClampValues()
{
    for(auto *counts : {&MonthlyCompleteCountDic, &MonthlyRewardCountDic})
        for(auto &[month, count] : *counts)
            ClampCount(count);
}

// ---- the legacy record ----

namespace
{
// The legacy record string: dates alternate with the JSON of their DailyLevelRecord.
struct DailyRecord
{
    std::vector<std::string> record;
    static void Members(auto &&member) { member("record", &DailyRecord::record); }
};

template <class T> T ReadOrDefault(const std::string &json)
{
    try
    {
        T value;
        Json::Read(json, value);
        return value;
    }
    catch(const std::runtime_error &)
    {
        // The failed read may have left its value half filled, so a fresh one is returned.
        return {};
    }
}
}

void ActivityDailyChallenge::SaveToLocal() const { SaveJson(PlayerSettingEnum::ActivityDailyChallenge, *this); }

std::string ActivityDailyChallenge::DataToString() const { return Json::Write<ActivityDailyChallengeServerData>(*this); }

void ActivityDailyChallenge::SyncToLocal(const std::string &text)
{
    if(text.empty())
        return;
    // Only the uploaded members are read, so SaveNum keeps its local value.
    Json::Read<ActivityDailyChallengeServerData>(text, *this);
    SaveToLocal();
}

DailyLevelRecords ActivityDailyChallenge::ReadRecords() const
{
    const std::vector<std::string> list = ReadOrDefault<DailyRecord>(DailyRecordString).record;
    DailyLevelRecords records;
    // A last date without its JSON is ignored. If a date occurs twice, the later entry wins.
    for(std::size_t i = 0; i + 1 < list.size(); i += 2)
        if(const std::optional<CalendarDay> date = ReadStoredDate(list[i]))
            records[*date] = ReadOrDefault<DailyLevelRecord>(list[i + 1]);
    return records;
}
