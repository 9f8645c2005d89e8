/*
 * Describes a product as a table row and numbers the types that products can have. Columns ties
 * the fields to the cells K and V1 to V15 by position alone, so its order has to match the stored
 * tables.
 */
#pragma once
#include <string>
#include <vector>

// What a product grants.
enum class InPurchaseType
{
    // Tables store these numbers, so renumbering an entry changes the meaning of existing rows.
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

// A product of the shop.
struct InPurchaseConfig
{
    int id = 0;
    // An int because CellTypeOf accepts no enums. Reading checks only that the number fits an int,
    // so values outside 1 to 13 can get here.
    int type = 0;     // an InPurchaseType
    int discount = 0; // percent
    std::string oldPrice;
    std::string price; // in dollars: "1,299.99"
    // Even a single country needs a list in the cell; a bare text is refused.
    std::vector<std::string> ADCloseCountry, ADCountry;
    int productType = 0;
    std::string productId, appstoreProductId;
    int RewardSetID = 0;
    int SurRewardSetID = 0; // an additional surprise reward
    std::string tag, icon, dsc;
    // A row without this cell gets 0, so -1 has to be written out.
    int limitBuy = 0; // -1: no limit

    static void Columns(auto &&column)
    {
        column("id", &InPurchaseConfig::id);
        column("type", &InPurchaseConfig::type);
        column("discount", &InPurchaseConfig::discount);
        column("oldPrice", &InPurchaseConfig::oldPrice);
        column("price", &InPurchaseConfig::price);
        column("ADCloseCountry", &InPurchaseConfig::ADCloseCountry);
        column("ADCountry", &InPurchaseConfig::ADCountry);
        column("productType", &InPurchaseConfig::productType);
        column("productId", &InPurchaseConfig::productId);
        column("appstoreProductId", &InPurchaseConfig::appstoreProductId);
        column("RewardSetID", &InPurchaseConfig::RewardSetID);
        column("SurRewardSetID", &InPurchaseConfig::SurRewardSetID);
        column("tag", &InPurchaseConfig::tag);
        column("icon", &InPurchaseConfig::icon);
        column("dsc", &InPurchaseConfig::dsc);
        column("limitBuy", &InPurchaseConfig::limitBuy);
    }
};
