#pragma once
#include <vector>

// Which endless chain a player gets, by what was paid and since when the game is played.
struct Activity_EndlessTreasureLayer
{
    int id = 0;
    std::vector<int> inPurchaseRange, installationTime;
    int RewardConfigId = 0, RewardConfigId2 = 0;

    static void Columns(auto &&column)
    {
        column("id", &Activity_EndlessTreasureLayer::id);
        column("inPurchaseRange", &Activity_EndlessTreasureLayer::inPurchaseRange);
        column("installationTime", &Activity_EndlessTreasureLayer::installationTime);
        column("RewardConfigId", &Activity_EndlessTreasureLayer::RewardConfigId);
        column("RewardConfigId2", &Activity_EndlessTreasureLayer::RewardConfigId2);
    }
};
