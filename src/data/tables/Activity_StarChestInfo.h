/*
 * Pairs a star count with a reward set number in one row, named for a visitor by Columns.
 */
#pragma once

// A chest that stars fill.
struct Activity_StarChestInfo
{
    int id = 0;
    int StarCnt = 0, RewardSetID = 0;

    static void Columns(auto &&column)
    {
        column("id", &Activity_StarChestInfo::id);
        column("StarCnt", &Activity_StarChestInfo::StarCnt);
        column("RewardSetID", &Activity_StarChestInfo::RewardSetID);
    }
};
