/*
 * Gives the fair's screens shared access to their activity and converts its chests into what the
 * chest screen takes.
 */
#pragma once
#include "activities/instance/ServerActivityInstance.h"
#include "frame/ui/ScreenOf.h"
#include "ui/screens/home/chests/OpenedChest.h"

// Base of the street fair's screens.
template <class UI> class InstanceScreen : public ScreenOf<UI>
{
protected:
    static ServerActivityInstance &Fair() { return GameEntry::DataManager().Get<ServerActivityInstance>(); }
};

inline OpenedChest ToOpenedChest(const InstanceChest &chest)
{
    // A hard chest adds 1, so its type must directly follow ChestType::Instance.
    return {.chestType = ChestType::Instance + int(chest.isHard), .rewards = GetRewardTypeCnt(chest.reward)};
}
