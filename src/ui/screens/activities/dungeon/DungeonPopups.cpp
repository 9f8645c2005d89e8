#include "activities/dungeon/ActivityDungeon.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/screens/home/PopupQueue.h"
#include "ui/screens/home/chests/FullSCreenRewardUIPram.h"

// The dungeon's steps in the home screen's pop-up queue.

static Task<> UntilDungeonClosed(PopupQueue &queue)
{
    return queue.WithInputEnabled(
        Until([] { return !ActivityDungeon::IsDungeonUiOpened() && !GameEntry::UIManager().GetShowingUI(UISortingOrder::GainUI_UIView); }));
}

static bool AwaitsSettlement(ActivityDungeon &dungeon) { return dungeon.IsDungeonTimeOver() && dungeon.Data().WasOpened(); }

// Each part records that it ran, so a run that is cut short goes on where it stopped and still finishes the period.
static Task<> CheckShowReward(PopupQueue &queue, ActivityDungeon &dungeon)
{
    while(dungeon.IsNeedReward())
    {
        const FullSCreenRewardUIPram chest = {.UIType = FullSCreenRewardUIPram::Dungeon,
                                              .RewardId = dungeon.GetRewardId(),
                                              .TipText = "副本未领取奖励标题",
                                              .AnalyseText = ActivityDungeon::chestReason};
        const bool grantedByWindow = GameEntry::UIManager().OpenUI(UISortingOrder::FullSCreenRewardUI_UIView, chest);
        dungeon.RewardPlayer(!grantedByWindow);
        co_await queue.UntilClosed(UISortingOrder::FullSCreenRewardUI_UIView);
    }
    co_await UntilDungeonClosed(queue); // the survey or its thanks may have outlived the map
    if(!dungeon.Data().isSayGoodBye)
        dungeon.OpenDungeonPopUIFinishTip();
    co_await UntilDungeonClosed(queue);
    if(dungeon.IsDungeonTimeOver())
        dungeon.ManualFinish();
    co_await NextFrame();
}

// The greeting returns until the player has seen the map; the locked preview comes once a day.
static bool IsGreetingDue(ActivityDungeon &dungeon)
{
    return dungeon.ActivityCanShow() && dungeon.GetRecoreCurentIndex() >= 0 && dungeon.Data().isFirstIn &&
           (dungeon.IsDungeonLevelUnlock() || dungeon.IsPassDay());
}

static Task<> CheckShowPreview(PopupQueue &queue, ActivityDungeon &dungeon)
{
    dungeon.OpenDungeonPopUI();
    return UntilDungeonClosed(queue);
}

static const RegisterPopup settlement(PopupOrder::DungeonReward, AwaitsSettlement, CheckShowReward);
static const RegisterPopup greeting(PopupOrder::DungeonPreview, IsGreetingDue, CheckShowPreview);
