#pragma once
#include "engine/base/Task.h"
#include <functional>
#include <string>

// What the curtain between two scenes looks like, and what happens behind it.
struct ChangeSceneUIPram
{
    using Action = std::function<Task<>()>;

    Action openAction;      // begins with the curtain's way down
    Action closeAction;     // begins when nothing else is seen any more; the curtain opens when it has ended
    int changeType = 0;     // the difficulty of the level behind it
    std::string Festival{}; // a festival that the curtain is decorated for
    bool IsActIns = false;  // on the way into an instance or out of it, of this difficulty
    int ActInsDifficulty = 0;
    int dungeonLookType = 0; // 1 to 5: it is the gate of that dungeon
};
