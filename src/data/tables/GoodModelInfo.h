#pragma once
#include <string>

// A kind of goods: its model, series and size in grid units.
struct GoodModelInfo
{
    int id = 0;
    std::string modeName;
    int modeSeries = 0, modeHeight = 0, modeWidth = 0;
    int isCanGold = 0; // 1 if it has a golden variant
    bool isRare = false;
    std::string getWay{};

    static void Columns(auto &&column)
    {
        column("id", &GoodModelInfo::id);
        column("modeName", &GoodModelInfo::modeName);
        column("modeSeries", &GoodModelInfo::modeSeries);
        column("modeHeight", &GoodModelInfo::modeHeight);
        column("modeWidth", &GoodModelInfo::modeWidth);
        column("isCanGold", &GoodModelInfo::isCanGold);
        column("isRare", &GoodModelInfo::isRare);
        column("getWay", &GoodModelInfo::getWay);
    }
};
