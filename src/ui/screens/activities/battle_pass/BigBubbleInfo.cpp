/*
 * Works out what one reward cell shows and how it answers a tap, from the pass, a level, a side
 * and the level reached on screen.
 */
#include "ui/screens/activities/battle_pass/BigBubbleInfo.h"
#include "data/tables/Activity_BPLvlInfo.h"
#include "data/tables/RewardSetInfo.h"

// Later members read earlier ones, so progressAvailable, locked and completed must be declared
// before canClaim, and rewardSetInfo before isZeroTypeVipReward. With TempChestID 3, levels 0 to 2
// count as reached.
BigBubbleInfo::BigBubbleInfo(const ServerActivityBattlePass &pass, int level, PassSide side, int TempChestID)
    : ActivityInfoId(level), leftOrRight(side), progressAvailable(level < TempChestID), locked(side == PassSide::Vip && !pass.HasBuyVip()),
      completed(pass.IsTaken(level, side)), canClaim(progressAvailable && !locked && !completed),
      rewardSetInfo(pass.GetRewardSet(level, side)), isZeroTypeVipReward(side == PassSide::Vip && !rewardSetInfo)
{
    if(const Activity_BPLvlInfo *row = pass.GetCurLevelInfoByChestId(level))
        RewardIcon = side == PassSide::Free ? row->NormalRewardIcon : row->VIPRewardIcon;
    if(!rewardSetInfo)
        return;
    RewardTypeCntDic = GetRewardTypeCnt(*rewardSetInfo);
    isSingleReward = RewardTypeCntDic.size() == 1 && rewardSetInfo->ModelUnlock.empty();
}

BigBubbleInfo::TipType BigBubbleInfo::GetTipType() const
{
    // A lock goes before a claim that was already made.
    if(progressAvailable)
        return locked ? TipType::NeedsVip : completed ? TipType::Taken : TipType::Claim;
    if(RewardTypeCntDic.size() > 1)
        return TipType::ListRewards;
    return locked ? TipType::NotReachedNeedsVip : TipType::NotReached;
}
