#pragma once
#include "engine/base/Task.h"

class PopupQueue;

// Steps of the pop-up queue that fill chests. Each saves the progress and grants the rewards before its animation.

// Golden goods fly into the bar of the daily goal. Each chest that they fill opens a window.
Task<> ShowCollectedGoods(PopupQueue &queue);

// Earned progress flies to the buttons of all activities. The bars of the star chest and the level chest grow, and full chests open.
Task<> ShowProgress(PopupQueue &queue);
