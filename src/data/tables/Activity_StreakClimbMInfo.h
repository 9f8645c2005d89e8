#pragma once
#include <string>

// A run of the streak tower.
struct Activity_StreakClimbMInfo
{
    int id = 0;
    int activityID = 0;   // of its floors in Activity_StreakClimbInfo
    std::string OpenInfo; // its period, as in the calendar
    std::string subTitleText;
    int SkinType = 0;
    int HasCheckPoint = 0; // 1: a lost streak falls to the last chest floor only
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
