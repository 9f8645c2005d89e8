#include "ui/screens/home/PopupQueue.h"
#include "data/player/DataManager.h"
#include "data/player/PlayerHpData.h"
#include "data/player/RewardGetData.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "ui/screens/home/HomePage.h"

static bool Shows(UISortingOrder screen) { return GameEntry::UIManager().GetShowingUI(screen); }

std::map<PopupOrder, PopupQueue::Step> &PopupQueue::Steps()
{
    static std::map<PopupOrder, Step> steps;
    return steps;
}

void PopupQueue::Register(PopupOrder order, Step step)
{
    [[maybe_unused]] const bool isNew = Steps().emplace(order, std::move(step)).second;
    assert(isNew && "two steps share one PopupOrder");
}

void PopupQueue::StartAutoPopWindow()
{
    StopAutoPopWindow();
    AutoPopCoroutine = AutoPopWindow();
}

void PopupQueue::StopAutoPopWindow()
{
    if(Running()) // a bar may have stopped halfway
        GameEntry::Event().Fire(UIInfoUpdatedEventArg());
    AutoPopCoroutine.Cancel();
    IconAni.Cancel();
    Unlock();
    isPaused = false;
}

void PopupQueue::PauseAutoPopWindow()
{
    const bool wasRunning = Running();
    StopAutoPopWindow();
    isPaused = wasRunning;
}

void PopupQueue::ResumeAutoPopWindow()
{
    if(isPaused)
        StartAutoPopWindow();
}

void PopupQueue::Lock()
{
    if(letsPlay)
        home.LetOnlyPlay(true);
    else
        untouchable.emplace();
}

void PopupQueue::Unlock()
{
    home.LetOnlyPlay(false);
    untouchable.reset();
}

Task<> PopupQueue::AutoPopWindow()
{
    DataManager &data = GameEntry::DataManager();
    letsPlay = !data.RewardGetData.NeedReturnToMainMenu();
    home.RestPlayButton(!letsPlay);
    co_await NextFrame();
    data.PlayerHpData.UpdateHp = true;
    for(const auto &step : Steps())
    {
        if(step.first == PopupOrder::CrossRiverResult) // runs within the Tallies step
            continue;
        // These are not even asked, because some note that they are about to open.
        if(IsOffer(step.first) ? hasOffered || openedWindows >= enoughWindows : IsInvitation(step.first) && openedWindows >= enoughWindows)
            continue;
        const int before = openedWindows;
        co_await RunStep(step.first);
        hasOffered |= IsOffer(step.first) && openedWindows > before;
        if(!letsPlay && !data.RewardGetData.NeedReturnToMainMenu()) // the last reward has been opened
        {
            Unlock();
            letsPlay = true;
            home.RestPlayButton(false);
        }
    }
    Unlock();
    home.RestPlayButton(false);
    for(const ActivityType type : home.buttons.currentActivities)
        if(ActivityBase *activity = ActivityBase::Find(type))
            activity->ResetInMainUITime();
    data.PlayerHpData.UpdateHp = true;
    IconAni = home.buttons.ActivityIconAniCoroutine();
}

Task<> PopupQueue::RunStep(PopupOrder order)
{
    const auto step = Steps().find(order);
    if(step == Steps().end() || skippedSteps.contains(order))
        co_return;
    // The last window may have led into a level. The queue is stopped when that level starts.
    co_await Until([] { return !Shows(UISortingOrder::ChangeSceneUI_UIView) && !Shows(UISortingOrder::LoadingUI_UIView); });
    try
    {
        Lock();
        if(step->second.isDue())
            co_await step->second.show(*this);
    }
    catch(...)
    {
        Log::Exception(Format("pop-up step {0}", int(order)), std::current_exception());
    }
}

Task<> PopupQueue::WithInputEnabled(Task<> task)
{
    openedWindows += !task.Done();
    Unlock();
    co_await task;
    Lock();
}

Task<> PopupQueue::UntilClosed(UISortingOrder screen)
{
    return WithInputEnabled(Until([screen] { return !Shows(screen); }));
}

Task<> PopupQueue::UntilAllClosed(std::vector<UISortingOrder> screens)
{
    return WithInputEnabled(Until([screens] { return std::none_of(screens.begin(), screens.end(), Shows); }));
}
