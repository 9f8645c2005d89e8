#include "ui/screens/home/PopupQueue.h"
#include "data/player/DataManager.h"
#include "data/player/PlayerHpData.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/ui/UISortingOrder.h"
#include "platform/store/InAppPurchaseComponent.h"
#include "ui/screens/common/AnimationController.h"
#include "ui/screens/common/UntilClosed.h"
#include "ui/screens/home/HomePage.h"
#include <algorithm>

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

// ---- starting and stopping ----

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
    pause.Cancel();
}

void PopupQueue::PauseAutoPopWindow()
{
    const bool wasRunning = Running();
    StopAutoPopWindow();
    if(wasRunning)
        pause = Pause();
}

void PopupQueue::ResumeAutoPopWindow()
{
    if(!pause.Done())
        StartAutoPopWindow();
}

// ---- the run ----

// Shows that the play button does not answer yet. Ends with the run or the pause, however that ends, so the button never stays pale.
class PopupQueue::PlayRests
{
public:
    explicit PlayRests(HomePage &home) : home(home) { home.LetPlayRest(true); }
    ~PlayRests() { home.LetPlayRest(false); }

private:
    HomePage &home;
};

Task<> PopupQueue::Pause()
{
    const PlayRests rest(home);
    co_await NextFrame(); // the window is only about to open
    co_await ::UntilClosed(UISortingOrder::GainUI_UIView);
}

static Task<> IgnoreTouches()
{
    const gui::InputLock untouchable;
    co_await Seconds(0.7);
}

// Keeps the player's taps from what the queue is about to do. Ends with the run, however that ends, so nothing stays locked.
class PopupQueue::Busy
{
public:
    explicit Busy(PopupQueue &queue) : queue(queue)
    {
        queue.untouchable.emplace();
        GameEntry::UIManager().opened.Add(this, [this](UISortingOrder window) { OnWindowOpened(window); });
    }
    ~Busy()
    {
        GameEntry::UIManager().opened.Remove(this);
        queue.untouchable.reset();
    }

private:
    // Somebody who keeps tapping the play button would close a window that opens by itself before seeing it, or buy what it offers. One
    // that a tap has opened is expected.
    void OnWindowOpened(UISortingOrder window)
    {
        if(window <= UISortingOrder::CardDrewUI_UIView && !gui::Stage::Current().IsTapping())
            unseen = IgnoreTouches();
    }

    PopupQueue &queue;
    Task<> unseen;
};

Task<> PopupQueue::AutoPopWindow()
{
    const PlayRests rest(home); // from the first frame, in which a curtain or a window may still cover home
    DataManager &data = GameEntry::DataManager();
    co_await NextFrame();
    data.PlayerHpData.UpdateHp = true;
    co_await Until([this] { return home.IsInFront(); });
    GameEntry::InAppPurchase().RequestUnconsumedProducts(); // not a step, because it does not wait for windows
    const Busy busy(*this);
    if(!home.LastGameStateUseByLimitGift)
        co_await Seconds(0.4); // until the calendar has ended what ran out while the player was away
    for(const auto &[order, step] : Steps())
        if(order != PopupOrder::CrossRiverResult) // runs within the Tallies step
            co_await RunStep(order);
    for(const ActivityType type : home.buttons.currentActivities)
        if(ActivityBase *activity = ActivityBase::Find(type))
            activity->ResetInMainUITime();
    data.PlayerHpData.UpdateHp = true;
    IconAni = home.buttons.ActivityIconAniCoroutine();
    home.page.m_Ef_PlayBtnScale.Play();
}

Task<bool> PopupQueue::RunStep(PopupOrder order)
{
    const auto step = Steps().find(order);
    if(step == Steps().end() || skippedSteps.contains(order))
        co_return false;
    if(!home.IsInFront()) // the last window has led to another page, or something else has opened
    {
        Task<> back = Until([this] { return home.IsInFront(); });
        co_await WithInputEnabled(std::move(back));
    }
    untouchable.emplace(); // a step that has failed may have left input enabled
    try
    {
        if(!step->second.isDue())
            co_return false;
        co_await step->second.show(*this);
    }
    catch(...)
    {
        Log::Exception(Format("pop-up step {0}", int(order)), std::current_exception());
    }
    co_return true;
}

// ---- waiting ----

Task<> PopupQueue::WithInputEnabled(Task<> task)
{
    untouchable.reset();
    co_await task;
    untouchable.emplace();
}

Task<> PopupQueue::UntilClosed(UISortingOrder screen)
{
    return WithInputEnabled(Until([screen] { return !Shows(screen); }));
}

Task<> PopupQueue::UntilAllClosed(std::vector<UISortingOrder> screens)
{
    return WithInputEnabled(Until([screens] { return std::none_of(screens.begin(), screens.end(), Shows); }));
}

Task<> PopupQueue::UntilFlightsHaveLanded()
{
    return Until([this] { return !GameEntry::AnimationController().sky.Count() || !home.IsInFront(); });
}

// Flying rewards would cross its words.
Task<> PopupQueue::ShowGuide(ActivityType activity, std::string tip)
{
    co_await UntilFlightsHaveLanded();
    co_await WithInputEnabled(home.guides.PlayGuideTipAnimationByType(activity, tip));
}
