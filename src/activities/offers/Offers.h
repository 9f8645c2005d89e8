#pragma once
#include "activities/core/Activity.h"
#include "activities/core/Roles.h"
#include "data/tables/InPurchaseConfig.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/base/Text.h"
#include "platform/store/InAppPurchaseInfo.h"

// What all offers need to know about products and about the player's spending.
namespace Offers
{
const InPurchaseConfig *FindProduct(int productId); // null if the table has no such row
std::vector<const InPurchaseConfig *> ProductsOfType(InPurchaseType type);
float PriceOf(int productId);           // in dollars; 0 for an unknown product
RewardSetInfo CopyRewardSet(int setId); // a missing row is logged and gives an empty set
float AveragePurchase();                // excludes "no ads"; 0 if the player has paid for nothing else

// The position of the gift that the shop features: the last one unbought, but not a buy-all product after a single purchase. -1 for none.
int PickForShop(const std::vector<bool> &bought);

InAppPurchaseInfo &Store();
void RefreshScreens(const std::string &reason = "");
std::string Translate(const std::string &key);
}

// What a gift window shows: up to three products side by side, and possibly one that buys them all.
struct GiftSale
{
    struct Gift
    {
        int productId = 0;
        int discount = 0; // percent; 0 hides the tag
        bool canBuy = true;
    };

    int look = 0;
    std::string titleKey;
    std::int64_t endTime = 0;
    std::vector<Gift> gifts = {};
    std::optional<Gift> buyAll = {};
};

// An offer that is sold in a gift window: the festival, the limited gifts and the break-ice offer.
class GiftOffer : public Activity, public Seller, public ITime
{
public:
    virtual std::optional<GiftSale> GetSale() const = 0; // none while nothing is on sale
    static RewardCounts GetRewardList(int rewardSetId) { return GetRewardTypeCnt(Offers::CopyRewardSet(rewardSetId)); }

    // Set by the window. While it is false, the shop's animation presents what was bought.
    bool isWindowShowing = false;
};
