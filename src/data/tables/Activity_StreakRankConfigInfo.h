#pragma once
#include <vector>

// The rules of the streak league.
struct Activity_StreakRankConfigInfo
{
    int id = 0;
    std::vector<int> StreakValue;
    int RandomNumber = 0;
    std::vector<int> PlayerInitRank, FirstRewards, SecondRewards, ThirdRewards, FourthRewards;
    int SortDelay = 0, RandomDelay = 0, RandomUpdateStartTime = 0, RandomUpdateEndTime = 0;

    static void Columns(auto &&column)
    {
        column("id", &Activity_StreakRankConfigInfo::id);
        column("StreakValue", &Activity_StreakRankConfigInfo::StreakValue);
        column("RandomNumber", &Activity_StreakRankConfigInfo::RandomNumber);
        column("PlayerInitRank", &Activity_StreakRankConfigInfo::PlayerInitRank);
        column("FirstRewards", &Activity_StreakRankConfigInfo::FirstRewards);
        column("SecondRewards", &Activity_StreakRankConfigInfo::SecondRewards);
        column("ThirdRewards", &Activity_StreakRankConfigInfo::ThirdRewards);
        column("FourthRewards", &Activity_StreakRankConfigInfo::FourthRewards);
        column("SortDelay", &Activity_StreakRankConfigInfo::SortDelay);
        column("RandomDelay", &Activity_StreakRankConfigInfo::RandomDelay);
        column("RandomUpdateStartTime", &Activity_StreakRankConfigInfo::RandomUpdateStartTime);
        column("RandomUpdateEndTime", &Activity_StreakRankConfigInfo::RandomUpdateEndTime);
    }
};
