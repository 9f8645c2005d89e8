#pragma once

// A step of an endless treasure chain.
struct Activity_EndlessTreasureInfo
{
    int id = 0;
    int UnlockType = 0, RewardSetID = 0, Data = 0;

    static void Columns(auto &&column)
    {
        column("id", &Activity_EndlessTreasureInfo::id);
        column("UnlockType", &Activity_EndlessTreasureInfo::UnlockType);
        column("RewardSetID", &Activity_EndlessTreasureInfo::RewardSetID);
        column("Data", &Activity_EndlessTreasureInfo::Data);
    }
};
