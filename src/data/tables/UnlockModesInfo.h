#pragma once
#include <vector>

// The goods and the background that unlock after `id` completed levels.
struct UnlockModesInfo
{
    int id = 0;
    std::vector<int> unlockModes{};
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
