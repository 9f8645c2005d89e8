/*
 * Groups a type, a reward set and an unlock count as plain integers that a visitor reaches by
 * column name.
 */
#pragma once

// Rewards for watched videos.
struct AdRewardConfig
{
    int id = 0;
    int type = 0, RewardSetID = 0, UnlockCount = 0;

    static void Columns(auto &&column)
    {
        column("id", &AdRewardConfig::id);
        column("type", &AdRewardConfig::type);
        column("RewardSetID", &AdRewardConfig::RewardSetID);
        column("UnlockCount", &AdRewardConfig::UnlockCount);
    }
};
