#pragma once
#include <vector>

// The rules of the streak cup.
struct Activity_StreakRankConfigInfo
{
    int id = 0;
    std::vector<int> StreakValue;                                              // points of a win, by the length of the streak before it
    int RandomNumber = 0;                                                      // rivals who begin a level in each cycle
    std::vector<int> PlayerInitRank;                                           // the range in which the player starts
    std::vector<int> FirstRewards, SecondRewards, ThirdRewards, FourthRewards; // reward sets; each run uses one entry of every list
    int SortDelay = 0;                                                         // seconds between two sorts
    int RandomDelay = 0;                                                       // seconds of a cycle
    int RandomUpdateStartTime = 0, RandomUpdateEndTime = 0;                    // how long a rival's level lasts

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
