#pragma once
#include "frame/GameTypes.h"
#include <string>

// The look of a level, in addition to its table row.
struct LevelLook
{
    GameMode mode = GameMode::normal;
    int lookType = 0;         // theme of a dungeon or an instance, 1 to 5
    int difficulty = 0;       // of an instance: 0 normal, 1 hard
    bool offersVideo = false; // locked shelves offer a video

    const char *BottomLock() const; // name of the model
    std::string HintEffect() const;
};
