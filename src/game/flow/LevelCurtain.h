#pragma once
#include "engine/base/Task.h"
#include "game/view/LevelEntry.h"
#include <functional>

// The curtain that covers the screen while a level is opened or closed.
namespace LevelCurtain
{
// True if the screen is covered already, so that a level of this mode must be built at once.
bool IsCovered(GameMode mode);

// Run `behind` when the curtain is closed.
void Enter(const LevelEntry &level, std::function<void()> behind);
// levelId: the main level whose difficulty the curtain shows; 0: none
void Leave(const LevelEntry &level, int levelId, std::function<void()> behind);

Task<> Opened(); // for messages that it would hide
}
