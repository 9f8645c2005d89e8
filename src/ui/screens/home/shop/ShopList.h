#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// What the shop offers this player now, in the order of its rows. It knows nothing of how they look.

enum class ShopListType
{
    SpecialBundle = 0,
    Bundle = 1,
    Normal = 2, // coins
    ShowMore = 3,
    WatchGold = 4 // coins for a video
};

// The featured offer, which is an activity's.
struct SpecialBundleData
{
    std::string title;
    std::int64_t endTime = 0; // 0: it stays
    int buyID = -1;
};

struct ShopListData
{
    ShopListType ItemType;
    int InpurID = -1; // the product that it sells; always a row of InPurchaseConfig
    SpecialBundleData specialBundleData = {};
};

std::optional<SpecialBundleData> GetSpecialBundleData();

// The featured offer, the bundles and the coins of the player's shop level. The short list ends with "Show More"; the long one has coins
// for a video before those for money.
std::vector<ShopListData> GetShopList(bool isLong);
