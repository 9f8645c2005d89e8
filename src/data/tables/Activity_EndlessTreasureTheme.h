#pragma once
#include <vector>

// When the endless chain wears which look.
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
