#pragma once
#include <string>
#include <vector>

// A dungeon: its levels and chests.
struct DungeonInfo
{
    int id = 0;
    std::string timeRange;
    int lookType = 0, lookTrueType = 0, levelStartId = 0, levelEndId = 0;
    std::vector<int> rewardLevel, rewardId, rewardUiType;
    int autoUI = 0;
    std::string dungeonName;

    static void Columns(auto &&column)
    {
        column("id", &DungeonInfo::id);
        column("timeRange", &DungeonInfo::timeRange);
        column("lookType", &DungeonInfo::lookType);
        column("lookTrueType", &DungeonInfo::lookTrueType);
        column("levelStartId", &DungeonInfo::levelStartId);
        column("levelEndId", &DungeonInfo::levelEndId);
        column("rewardLevel", &DungeonInfo::rewardLevel);
        column("rewardId", &DungeonInfo::rewardId);
        column("rewardUiType", &DungeonInfo::rewardUiType);
        column("autoUI", &DungeonInfo::autoUI);
        column("dungeonName", &DungeonInfo::dungeonName);
    }
};
