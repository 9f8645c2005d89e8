/*
 * Decides whether interstitials are allowed at the player's level, and passes on the outcome of
 * reward videos. A watched video becomes an event chosen by the product's type, so this class
 * needs no knowledge of the activities that listen.
 */
#include "data/player/AdData.h"
#include "data/config/ConfigManager.h"
#include "data/player/DataManager.h"
#include "data/player/LevelData.h"
#include "data/player/RewardAdInfo.h"
#include "data/tables/InPurchaseConfig.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "platform/analytics/AnalysisHelper.h"

void AdData::SaveToLocal() const { SaveJson(PlayerSettingEnum::AdData, *this); }
bool AdData::ShuShuCanInterAd() const
{
    // The limit is inclusive: with 10, level 9 gets no interstitial and level 10 does.
    return ShuShuInterAdLevel == 0 || GameEntry::DataManager().LevelData.levelIndex >= ShuShuInterAdLevel;
}

void AdData::OnWatchRewardAd(int goodId) const
{
    const InPurchaseConfig *good = GameEntry::ConfigManager().inPurchaseConfigDic->Find(goodId);
    EventComponent &events = GameEntry::Event();
    // Without a row for the id, the enum's zero value is used, so `good` is not dereferenced.
    switch(good ? InPurchaseType(good->type) : InPurchaseType())
    {
    case InPurchaseType::pig:
        return events.Fire(LittlePigRewardAdSuccessEventArg{});
    case InPurchaseType::EndlessTreasure:
        return events.Fire(EndlessTreasureRewardAdSuccessEventArg{});
    case InPurchaseType::NewTreasure:
        return events.Fire(NewTreasureRewardAdSuccessEventArg{});
    default:
        // Products of other types fire no event.
        return;
    }
}

// Only players who empty the piggy bank by watching videos are reported.
void AdData::TraceAdAdactivity(bool isProactive, const std::string &position) const
{
    if(GameEntry::DataManager().RewardAdInfo.GetRewardAdControllerData(RewardADType::LittlePig))
        AnalysisHelper::TraceEventWithData("adactivity_click", {{"if_proactive", isProactive}, {"act_positon", position}});
}
