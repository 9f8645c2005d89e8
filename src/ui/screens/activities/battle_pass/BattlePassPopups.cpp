/*
 * Adds two battle pass steps to the pop-up queue: settling a season that is over, and showing a
 * running one on the first visit or when a window is due. Each step pairs a test with a routine
 * that opens the first window and then waits until the whole chain of windows has closed, so the
 * queue does not move on while one is still up.
 */
#include "activities/battle_pass/ServerActivityBattlePass.h"
#include "data/player/AdData.h"
#include "frame/SharedNames.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/screens/home/PopupQueue.h"

using enum UISortingOrder;

// One window may hand over to the next a frame after it has closed.
static Task<> UntilChainClosed(PopupQueue &queue, std::vector<UISortingOrder> windows)
{
    co_await queue.UntilAllClosed(windows);
    co_await NextFrame();
    co_await queue.UntilAllClosed(windows);
}

// ---- the season's end ----

static bool IsOver(ServerActivityBattlePass &pass) { return pass.IsTimeOver(); }

static Task<> Settle(PopupQueue &queue, ServerActivityBattlePass &pass)
{
    const std::vector<UISortingOrder> windows = {BattlePassEndUI_UIView, OpenChestUI_UIView, BattlePassGainUnclaimedUI_UIView};
    if(pass.Data().IsGainedUnclaimedReward)
        pass.CheckEndPeriod(); // the game was closed over the last window
    else
        GameEntry::UIManager().OpenUI(BattlePassEndUI_UIView);
    co_await UntilChainClosed(queue, windows);
    // The window of unclaimed rewards does not fly card packs to a counter, so they are opened
    // here, once it has closed.
    co_await queue.RunStep(PopupOrder::CardPacks);
    co_await NextFrame(); // for the next season's button
}

static const RegisterPopup endStep(PopupOrder::BattlePassEnd, IsOver, Settle);

// ---- the first visit and level-ups ----

static bool NeedsGuide(ServerActivityBattlePass &pass) { return pass.ActivityCanOpen() && !pass.Data().BattlePassTipPropted; }

static bool IsDue(ServerActivityBattlePass &pass) { return NeedsGuide(pass) || pass.CanPopWindow(); }

static Task<> Show(PopupQueue &queue, ServerActivityBattlePass &pass)
{
    const std::vector<UISortingOrder> windows = {BattlePassActivityUI_UIView, BattlePassStartUI_UIView, OpenChestUI_UIView,
                                                 CardDrewUI_UIView};
    // IsDue is true for either reason, so the guide is tested again here and goes before the
    // ordinary windows.
    if(NeedsGuide(pass))
        co_await queue.ShowGuide(ActivityType::BattlePass, "A new season full of prizes!");
    else
    {
        GameEntry::UIManager().OpenUI(pass.Data().hasPopWindow ? BattlePassActivityUI_UIView : BattlePassStartUI_UIView);
        GameEntry::DataManager().AdData.TraceAdAdactivity(false, AdArea::BattlePass);
    }
    co_await UntilChainClosed(queue, windows);
}

static const RegisterPopup step(PopupOrder::BattlePass, IsDue, Show);
