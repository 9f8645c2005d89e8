#pragma once
#include <vector>

// A round of the treasure hunt; the id is its number.
struct TreasureHuntingInfo
{
    int id = 0;
    std::vector<int> MapInfo;       // columns, rows
    int GemsArea = 0, GemCount = 0; // of the round's GemInfos rows
    int RewardSetID = 0;

    static void Columns(auto &&column)
    {
        column("id", &TreasureHuntingInfo::id);
        column("MapInfo", &TreasureHuntingInfo::MapInfo);
        column("GemsArea", &TreasureHuntingInfo::GemsArea);
        column("GemCount", &TreasureHuntingInfo::GemCount);
        column("RewardSetID", &TreasureHuntingInfo::RewardSetID);
    }
};
