#pragma once
#include "engine/base/Event.h"
#include <functional>
#include <map>
#include <string>

struct InPurchaseConfig;
struct RewardSetInfo;

enum class InPurchaseType
{
    shop = 1,
    pig = 2,
    noAd = 3,
    noAdBundle = 4,
    shopBundle = 5,
    newPlayerBundle = 6,
    limitTimeBundle = 7,
    BattlePass = 8,
    EndlessTreasure = 9,
    FestivalBundle = 10,
    DailyNoAd = 11,
    NewTreasure = 12,
    BreakIce = 13
};

// Gives what was bought. Activities give what they sell themselves.
class InAppPurchaseInfo
{
public:
    void OnInAppPurchase(int goodId, bool showTips, int trackEvent, const std::string &purchaseToken);
    void OnRestoreProduct(int goodId);
    bool CanGrant(int goodId) const; // false: whoever gives it is not there

    // Set by Activities::ConnectStore. When a seller returns false, the product's own reward set is granted.
    using Seller = std::function<bool(const InPurchaseConfig &good)>;
    std::map<InPurchaseType, Seller> sellers;
    std::function<int(const InPurchaseConfig &good)> SurpriseReward; // another reward set for this purchase, or 0
    std::function<int()> PiggyBankCoins;
    std::function<std::string(const InPurchaseConfig &good)> OfferName; // of which a product is a part, for analytics

    // The player owns it: time to show it. Fired by whoever gave it.
    Event<const RewardSetInfo &> ShopUIBuyOver, ShopNoAdOver, ShopNewPlayerOver;
    Event<int> LittlePigBuyOver; // its coins

    Event<const InPurchaseConfig &> Bought; // after everything

    void TellPurchase(int statusCode, int goodId, bool showTips, int trackEvent, const std::string &purchaseToken) const;

private:
    void Give(const InPurchaseConfig &good);
    void ShopItem(int rewardSetId, const char *reason);
};
