#include "ui/screens/home/PopupQueue.h"
#include "activities/core/Activity.h"
#include "data/player/DataManager.h"
#include "data/player/PlayerHpData.h"
#include "engine/base/Log.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "ui/screens/home/HomePage.h"

static bool Shows(UISortingOrder screen) { return GameEntry::UIManager().GetShowingUI(screen); }

void PopupQueue::StartAutoPopWindow()
{
    StopAutoPopWindow();
    AutoPopCoroutine = AutoPopWindow();
}

void PopupQueue::StopAutoPopWindow()
{
    if(Running()) // a bar may stand half way
        GameEntry::Event().Fire(UIInfoUpdatedEventArg());
    AutoPopCoroutine.Cancel();
    IconAni.Cancel();
    untouchable.reset();
}

Task<> PopupQueue::AutoPopWindow()
{
    DataManager &data = GameEntry::DataManager();
    co_await NextFrame();
    data.PlayerHpData.UpdateHp = true;
    co_await Until([] { return !Shows(UISortingOrder::ChangeSceneUI_UIView) && !Shows(UISortingOrder::LoadingUI_UIView); });
    for(const Step &step : Steps())
    {
        try
        {
            untouchable.emplace();
            if(step.isDue())
                co_await step.show(*this);
        }
        catch(...)
        {
            Log::Exception(step.name, std::current_exception());
        }
    }
    untouchable.reset();
    for(const ActivityType type : home.buttons.currentActivities)
        if(Activity *activity = Activity::Find(type))
            activity->ResetInMainUITime();
    data.PlayerHpData.UpdateHp = true;
    IconAni = home.buttons.ActivityIconAniCoroutine();
}

Task<> PopupQueue::WithThePlayer(Task<> task)
{
    untouchable.reset();
    co_await task;
    untouchable.emplace();
}

Task<> PopupQueue::UntilClosed(UISortingOrder screen)
{
    return WithThePlayer(Until([screen] { return !Shows(screen); }));
}
