#pragma once

// A step of an endless treasure chain.
struct Activity_EndlessTreasureInfo
{
    int id = 0;
    int UnlockType = 0; // 1 free, 2 for a purchase, 3 for videos
    int RewardSetID = 0;
    int Data = 0; // the product, or the number of videos

    static void Columns(auto &&column)
    {
        column("id", &Activity_EndlessTreasureInfo::id);
        column("UnlockType", &Activity_EndlessTreasureInfo::UnlockType);
        column("RewardSetID", &Activity_EndlessTreasureInfo::RewardSetID);
        column("Data", &Activity_EndlessTreasureInfo::Data);
    }
};
