#pragma once
#include <vector>

// Small types shared by all layers above the frame.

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

// The result of a won level.
struct GameWinData
{
    int levelIndex = 0;
    int DynamicDifficult = 0, levelHard = 0; // from the level's row
    int hp = 0;                              // lives at that moment
    int goldCollect = 0, starCount = 0;      // earned in the level
    int starPigCount = 0, endPigCount = 0;   // coins in the piggy bank, before and after
    int collectMax = 0, collectCurent = 0;   // levels in the current collection step, and how many are done
    float stopWatchTime = 0;                 // the level's clock at the end
    std::vector<int> unlockModes{};          // newly unlocked goods to show
};

// The player's state as quoted in a support e-mail.
struct EmailInfo
{
    bool noAd = false;
    int levelIndex = 1;

    static void Members(auto &&member)
    {
        member("noAd", &EmailInfo::noAd);
        member("levelIndex", &EmailInfo::levelIndex);
    }
};
