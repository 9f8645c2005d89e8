#pragma once
#include <string>
#include <vector>

// Makes levels easier for players in a certain situation. The first matching row applies. A range [a, b] matches a < value <= b, [a]
// matches value > a, and an empty range matches everything.
struct LevelAdaptInfo
{
    int id = 0;
    int nX = 0;         // test group, -1: anyone
    std::string origin; // campaign
    std::vector<int> playerLevel;
    std::vector<int> isIap; // money paid
    std::vector<int> registerDay;
    int gameLevel = 0; // levelHard of the level, -1: any
    std::vector<int> loginDay, retryTimes, offLineDay, playerGold, playerProps, lastTwentyLvlVictoryRate;
    int adaptTimesLimit = 0; // applications per level, -1: unlimited
    int difficultyMod = 0;   // added to DynamicDifficult

    static void Columns(auto &&column)
    {
        column("id", &LevelAdaptInfo::id);
        column("nX", &LevelAdaptInfo::nX);
        column("origin", &LevelAdaptInfo::origin);
        column("playerLevel", &LevelAdaptInfo::playerLevel);
        column("isIap", &LevelAdaptInfo::isIap);
        column("registerDay", &LevelAdaptInfo::registerDay);
        column("gameLevel", &LevelAdaptInfo::gameLevel);
        column("loginDay", &LevelAdaptInfo::loginDay);
        column("retryTimes", &LevelAdaptInfo::retryTimes);
        column("offLineDay", &LevelAdaptInfo::offLineDay);
        column("playerGold", &LevelAdaptInfo::playerGold);
        column("playerProps", &LevelAdaptInfo::playerProps);
        column("lastTwentyLvlVictoryRate", &LevelAdaptInfo::lastTwentyLvlVictoryRate);
        column("adaptTimesLimit", &LevelAdaptInfo::adaptTimesLimit);
        column("difficultyMod", &LevelAdaptInfo::difficultyMod);
    }
};
