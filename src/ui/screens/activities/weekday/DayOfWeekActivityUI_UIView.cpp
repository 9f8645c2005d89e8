/*
 * Drives the weekday task's window from OnShow, which fills in the layout and calls InitProgress.
 * That compares the progress shown last time with the real one and takes one of three ways: a
 * successful claim runs ShowPayment, new wins alone run InitProgressWithTween, and otherwise the
 * bar stays where it is.
 */
#include "activities/weekday/ActivityDayOfWeek.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiActivityDayOfWeek/UI_DayOfWeekActivityUI.h"
#include "ui/screens/common/AnimationController.h"
#include "ui/screens/common/TimeLeft.h"
#include <algorithm>

// Shows today's weekday task. If it is reached, opening the window pays it; the window then shows the coins' flight and closes.
class DayOfWeekActivityUI_UIView final : public ScreenOf<GuiActivityDayOfWeek::UI_DayOfWeekActivityUI>
{
private:
    GuiActivityDayOfWeek::UI_DayOfWeekActivityCom &Window() const { return ui().m_DayOfWeekActivityCom; }
    void OnShow() override;
    void OnDisable() override;
    void UpdateBySecond() override { Window().m_TimeText.SetTitle(TimeLeft(endTime)); }
    void InitProgress();
    void InitIcon();
    Task<> InitProgressWithTween(int wins);
    Task<> ShowPayment(int wins, int coins);

    std::int64_t endTime = 0; // of the task that the window opened with
};

static const Screen<DayOfWeekActivityUI_UIView> screen(UISortingOrder::DayOfWeekActivityUI_UIView);

static ActivityDayOfWeek &Weekday() { return GameEntry::DataManager().Get<ActivityDayOfWeek>(); }

void DayOfWeekActivityUI_UIView::OnShow()
{
    const ActivityDayOfWeek &task = Weekday();
    Window().m_CloseBtn.OnClick([this] { Close(); });
    Window().m_dayofweek.Select(task.NeedsWinsInARow() ? "plant" : "jar");
    Window().m_RewardNumText.SetVar("count", task.RewardCoinNum);
    endTime = task.LatestActiveEndTime;
    UpdateBySecond();
    InitIcon();
    InitProgress();
}

// A paid or expired task loses its button.
void DayOfWeekActivityUI_UIView::OnDisable() { GameEntry::Event().Fire(UIInfoUpdatedEventArg{}); }

// Progress 0 and 1 give page 0, 2 and 3 give page 1, and from 4 on it stays at page 2.
void DayOfWeekActivityUI_UIView::InitIcon() { Window().m_ThursdayProgress.Select(std::min(Weekday().RealProgress / 2, 2)); }

void DayOfWeekActivityUI_UIView::InitProgress()
{
    ActivityDayOfWeek &task = Weekday();
    // Both values are taken before SyncUIPassValue, which may change what counts as shown. With a
    // target of 5, real progress 7 and 3 shown before, wins is 5 and the bar starts at 3.
    const int wins = std::min(task.RealProgress, task.TargetNum), shown = std::min(task.UIProgress, wins);
    Window().m_Progress.SetMaximum(float(task.TargetNum));
    Window().m_Progress.SetValue(float(shown));
    task.SyncUIPassValue();
    // The reward is claimed before its animation starts, so an interrupted animation does not undo
    // it.
    if(task.ClaimReward())
        Run(ShowPayment(wins, task.RewardCoinNum));
    else if(shown < wins)
        Run(InitProgressWithTween(wins));
}

Task<> DayOfWeekActivityUI_UIView::InitProgressWithTween(int wins)
{
    // The bar waits for the opening animation to end, so that its growth can be seen.
    co_await Seconds(ui().m_Open.Length());
    Window().m_Progress.TweenValue(float(wins), 0.5f);
    co_await Seconds(0.5);
    Window().m_Grow.Play();
}

Task<> DayOfWeekActivityUI_UIView::ShowPayment(int wins, int coins)
{
    AnimationController &flights = GameEntry::AnimationController();
    // Made before the first wait: the coins are already claimed, and the counter shown below would
    // otherwise include them before they fly.
    AnimationController::GoldInAir held(flights, coins);
    const InputLock lock(*this);
    flights.ShowGoldOn(ui().m_GoldCounter);
    ui().m_GoldCounter.SetVisible(true);
    co_await InitProgressWithTween(wins);

    Window().m_Paid.Play();
    held.LandAllBut(0); // the flight holds them back from here on
    co_await flights.MoveExistedGold(Window().m_GoldPivot, ui().m_GoldCounter, coins);
    flights.ShowGoldOn(ui().m_GoldCounter);
    Close();
}
