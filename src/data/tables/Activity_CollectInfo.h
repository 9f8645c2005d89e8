/*
 * Holds one row of plain values and lists its column names with member pointers, so that a visitor
 * can reach the fields without knowing the type.
 */
#pragma once
#include <string>

// A step of the bar of collected goods.
struct Activity_CollectInfo
{
    int id = 0;
    int CollectItemID = 0;
    std::string CollectItemIcon;
    // Both numbers stay 0 until they are set, as nothing here checks them.
    int CollectCnt = 0, RewardSetID = 0;
    std::string RewardIcon;
    int OverwriteFlag = 0;

    static void Columns(auto &&column)
    {
        column("id", &Activity_CollectInfo::id);
        column("CollectItemID", &Activity_CollectInfo::CollectItemID);
        column("CollectItemIcon", &Activity_CollectInfo::CollectItemIcon);
        column("CollectCnt", &Activity_CollectInfo::CollectCnt);
        column("RewardSetID", &Activity_CollectInfo::RewardSetID);
        column("RewardIcon", &Activity_CollectInfo::RewardIcon);
        column("OverwriteFlag", &Activity_CollectInfo::OverwriteFlag);
    }
};
