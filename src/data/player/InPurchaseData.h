#pragma once
#include "data/player/PlayerRecord.h"
#include <map>
#include <string>
#include <vector>

enum class GameMode;
struct ShopRevealInfo;

// What the player has bought so far, and which shelf of the shop that opens.
class InPurchaseData
{
public:
    float InPurchaseMoneyCnt = 0; // in dollars
    int InPurchaseCnt = 0;
    bool isBuyResident = false; // the personal offer after a lost level, during this one

    void SaveToLocal() const;
    bool IsNoAdInter(GameMode mode) const;        // an interstitial may be shown to somebody who paid this much
    float GetInPurchaseMoneyCnt_RemoveAD() const; // less what no ads cost, for their owner
    bool CanShowLimitGood(int id) const;          // it may still be bought

    // A receipt pays once, however often the store shows it.
    bool IsGranted(const std::string &purchaseToken) const;
    void Count(int id, const std::string &purchaseToken);

    // A row of ShopRevealInfo. Who looks and does not buy is offered less expensive things.
    int ShopLevel = 1;
    void AddShopOpenCount();
    void AddShopShowMoreCount();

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
    void Look(int &count, int ShopRevealInfo::*threshold);
    std::map<int, int> buyCounts;     // by product
    std::vector<std::string> granted; // hashes of the latest receipts
    int shopOpenCount = 0, shopShowMoreCount = 0;
};
