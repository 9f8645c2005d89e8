/*
 * Derives what the raw tables do not give directly: festivals with parsed times, the calendar row
 * of a date, unlock levels and translated texts. Festivals are parsed once and then served from
 * the cache. A date is sought in the calendar table, then among the days already read, and only
 * then in the file of its year.
 */
#include "data/config/ConfigManager.h"
#include "data/tables/ActivityOpenInfo.h"
#include "data/tables/ActivityUnlockInfo.h"
#include "data/tables/FestivalInfo.h"
#include "data/tables/LanguageInfo.h"
#include "data/tables/LevelInfo.h"
#include "data/tables/Record.h"
#include "data/tables/StoredTable.h"
#include "engine/base/Log.h"
#include "frame/LanguageDataComponent.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/TimeComponent.h"
#include <limits>

ConfigManager::ConfigManager(std::string folder) : ConfigTables(std::move(folder)) {}
ConfigManager::~ConfigManager() = default;

const ConfigManager::Festivals &ConfigManager::GetFestivals()
{
    if(festivalInfoDecoratorDic)
        return *festivalInfoDecoratorDic;
    // Later calls return this list as it is, so rows that change afterwards are not parsed again.
    Festivals &festivals = festivalInfoDecoratorDic.emplace();
    for(const auto &[id, row] : festivalInfoDic.OrEmpty())
    {
        FestivalInfoDecorator festival{&row};
        // A Duration that does not split into exactly two parts leaves both times at -1: the row
        // still joins the full list, but not the sales.
        if(const auto times = Split(row.Duration, '/'); times.size() == 2)
        {
            festival.startTime = TimeComponent::CfgStrToTimeStamp(times[0]);
            festival.endTime = TimeComponent::CfgStrToTimeStamp(times[1]);
        }
        else if(!row.Duration.empty())
            Log::Error("FestivalInfo: row {0}: Duration: \"y,m,d,h/y,m,d,h\" is expected, not \"{1}\"", id, row.Duration);
        festivals.all.push_back(festival);
        if(ModeType(row.ModeType) == ModeType::FestivalInpur && festival.endTime >= 0)
            festivals.sales.push_back(festival);
    }
    return festivals;
}

const ActivityOpenInfo *ConfigManager::FindActivityOpenInfo(const DateTime &date)
{
    for(const auto &[id, row] : *activityOpenInfoDic)
        if(row.day == date.day && row.month == date.month && row.year == date.year)
            return &row;
    const int id = TimeComponent::DateAsInt(date);
    if(!laterCalendarDays.contains(id))
        ReadCalendarYear(date.year);
    // A date that is still missing is not remembered, so the next call for it tries the file of
    // the year again.
    const auto day = laterCalendarDays.find(id);
    return day == laterCalendarDays.end() ? nullptr : day->second.get();
}

void ConfigManager::ReadCalendarYear(int year)
{
    const std::string file = Format("ActivityOpenInfo{0}", year);
    if(!files.Has("Calendar", file))
        return;
    files.Read("Calendar", file, [this](const std::string &text) {
        ActivityOpenInfo row;
        StoredTable::Read(text, InfoOf<ActivityOpenInfo>(), &row, [&] {
            // The exchange hands over the filled row and leaves an empty one, so no value carries
            // over into the next row.
            const auto day = std::make_shared<const ActivityOpenInfo>(std::exchange(row, {}));
            // An id already present keeps its first row, so a repeated read does not free a row
            // that a caller still points to.
            laterCalendarDays.try_emplace(day->id, day);
        });
    });
}

int ConfigManager::GetActivityUnlockLevel(ActivityType type) const
{
    for(const auto &[id, row] : *activityUnlockInfoDic)
        if(row.name == ToName(type))
            return row.level;
    return std::numeric_limits<int>::max();
}

const std::string *ConfigManager::FindText(const std::string &key, Language language) const
{
    static constexpr std::pair<Language, std::string LanguageInfo::*> columns[] = {
        {Language::English, &LanguageInfo::English}, {Language::French, &LanguageInfo::French},
        {Language::German, &LanguageInfo::German},   {Language::Japanese, &LanguageInfo::Japanese},
        {Language::Korean, &LanguageInfo::Korean},   {Language::Russian, &LanguageInfo::Russian},
        {Language::Italian, &LanguageInfo::Italian}, {Language::TraditionalChinese, &LanguageInfo::TraditionalChinese},
        {Language::Spanish, &LanguageInfo::Spanish}, {Language::Portugal, &LanguageInfo::Portugal},
    };
    const LanguageInfo *row = languageInfoDic->Find(key);
    // A language without a column here gets the English text, while a listed one returns its own
    // column even when that is empty.
    for(const auto &[one, column] : columns)
        if(row && one == language)
            return &(row->*column);
    return row ? &row->English : nullptr;
}
