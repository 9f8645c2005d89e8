#pragma once
#include "engine/base/Task.h"

class ActivityButtons;

// What the last levels have brought the activities jumps into their buttons, all at once. Ends when it has landed. The stars are counted by
// the caller; all others are asked for their count, if they have a button.
Task<> FlyProgressToButtons(ActivityButtons &buttons, int starChestCnt);
