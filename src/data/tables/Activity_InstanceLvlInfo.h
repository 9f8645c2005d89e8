#pragma once
#include <string>

// A place on the instance map: its levels, their price in tickets, their rewards.
struct Activity_InstanceLvlInfo
{
    int id = 0;
    int GroupID = 0;                                       // the season's map
    int Level = 0;                                         // from 1
    std::string ListItemType, ListRoadType, ListGrassType; // how the map draws it
    int Admission1 = 0, Admission2 = 0, Admission3 = 0;    // tickets for the first, the second and every later try
    int NormalLevelID = 0, DifficultLevelID = 0;           // rows of InstanceLevel
    int NormalRewardSetID = 0, DifficultRewardSetID = 0;

    static void Columns(auto &&column)
    {
        column("id", &Activity_InstanceLvlInfo::id);
        column("GroupID", &Activity_InstanceLvlInfo::GroupID);
        column("Level", &Activity_InstanceLvlInfo::Level);
        column("ListItemType", &Activity_InstanceLvlInfo::ListItemType);
        column("ListRoadType", &Activity_InstanceLvlInfo::ListRoadType);
        column("ListGrassType", &Activity_InstanceLvlInfo::ListGrassType);
        column("Admission1", &Activity_InstanceLvlInfo::Admission1);
        column("Admission2", &Activity_InstanceLvlInfo::Admission2);
        column("Admission3", &Activity_InstanceLvlInfo::Admission3);
        column("NormalLevelID", &Activity_InstanceLvlInfo::NormalLevelID);
        column("DifficultLevelID", &Activity_InstanceLvlInfo::DifficultLevelID);
        column("NormalRewardSetID", &Activity_InstanceLvlInfo::NormalRewardSetID);
        column("DifficultRewardSetID", &Activity_InstanceLvlInfo::DifficultRewardSetID);
    }
};
