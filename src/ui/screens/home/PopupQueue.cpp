#include "ui/screens/home/PopupQueue.h"
#include "data/player/DataManager.h"
#include "data/player/GameConfigData.h"
#include "data/player/LevelData.h"
#include "data/player/PlayerHpData.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/gui/Component.h"
#include "engine/gui/Stage.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/ui/UISortingOrder.h"
#include "game/guides/Guides.h"
#include "platform/store/InAppPurchaseComponent.h"
#include "ui/screens/common/AnimationController.h"
#include "ui/screens/home/HomePage.h"
#include <algorithm>

// The step of the latest offer. At the next visit, those behind it come first, so that gifts which are due every day do not keep out the
// others. An update that adds a step may shift it by one, and then one offer only comes a visit earlier or later.
static constexpr PlayerSetting<int> latestOffer{"LatestOffer"};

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
    home.LetOnlyPlay(false);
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

Task<> PopupQueue::AutoPopWindow()
{
    DataManager &data = GameEntry::DataManager();
    co_await NextFrame();
    data.PlayerHpData.UpdateHp = true;
    co_await Until([this] { return home.IsInFront(); });
    GameEntry::InAppPurchase().RequestUnconsumedProducts(); // not a step, because the player may start a level at once
    co_await Seconds(calm);                                 // whoever taps at once must not hit a window that opens under the finger
    co_await Until([this] { return home.IsInFront() && !GameEntry::AnimationController().sky.Count(); });
    const int latest = GameEntry::PlayerSettingComponent().ReadSetting(latestOffer);
    std::vector<PopupOrder> rest; // offers whose turn comes after all others
    for(const auto &[order, step] : Steps())
        if(step.kind == PopupKind::Offer && int(order) <= latest)
            rest.push_back(order);
        else if(order != PopupOrder::CrossRiverResult) // runs within the Tallies step
            co_await RunUnlessItWaits(order, step.kind);
    for(const PopupOrder order : rest)
        co_await RunUnlessItWaits(order, PopupKind::Offer);
    home.LetOnlyPlay(false);
    for(const ActivityType type : home.buttons.currentActivities)
        if(ActivityBase *activity = ActivityBase::Find(type))
            activity->ResetInMainUITime();
    data.PlayerHpData.UpdateHp = true;
    IconAni = home.buttons.ActivityIconAniCoroutine();
}

// The window before the next level explains a new booster.
static bool TeachesBooster()
{
    const DataManager &data = GameEntry::DataManager();
    const auto explains = [next = data.LevelData.levelIndex](int level, Guide guide) {
        return next == level && !Guides::IsGuideTypeGuideOver(guide);
    };
    return explains(data.GameConfigData.AutoMagnetLevel, Guide::AutoMagnet) ||
           explains(data.GameConfigData.EliminateBarExtendLevel, Guide::EliminateBarExtend);
}

// After a won level, a lesson on top of other windows would keep the player from the next level for too long. When the game starts it may
// come, or those who only return home for prizes would never see it.
bool PopupQueue::HasToWait(PopupKind kind) const
{
    if(kind == PopupKind::Earned)
        return false;
    if(kind == PopupKind::Lesson && home.LastGameStateUseByLimitGift && (openedWindows > 0 || TeachesBooster()))
        return true;
    return openedWindows >= enoughWindows || (kind == PopupKind::Lesson && hasTaught) ||
           (kind == PopupKind::Offer && (hasOffered || IsLessonDue()));
}

bool PopupQueue::IsLessonDue() const
{
    return !HasToWait(PopupKind::Lesson) && std::ranges::any_of(Steps(), [](const auto &entry) {
        return entry.second.kind == PopupKind::Lesson && !skippedSteps.contains(entry.first) && entry.second.isDue();
    });
}

// A step that has to wait is not even asked, because some note that they are about to open.
Task<> PopupQueue::RunUnlessItWaits(PopupOrder order, PopupKind kind)
{
    if(HasToWait(kind))
        co_return;
    const int before = openedWindows;
    const bool wasDue = co_await RunStep(order);
    hasTaught |= wasDue && kind == PopupKind::Lesson;
    if(kind == PopupKind::Offer && openedWindows > before)
    {
        hasOffered = true;
        GameEntry::PlayerSettingComponent().SaveSetting(latestOffer, int(order));
    }
}

Task<bool> PopupQueue::RunStep(PopupOrder order)
{
    const auto step = Steps().find(order);
    if(step == Steps().end() || skippedSteps.contains(order))
        co_return false;
    // The last window may have led into a level, whose start stops the queue, or to another page.
    co_await Until([] { return !Shows(UISortingOrder::ChangeSceneUI_UIView) && !Shows(UISortingOrder::LoadingUI_UIView); });
    if(!home.IsSelected())
        home.LetOnlyPlay(false);
    co_await Until([this] { return home.IsSelected(); });
    try
    {
        home.LetOnlyPlay(true);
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

// Cards are not counted, because they come out of a chest.
static UISortingOrder TopWindow()
{
    const gui::Component &screens = gui::Stage::Current().Root();
    UISortingOrder top = UISortingOrder::MainMenu_UIView;
    for(int i = 0; i < screens.ChildCount(); ++i)
        if(const auto screen = UISortingOrder(screens.ChildAt(i).SortingOrder());
           screen < UISortingOrder::CardDrewUI_UIView && Shows(screen))
            top = std::max(top, screen);
    return top;
}

// A step may open several windows in turn. What opens over one of them belongs to it.
Task<> PopupQueue::CountWindows()
{
    constexpr auto none = UISortingOrder::MainMenu_UIView;
    for(UISortingOrder window = none;; co_await NextFrame())
        if(window == none || !Shows(window))
        {
            window = TopWindow();
            openedWindows += window != none;
        }
}

Task<> PopupQueue::WithInputEnabled(Task<> task)
{
    const Task<> counting = CountWindows();
    home.LetOnlyPlay(false);
    co_await task;
    home.LetOnlyPlay(true);
}

Task<> PopupQueue::UntilClosed(UISortingOrder screen)
{
    return WithInputEnabled(Until([screen] { return !Shows(screen); }));
}

Task<> PopupQueue::UntilAllClosed(std::vector<UISortingOrder> screens)
{
    return WithInputEnabled(Until([screens] { return std::none_of(screens.begin(), screens.end(), Shows); }));
}
