#include "activities/daily/ActivityDailyChallengeNew.h"
#include "ui/screens/home/HomePage.h"
#include "ui/screens/home/PopupQueue.h"

static constexpr UISortingOrder calendar = UISortingOrder::DailyActivityUI_UIView;

// The game was closed between a win and the calendar, which pays it.
static bool HasUnpaidWin(ActivityDailyChallengeNew &daily) { return daily.ActivityCanOpen() && daily.CheckPassDate(); }
static Task<> ShowCalendar(PopupQueue &queue, ActivityDailyChallengeNew &) { return queue.ShowWindow(calendar); }

static bool NeedsGuide(ActivityDailyChallengeNew &daily) { return !daily.Data.DailyTipPropted && daily.ActivityCanOpen(); }
static Task<> PointAtButton(PopupQueue &queue, ActivityDailyChallengeNew &)
{
    co_await queue.WithInputEnabled(
        queue.home.guides.PlayGuideTipAnimationByType(ActivityType::DailyChallenge, "Every day brings a new level!"));
    co_await queue.UntilClosed(calendar);
}

static const RegisterPopup steps[] = {
    {PopupOrder::DailyChallengeResult, HasUnpaidWin, ShowCalendar},
    {PopupOrder::DailyChallengeTip, NeedsGuide, PointAtButton},
};
