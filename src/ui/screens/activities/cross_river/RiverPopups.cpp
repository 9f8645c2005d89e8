#include "activities/cross_river/ActivityCrossRiver.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/screens/home/PopupQueue.h"

static bool HasRoundResult(ActivityCrossRiver &river) { return river.UpdateRoundPopUp(); }
static bool IsInvitationDue(ActivityCrossRiver &river) { return river.AutoPopUp(); }

// The board's play button leads to the pre-level window, so the queue waits for that too.
static Task<> Show(PopupQueue &queue, ActivityCrossRiver &river)
{
    river.SelectOpenUI();
    return queue.WithInputEnabled(
        Until([&river] { return !river.IsUIOpened && !GameEntry::UIManager().GetShowingUI(UISortingOrder::GainUI_UIView); }));
}

static const RegisterPopup result(PopupOrder::CrossRiverResult, HasRoundResult, Show);
static const RegisterPopup invitation(PopupOrder::CrossRiver, IsInvitationDue, Show);
