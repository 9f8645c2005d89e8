#include "activities/treasure_hunting/ActivityTreasureHunting.h"
#include "ui/screens/home/HomePage.h"
#include "ui/screens/home/PopupQueue.h"

using enum UISortingOrder;

static bool IsFarewellDue(ActivityTreasureHunting &dig) { return dig.IsSayGoodBye(); }

static Task<> ShowFarewell(PopupQueue &queue, ActivityTreasureHunting &) { return queue.ShowWindow(TreasureHuntingUI_UIView); }

static bool Shows(ActivityTreasureHunting &dig) { return dig.ActivityCanShow(); }

static Task<> Show(PopupQueue &queue, ActivityTreasureHunting &dig)
{
    if(!dig.isGuild && dig.ActivityCanOpen())
        co_await queue.WithInputEnabled(queue.home.guides.PlayGuideTipAnimationByType(ActivityType::TreasureHunting));
    else if(dig.CanPopWindow())
    {
        dig.PopWindow();
        dig.SetPopState();
    }
    const std::vector<UISortingOrder> windows = {TreasureHuntingUI_UIView, PreviewTreasureHuntingUI_UIView, CardDrewUI_UIView};
    co_await queue.UntilAllClosed(windows);
}

static const RegisterPopup farewell(PopupOrder::TreasureHuntingFarewell, IsFarewellDue, ShowFarewell);
static const RegisterPopup step(PopupOrder::TreasureHunting, Shows, Show);
