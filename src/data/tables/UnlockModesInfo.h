#pragma once
#include <vector>

// What becomes known after so many passed levels (the id): goods and a background.
struct UnlockModesInfo
{
    int id = 0;
    std::vector<int> unlockModes;
    int unlockBG = 0;
    int isCanShow = 0; // a window shows the new goods

    static void Columns(auto &&column)
    {
        column("id", &UnlockModesInfo::id);
        column("unlockModes", &UnlockModesInfo::unlockModes);
        column("unlockBG", &UnlockModesInfo::unlockBG);
        column("isCanShow", &UnlockModesInfo::isCanShow);
    }
};
