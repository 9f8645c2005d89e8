#pragma once
#include <vector>

// The theme of the endless treasure chain for a period.
struct Activity_EndlessTreasureTheme
{
    int id = 0;
    std::vector<int> TimeRange;
    int ThemeType = 0;

    static void Columns(auto &&column)
    {
        column("id", &Activity_EndlessTreasureTheme::id);
        column("TimeRange", &Activity_EndlessTreasureTheme::TimeRange);
        column("ThemeType", &Activity_EndlessTreasureTheme::ThemeType);
    }
};
