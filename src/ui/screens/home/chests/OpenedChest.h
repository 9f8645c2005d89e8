#pragma once
#include "data/player/RewardType.h"
#include <string>

// Chest pictures. A kind with several pictures names the first; the others follow it.
namespace ChestType
{
inline constexpr int Level = 0, Star = 1;
inline constexpr int Race = 2;  // three places
inline constexpr int Month = 5; // four boxes
inline constexpr int Notice = 8, BattlePass = 9;
inline constexpr int Club = 10; // three boxes
inline constexpr int Streak = 13, Album = 14;
inline constexpr int Instance = 15; // the next one is for the raised difficulty
}

// The data that OpenChestUI_UIView opens with. The window grants nothing: the caller grants the same rewards in the same frame. The
// window stays open until all rewards have landed and their card packs were shown.
//
//   if(data.AddRewardSet(id, "why"))
//       ui.OpenUI(UISortingOrder::OpenChestUI_UIView, OpenedChest{.rewardId = id, .chestType = ChestType::Album});
struct OpenedChest
{
    int rewardId = 0; // a row of RewardSetInfo; 0: use `rewards`
    int chestType = ChestType::Level;
    RewardCounts rewards = {}; // cannot hold goods
    int newChestType = 0;      // 1 to 6: overrides chestType with a dungeon or model race chest, lowest tier first
    std::string picture = {};  // overrides both with a name from content/pictures/icons/chests: "streak_4"
};

// A screen below the chest window that has its own counters. It is notified when the chest begins to close.
class ChestHost
{
public:
    virtual void AfterRewardAnimation() = 0;

protected:
    ~ChestHost() = default;
};
