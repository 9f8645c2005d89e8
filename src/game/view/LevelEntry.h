#pragma once
#include "activities/core/LevelHosts.h"
#include "frame/GameTypes.h"
#include "frame/TimeComponent.h"
#include <functional>

// The level to enter and the boosters to use.
struct LevelEntry
{
    int id = 0;                          // the displayed number; 0 on the main road: the next level
    bool entryType = false;              // true for another try after a failure
    int winStreakCount = 0;              // determines the number of free magnets
    int magnetPropState = 0;             // 0 none, 1 from the player's stock, 2 free for a limited time
    int expandEliminateBarPropState = 0; // the same for the eighth slot

    // Only for levels off the main road
    GameMode mode = GameMode::normal;
    int row = 0;                         // in the table of the mode
    bool costHp = true;                  // a dungeon may be free; instances always are
    DateTime currentDateTime{};          // the day of a daily level
    int lookType = 0, lookSmallType = 0; // dungeon theme and text variant of its guides, 1 to 5 each
    int difficulty = 0;                  // of an instance: 0 normal, 1 hard

    std::function<void(bool runs)> tested{}; // for automatic play: called when the level starts and ends; no windows or rewards follow

    bool CostsHp() const { return mode != GameMode::instance && costHp; }
    int GetLookType() const { return mode == GameMode::dungeon ? lookType : mode == GameMode::instance ? InstanceHost::GetLookType() : 0; }
    int GetUiContorllerIndex() const { return lookType >= 1 && lookType <= 5 ? lookType - 1 : 0; } // page of the badge and the gate
    int GetLookSmallType() const
    {
        return mode == GameMode::dungeon ? lookSmallType : mode == GameMode::instance ? InstanceHost::GetSmallLookType() : 0;
    }
};
