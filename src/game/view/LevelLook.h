#pragma once
#include "frame/GameTypes.h"
#include <string>

// How a level is dressed, besides what its own row says.
struct LevelLook
{
    GameMode mode = GameMode::normal;
    int lookType = 0;         // the theme of a dungeon or an instance, 1 to 5
    int difficulty = 0;       // of an instance: 0 normal, 1 hard
    bool offersVideo = false; // locked shelves can be opened by watching one

    const char *BottomLock() const; // the model
    std::string HintEffect() const;
};
