#pragma once
#include <vector>

// A round of the model race.
struct ModeRaceAward
{
    int id = 0;
    std::vector<int> RewardSetID;
    int StarNum = 0, TargetModesID = 0, TargetGameModesID = 0;
    float TargetModesPobability = 0;
    int RobotAddMin = 0, RobotAddMax = 0;

    static void Columns(auto &&column)
    {
        column("id", &ModeRaceAward::id);
        column("RewardSetID", &ModeRaceAward::RewardSetID);
        column("StarNum", &ModeRaceAward::StarNum);
        column("TargetModesID", &ModeRaceAward::TargetModesID);
        column("TargetGameModesID", &ModeRaceAward::TargetGameModesID);
        column("TargetModesPobability", &ModeRaceAward::TargetModesPobability);
        column("RobotAddMin", &ModeRaceAward::RobotAddMin);
        column("RobotAddMax", &ModeRaceAward::RobotAddMax);
    }
};
