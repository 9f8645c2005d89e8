#pragma once
#include "engine/base/Task.h"

class PopupQueue;

// The steps of the queue that fill chests. Each books the progress and grants the rewards before it shows anything.

// Golden goods fly into the goal's bar; each chest that they fill has its window.
Task<> ShowCollectedGoods(PopupQueue &queue);

// Progress jumps into the buttons of all activities; the bars of the star chest and the level chest grow, and full chests are opened.
Task<> ShowProgress(PopupQueue &queue);
