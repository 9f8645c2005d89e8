/*
 * Claims treasure boxes and shows the paid ones. The showing works from unshownBoxes and not from
 * a claim's result, so boxes whose answer came late are shown too.
 */
#include "ui/screens/activities/team_shopping/TeamShoppingBoxes.h"
#include "activities/team_shopping/ServerActivityTeamShopping.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "net/LogOutcome.h"
#include "ui/screens/common/UntilClosed.h"
#include "ui/screens/home/chests/OpenedChest.h"
#include "ui/screens/team/TeamWidgets.h"

Task<> ClaimTeamShoppingBoxes(std::vector<int> indexes)
{
    const TeamManager::Result claimed = co_await TeamShopping().GetTreasureRewardInfo(indexes);
    LogOutcome("Get TreasureRewardInfo ", claimed);
    if(!claimed)
        TeamWidgets::TipFailure(claimed.refusal);
}

Task<> ShowPaidTeamShoppingBoxes()
{
    constexpr UISortingOrder chest = UISortingOrder::OpenChestUI_UIView;
    // The exchange empties the shared list before the first window opens, so another call during
    // the wait does not show the same boxes again.
    for(const auto &box : std::exchange(TeamShopping().unshownBoxes, {}))
        GameEntry::UIManager().OpenUI(chest, OpenedChest{.rewardId = box.rewardId, .chestType = ChestType::Club + box.index});
    return UntilClosed(chest);
}
