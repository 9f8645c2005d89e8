/*
 * Keeps the replaced records of an activity as one JSON list beside its save, ordered from oldest
 * to newest, so that a period that comes back finds its progress again. Named periods are looked
 * up by their id, those of the calendar by a stored moment that falls within the period.
 * ChangePeriod joins the steps for the calendar: pay, keep the old record, then restore or start
 * the new one.
 */
#include "activities/core/PastPeriods.h"
#include "data/player/PlayerRecord.h"
#include <algorithm>

static constexpr std::size_t atMost = 5; // for each kind

namespace
{
struct PastPeriod
{
    std::string id, record;

    static void Members(auto &&member)
    {
        member("id", &PastPeriod::id);
        member("record", &PastPeriod::record);
    }
};
}

static std::string KeyFor(const PlayerSetting<std::string> &saveKey) { return std::string(saveKey.key) + "Past"; }

static std::vector<PastPeriod> Read(const std::string &key)
{
    std::vector<PastPeriod> periods; // the oldest first
    ReadJson(PlayerSettingEnum::Record(key), periods);
    return periods;
}

void PastPeriods::Keep(const PlayerSetting<std::string> &saveKey, const std::string &period, const std::string &record)
{
    const std::string key = KeyFor(saveKey);
    std::vector<PastPeriod> periods = Read(key);
    // A period that is kept again replaces its old entry and moves to the end, so it is dropped
    // last.
    std::erase_if(periods, [&](const PastPeriod &past) { return past.id == period; });
    periods.push_back({period, record});
    // Each call adds one entry, so erasing one is enough: with periods 1 to 5 stored, keeping 6
    // drops 1.
    if(periods.size() > atMost)
        periods.erase(periods.begin());
    SaveJson(PlayerSettingEnum::Record(key), periods);
}

std::string PastPeriods::Find(const PlayerSetting<std::string> &saveKey, const std::string &period)
{
    const std::vector<PastPeriod> periods = Read(KeyFor(saveKey));
    const auto past = std::ranges::find(periods, period, &PastPeriod::id);
    return past == periods.end() ? "" : past->record;
}

void PastPeriods::Keep(const PlayerSetting<std::string> &saveKey, std::int64_t moment)
{
    if(moment > 0)
        Keep(saveKey, ToText(moment), ReadText(saveKey));
}

bool PastPeriods::Restore(const PlayerSetting<std::string> &saveKey, std::int64_t begin, std::int64_t end)
{
    const std::vector<PastPeriod> periods = Read(KeyFor(saveKey));
    // Both limits count: an id of "150" matches a period from 100 to 200.
    const auto past = std::ranges::find_if(periods, [=](const PastPeriod &one) {
        const std::int64_t moment = ToInteger(one.id);
        return begin <= moment && moment <= end;
    });
    if(past == periods.end())
        return false;
    SaveText(saveKey, past->record);
    return true;
}

void PeriodRecord::ChangePeriod(const PlayerSetting<std::string> &saveKey, std::int64_t moment, std::int64_t begin, std::int64_t end)
{
    PayOwed(); // before the record is kept, or it would be paid again when the date is corrected
    PastPeriods::Keep(saveKey, moment);
    // Restore only rewrites the save, so the record in memory has to be read from it again.
    if(PastPeriods::Restore(saveKey, begin, end))
        ReadRecord();
    else
        StartPeriod();
}
