#pragma once
#include "data/RewardType.h"

// What OpenChestUI_UIView shows: a chest that has just become full. Its rewards are the player's already.
struct OpenedChest
{
    int rewardId = 0; // a row of RewardSetInfo; 0: what stands in rewards
    int chestType =
        0; // 0 level, 1 star, 2 to 4 places of a race, 5 to 8 month, 9 season pass, 10 to 12 club, 13 streak, 14 album, 15 and 16 fair
    RewardCounts rewards = {}; // no models
};
