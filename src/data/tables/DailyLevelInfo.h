/*
 * Describes one row of the daily level table and, through Columns, links each stored column name
 * to the field that receives it.
 */
#pragma once
#include <string>
#include <vector>

// The level of one day of the daily challenge.
struct DailyLevelInfo
{
    int id = 0;
    std::string Day;
    int mapDataIndex = 0; // the level file
    // A list cell in the source form separates its entries with |, so "2|5" gives {2, 5}; an empty
    // cell gives an empty list.
    std::vector<int> specialMode, unuseMode;
    std::string shelfMode;
    float shelfHeight = 0, boardThickness = 0;
    std::string shelfMaterial, shelfLineMaterial, BgMode;
    float gameTime = 0;
    std::string dropShelfName, BoxMode;
    std::vector<int> modeSeries;

    static void Columns(auto &&column)
    {
        // Has to stay the first column, because ConfigTable takes the key from there.
        column("id", &DailyLevelInfo::id);
        column("Day", &DailyLevelInfo::Day);
        column("mapDataIndex", &DailyLevelInfo::mapDataIndex);
        column("specialMode", &DailyLevelInfo::specialMode);
        column("unuseMode", &DailyLevelInfo::unuseMode);
        column("shelfMode", &DailyLevelInfo::shelfMode);
        column("shelfHeight", &DailyLevelInfo::shelfHeight);
        column("boardThickness", &DailyLevelInfo::boardThickness);
        column("shelfMaterial", &DailyLevelInfo::shelfMaterial);
        column("shelfLineMaterial", &DailyLevelInfo::shelfLineMaterial);
        column("BgMode", &DailyLevelInfo::BgMode);
        column("gameTime", &DailyLevelInfo::gameTime);
        column("dropShelfName", &DailyLevelInfo::dropShelfName);
        column("BoxMode", &DailyLevelInfo::BoxMode);
        column("modeSeries", &DailyLevelInfo::modeSeries);
    }
};
