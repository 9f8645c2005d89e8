#pragma once
#include <string>

// The name of a simulated player.
struct RandomPlayerName
{
    int id = 0;
    std::string nameEnglish;

    static void Columns(auto &&column)
    {
        column("id", &RandomPlayerName::id);
        column("nameEnglish", &RandomPlayerName::nameEnglish);
    }
};
