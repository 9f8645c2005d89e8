#pragma once
#include "engine/base/Task.h"

class ActivityButtons;

// Saves the progress that the last levels earned for every visible activity, and shows it flying to all buttons at once. Ends when it has
// landed. The caller must have saved the stars before.
Task<> FlyProgressToButtons(ActivityButtons &buttons, int starChestCnt);
