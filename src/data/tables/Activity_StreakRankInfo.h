#pragma once
#include <vector>

// A rank in the streak cup: its initial scores and its reward.
struct Activity_StreakRankInfo
{
    int id = 0;
    std::vector<int> InitMinValue, InitMaxValue, Weight; // each run uses one entry of every list
    int RewardId = 0;                                    // 1 to 4: FirstRewards to FourthRewards of Activity_StreakRankConfigInfo

    static void Columns(auto &&column)
    {
        column("id", &Activity_StreakRankInfo::id);
        column("InitMinValue", &Activity_StreakRankInfo::InitMinValue);
        column("InitMaxValue", &Activity_StreakRankInfo::InitMaxValue);
        column("Weight", &Activity_StreakRankInfo::Weight);
        column("RewardId", &Activity_StreakRankInfo::RewardId);
    }
};
