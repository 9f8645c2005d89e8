#pragma once
#include "activities/core/ActivityData.h"
#include "data/player/RewardType.h"
#include <map>

// The part of a season's record that older versions of the game saved too.
struct OldActivityBattlePass
{
    int CurrentChestID = 0;                      // the pass level in progress; all lower ones are reached
    int CurrentProgress = 0;                     // keys towards that level, or towards the next step of the vault
    int ShowingChestID = 0, ShowingProgress = 0; // as the pass screen last showed them
    int CurTotalRewardCnt = 0, CurTotalLevelCompleteCnt = 0;
    std::int64_t VipPurchaseTime = 0; // 0: no premium pass
    std::vector<int> RewardGetList;   // for each level: 10 if its free reward is taken, plus 1 if its premium reward is
    bool ActivityComplete = false, HasGotFinalReward = false;
    bool BattlePassTipPropted = false; // the first-visit guide has run to its end
    bool hasPopWindow = false;         // the start window or the pass screen has been shown
    bool levelUpPop = false;           // the pass screen has been shown since the last level-up

    static void Members(auto &&member)
    {
        using Data = OldActivityBattlePass;
        member("CurrentChestID", &Data::CurrentChestID);
        member("CurrentProgress", &Data::CurrentProgress);
        member("ShowingChestID", &Data::ShowingChestID);
        member("ShowingProgress", &Data::ShowingProgress);
        member("CurTotalRewardCnt", &Data::CurTotalRewardCnt);
        member("CurTotalLevelCompleteCnt", &Data::CurTotalLevelCompleteCnt);
        member("VipPurchaseTime", &Data::VipPurchaseTime);
        member("RewardGetList", &Data::RewardGetList);
        member("ActivityComplete", &Data::ActivityComplete);
        member("BattlePassTipPropted", &Data::BattlePassTipPropted);
        member("hasPopWindow", &Data::hasPopWindow);
        member("HasGotFinalReward", &Data::HasGotFinalReward);
        member("levelUpPop", &Data::levelUpPop);
    }
};

// The player's record of one season. `activityClass` is the id of the season's Activity_BPMainInfo row.
struct ActivityBattlePassServerData : ActivityData, OldActivityBattlePass
{
    int FinalRewardCount = 0;
    int CurTotalCoinCnt = 0, ShowingTotalCoinCnt = 0;                    // coins in the vault
    bool IsNotFirstTimeReachFinal = false, IsNotFirstTimeFinish = false; // the screen has shown the last level, and the full vault
    bool HasPopStartWindow = false;

    // The settlement at the season's end
    bool checkedUnclaimedReward = false;
    bool IsGainedFinalReward = false, IsGainedUnclaimedReward = false;
    std::map<RewardType, int> UnclaimedReward;
    std::vector<RewardType> UnclaimedRewardType; // in the order in which they were gathered

    void Clamp() override;
    static void Members(auto &&member)
    {
        using Data = ActivityBattlePassServerData;
        ActivityData::Members(member);
        OldActivityBattlePass::Members(member);
        member("FinalRewardCount", &Data::FinalRewardCount);
        member("CurTotalCoinCnt", &Data::CurTotalCoinCnt);
        member("ShowingTotalCoinCnt", &Data::ShowingTotalCoinCnt);
        member("IsNotFirstTimeReachFinal", &Data::IsNotFirstTimeReachFinal);
        member("IsNotFirstTimeFinish", &Data::IsNotFirstTimeFinish);
        member("checkedUnclaimedReward", &Data::checkedUnclaimedReward);
        member("HasPopStartWindow", &Data::HasPopStartWindow);
        member("IsGainedFinalReward", &Data::IsGainedFinalReward);
        member("UnclaimedReward", &Data::UnclaimedReward);
        member("UnclaimedRewardType", &Data::UnclaimedRewardType);
        member("IsGainedUnclaimedReward", &Data::IsGainedUnclaimedReward);
    }
};
