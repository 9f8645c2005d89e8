/*
 * Supplies TreasureChain with the periods, tables and nodes of a chain that also pays chests on
 * the way. GetRewardType picks the reward table and, with it, the chests' thresholds and rewards.
 * OnChainMoved pays the chests that UnlockCount has reached, in order, with
 * CurrentPeriodBoxRewardCount as both the number paid and the position of the next.
 * GetProgressValue turns the same thresholds into a place on the progress bar.
 */
#include "activities/treasure_chains/ActivityNewTreasure.h"
#include "activities/core/ReadRecord.h"
#include "activities/core/Registry.h"
#include "data/config/ConfigManager.h"
#include "data/tables/Activity_NewTreasureLayer.h"
#include "data/tables/Activity_NewTreasureTheme.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "platform/store/InAppPurchaseInfo.h"

static const RegisterActivity<ActivityNewTreasure> activity(LoadOrder::NewTreasure);

void ActivityNewTreasure::Init()
{
    if(!ReadJsonOrWarn("ActivityNewTreasure", PlayerSettingEnum::ActivityNewTreasure, *this))
        SaveToLocal();
    SubscribeEvents();
    CheckInitActivity();
}

void ActivityNewTreasure::ClampValues()
{
    TreasureChain::ClampValues();
    // Equals boxes once the last chest is paid, and is then no longer a valid position in the
    // chest lists.
    ClampTo(CurrentPeriodBoxRewardCount, 0, boxes);
    for(int &threshold : CurrentBoxThresholdList)
        ClampTo(threshold, 1, 10'000);
    if(!HasBoxes())
        CurrentRewardType = 0; // the next check chooses table and chests again
}

// ---- tables ----

std::vector<TreasurePeriodInfo> ActivityNewTreasure::InitPeriodInfo() const
{
    std::vector<TreasurePeriodInfo> periods;
    for(const auto &[id, row] : GameEntry::ConfigManager().activity_NewTreasureThemeDic.OrEmpty())
        periods.push_back(MakePeriod(id, row.TimeRange, row.ThemeType));
    return periods;
}

// The player's layer also gives the chests. Without a match, they are those of the first layer.
int ActivityNewTreasure::GetRewardType()
{
    const auto &layers = GameEntry::ConfigManager().activity_NewTreasureLayerDic.OrEmpty();
    const bool second = GetCurrentPeriodThemeType() == 2;
    // Besides returning a table number, this method replaces both chest lists, so that they belong
    // to the same layer.
    const auto takeBoxes = [&](const Activity_NewTreasureLayer &layer) {
        CurrentBoxThresholdList = second ? layer.Threshold2 : layer.Threshold;
        CurrentBoxRewardIdList = second ? layer.BoxRewardIds2 : layer.BoxRewardIds;
    };
    for(const auto &[id, layer] : layers)
        if(IsInLayer(layer.inPurchaseRange, layer.installationTime))
        {
            takeBoxes(layer);
            return second ? layer.RewardConfigId2 : layer.RewardConfigId;
        }
    // If there is no layer 1 either, the lists keep their previous contents.
    if(const Activity_NewTreasureLayer *first = layers.Find(1))
        takeBoxes(*first);
    return 1;
}

const Activity_NewTreasureInfo *ActivityNewTreasure::Row(int number) const
{
    const ConfigManager &config = GameEntry::ConfigManager();
    const ConfigTable<Activity_NewTreasureInfo> *const all[] = {
        &config.activity_NewTreasureInfoDic,  &config.activity_NewTreasureInfo2Dic, &config.activity_NewTreasureInfo3Dic,
        &config.activity_NewTreasureInfo4Dic, &config.activity_NewTreasureInfo5Dic, &config.activity_NewTreasureInfo6Dic,
        &config.activity_NewTreasureInfo7Dic, &config.activity_NewTreasureInfo8Dic, &config.activity_NewTreasureInfo9Dic};
    return RowOf(all, number);
}

std::optional<TreasureNode> ActivityNewTreasure::GetRewardId(int number) const
{
    using enum TreasureNode::Unlock;
    const Activity_NewTreasureInfo *row = Row(number);
    if(!row)
        return {};
    // A type other than Free becomes Purchase, so this chain has no video nodes.
    return TreasureNode{number, row->UnlockType == int(Free) ? Free : Purchase, row->RewardSetID, row->InPurchaseID};
}

// ---- nodes and chests ----

void ActivityNewTreasure::OnChainMoved(bool isNew)
{
    // Reset before the loop, so that a new chain's chests are measured from the first one.
    if(isNew)
        CurrentPeriodBoxRewardCount = unshownBoxes = 0;
    // One move can reach several chests. With thresholds 5, 10 and 20 and an UnlockCount of 12,
    // the number paid goes from 0 to 2. The loop stops at the first threshold not reached, so they
    // have to ascend.
    while(HasBoxes() && CurrentPeriodBoxRewardCount < boxes &&
          UnlockCount >= CurrentBoxThresholdList[std::size_t(CurrentPeriodBoxRewardCount)])
        UpdateCurrentBoxRewardCount();
    CurrentNewTreasureInfoDic.clear();
    for(const TreasureNode &node : GetCurrentRoundRewardList())
        CurrentNewTreasureInfoDic[node.number] = *Row(node.number);
}

void ActivityNewTreasure::UpdateCurrentBoxRewardCount()
{
    // The old count picks the reward and then goes up, which also lets the loop in OnChainMoved
    // end. A chest is noted for showing if AddRewardSet succeeds.
    const int rewardSetId = CurrentBoxRewardIdList[std::size_t(CurrentPeriodBoxRewardCount++)];
    if(GameEntry::DataManager().AddRewardSet(rewardSetId, "新宝藏宝箱", int(GetActivityType())))
        ++unshownBoxes;
}

// Between two chests the bar keeps clear of both, and it jumps to a chest when that is reached.
int ActivityNewTreasure::GetProgressValue(int count) const
{
    // The stretches run from 10 to 80, 110 to 185 and 215 to 290, around the chests at 100, 200
    // and 300. Without chests the result is 300.
    static constexpr int start[boxes] = {10, 110, 215}, length[boxes] = {70, 75, 75};
    int before = 0;
    for(int box = 0; box < boxes && HasBoxes(); ++box)
    {
        const int threshold = CurrentBoxThresholdList[std::size_t(box)];
        if(count == threshold)
            return 100 * (box + 1);
        // With thresholds 5, 10 and 20, a count of 7 gives 110 + 75 * 2 / 5 = 140. For a count
        // from 0 up the divisor is above zero, as count is at least before and below threshold.
        if(count < threshold)
            return start[box] + length[box] * (count - before) / (threshold - before);
        before = threshold;
    }
    return 300;
}

std::optional<InPurchaseType> ActivityNewTreasure::GetPurchaseType() const { return InPurchaseType::NewTreasure; }

void ActivityNewTreasure::ShopItem()
{
    // The progress moves before the event, so that listeners find it up to date.
    UpdateUnlockCount();
    GameEntry::Event().Fire(NewTreasureInPurchaseSuccessEventArg{});
}

void ActivityNewTreasure::RefreshRewardAdCount() const { GameEntry::Event().Fire(NewTreasureRewardAdSuccessEventArg{}); }
