#pragma once
#include <vector>

// A difficulty: into how many regions the goods are split, and the rule of each.
struct DifficultyLevelConfig
{
    int id = 0;
    int RegionCnt = 0;
    std::vector<int> RegionModID;

    static void Columns(auto &&column)
    {
        column("id", &DifficultyLevelConfig::id);
        column("RegionCnt", &DifficultyLevelConfig::RegionCnt);
        column("RegionModID", &DifficultyLevelConfig::RegionModID);
    }
};
