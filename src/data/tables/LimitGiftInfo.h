#pragma once
#include <vector>

// A tier of the limited gifts. A purchase leads to levelUpID, no purchase to one of levelDownIDs.
struct LimitGiftInfo
{
    int id = 0;
    int lookType = 0;         // page of the window
    std::vector<int> giftIDs; // products; in looks 6 to 8 the last one buys all the others
    int levelUpID = 0;
    std::vector<int> levelDownIDs;
    int duration = 0;              // seconds
    int mainDiscount = 0;          // percent, on the home button
    std::vector<int> subDiscounts; // for each product

    static void Columns(auto &&column)
    {
        column("id", &LimitGiftInfo::id);
        column("lookType", &LimitGiftInfo::lookType);
        column("giftIDs", &LimitGiftInfo::giftIDs);
        column("levelUpID", &LimitGiftInfo::levelUpID);
        column("levelDownIDs", &LimitGiftInfo::levelDownIDs);
        column("duration", &LimitGiftInfo::duration);
        column("mainDiscount", &LimitGiftInfo::mainDiscount);
        column("subDiscounts", &LimitGiftInfo::subDiscounts);
    }
};
