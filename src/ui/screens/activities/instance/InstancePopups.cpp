#include "ui/screens/activities/instance/InstanceScreens.h"
#include "ui/screens/home/PopupQueue.h"

static bool WantsToOpen(const ServerActivityInstance &fair)
{
    return fair.ActivityCanOpen() && (!fair.Data().HasAutoPopStartWindow || (fair.IsTicketsEnough() && fair.CanAutoPop()));
}

static bool IsDue(ServerActivityInstance &fair) { return fair.HasLateReward() || WantsToOpen(fair); }

static Task<> Show(PopupQueue &queue, ServerActivityInstance &fair)
{
    if(const std::optional<InstanceChest> chest = fair.SendLateReward())
    {
        const OpenedChest opened = ToOpenedChest(*chest);
        co_await queue.ShowWindow(UISortingOrder::OpenChestUI_UIView, opened);
    }
    if(!WantsToOpen(fair))
        co_return;
    fair.SetAutoPopCD();
    fair.PopWindow("自动进入");
    Task<> closed = Until([&fair] { return !fair.IsUIPoping(); });
    co_await queue.WithInputEnabled(std::move(closed));
}

static const RegisterPopup step(PopupOrder::Instance, IsDue, Show);
