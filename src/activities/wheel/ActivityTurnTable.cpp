/*
 * Draws a prize from a wheel of eight weighted slots and keeps count of the spins. Spin is the
 * full path: it checks that a wheel and a spin are available, counts the spin, then draws and
 * grants the reward set. The daily count comes from RewardAdConfigData, while the saved record
 * holds the lifetime count that decides about the free spin.
 */
#include "activities/wheel/ActivityTurnTable.h"
#include "activities/core/Registry.h"
#include "data/config/ConfigManager.h"
#include "data/player/Clamp.h"
#include "data/player/RewardAdInfo.h"
#include "data/tables/Activity_TurnTableInfo.h"
#include "engine/base/Log.h"
#include "frame/GameUtils.h"
#include "frame/TimeComponent.h"
#include <algorithm>

static const RegisterActivity<ActivityTurnTable> activity(LoadOrder::TurnTable);

void ActivityTurnTable::Load()
{
    random.Seed(std::uint64_t(TimeComponent::Ts()));
    if(!ReadJson(PlayerSettingEnum::ActivityTurnTable, data))
        data.NeedInit = true;
    ClampCount(data.HistoryTotalTryCnt);
    if(TurnTableGroup().empty() || !RewardAdInfo::IsInTable(RewardADType::TurnTableActivity))
        Log::Error(
            "The wheel is hidden: it needs 8 rows with reward sets in Activity_TurnTableInfo and one of type 19 in RewardADController");
}

void ActivityTurnTable::CheckInfo()
{
    if(!data.NeedInit)
        return;
    // The fresh record has NeedInit false, so the reset happens once.
    data = {};
    SaveToLocal();
}

bool ActivityTurnTable::ActivityCanShow() const
{
    return Activity::ActivityCanShow() && GameEntry::DataManager().RewardAdInfo.RewardAdCanShow(RewardADType::TurnTableActivity) &&
           !TurnTableGroup().empty();
}

// If the daily limit is below the spins already made, 0 are left, not a negative number.
ActivityFace ActivityTurnTable::Face() const { return {.count = std::max(0, DrawLimitCnt() - TryCnt()), .limit = DrawLimitCnt()}; }

int ActivityTurnTable::TryCnt() const
{
    return GameEntry::DataManager().RewardAdConfigData.GetWatchedCount(RewardADType::TurnTableActivity);
}

int ActivityTurnTable::DrawLimitCnt() const
{
    return GameEntry::DataManager().RewardAdConfigData.GetDailyMaxWatchCount(RewardADType::TurnTableActivity);
}

std::vector<const Activity_TurnTableInfo *> ActivityTurnTable::TurnTableGroup() const
{
    std::vector<const Activity_TurnTableInfo *> fields;
    // Rows whose reward set is unknown are dropped before counting. The pointers refer to rows
    // inside the config table and own nothing.
    for(const auto &[id, row] : *GameEntry::ConfigManager().activity_TurnTableInfoDic)
        if(GameEntry::ConfigManager().rewardSetInfoDic->Contains(row.RewardSetID))
            fields.push_back(&row);
    if(fields.size() != 8)
        fields.clear();
    return fields;
}

void ActivityTurnTable::CostRemainingCnt()
{
    GameEntry::DataManager().RewardAdInfo.WatchRewardAd(RewardADType::TurnTableActivity);
    ++data.HistoryTotalTryCnt;
    // A spin made before the login check must clear this flag, or CheckInfo would wipe the count
    // just raised.
    data.NeedInit = false;
    SaveToLocal();
}

const Activity_TurnTableInfo *ActivityTurnTable::Spin()
{
    // The free spin passes even when the daily limit is 0. The wheel is checked before counting,
    // so no spin is used up without a draw.
    if(TurnTableGroup().empty() || (Complete() && !IsFree()))
        return nullptr;
    CostRemainingCnt();
    return GetNewTurnTableAward();
}

const Activity_TurnTableInfo *ActivityTurnTable::GetNewTurnTableAward()
{
    const auto fields = TurnTableGroup();
    if(fields.empty())
        return nullptr;
    // The chances keep the order of fields, so the drawn index points to the matching slot.
    std::vector<int> chances;
    for(const Activity_TurnTableInfo *field : fields)
        chances.push_back(field->Probability);
    const Activity_TurnTableInfo *won = fields[GameUtils::OddsRandom(chances, random)];
    GameEntry::DataManager().AddRewardSet(won->RewardSetID, "转盘领奖");
    return won;
}
