#pragma once
#include <string>
#include <vector>

// The goals, rewards and look of a main level.
struct LevelInfo
{
    int id = 0;
    int mapDataIndex = 0;             // the level file
    int DynamicDifficult = 0;         // a DifficultyLevelConfig id; -1: no dynamic difficulty
    int levelHard = 0;                // 0 normal, 1 hard, 2 super hard
    float gameTime = 0;               // seconds, 0: no clock
    std::vector<int> specialMode;     // goods that must appear
    std::vector<int> targetEliminate; // how many of each to collect
    std::vector<int> unuseMode;       // goods that must not
    std::string shelfMaterial, shelfLineMaterial, BgMode;
    int goldGoodNum = 0;
    int refLevelInfoId = 0;          // the row that is played on the first try instead, 0: this one
    int disposableLevelrewardID = 0; // reward set of the first win
    std::vector<int> modeSeries;     // series that the remaining goods come from
    int conveyorTargetNum = 0;       // locks of the tray
    float conveyorTimeSpace = 0;     // seconds between goods on the belt
    std::string shelfMode;
    float boardThickness = 0, shelfHeight = 0;
    std::string dropShelfName, BoxMode;

    static void Columns(auto &&column)
    {
        column("id", &LevelInfo::id);
        column("mapDataIndex", &LevelInfo::mapDataIndex);
        column("DynamicDifficult", &LevelInfo::DynamicDifficult);
        column("levelHard", &LevelInfo::levelHard);
        column("gameTime", &LevelInfo::gameTime);
        column("specialMode", &LevelInfo::specialMode);
        column("targetEliminate", &LevelInfo::targetEliminate);
        column("unuseMode", &LevelInfo::unuseMode);
        column("shelfMaterial", &LevelInfo::shelfMaterial);
        column("shelfLineMaterial", &LevelInfo::shelfLineMaterial);
        column("BgMode", &LevelInfo::BgMode);
        column("goldGoodNum", &LevelInfo::goldGoodNum);
        column("refLevelInfoId", &LevelInfo::refLevelInfoId);
        column("disposableLevelrewardID", &LevelInfo::disposableLevelrewardID);
        column("modeSeries", &LevelInfo::modeSeries);
        column("conveyorTargetNum", &LevelInfo::conveyorTargetNum);
        column("conveyorTimeSpace", &LevelInfo::conveyorTimeSpace);
        column("shelfMode", &LevelInfo::shelfMode);
        column("boardThickness", &LevelInfo::boardThickness);
        column("shelfHeight", &LevelInfo::shelfHeight);
        column("dropShelfName", &LevelInfo::dropShelfName);
        column("BoxMode", &LevelInfo::BoxMode);
    }
};
