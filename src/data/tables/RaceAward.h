#pragma once
#include <vector>

// A round of the race.
struct RaceAward
{
    int id = 0;
    std::vector<int> RewardSetID;          // by place
    int StarNum = 0;                       // points to the finish
    std::vector<int> RobotIntervalSeconds; // for each of the four robots: the shortest and the longest time between two points

    static void Columns(auto &&column)
    {
        column("id", &RaceAward::id);
        column("RewardSetID", &RaceAward::RewardSetID);
        column("StarNum", &RaceAward::StarNum);
        column("RobotIntervalSeconds", &RaceAward::RobotIntervalSeconds);
    }
};
