#pragma once
#include "engine/base/Task.h"

class ActivityButtons;

// Books what the last levels earned for every activity that shows, and lets it jump into the buttons, all at once. Ends when it has landed.
// The caller has booked the stars already.
Task<> FlyProgressToButtons(ActivityButtons &buttons, int starChestCnt);
