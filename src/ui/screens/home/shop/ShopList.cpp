/*
 * Builds the shop's rows from the player's shop level, the running activities and what has been
 * bought, and can later check whether a row is still for sale. GetShopList puts the featured offer
 * first, then bundles, then coins. IsOnSale repeats the conditions for a single row, so a list
 * that is already displayed can be checked without building it again. Nothing is stored between
 * calls.
 */
#include "ui/screens/home/shop/ShopList.h"
#include "activities/core/Roles.h"
#include "data/config/ConfigManager.h"
#include "data/player/DataManager.h"
#include "data/player/InPurchaseData.h"
#include "data/player/PlayerGameData.h"
#include "data/player/RewardAdInfo.h"
#include "data/tables/InPurchaseConfig.h"
#include "data/tables/ShopRevealInfo.h"
#include "platform/store/InAppPurchaseInfo.h"
#include <algorithm>

static constexpr int onceOnly = 13, itsSuccessor = 27; // rows of InPurchaseConfig: after buying the first, the player sees the second

static const InPurchaseConfig *Product(int id) { return GameEntry::ConfigManager().inPurchaseConfigDic->Find(id); }
static bool IsOf(int id, InPurchaseType type) { return Product(id) && Product(id)->type == int(type); }

// The order is the priority for the featured place.
static constexpr ActivityType promoted[] = {ActivityType::NewPlayerBundle, ActivityType::ActivityBreakIce, ActivityType::LimitedGifts};

static std::optional<LevelOffer> OfferOf(ActivityType type)
{
    const Seller *seller = Seller::FindShowing(type);
    return seller ? seller->GetShopOffer() : std::nullopt;
}

// The first activity with an offer takes this place, even if the offer is sold out.
std::optional<SpecialBundleData> GetSpecialBundleData()
{
    for(const ActivityType type : promoted)
    {
        const std::optional<LevelOffer> offer = OfferOf(type);
        // An offer whose product is not in the table ends the search, so the place stays empty and
        // does not pass to the next activity.
        if(offer && !Product(offer->purchaseId))
            break;
        if(offer)
            return SpecialBundleData{offer->title, offer->endTime, offer->purchaseId};
    }
    return {};
}

// Needs an id that exists in InPurchaseConfig, since the product is dereferenced; both callers
// check this first. A pack that includes "no ads" is left out once the player has it.
static bool CanBuyCoins(int id)
{
    const DataManager &data = GameEntry::DataManager();
    return data.InPurchaseData.CanShowLimitGood(id) && !(data.PlayerGameData.NoAd && DataManager::HasNoAdReward(Product(id)->RewardSetID));
}

bool IsOnSale(const ShopListData &row)
{
    const DataManager &data = GameEntry::DataManager();
    const auto sells = [&row](ActivityType type) {
        const std::optional<LevelOffer> offer = OfferOf(type);
        return offer && offer->purchaseId == row.InpurID;
    };
    switch(row.ItemType)
    {
    case ShopListType::SpecialBundle:
        // Compares products, so the row also goes off sale when its activity moves on to another
        // product.
        return std::ranges::any_of(promoted, sells);
    case ShopListType::Bundle:
        return row.InpurID != onceOnly || data.InPurchaseData.CanShowLimitGood(onceOnly);
    case ShopListType::Normal:
        return Product(row.InpurID) && CanBuyCoins(row.InpurID);
    case ShopListType::WatchGold:
        return data.RewardAdInfo.RewardAdCanShow(RewardADType::ShopCoin);
    default:
        return true;
    }
}

std::vector<ShopListData> GetShopList(bool isLong)
{
    const DataManager &data = GameEntry::DataManager();
    std::vector<int> ids;
    // Without a row for this shop level, ids stays empty and only the rows that don't depend on it
    // can appear.
    if(const ShopRevealInfo *shelf = GameEntry::ConfigManager().shopRevealInfoDic->Find(data.InPurchaseData.ShopLevel))
        ids = isLong ? shelf->showMoreIds : shelf->revealIds;

    std::vector<ShopListData> rows;
    if(const std::optional<SpecialBundleData> featured = GetSpecialBundleData())
        rows.push_back({ShopListType::SpecialBundle, featured->buyID, *featured});
    for(const int id : ids)
    {
        // If the ids are 13 and 20 and 13 can no longer be bought, the bundles are 27 and 20. The
        // type is checked on the listed id, the existence on the one sold.
        const int sold = id == onceOnly && !data.InPurchaseData.CanShowLimitGood(id) ? itsSuccessor : id;
        if(IsOf(id, InPurchaseType::shopBundle) && Product(sold))
            rows.push_back({ShopListType::Bundle, sold});
    }
    if(isLong && data.RewardAdInfo.RewardAdCanShow(RewardADType::ShopCoin))
        rows.push_back({ShopListType::WatchGold});
    // A second pass over the same ids puts coins after all bundles, whatever their order in the
    // table.
    for(const int id : ids)
        if(IsOf(id, InPurchaseType::shop) && CanBuyCoins(id))
            rows.push_back({ShopListType::Normal, id});
    if(!isLong)
        rows.push_back({ShopListType::ShowMore});
    return rows;
}
