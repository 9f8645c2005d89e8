/*
 * Keeps the two selection criteria as integer lists next to two chain numbers, and names them for
 * a visitor.
 */
#pragma once
#include <vector>

// Selects a player's endless treasure chain by money spent and account age.
struct Activity_EndlessTreasureLayer
{
    int id = 0;
    // Both lists start empty, so check their size before indexing; the visitor must accept vectors
    // besides int.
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
