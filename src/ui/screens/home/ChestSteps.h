#pragma once
#include "engine/base/Task.h"

class PopupQueue;

// The steps of the queue that fill chests. Each counts all that levels have brought, with the rewards, before it shows anything.

// Golden goods fly into the goal's bar; each chest that they fill has its window.
Task<> TellCollectedGoods(PopupQueue &queue);

// Progress jumps into the buttons of all activities; the bars of the star chest and the level chest grow, and full chests are opened.
Task<> TellProgress(PopupQueue &queue);
