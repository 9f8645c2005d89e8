#pragma once
#include <vector>

// Small words that every floor above shares.

enum class GameMode
{
    normal = 0,
    daily = 1,
    dungeon = 2,
    instance = 3
};

enum class PropType
{
    Tip = 0,
    Revert = 1,
    Refresh = 2,
    StopTime = 3,
    AddOneTile = 4,
    PreMagnet = 5,
    PreAddOneTile = 6
};

// What came of a won level.
struct GameWinData
{
    int levelIndex = 0;
    int DynamicDifficult = 0, levelHard = 0; // of the level's row
    int hp = 0;                              // lives at that moment
    int goldCollect = 0, starCount = 0;      // earned in the level
    int starPigCount = 0, endPigCount = 0;   // coins in the piggy bank, before and after
    int collectMax = 0, collectCurent = 0;   // levels from the last collection box to the next, and how many of them are done
    float stopWatchTime = 0;                 // of the level's clock, at the end
    std::vector<int> unlockModes;            // goods that this level unlocks and that are to be shown
};
