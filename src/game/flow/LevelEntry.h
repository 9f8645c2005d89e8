#pragma once
#include "data/ports/LevelHosts.h"
#include "frame/GameTypes.h"
#include "frame/TimeComponent.h"
#include <functional>

// How a level is entered: which one, and what the player takes along.
struct LevelEntry
{
    int id = 0;                          // the number that the player reads; 0 on the main road: the next one
    bool entryType = false;              // true: opened again after a failure
    int winStreakCount = 0;              // magnets for wins in a row
    int magnetPropState = 0;             // 0 none, 1 one of the player's, 2 free for a while
    int expandEliminateBarPropState = 0; // the same for the eighth place

    // Levels off the main road
    GameMode mode = GameMode::normal;
    int row = 0;                         // of the mode's table
    bool costHp = true;                  // a dungeon may be free; instances always are
    DateTime currentDateTime{};          // the day of a daily level
    int lookType = 0, lookSmallType = 0; // of a dungeon, 1 to 5 each: its theme, and the words of its guides
    int difficulty = 0;                  // of an instance: 0 normal, 1 hard

    std::function<void(bool runs)> tested{}; // hears of its start and end, or that it was closed; no window and no prize follows

    bool CostsHp() const { return mode != GameMode::instance && costHp; }
    int GetLookType() const { return mode == GameMode::dungeon ? lookType : mode == GameMode::instance ? InstanceHost::GetLookType() : 0; }
    int GetUiContorllerIndex() const { return lookType >= 1 && lookType <= 5 ? lookType - 1 : 0; } // of badge and gate
    int GetLookSmallType() const
    {
        return mode == GameMode::dungeon ? lookSmallType : mode == GameMode::instance ? InstanceHost::GetSmallLookType() : 0;
    }
};
