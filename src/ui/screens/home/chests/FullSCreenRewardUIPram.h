#pragma once
#include <string>

// What FullSCreenRewardUI_UIView gives and shows.
struct FullSCreenRewardUIPram
{
    enum
    {
        Return = 0, // to somebody who was away for long
        Dungeon = 1
    } UIType = Return;
    int RewardId = 0;        // a row of RewardSetInfo
    std::string TipText;     // a key of the texts
    std::string AnalyseText; // why, for analytics
};
