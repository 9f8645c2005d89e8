#pragma once
#include "engine/base/Task.h"
#include <functional>
#include <string>

// The curtain's look, and the work to do behind it.
struct ChangeSceneUIPram
{
    using Action = std::function<Task<>()>;

    Action openAction;      // starts when the curtain starts to close
    Action closeAction;     // starts once the curtain is closed; the curtain opens when it ends
    int changeType = 0;     // the difficulty of the level behind it
    std::string Festival{}; // the page of the festival decoration; empty for none
    bool IsActIns = false;  // entering or leaving an instance of ActInsDifficulty
    int ActInsDifficulty = 0;
    int dungeonLookType = 0; // 1 to 5: the theme of the dungeon's own curtain
};
