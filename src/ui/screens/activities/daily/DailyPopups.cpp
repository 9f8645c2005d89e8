#include "activities/daily/ActivityDailyChallengeNew.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/screens/home/PopupQueue.h"

static constexpr UISortingOrder calendar = UISortingOrder::DailyActivityUI_UIView;

// For a player who declines to buy lives there, an offer opens as soon as the calendar has closed. The queue then waits for that too.
static Task<> UntilCalendarClosed(PopupQueue &queue)
{
    co_await queue.UntilClosed(calendar);
    co_await NextFrame();
}

// The game was closed between a win and the calendar, which pays it.
static bool HasUnpaidWin(ActivityDailyChallengeNew &daily) { return daily.ActivityCanOpen() && daily.CheckPassDate(); }
static Task<> ShowCalendar(PopupQueue &queue, ActivityDailyChallengeNew &)
{
    GameEntry::UIManager().OpenUI(calendar);
    return UntilCalendarClosed(queue);
}

static bool NeedsGuide(ActivityDailyChallengeNew &daily) { return !daily.Data.DailyTipPropted && daily.ActivityCanOpen(); }
static Task<> PointAtButton(PopupQueue &queue, ActivityDailyChallengeNew &)
{
    co_await queue.ShowGuide(ActivityType::DailyChallenge, "Every day brings a new level!");
    co_await UntilCalendarClosed(queue);
}

static const RegisterPopup steps[] = {
    {PopupOrder::DailyChallengeResult, HasUnpaidWin, ShowCalendar},
    {PopupOrder::DailyChallengeTip, NeedsGuide, PointAtButton},
};
