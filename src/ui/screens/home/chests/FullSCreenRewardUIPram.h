#pragma once
#include <string>

// The reward that FullSCreenRewardUI_UIView grants and shows.
struct FullSCreenRewardUIPram
{
    enum
    {
        Return = 0, // for a player who returns after a long absence
        Dungeon = 1
    } UIType = Return;
    int RewardId = 0;          // a row of RewardSetInfo
    std::string TipText{};     // a localisation key
    std::string AnalyseText{}; // the reason reported to analytics
};
