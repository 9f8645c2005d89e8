#include "activities/treasure_hunting/ActivityTreasureHunting.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/screens/home/PopupQueue.h"

using enum UISortingOrder;

static bool IsFarewellDue(ActivityTreasureHunting &dig) { return dig.IsSayGoodBye(); }

// A box that holds cards closes the dig and opens their window in its place.
static Task<> UntilDigClosed(PopupQueue &queue)
{
    return queue.UntilAllClosed({TreasureHuntingUI_UIView, PreviewTreasureHuntingUI_UIView, CardDrewUI_UIView});
}

// It opens again after such a box, because the player has not yet chosen to leave what remains.
static Task<> ShowFarewell(PopupQueue &queue, ActivityTreasureHunting &dig)
{
    for(int boxes = -1; boxes != dig.GetBoxNotClaimed() && dig.IsSayGoodBye();)
    {
        boxes = dig.GetBoxNotClaimed();
        GameEntry::UIManager().OpenUI(TreasureHuntingUI_UIView);
        co_await UntilDigClosed(queue);
    }
}

static bool Shows(ActivityTreasureHunting &dig) { return dig.ActivityCanShow(); }

static Task<> Show(PopupQueue &queue, ActivityTreasureHunting &dig)
{
    if(!dig.isGuild && dig.ActivityCanOpen())
        co_await queue.ShowGuide(ActivityType::TreasureHunting, "Dig here!");
    else if(dig.CanPopWindow())
    {
        dig.PopWindow();
        dig.SetPopState();
    }
    co_await UntilDigClosed(queue);
}

static const RegisterPopup farewell(PopupOrder::TreasureHuntingFarewell, IsFarewellDue, ShowFarewell);
static const RegisterPopup step(PopupOrder::TreasureHunting, Shows, Show);
