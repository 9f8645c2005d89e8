/*
 * Short access to the tower activity's data object and to the picture URL of a chest, which is
 * shown closed unless isOpen is set.
 */
#pragma once
#include "activities/streak_climb/ActivityStreakClimb.h"
#include "ui/screens/common/GuiExtension.h"

inline ActivityStreakClimb &Tower() { return GameEntry::DataManager().Get<ActivityStreakClimb>(); }

inline std::string ChestUrl(const Activity_StreakClimbInfo &chest, bool isOpen = false)
{
    return GuiExtension::GetItemUrl(ResBundleEnum::GuiGameStage, "连胜宝箱" + chest.RewardChestIcon + (isOpen ? "-打开" : "-正面"));
}
