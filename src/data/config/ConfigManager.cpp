#include "data/config/ConfigManager.h"
#include "data/player/ClassifyData.h"
#include "data/player/DataManager.h"
#include "data/player/GameConfigData.h"
#include "data/player/LevelData.h"
#include "data/player/PlayerRecord.h"
#include "data/player/RegionData.h"
#include "data/player/TableVariants.h"
#include "data/tables/ActivityOpenInfo.h"
#include "data/tables/ActivityUnlockInfo.h"
#include "data/tables/FestivalInfo.h"
#include "data/tables/GameConfigInfo.h"
#include "data/tables/InPurchaseConfig.h"
#include "data/tables/LanguageInfo.h"
#include "data/tables/LevelAdaptInfo.h"
#include "data/tables/LevelInfo.h"
#include "data/tables/LevelInfoVariants.h"
#include "data/tables/Record.h"
#include "data/tables/RewardADConfig.h"
#include "data/tables/RewardADController.h"
#include "data/tables/RewardSetInfo.h"
#include "data/tables/StoredTable.h"
#include "engine/base/Log.h"
#include "frame/LanguageDataComponent.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/TimeComponent.h"
#include "platform/analytics/AnalysisHelper.h"
#include <array>
#include <limits>
#include <map>

const LevelInfo &ConfigManager::GetLevelInfoByPlayerLevel(int playerLevel, bool loop)
{
    const GameConfigData &config = GameEntry::DataManager().GameConfigData;
    const int last = config.LevelLoopThreshold, start = config.LevelLoopStartLevel;
    if(loop && playerLevel > last)
        playerLevel = last > start ? start + (playerLevel - last) % (last - start) : start - 1;
    const LevelInfo *row = levelInfoDic->Find(playerLevel);
    if(row || !loop)
        return levelInfoDic[playerLevel];
    // The player must be able to go on without it, so the row before it is used. The table is never empty.
    while(!row && --playerLevel > 0)
        row = levelInfoDic->Find(playerLevel);
    return row ? *row : levelInfoDic->begin()->second;
}

const ConfigManager::Festivals &ConfigManager::GetFestivals()
{
    if(festivalInfoDecoratorDic)
        return *festivalInfoDecoratorDic;
    Festivals &festivals = festivalInfoDecoratorDic.emplace();
    for(const auto &[id, row] : festivalInfoDic.OrEmpty())
    {
        FestivalInfoDecorator festival{&row};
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
            const auto day = std::make_shared<const ActivityOpenInfo>(std::exchange(row, {}));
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
    for(const auto &[one, column] : columns)
        if(row && one == language)
            return &(row->*column);
    return row ? &row->English : nullptr;
}

// ---- variants ----

// If the variant cannot be read, the table keeps its rows.
template <class Row> static void Replace(ConfigTable<Row> &table, const ConfigTable<Row> &with)
{
    try
    {
        table.Replace(with);
    }
    catch(const std::exception &error)
    {
        Log::Error("A variant is not used: {0}", error.what());
    }
}

// `variants` begins with the base table, which has index 1.
template <class Row, class Tables> static void ReplaceByIndex(ConfigTable<Row> &table, const Tables &variants, int index)
{
    if(index >= 2 && index <= int(variants.size()))
        Replace(table, *variants[std::size_t(index - 1)]);
}

void ConfigManager::ReplaceLevelInfo(int index) { ReplaceByIndex(levelInfoDic, LevelInfoVariants(*this), index); }

void ConfigManager::ReplaceRewardInfo(int index)
{
    ReplaceByIndex(rewardSetInfoDic, std::array{&rewardSetInfoDic, &rewardSetInfoDic2, &rewardSetInfoDic3, &rewardSetInfoDic4}, index);
    ReplaceRewardInfoRegion();
}

void ConfigManager::ReplaceGameConfigInfo(int index)
{
    ReplaceByIndex(gameConfigInfoDic, std::array{&gameConfigInfoDic, &gameConfigInfo2Dic, &gameConfigInfo3Dic, &gameConfigInfo4Dic}, index);
}

void ConfigManager::ReplaceInpurInfo(int index)
{
    ReplaceByIndex(inPurchaseConfigDic, std::array{&inPurchaseConfigDic, &inPurchaseConfig2Dic, &inPurchaseConfig3Dic}, index);
}

void ConfigManager::ReplaceAdaptDiffInfo(int index)
{
    ReplaceByIndex(levelAdaptInfo, std::array{&levelAdaptInfo, &levelAdapt2Info, &levelAdapt3Info, &levelAdapt4Info}, index);
}

void ConfigManager::ReplaceRewardAdConfigInfo()
{
    if(!GameEntry::DataManager().ClassifyData.IsN(18))
        return;
    Replace(RewardADConfigInfo, RewardADConfigInfo2);
    Replace(RewardAdControllerInfo, RewardAdControllerInfo2);
}

void ConfigManager::ReplaceRewardInfoRegion()
{
    if(GameEntry::DataManager().RegionData.CurRegionCode != "RU")
        return;
    auto &rows = rewardSetInfoDic.Change();
    for(const auto &[id, row] : rewardSetInfoDicRU.OrEmpty())
        if(rows.Contains(id))
            rows[id] = row;
}

void ConfigManager::ReplaceActivityUnlockInfo()
{
    auto &settings = GameEntry::PlayerSettingComponent();
    const int before = settings.ReadSetting(PlayerSettingEnum::UnlockInfoType);
    int type = before;
    if(type == -1 && GameEntry::DataManager().LevelData.levelIndex == 1)
        type = GameEntry::DataManager().TableVariants.GetActivityUnlockInfoIndex();
    if(type != 1 && type != 2)
        type = 1;
    Log::Debug("用户解锁等级类型: {0}", type);
    if(type == 2)
        Replace(activityUnlockInfoDic, activityUnlockInfo2Dic);
    ReplaceUnlockLevel();
    if(type == before)
        return;
    settings.SaveSetting(PlayerSettingEnum::UnlockInfoType, type);
    AnalysisHelper::ChangeUserProperties(1, "unlock_type", type);
}

void ConfigManager::ReplaceUnlockLevel()
{
    std::map<int, int> lowest; // by ActivityType
    ReadJson(PlayerSettingEnum::ActivityLevelUnlockInfos, lowest);
    for(auto &[id, row] : activityUnlockInfoDic.Change())
    {
        const auto type = ToActivityType(row.name);
        if(!type)
        {
            Log::Error("ActivityUnlockInfo: row {0}: no activity is called {1}", id, row.name);
            continue;
        }
        int &level = lowest.try_emplace(int(*type), row.level).first->second;
        level = row.level = std::min(level, row.level);
    }
    SaveJson(PlayerSettingEnum::ActivityLevelUnlockInfos, lowest);
}
