#pragma once
#include "data/player/PlayerRecord.h"
#include <map>
#include <string>
#include <vector>

enum class GameMode;
struct ShopRevealInfo;

// The player's purchase history, and the shop tier that follows from it.
class InPurchaseData
{
public:
    float InPurchaseMoneyCnt = 0; // in dollars
    int InPurchaseCnt = 0;
    bool isBuyResident = false; // the personal offer was bought during this level

    void SaveToLocal() const;
    bool IsNoAdInter(GameMode mode) const;        // true if interstitials are allowed at this spending
    float GetInPurchaseMoneyCnt_RemoveAD() const; // excluding the price of "no ads"
    bool CanShowLimitGood(int id) const;          // true while its purchase limit is not reached

    // A receipt is granted only once, however often the store reports it.
    bool IsGranted(const std::string &purchaseToken) const;
    void Count(int id, const std::string &purchaseToken);

    // A row of ShopRevealInfo. Visits without a purchase move the player to cheaper offers.
    int ShopLevel = 1;
    void AddShopOpenCount();
    void AddShopShowMoreCount();

    void ClampValues();
    static void Members(auto &&member)
    {
        member("InPurchaseMoneyCnt", &InPurchaseData::InPurchaseMoneyCnt);
        member("InPurchaseCnt", &InPurchaseData::InPurchaseCnt);
        member("BuyCounts", &InPurchaseData::buyCounts);
        member("Granted", &InPurchaseData::granted);
        member("ShopLevel", &InPurchaseData::ShopLevel);
        member("ShopOpenCount", &InPurchaseData::shopOpenCount);
        member("ShopShowMoreCount", &InPurchaseData::shopShowMoreCount);
    }

private:
    void CountVisit(int &count, int ShopRevealInfo::*threshold);
    std::map<int, int> buyCounts;     // by product
    std::vector<std::string> granted; // hashes of the latest receipts
    int shopOpenCount = 0, shopShowMoreCount = 0;
};
