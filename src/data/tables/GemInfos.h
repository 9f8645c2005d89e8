#pragma once
#include <string>
#include <vector>

// A gem that lies in the fields of the treasure hunt.
struct GemInfos
{
    int id = 0;
    int Series = 0;
    std::vector<int> Attribute;
    std::string name;

    static void Columns(auto &&column)
    {
        column("id", &GemInfos::id);
        column("Series", &GemInfos::Series);
        column("Attribute", &GemInfos::Attribute);
        column("name", &GemInfos::name);
    }
};
