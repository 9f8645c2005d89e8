/*
 * Combines the selection criteria, two chain numbers and two sets of box lists in one row, and
 * names each field for a visitor that handles int and vector members.
 */
#pragma once
#include <vector>

// Which new chain a player gets, and its boxes.
struct Activity_NewTreasureLayer
{
    int id = 0;
    std::vector<int> inPurchaseRange, installationTime;
    int RewardConfigId = 0, RewardConfigId2 = 0;
    // These are separate vectors with lengths of their own, so an index that fits one need not fit
    // another.
    std::vector<int> Threshold, Threshold2, BoxRewardIds, BoxRewardIds2;

    static void Columns(auto &&column)
    {
        column("id", &Activity_NewTreasureLayer::id);
        column("inPurchaseRange", &Activity_NewTreasureLayer::inPurchaseRange);
        column("installationTime", &Activity_NewTreasureLayer::installationTime);
        column("RewardConfigId", &Activity_NewTreasureLayer::RewardConfigId);
        column("RewardConfigId2", &Activity_NewTreasureLayer::RewardConfigId2);
        column("Threshold", &Activity_NewTreasureLayer::Threshold);
        column("Threshold2", &Activity_NewTreasureLayer::Threshold2);
        column("BoxRewardIds", &Activity_NewTreasureLayer::BoxRewardIds);
        column("BoxRewardIds2", &Activity_NewTreasureLayer::BoxRewardIds2);
    }
};
