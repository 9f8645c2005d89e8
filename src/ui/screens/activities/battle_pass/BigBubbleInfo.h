#pragma once
#include "activities/battle_pass/ServerActivityBattlePass.h"

// The state of one reward cell of the pass screen.
struct BigBubbleInfo
{
    // What a tap on the cell does. The first four are the pages of the text tip.
    enum class TipType
    {
        Taken = 0,
        NeedsVip = 1,
        NotReached = 2,
        NotReachedNeedsVip = 3,
        ListRewards = 4,
        Claim = 5
    };

    // `TempChestID` is the level in progress as the screen shows it, which trails the real one during the animation.
    BigBubbleInfo(const ServerActivityBattlePass &pass, int level, PassSide side, int TempChestID);
    TipType GetTipType() const;

    int ActivityInfoId; // the level index
    PassSide leftOrRight;
    bool progressAvailable, locked, completed, canClaim;
    const RewardSetInfo *rewardSetInfo; // null if the level has no reward on this side
    bool isZeroTypeVipReward;
    RewardCounts RewardTypeCntDic;
    std::string RewardIcon;
    bool isSingleReward = false; // one kind of reward and no goods, so the cell shows its amount
};
