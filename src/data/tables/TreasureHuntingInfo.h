#pragma once
#include <vector>

// A field of the treasure hunt.
struct TreasureHuntingInfo
{
    int id = 0;
    std::vector<int> MapInfo;
    int GemsArea = 0, GemCount = 0, RewardSetID = 0;

    static void Columns(auto &&column)
    {
        column("id", &TreasureHuntingInfo::id);
        column("MapInfo", &TreasureHuntingInfo::MapInfo);
        column("GemsArea", &TreasureHuntingInfo::GemsArea);
        column("GemCount", &TreasureHuntingInfo::GemCount);
        column("RewardSetID", &TreasureHuntingInfo::RewardSetID);
    }
};
