/*
 * Pairs a level count with a reward set number in one row, reachable by column name through
 * Columns.
 */
#pragma once

// A chest that passed levels fill.
struct Activity_LevelChestInfo
{
    int id = 0;
    int levelCnt = 0, RewardSetID = 0;

    static void Columns(auto &&column)
    {
        column("id", &Activity_LevelChestInfo::id);
        column("levelCnt", &Activity_LevelChestInfo::levelCnt);
        column("RewardSetID", &Activity_LevelChestInfo::RewardSetID);
    }
};
