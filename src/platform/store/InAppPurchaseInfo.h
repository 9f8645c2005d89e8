#pragma once
#include "data/tables/InPurchaseConfig.h"
#include "engine/base/Event.h"
#include <functional>
#include <map>
#include <string>

struct RewardSetInfo;

// Grants purchased goods. Activities grant their own products.
class InAppPurchaseInfo
{
public:
    void OnInAppPurchase(int goodId, bool showTips, int trackEvent, const std::string &purchaseToken);
    void OnRestoreProduct(int goodId);
    bool CanGrant(int goodId) const; // false if the product's activity is not part of the game

    // Set by Activities::ConnectStore. When a seller returns false, the product's own reward set is granted.
    using Seller = std::function<bool(const InPurchaseConfig &good)>;
    std::map<InPurchaseType, Seller> sellers;
    std::function<int(const InPurchaseConfig &good)> SurpriseReward; // another reward set for this purchase, or 0
    std::function<int()> PiggyBankCoins;
    std::function<std::string(const InPurchaseConfig &good)> OfferName; // the offer that contains the product, for analytics

    // Fired after the goods were granted, so that screens can show them.
    Event<const RewardSetInfo &> ShopUIBuyOver, ShopNoAdOver, ShopNewPlayerOver;
    Event<int> LittlePigBuyOver; // its coins

    Event<const InPurchaseConfig &> Bought; // fired last

    void TellPurchase(int statusCode, int goodId, bool showTips, int trackEvent, const std::string &purchaseToken) const;

private:
    void Give(const InPurchaseConfig &good);
    void ShopItem(int rewardSetId, const char *reason);
};
