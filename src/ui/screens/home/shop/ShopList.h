#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// The products that the shop currently offers to the player, in display order. Independent of their appearance.

enum class ShopListType
{
    SpecialBundle = 0,
    Bundle = 1,
    Normal = 2, // coins
    ShowMore = 3,
    WatchGold = 4 // coins for a video
};

// The featured offer, which belongs to an activity.
struct SpecialBundleData
{
    std::string title;
    std::int64_t endTime = 0; // 0: no time limit
    int buyID = -1;
};

struct ShopListData
{
    ShopListType ItemType;
    int InpurID = -1; // the product; always a row of InPurchaseConfig
    SpecialBundleData specialBundleData = {};
};

std::optional<SpecialBundleData> GetSpecialBundleData();

// Returns the featured offer, the bundles and the coins for the player's shop level. The short list ends with "Show More". The long list
// shows coins for a video before coins for money.
std::vector<ShopListData> GetShopList(bool isLong);
bool IsOnSale(const ShopListData &row); // false once the row is sold out or its offer has ended
