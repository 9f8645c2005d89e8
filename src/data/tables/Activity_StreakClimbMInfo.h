#pragma once
#include <string>

// A run of the streak tower.
struct Activity_StreakClimbMInfo
{
    int id = 0;
    int activityID = 0;
    std::string OpenInfo, subTitleText;
    int SkinType = 0, HasCheckPoint = 0;
    std::string DescText;

    static void Columns(auto &&column)
    {
        column("id", &Activity_StreakClimbMInfo::id);
        column("activityID", &Activity_StreakClimbMInfo::activityID);
        column("OpenInfo", &Activity_StreakClimbMInfo::OpenInfo);
        column("subTitleText", &Activity_StreakClimbMInfo::subTitleText);
        column("SkinType", &Activity_StreakClimbMInfo::SkinType);
        column("HasCheckPoint", &Activity_StreakClimbMInfo::HasCheckPoint);
        column("DescText", &Activity_StreakClimbMInfo::DescText);
    }
};
