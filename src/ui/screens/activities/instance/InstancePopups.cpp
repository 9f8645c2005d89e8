/*
 * Adds two steps to the home screen's popup queue, each made of a check and a task. The first
 * hands out late chests one after another; the second opens the activity's own window and holds
 * the queue until that is closed.
 */
#include "frame/ui/UISortingOrder.h"
#include "ui/screens/activities/instance/InstanceScreens.h"
#include "ui/screens/home/PopupQueue.h"

// ---- chests that were won before the game was closed or the fair ended ----

static bool HasLateReward(ServerActivityInstance &fair) { return fair.HasLateReward(); }

static Task<> ShowLateReward(PopupQueue &queue, ServerActivityInstance &fair)
{
    // Each call yields one chest, and the wait keeps the next from opening over it.
    while(const std::optional<InstanceChest> chest = fair.SendLateReward())
    {
        const OpenedChest opened = ToOpenedChest(*chest);
        co_await queue.ShowWindow(UISortingOrder::OpenChestUI_UIView, opened);
    }
}

static const RegisterPopup chestStep(PopupOrder::InstanceChest, HasLateReward, ShowLateReward);

// ---- the fair itself ----

static bool IsDue(ServerActivityInstance &fair)
{
    // Once the start window has been shown, a popup also needs enough tickets and CanAutoPop.
    return fair.ActivityCanOpen() && (!fair.Data().HasAutoPopStartWindow || (fair.IsTicketsEnough() && fair.CanAutoPop()));
}

static Task<> Show(PopupQueue &queue, ServerActivityInstance &fair)
{
    fair.SetAutoPopCD();
    fair.PopWindow("自动进入");
    Task<> closed = Until([&fair] { return !fair.IsUIPoping(); });
    co_await queue.WithInputEnabled(std::move(closed));
}

static const RegisterPopup step(PopupOrder::Instance, IsDue, Show);
