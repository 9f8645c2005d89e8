#pragma once
#include <string>
#include <vector>

// A dungeon: its levels and chests.
struct DungeonInfo
{
    int id = 0;
    std::string timeRange;                                // not read: the server opens the dungeons
    int lookType = 0;                                     // texts and background of the map, 1 to 5
    int lookTrueType = 0;                                 // theme of the art, 1 to 5
    int levelStartId = 0, levelEndId = 0;                 // rows of DungeonLevelInfo
    std::vector<int> rewardLevel, rewardId, rewardUiType; // for each chest: the level that it follows, its reward set, its picture
    int autoUI = 0;                                       // 1: the map is put together from pieces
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
