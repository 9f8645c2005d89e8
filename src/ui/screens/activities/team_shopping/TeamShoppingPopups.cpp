#include "activities/team_shopping/ServerActivityTeamShopping.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/screens/activities/team_shopping/TeamShoppingBoxes.h"
#include "ui/screens/home/PopupQueue.h"

// ---- boxes that are left when the cycle has ended, and boxes whose answer came late ----

static bool HasLeftovers(ServerActivityTeamShopping &shopping)
{
    return shopping.HasStagesRewardNeedRecieve() && shopping.treasureInfo.RemainingSeconds == 0 && !shopping.IsUIPopingReward();
}

static bool HasBoxes(ServerActivityTeamShopping &shopping)
{
    return shopping.AwaitsFirstAnswer() || HasLeftovers(shopping) || !shopping.unshownBoxes.empty();
}

static bool IsAnswered() { return !TeamShopping().AwaitsFirstAnswer(); }

static Task<> ShowBoxes(PopupQueue &queue, ServerActivityTeamShopping &shopping)
{
    constexpr double timeout = 1.5; // seconds; the home screen may open before the server has answered
    co_await Within(timeout, Until(IsAnswered));
    if(HasLeftovers(shopping))
        co_await queue.WithInputEnabled(ClaimTeamShoppingBoxes(shopping.UnlockedBoxes()));
    co_await queue.WithInputEnabled(ShowPaidTeamShoppingBoxes());
}

static const RegisterPopup rewardStep(PopupOrder::TeamTreasureRewards, HasBoxes, ShowBoxes);

// ---- the window, once per period ----

static bool IsDue(ServerActivityTeamShopping &shopping) { return shopping.AutoPopUp(); }

// The windows also lead on to the next level.
static bool IsBackHome() { return !TeamShopping().IsUIPoping() && !GameEntry::UIManager().GetShowingUI(UISortingOrder::GainUI_UIView); }

static Task<> Show(PopupQueue &queue, ServerActivityTeamShopping &shopping)
{
    shopping.SetHasPoped();
    shopping.SelectOpenUI();
    co_await queue.WithInputEnabled(Until(IsBackHome));
}

static const RegisterPopup step(PopupOrder::TeamShopping, IsDue, Show);
