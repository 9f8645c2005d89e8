/*
 * Ties a floor of one run to its reward set and chest icon, as plain data with named columns.
 */
#pragma once
#include <string>

// A chest on a floor of the streak tower.
struct Activity_StreakClimbInfo
{
    int id = 0;
    // The activityID matches the one in Activity_StreakClimbMInfo, which groups the floors of a
    // run.
    int activityID = 0, Level = 0, RewardSetID = 0;
    std::string RewardChestIcon;

    static void Columns(auto &&column)
    {
        column("id", &Activity_StreakClimbInfo::id);
        column("activityID", &Activity_StreakClimbInfo::activityID);
        column("Level", &Activity_StreakClimbInfo::Level);
        column("RewardSetID", &Activity_StreakClimbInfo::RewardSetID);
        column("RewardChestIcon", &Activity_StreakClimbInfo::RewardChestIcon);
    }
};
