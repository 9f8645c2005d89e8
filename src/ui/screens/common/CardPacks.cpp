/*
 * Shows one draw window at a time: a call waits until none is open, takes the pending cards of the
 * pack's kind, opens the window with them and ends when it has closed.
 */
#include "ui/screens/common/CardPacks.h"
#include "activities/album/CollectionData.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"

static bool NoneIsOpen() { return !GameEntry::UIManager().GetShowingUI(UISortingOrder::CardDrewUI_UIView); }

static void OpenOldestDraw(const CardTypeAndReward &pack, bool isCollect)
{
    CollectionData &collection = GameEntry::DataManager().Get<CollectionData>();
    const CardRewardType kind = ToCardRewardType(pack.type);
    const CardDraw draw{pack, collection.GetWaitTweenCard(kind), isCollect};
    // Without pending cards no window opens, so the caller's last wait finds nothing to wait for.
    if(draw.cardIds.empty())
        return;
    collection.RemoveWaitTweenCardDic(kind); // now, so that an interrupted window is not shown twice
    GameEntry::UIManager().OpenUI(UISortingOrder::CardDrewUI_UIView, draw);
}

Task<> OpenCardDrewUI(CardTypeAndReward pack, bool isCollect)
{
    while(!NoneIsOpen())
        co_await NextFrame();
    OpenOldestDraw(pack, isCollect);
    co_await Until(NoneIsOpen);
}

Task<> OpenCardDrewUI(RewardType pack) { return OpenCardDrewUI(CardTypeAndReward{pack}); }
