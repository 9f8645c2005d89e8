/*
 * Lets the piggy bank open by itself when its activity allows it, after tracing the ad area.
 */
#include "activities/piggy_bank/ActivityLittlePig.h"
#include "data/player/AdData.h"
#include "frame/SharedNames.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/screens/home/PopupQueue.h"

static bool IsDue(ActivityLittlePig &pig) { return pig.CanPopWindow(); }

static Task<> Show(PopupQueue &queue, ActivityLittlePig &)
{
    GameEntry::DataManager().AdData.TraceAdAdactivity(false, AdArea::PiggyBank);
    // The 0 makes the window report that the player did not open it.
    return queue.ShowWindow(UISortingOrder::PiggyBankUIWin_UIView, 0);
}

static const RegisterPopup step(PopupOrder::PiggyBank, IsDue, Show);
