/*
 * Moves a player along a chain of rewards whose position is just UnlockCount, so the next node is
 * UnlockCount + 1. CheckInitActivity comes first: it finds the current period, then keeps the
 * chain, restores one kept for that period or starts a new one. GetRewardNow then takes a node
 * that is free or paid off, or starts its video or purchase, and a finished purchase comes back
 * through OnPurchased. Derived classes supply the periods, the tables and the saved record, and
 * hear of each move through OnChainMoved.
 */
#include "activities/treasure_chains/TreasureChain.h"
#include "activities/core/ActivityManager.h"
#include "activities/core/PastPeriods.h"
#include "data/player/AnalysisData.h"
#include "data/player/InPurchaseData.h"
#include "data/tables/InPurchaseConfig.h"
#include "data/tables/Ranges.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/RefreshCounters.h"
#include "frame/TimeComponent.h"
#include "platform/store/InAppPurchaseHelper.h"
#include <algorithm>

void TreasureChain::ClampValues()
{
    ClampCount(UnlockCount, AutoPopUpCount, CurrentPeriodIndex);
    // RowOf uses this number less one as an array index, so a saved value above 9 would read past
    // the tables.
    ClampTo(CurrentRewardType, 0, tables);
    ClampTime(LastStartTime);
}

void TreasureChain::SubscribeEvents()
{
    GameEntry::Event().Subscribe(*this, &TreasureChain::OnOpenActivity);
    GameEntry::Event().Subscribe<ActivityCrossDayEventArg>(*this, &TreasureChain::CheckInitActivity);
}

void TreasureChain::OnOpenActivity(const OpenActivityEventArg &opened)
{
    if(opened.ActivityType == GetActivityType())
        CheckInitActivity();
}

// ---- periods ----

TreasurePeriodInfo TreasureChain::MakePeriod(int id, const std::vector<int> &timeRange, int themeType)
{
    // A stretch from 0 to 0 contains no present time, so CheckInitActivity does not choose a
    // period with an incomplete range.
    if(timeRange.size() < 6)
        return {id, 0, 0, themeType};
    const auto midnight = [&](std::size_t at) {
        return TimeComponent::CfgStrToTimeStamp(Format("{0},{1},{2},0", timeRange[at], timeRange[at + 1], timeRange[at + 2]));
    };
    // The last day counts in full: a range from the 1st to the 3rd ends just before midnight of
    // the 4th.
    return {id, midnight(0), midnight(3) + TimeComponent::day - 1, themeType};
}

int TreasureChain::GetCurrentPeriodThemeType() const
{
    const auto period = PeriodInfoDic.find(CurrentPeriodIndex);
    return period == PeriodInfoDic.end() ? 1 : period->second.ThemeType;
}

// Outside all dated periods, each calendar window is a period with the first one's look. A chain belongs to the period in which it was
// started, so progress that a login restored on another device goes on.
void TreasureChain::CheckInitActivity()
{
    // The base class is named on purpose. The override also wants a next node, and before the
    // first chain CurrentRewardType is 0 and there is no table to find one in.
    if(!Activity::ActivityCanShow())
        return;
    const std::int64_t now = TimeComponent::Ts();
    const ActivityTimeInfo &window = *GameEntry::ActivityManager().Current(GetActivityType());
    const std::vector<TreasurePeriodInfo> periods = InitPeriodInfo();
    // If dated periods overlap, the first in the list wins.
    const auto dated = std::find_if(periods.begin(), periods.end(),
                                    [now](const TreasurePeriodInfo &period) { return period.StartTime <= now && now <= period.EndTime; });
    const TreasurePeriodInfo current = dated != periods.end() ? *dated : TreasurePeriodInfo{1, window.StartTime, window.EndTime};
    CurrentPeriodIndex = current.PeriodId;
    PeriodInfoDic.clear();
    for(const TreasurePeriodInfo &period : periods)
        PeriodInfoDic[period.PeriodId] = period;
    // Both ends belong to the period. With a period from 100 to 199, a chain started at 150 goes
    // on and one started at 90 is replaced, as is a LastStartTime of 0.
    if(LastStartTime < current.StartTime || LastStartTime > current.EndTime)
    {
        // The old record is kept first, since restoring and saving below use the same key.
        PastPeriods::Keep(SaveKey(), LastStartTime);
        if(PastPeriods::Restore(SaveKey(), current.StartTime, current.EndTime))
            ReadRecord();
        else
            InitActivity();
    }
    else if(CurrentRewardType == 0)
        CurrentRewardType = std::clamp(GetRewardType(), 0, tables);
    // This is only logged. The chain is still saved, and ActivityCanShow hides it while the next
    // node is missing.
    if(!GetRewardId(UnlockCount + 1))
        Log::Error("{0}: table {1} has no row for node {2}", ToName(GetActivityType()), CurrentRewardType, UnlockCount + 1);
    SaveToLocal();
    GameEntry::Event().Fire(UIInfoUpdatedEventArg{});
}

void TreasureChain::InitActivity()
{
    UnlockCount = AutoPopUpCount = 0;
    LastStartTime = TimeComponent::Ts();
    CurrentRewardType = std::clamp(GetRewardType(), 0, tables);
    // Called last, so that the derived class sees the new table and a count of 0.
    OnChainMoved(true);
}

static bool IsInPurchaseRange(const std::vector<int> &range)
{
    return IsAboveAndAtMost(GameEntry::DataManager().InPurchaseData.GetInPurchaseMoneyCnt_RemoveAD(), range);
}

static bool IsRegisterTsRange(const std::vector<int> &range)
{
    const std::int64_t created = GameEntry::DataManager().AnalysisData.GetCreateTime();
    // An unknown creation time or one in the future counts as age 1, so a range that begins above
    // 0 still includes the player. Created at 1000 with the clock at 900 gives 1, not -100.
    const std::int64_t age = created < 0 ? 1 : std::max<std::int64_t>(TimeComponent::Ts() - created, 1);
    return IsAboveAndAtMost(double(age), range);
}

bool TreasureChain::IsInLayer(const std::vector<int> &inPurchaseRange, const std::vector<int> &installationTime)
{
    return IsInPurchaseRange(inPurchaseRange) && IsRegisterTsRange(installationTime);
}

// ---- nodes ----

std::vector<TreasureNode> TreasureChain::GetCurrentRoundRewardList() const
{
    std::vector<TreasureNode> round;
    for(int ahead = 1; ahead <= roundSize; ++ahead)
    {
        const std::optional<TreasureNode> node = GetRewardId(UnlockCount + ahead);
        if(!node)
            break;
        round.push_back(*node);
    }
    return round;
}

bool TreasureChain::GetRewardNow()
{
    using enum TreasureNode::Unlock;
    const std::optional<TreasureNode> node = GetRewardId(UnlockCount + 1);
    if(!node)
        return false;
    // With data 3, the node is taken once three videos are watched; at two, another video is
    // started below.
    if(node->unlock == Free || (node->unlock == Videos && VideosWatched() >= node->data))
    {
        UpdateUnlockCount();
        return true;
    }
    if(node->unlock == Videos)
        WatchVideo();
    else if(node->unlock == Purchase)
        InAppPurchaseHelper::BuyGood(node->data, InAppPurchaseHelper::PayPosition::Else);
    return false;
}

// A purchase that is verified after the chain has moved on gets its product's own reward set from the store.
bool TreasureChain::OnPurchased(const InPurchaseConfig &good)
{
    const std::optional<TreasureNode> node = GetRewardId(UnlockCount + 1);
    if(!node || node->unlock != TreasureNode::Unlock::Purchase || node->data != good.id)
        return false;
    ShopItem();
    return true;
}

void TreasureChain::UpdateUnlockCount()
{
    // Read before the count moves, or it would be the set of the node after. With UnlockCount 4
    // this grants node 5. The next node must exist, which GetRewardNow and OnPurchased check
    // beforehand.
    const int rewardSetId = GetRewardId(UnlockCount + 1)->rewardSetId;
    ++UnlockCount;
    GameEntry::DataManager().AddRewardSet(rewardSetId, grantReason, int(GetActivityType()));
    // Comes before the save, so that what the derived class changes here is stored together with
    // the new count.
    OnChainMoved(false);
    SaveToLocal();
    RefreshCounters();
}
