/*
 * Matches the player against the RewardADController rows and keeps counts and times for each
 * placement, which together decide whether a video may be offered. A query first starts a new day
 * if needed, then takes the first row that fits the player and compares the counters with its
 * limits. Watching a video or showing an offer updates the same maps and saves them. The parameter
 * lookups in RewardAdConfigData choose their controller in the same way, so even a plain read
 * there can reset and save the counters.
 */
#include "data/player/RewardAdInfo.h"
#include "data/config/ConfigManager.h"
#include "data/player/AdRanges.h"
#include "data/player/AnalysisData.h"
#include "data/player/Countdown.h"
#include "data/player/DataManager.h"
#include "data/player/InPurchaseData.h"
#include "data/player/LevelData.h"
#include "data/player/PlayerGameData.h"
#include "data/player/RegionData.h"
#include "data/tables/Ranges.h"
#include "data/tables/RewardADConfig.h"
#include "data/tables/RewardADController.h"
#include "frame/GameUtils.h"
#include "frame/TimeComponent.h"
#include <algorithm>

using enum RewardADType;

void RewardAdInfo::SaveToLocal() const { SaveJson(PlayerSettingEnum::RewardAdData, *this); }

void RewardAdInfo::ClampValues()
{
    ClampTime(LastAdTimeStamp);
    for(auto *counts : {&TodayWatchCntDic, &TodayShowCntDic})
        for(auto &[type, count] : *counts)
            ClampCount(count);
    for(auto *times : {&LastAdTimeDic, &LastShowTimeDic})
        for(auto &[type, time] : *times)
            ClampTime(time);
}

// Compares by calendar day, not by elapsed time: two timestamps a minute apart can belong to
// different days.
static int DayOf(std::int64_t ts) { return GameUtils::DaySince1970(TimeComponent::GetDateTime(ts)); }

// Pauses between two videos continue past midnight.
void RewardAdInfo::CheckCrossDay()
{
    const std::int64_t now = TimeComponent::Ts();
    // A stamp of 0 means that no day has been recorded yet. Any other day resets the counters,
    // even an earlier one after the clock was turned back.
    if(LastAdTimeStamp && DayOf(LastAdTimeStamp) == DayOf(now))
        return;
    LastAdTimeStamp = now;
    TodayWatchCntDic.clear();
    TodayShowCntDic.clear();
    SaveToLocal();
}

// ---- rows that match the player ----

static bool IsLevelOpen(int level, const std::vector<int> &range)
{
    // One or two entries are checked as a range, so [10, 20] admits levels 10 to 19. An empty
    // range or one with more than two entries admits every level.
    return range.empty() || range.size() > 2 || IsAtLeastAndBelow(level, range);
}

bool RewardAdInfo::IsInTable(RewardADType type)
{
    const auto &rows = GameEntry::ConfigManager().RewardAdControllerInfo.OrEmpty();
    return std::any_of(rows.begin(), rows.end(), [type](const auto &entry) { return entry.second.AdType == int(type); });
}

const RewardADController *RewardAdInfo::GetRewardAdControllerData(RewardADType type)
{
    // Callers compare the counters with the returned row, so the counters must belong to today
    // before it is handed out.
    CheckCrossDay();
    const DataManager &data = GameEntry::DataManager();
    // The cast comes before the division and keeps the fraction: an account that is 90 minutes old
    // gives 1.5.
    const float hours = float(TimeComponent::Ts() - data.AnalysisData.GetCreateTime()) / TimeComponent::hour;
    // The table's order decides when several rows fit. NoAdState 0 takes players without NoAd, 1
    // takes those with it, and other values such as -1 take both. The result points to the table's
    // row and is not the caller's to free.
    for(const auto &[id, row] : GameEntry::ConfigManager().RewardAdControllerInfo.OrEmpty())
        if(row.AdType == int(type) && IsAdmitted(data.AnalysisData.Campaign, row.CampaignClose, row.CampaignOpen) &&
           IsAdmitted(data.RegionData.CurRegionCode, row.CountryClose, row.CountryOpen) &&
           IsLevelOpen(data.LevelData.levelIndex, row.OpenLevel) && IsInpurOpen(data.InPurchaseData.InPurchaseMoneyCnt, row.InpurCnt) &&
           (row.NoAdState < 0 || row.NoAdState > 1 || data.PlayerGameData.NoAd == bool(row.NoAdState)) &&
           IsRegistTimeOpen(hours, row.RegistTime))
            return &row;
    return nullptr;
}

// ---- limits and pauses ----

template <class T> static T In(const std::map<RewardADType, T> &map, RewardADType type)
{
    // Uses find because operator[] would add an entry for each placement that is merely asked
    // about, and the next save would write it.
    const auto entry = map.find(type);
    return entry == map.end() ? 0 : entry->second;
}

static bool IsPauseOver(int minutes, std::int64_t last)
{
    return HasPassed(std::int64_t(minutes) * TimeComponent::minute, last, TimeComponent::Ts());
}

bool RewardAdInfo::RewardAdCanShow(RewardADType type)
{
    // Must come before the counters are read, since this call clears them on a new day.
    const RewardADController *row = GetRewardAdControllerData(type);
    if(!row)
        return false;
    // -1 means no limit. With a limit of 3, counts 0 to 2 still allow a video and 3 does not; a
    // limit of 0 allows none.
    const bool mayWatch = row->DailyWatchCnt == -1 || In(TodayWatchCntDic, type) < row->DailyWatchCnt;
    switch(type)
    {
    // Limited by how often the offer was shown, not by videos watched, and needs a failed level
    // first.
    case ADWelfare:
        return GameEntry::DataManager().LevelData.failedTimesSinceLastLvl > 0 && IsPauseOver(row->ShowCD, In(LastShowTimeDic, type)) &&
               (row->DailyShowCnt == -1 || In(TodayShowCntDic, type) < row->DailyShowCnt);
    case FreeCoinReceive:
    case LittlePig:
    case OutOfSpace:
        return mayWatch;
    case ShopCoin:
        return mayWatch && IsPauseOver(row->AdCD, In(LastAdTimeDic, type));
    // The other placements need only a matching row.
    default:
        return true;
    }
}

void RewardAdInfo::WatchRewardAd(RewardADType type)
{
    switch(type)
    {
    case ADWelfare:
    case FreeCoinReceive:
    case LittlePig:
    case OutOfSpace:
    case WatchAdsActivity:
    case ShopCoin:
    case TurnTableActivity:
        // Without this, a first video after midnight would be added to yesterday's count and wiped
        // by the next check.
        CheckCrossDay();
        ++TodayWatchCntDic[type];
        LastAdTimeDic[type] = TimeComponent::Ts();
        SaveToLocal();
        break;
    default:
        break;
    }
}

void RewardAdInfo::ShowRewardAdUI(RewardADType type)
{
    // ADWelfare is the one placement whose limits in RewardAdCanShow depend on showings.
    if(type != ADWelfare)
        return;
    CheckCrossDay();
    ++TodayShowCntDic[type];
    LastShowTimeDic[type] = TimeComponent::Ts();
    SaveToLocal();
}

// ---- parameters ----

const RewardADConfig *RewardAdConfigData::Find(RewardADType type, const char *name) const
{
    const RewardADController *controller = GameEntry::DataManager().RewardAdInfo.GetRewardAdControllerData(type);
    // The first row with ControllerID -1 is the default, while the last row of the player's own
    // controller wins. The scan can't stop at the default because an own row may follow it.
    const RewardADConfig *forAll = nullptr, *own = nullptr;
    for(const auto &[id, row] : GameEntry::ConfigManager().RewardADConfigInfo.OrEmpty())
        if(row.FieldName != name)
            continue;
        else if(row.ControllerID == -1)
            forAll = forAll ? forAll : &row;
        else if(controller && row.ControllerID == controller->id)
            own = &row;
    return own ? own : forAll;
}

int RewardAdConfigData::Value(RewardADType type, const char *name) const
{
    const RewardADConfig *row = Find(type, name);
    return row ? row->Data : 0;
}

std::vector<int> RewardAdConfigData::WatchActivityCoinCount() const
{
    const RewardADConfig *row = Find(WatchAdsActivity, "WatchActivityCoinCount");
    // Without a row there are still three entries, worth 0 each. A row's array is returned
    // whatever its length.
    return row ? row->DataArray : std::vector{0, 0, 0};
}

std::vector<int> RewardAdConfigData::WatchActivityWatchCount() const
{
    const RewardADConfig *row = Find(WatchAdsActivity, "WatchActivityWatchCount");
    return row ? row->DataArray : std::vector{1, 2, 3};
}

int RewardAdConfigData::GetDailyMaxWatchCount(RewardADType type) const
{
    const RewardADController *controller = GameEntry::DataManager().RewardAdInfo.GetRewardAdControllerData(type);
    return controller ? controller->DailyWatchCnt : 0;
}

int RewardAdConfigData::GetWatchedCount(RewardADType type) const
{
    // Reads the counter as it stands and does not check for a new day, unlike
    // GetDailyMaxWatchCount.
    return In(GameEntry::DataManager().RewardAdInfo.TodayWatchCntDic, type);
}

int RewardAdConfigData::FreeLeftCount(RewardADType type) const
{
    const int most = GetDailyMaxWatchCount(type); // first, because it resets the counters on a new day
    // A limit of 5 with 2 videos watched leaves 3. If the player now matches a row with a lower
    // limit, say 1, the result is 0 and not -1.
    return std::max(0, most - GetWatchedCount(type));
}
