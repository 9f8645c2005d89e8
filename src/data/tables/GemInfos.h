#pragma once
#include <string>
#include <vector>

// A gem that lies under the map of the treasure hunt.
struct GemInfos
{
    int id = 0;
    int Series = 0;             // the round
    std::vector<int> Attribute; // width and height in cells
    std::string name;           // number of its picture

    static void Columns(auto &&column)
    {
        column("id", &GemInfos::id);
        column("Series", &GemInfos::Series);
        column("Attribute", &GemInfos::Attribute);
        column("name", &GemInfos::name);
    }
};
