#pragma once
#include <vector>

// A round of the race.
struct RaceAward
{
    int id = 0;
    std::vector<int> RewardSetID;
    int StarNum = 0;
    std::vector<int> RobotIntervalSeconds;

    static void Columns(auto &&column)
    {
        column("id", &RaceAward::id);
        column("RewardSetID", &RaceAward::RewardSetID);
        column("StarNum", &RaceAward::StarNum);
        column("RobotIntervalSeconds", &RaceAward::RobotIntervalSeconds);
    }
};
