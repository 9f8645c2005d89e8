/*
 * Reads two fixed rows of the reward table and hands them out as copies.
 */
#include "ui/screens/home/settings/SocialGifts.h"
#include "data/config/ConfigManager.h"
#include "ui/screens/common/GuiExtension.h"

static RewardSetInfo Row(int id)
{
    // An id without a row gives a default RewardSetInfo, so callers need no null check.
    const RewardSetInfo *row = GameEntry::ConfigManager().rewardSetInfoDic->Find(id);
    return row ? *row : RewardSetInfo();
}

RewardSetInfo SocialGifts::ForLogin() { return Row(105); }
RewardSetInfo SocialGifts::ForLike() { return Row(106); }
std::string SocialGifts::TimeForLike() { return GuiExtension::GetRewardItemText(RewardType::InfiniteHpTime, ForLike().InfiniteHpTime); }
