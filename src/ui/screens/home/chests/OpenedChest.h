#pragma once
#include "data/player/RewardType.h"
#include <string>

// The looks of a chest. Where there are several of a kind, the number of the first one.
namespace ChestType
{
inline constexpr int Level = 0, Star = 1;
inline constexpr int Race = 2;  // three places
inline constexpr int Month = 5; // four boxes
inline constexpr int Notice = 8, BattlePass = 9;
inline constexpr int Club = 10; // three boxes
inline constexpr int Streak = 13, Album = 14;
inline constexpr int Instance = 15; // and at a raised difficulty
}

// What OpenChestUI_UIView shows. The window gives nothing: whoever opens it gives the same rewards in the same frame, and may rely on it
// showing until they have all arrived and their cards were seen.
//
//   data.AddProp(rewardSet, "why");
//   ui.OpenUI(UISortingOrder::OpenChestUI_UIView, OpenedChest{.rewardId = rewardSet.id, .chestType = ChestType::Album});
struct OpenedChest
{
    int rewardId = 0; // a row of RewardSetInfo; 0: what stands in rewards
    int chestType = ChestType::Level;
    RewardCounts rewards = {}; // no models
    int newChestType = 0;      // 1 to 6: a chest of dungeons and races for goods instead, from plain to splendid
    std::string picture = {};  // or any other of content/pictures/icons/chests: "streak_4"
};

// A screen under the chest that shows what the player owns by itself; it hears when the chest begins to close.
class ChestHost
{
public:
    virtual void AfterRewardAnimation() = 0;

protected:
    ~ChestHost() = default;
};
