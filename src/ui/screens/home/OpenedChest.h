#pragma once

// What OpenChestUI_UIView shows: a chest that has just become full. Its rewards are the player's already.
struct OpenedChest
{
    int rewardId = 0;  // a row of RewardSetInfo
    int chestType = 0; // 0 level chest, 1 star chest
};
