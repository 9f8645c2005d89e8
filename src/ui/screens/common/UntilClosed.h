#pragma once
#include "engine/base/Task.h"
#include "frame/ui/UIManager.h"

// Waits until the screen no longer shows. Does not touch the input: the pop-up queue's steps use PopupQueue::UntilClosed instead.
inline Task<> UntilClosed(UISortingOrder screen)
{
    return Until([screen] { return !GameEntry::UIManager().GetShowingUI(screen); });
}
