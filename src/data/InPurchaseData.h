#pragma once
#include "data/PlayerRecord.h"

enum class GameMode;

// What the player has bought so far.
class InPurchaseData
{
public:
    float InPurchaseMoneyCnt = 0; // in dollars
    int InPurchaseCnt = 0;

    void SaveToLocal() const;
    bool IsNoAdInter(GameMode mode) const; // an interstitial may be shown to somebody who paid this much

    static void Members(auto &&member)
    {
        member("InPurchaseMoneyCnt", &InPurchaseData::InPurchaseMoneyCnt);
        member("InPurchaseCnt", &InPurchaseData::InPurchaseCnt);
    }
};
