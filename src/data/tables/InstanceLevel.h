#pragma once
#include <string>
#include <vector>

// A level of the instance map.
struct InstanceLevel
{
    int id = 0;
    int mapDataIndex = 0; // the level file
    int levelHard = 0;
    std::vector<int> specialMode, targetEliminate, unuseMode;
    float conveyorTimeSpace = 0;
    int conveyorTargetNum = 0;
    float gameTime = 0;
    std::string shelfMode;
    float shelfHeight = 0, boardThickness = 0;
    std::string shelfMaterial, shelfLineMaterial, BgMode, dropShelfName, BoxMode;
    int refLevelInfoId = 0, goldGoodNum = 0;
    std::vector<int> modeSeries;

    static void Columns(auto &&column)
    {
        column("id", &InstanceLevel::id);
        column("mapDataIndex", &InstanceLevel::mapDataIndex);
        column("levelHard", &InstanceLevel::levelHard);
        column("specialMode", &InstanceLevel::specialMode);
        column("targetEliminate", &InstanceLevel::targetEliminate);
        column("unuseMode", &InstanceLevel::unuseMode);
        column("conveyorTimeSpace", &InstanceLevel::conveyorTimeSpace);
        column("conveyorTargetNum", &InstanceLevel::conveyorTargetNum);
        column("gameTime", &InstanceLevel::gameTime);
        column("shelfMode", &InstanceLevel::shelfMode);
        column("shelfHeight", &InstanceLevel::shelfHeight);
        column("boardThickness", &InstanceLevel::boardThickness);
        column("shelfMaterial", &InstanceLevel::shelfMaterial);
        column("shelfLineMaterial", &InstanceLevel::shelfLineMaterial);
        column("BgMode", &InstanceLevel::BgMode);
        column("dropShelfName", &InstanceLevel::dropShelfName);
        column("BoxMode", &InstanceLevel::BoxMode);
        column("refLevelInfoId", &InstanceLevel::refLevelInfoId);
        column("goldGoodNum", &InstanceLevel::goldGoodNum);
        column("modeSeries", &InstanceLevel::modeSeries);
    }
};
