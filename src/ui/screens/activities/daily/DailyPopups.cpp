#include "activities/daily/ActivityDailyChallengeNew.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/screens/home/PopupQueue.h"

static constexpr UISortingOrder calendar = UISortingOrder::DailyActivityUI_UIView;

// The game was closed between a win and the calendar, which pays it.
static bool HasUnpaidWin(ActivityDailyChallengeNew &daily) { return daily.ActivityCanOpen() && daily.CheckPassDate(); }

static bool NeedsGuide(ActivityDailyChallengeNew &daily) { return !daily.Data.DailyTipPropted && daily.ActivityCanOpen(); }
static Task<> PointAtButton(PopupQueue &queue, ActivityDailyChallengeNew &)
{
    co_await queue.ShowGuide(ActivityType::DailyChallenge, "Every day brings a new level!");
    co_await queue.UntilClosed(calendar);
}

static const RegisterPopup steps[] = {
    {PopupOrder::DailyChallengeResult, HasUnpaidWin, calendar},
    {PopupOrder::DailyChallengeTip, NeedsGuide, PointAtButton},
};
