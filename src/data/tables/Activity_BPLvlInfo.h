#pragma once
#include <string>

// A step of the season pass with its two rewards.
struct Activity_BPLvlInfo
{
    int id = 0;
    int GroupID = 0; // of Activity_BPMainInfo
    int RowIndex = 0;
    int TargetCnt = 0;  // keys that finish the step
    int ColumnType = 0; // 1: the coin vault
    int NormalRewardSetID = 0;
    std::string NormalRewardIcon;
    int VIPRewardSetID = 0;
    std::string VIPRewardIcon;

    static void Columns(auto &&column)
    {
        column("id", &Activity_BPLvlInfo::id);
        column("GroupID", &Activity_BPLvlInfo::GroupID);
        column("RowIndex", &Activity_BPLvlInfo::RowIndex);
        column("TargetCnt", &Activity_BPLvlInfo::TargetCnt);
        column("ColumnType", &Activity_BPLvlInfo::ColumnType);
        column("NormalRewardSetID", &Activity_BPLvlInfo::NormalRewardSetID);
        column("NormalRewardIcon", &Activity_BPLvlInfo::NormalRewardIcon);
        column("VIPRewardSetID", &Activity_BPLvlInfo::VIPRewardSetID);
        column("VIPRewardIcon", &Activity_BPLvlInfo::VIPRewardIcon);
    }
};
