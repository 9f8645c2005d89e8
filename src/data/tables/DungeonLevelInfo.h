/*
 * Describes one row of the dungeon level table and, through Columns, links each stored column name
 * to the field that receives it.
 */
#pragma once
#include <string>
#include <vector>

// A level of a dungeon.
struct DungeonLevelInfo
{
    // DungeonInfo refers to these ids with levelStartId and levelEndId.
    int id = 0;
    int mapDataIndex = 0; // the level file
    int levelHard = 0;
    std::vector<int> specialMode, targetEliminate, unuseMode;
    float conveyorTimeSpace = 0;
    int conveyorTargetNum = 0;
    // A fraction such as 90.5 is valid here, whereas the int columns refuse it.
    float gameTime = 0;
    std::string shelfMode;
    float shelfHeight = 0, boardThickness = 0;
    std::string shelfMaterial, shelfLineMaterial, BgMode, dropShelfName, BoxMode;
    int refLevelInfoId = 0, goldGoodNum = 0;
    std::vector<int> modeSeries;

    // The strings have to match the names in the data exactly, including case; renaming a field
    // alone does not affect the files.
    static void Columns(auto &&column)
    {
        // The first column supplies the table's key, so new columns belong after it.
        column("id", &DungeonLevelInfo::id);
        column("mapDataIndex", &DungeonLevelInfo::mapDataIndex);
        column("levelHard", &DungeonLevelInfo::levelHard);
        column("specialMode", &DungeonLevelInfo::specialMode);
        column("targetEliminate", &DungeonLevelInfo::targetEliminate);
        column("unuseMode", &DungeonLevelInfo::unuseMode);
        column("conveyorTimeSpace", &DungeonLevelInfo::conveyorTimeSpace);
        column("conveyorTargetNum", &DungeonLevelInfo::conveyorTargetNum);
        column("gameTime", &DungeonLevelInfo::gameTime);
        column("shelfMode", &DungeonLevelInfo::shelfMode);
        column("shelfHeight", &DungeonLevelInfo::shelfHeight);
        column("boardThickness", &DungeonLevelInfo::boardThickness);
        column("shelfMaterial", &DungeonLevelInfo::shelfMaterial);
        column("shelfLineMaterial", &DungeonLevelInfo::shelfLineMaterial);
        column("BgMode", &DungeonLevelInfo::BgMode);
        column("dropShelfName", &DungeonLevelInfo::dropShelfName);
        column("BoxMode", &DungeonLevelInfo::BoxMode);
        column("refLevelInfoId", &DungeonLevelInfo::refLevelInfoId);
        column("goldGoodNum", &DungeonLevelInfo::goldGoodNum);
        // For a column added here, the CSV reader reports each source without it but still returns
        // the rows, with the field's default.
        column("modeSeries", &DungeonLevelInfo::modeSeries);
    }
};
