#pragma once
#include <vector>

// The theme of the new treasure chain for a period.
struct Activity_NewTreasureTheme
{
    int id = 0;
    std::vector<int> TimeRange;
    int ThemeType = 0;

    static void Columns(auto &&column)
    {
        column("id", &Activity_NewTreasureTheme::id);
        column("TimeRange", &Activity_NewTreasureTheme::TimeRange);
        column("ThemeType", &Activity_NewTreasureTheme::ThemeType);
    }
};
