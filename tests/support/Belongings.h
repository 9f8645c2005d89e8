/*
 * Adds up what a player owns and what reward sets give, as eight counts, so that a test can
 * compare the sum before a purchase with Owned after it.
 */
#pragma once
#include "activities/offers/Offers.h"
#include "data/player/PlayerGameData.h"
#include "data/tables/InPurchaseConfig.h"
#include "data/tables/RewardSetInfo.h"

// Coins, props and boosters, in a form that can be added up and compared.
struct Belongings
{
    std::vector<int> counts = std::vector<int>(8);

    static Belongings Owned()
    {
        const PlayerGameData &w = GameEntry::DataManager().PlayerGameData;
        // The order must match the list in Plus, because counts are added by position: 100 coins
        // and a set with 50 give 150 in place 0.
        return {{w.GoldCnt, w.TipCnt, w.RevertCnt, w.RefreshCnt, w.StopTimeCnt, w.AddOneTileCnt, w.AutoClearCnt, w.PreAddOneTileCnt}};
    }
    Belongings Plus(int rewardSetId) const
    {
        const RewardSetInfo s = Offers::CopyRewardSet(rewardSetId);
        Belongings sum{
            {s.GoldCnt, s.TipCnt, s.RevertCnt, s.RefreshCnt, s.StopTimeCnt, s.AddOneTileCnt, s.AutoClearCnt, s.PreAddOneTileCnt}};
        for(std::size_t i = 0; i < counts.size(); ++i)
            sum.counts[i] += counts[i];
        return sum;
    }
    Belongings PlusProduct(int productId) const { return Plus(Offers::FindProduct(productId)->RewardSetID); }
};
