#pragma once
#include <vector>

// A round of the model race.
struct ModeRaceAward
{
    int id = 0;
    std::vector<int> RewardSetID; // by place
    int StarNum = 0;              // points to the finish
    int TargetModesID = 0;        // the series of goods that count, a ModelCollectionInfo
    int TargetGameModesID = 0;    // the series that main levels deal more often
    float TargetModesPobability = 0;
    int RobotAddMin = 0, RobotAddMax = 0; // points of a robot's jump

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
