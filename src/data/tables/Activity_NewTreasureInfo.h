/*
 * Carries how a step is unlocked, its reward set and a purchase number as plain integers, which
 * Columns exposes under their column names.
 */
#pragma once

// A step of the new treasure chain.
struct Activity_NewTreasureInfo
{
    int id = 0;
    int UnlockType = 0, RewardSetID = 0, InPurchaseID = 0;

    static void Columns(auto &&column)
    {
        column("id", &Activity_NewTreasureInfo::id);
        column("UnlockType", &Activity_NewTreasureInfo::UnlockType);
        column("RewardSetID", &Activity_NewTreasureInfo::RewardSetID);
        column("InPurchaseID", &Activity_NewTreasureInfo::InPurchaseID);
    }
};
