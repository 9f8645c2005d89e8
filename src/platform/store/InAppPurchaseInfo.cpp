/*
 * Turns a paid or restored product into goods and tells the rest of the game about it. A purchase
 * goes from OnInAppPurchase through TellPurchase to Give, which offers it to the seller registered
 * for its type and otherwise sets a flag or grants a reward set through ShopItem. A restore takes
 * a shorter path that sets flags and reports, but grants no reward set. The sellers and the other
 * hooks are set from outside, and those for coins, surprises and offer names may be left empty.
 */
#include "platform/store/InAppPurchaseInfo.h"
#include "data/config/ConfigManager.h"
#include "data/player/DataManager.h"
#include "data/player/PlayerGameData.h"
#include "data/tables/InPurchaseConfig.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/base/Log.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/SharedNames.h"
#include "net/NetManager.h"
#include "platform/analytics/AnalysisHelper.h"
#include "platform/store/InAppPurchaseHelper.h"

// Returns null after logging when the table has no such row, so callers must check the result.
static const InPurchaseConfig *Find(int goodId)
{
    const InPurchaseConfig *good = GameEntry::ConfigManager().inPurchaseConfigDic->Find(goodId);
    if(!good)
        Log::Error("InPurchaseConfig: no row {0}", goodId);
    return good;
}

// Can be granted without an activity: it has a reward set of its own or only sets a flag.
static bool IsSimple(InPurchaseType type)
{
    using enum InPurchaseType;
    return type == shop || type == shopBundle || type == limitTimeBundle || type == noAd || type == DailyNoAd;
}

bool InAppPurchaseInfo::CanGrant(int goodId) const
{
    const InPurchaseConfig *good = Find(goodId);
    // Types that are not simple depend on a registered seller, so the answer can change once
    // sellers are connected.
    return good && (IsSimple(InPurchaseType(good->type)) || sellers.contains(InPurchaseType(good->type)));
}

void InAppPurchaseInfo::OnInAppPurchase(int goodId, bool showTips, int trackEvent, const std::string &purchaseToken)
{
    const InPurchaseConfig *good = Find(goodId);
    if(!good)
        return;
    // Comes before Give so that the piggy bank's coins are read before its seller runs.
    TellPurchase(1, goodId, showTips, trackEvent, purchaseToken);
    Give(*good);
    Bought.Fire(*good);
    // Uploaded after Give, so that the new goods are part of the player data that is sent.
    GameEntry::NetManager().AsyncUploadPlayerData();
}

void InAppPurchaseInfo::Give(const InPurchaseConfig &good)
{
    const auto type = InPurchaseType(good.type);
    PlayerGameData &wallet = GameEntry::DataManager().PlayerGameData;
    const auto seller = sellers.find(type);
    // The seller comes first, even for simple types. If it returns false, the purchase falls
    // through to the branches below.
    if(seller != sellers.end() && seller->second(good))
        return;
    if(type == InPurchaseType::noAd)
        wallet.SetNoAd(true);
    else if(type == InPurchaseType::DailyNoAd)
        wallet.SetDailyNoAd(true);
    else if(type == InPurchaseType::limitTimeBundle)
        ShopItem(good.RewardSetID, OfferName::LostLevel);
    else
    {
        // With RewardSetID 12, a SurpriseReward result of 30 grants set 30, and a result of 0
        // grants set 12. The hook is asked only if the row has a surprise set.
        const int surprise = good.SurRewardSetID > 0 && SurpriseReward ? SurpriseReward(good) : 0;
        ShopItem(surprise ? surprise : good.RewardSetID, "内购获得");
    }
}

void InAppPurchaseInfo::ShopItem(int rewardSetId, const char *reason)
{
    const RewardSetInfo *reward = GameEntry::DataManager().AddRewardSet(rewardSetId, reason);
    // Without a reward set there is nothing to show, so neither event is fired.
    if(!reward)
        return;
    ShopUIBuyOver.Fire(*reward);
    GameEntry::Event().Fire(UIInfoUpdatedEventArg{});
}

void InAppPurchaseInfo::OnRestoreProduct(int goodId)
{
    const InPurchaseConfig *good = Find(goodId);
    if(!good)
        return;
    PlayerGameData &wallet = GameEntry::DataManager().PlayerGameData;
    const auto type = InPurchaseType(good->type);
    // A restored noAdBundle gives back the ad removal but not its reward set, which would
    // otherwise be paid out again with each restore.
    if(type == InPurchaseType::noAd || type == InPurchaseType::noAdBundle)
        wallet.SetNoAd(true);
    else if(type == InPurchaseType::DailyNoAd)
        wallet.SetDailyNoAd(true);
    // The 0 for trackEvent marks the event as restored in analytics; status 1 is the same as for a
    // completed purchase.
    TellPurchase(1, goodId, false, 0, "");
}

// The surprise gift is informed before the goods are granted, all others in the next frame.
void InAppPurchaseInfo::TellPurchase(int statusCode, int goodId, bool showTips, int trackEvent, const std::string &purchaseToken) const
{
    const InPurchaseConfig *good = Find(goodId);
    if(!good)
        return;
    const bool pig = InPurchaseType(good->type) == InPurchaseType::pig;
    // The piggy bank's coins come from its hook, since they are not taken from a reward set.
    // Without the hook 0 is reported.
    const int coins = pig ? (PiggyBankCoins ? PiggyBankCoins() : 0) : DataManager::GetGoldCntByRewardSetId(good->RewardSetID);
    GameEntry::Event().Fire(PurchaseEventArg{statusCode, goodId, coins, showTips, trackEvent, purchaseToken, {}});
    GameEntry::Event().FireNow(PurchaseSurRewardEventArg{statusCode, goodId, coins, showTips, trackEvent});

    const std::string offer = OfferName ? OfferName(*good) : "";
    AnalysisHelper::TraceEventWithData("inapp_purchase", {{"status", statusCode},
                                                          {"goods_id", goodId},
                                                          {"price", good->price},
                                                          {"pay_position", int(InAppPurchaseHelper::curentPayPosition)},
                                                          {"offer", offer},
                                                          {"restored", trackEvent == 0}});
}
