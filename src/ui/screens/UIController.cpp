/*
 * Decides which window comes next when coins or lives run out, when a retry is broken off and when
 * a purchase is done. The answer mostly depends on whether a level is showing. isRetrying links
 * the windows of a retry: it survives the detour through the shop, and ReturnToRetry uses it up. A
 * purchase runs as a routine that flies the rewards first and refreshes the screens afterwards.
 */
#include "ui/screens/UIController.h"
#include "data/DataManager.h"
#include "data/PlayerHpData.h"
#include "data/RewardAdInfo.h"
#include "engine/gui/Stage.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/ui/UIManager.h"
#include "platform/AnalysisHelper.h"
#include "platform/InAppPurchaseComponent.h"
#include "ui/screens/AnimationController.h"
#include "ui/screens/home/MainMenu_UIView.h"
#include "ui/screens/level/GainUI_UIView.h"
#include "ui/screens/level/GameStageUI_UIView.h"
#include "ui/screens/shop/ShopUI_UIView.h"

static BaseUIView *Showing(UISortingOrder screen) { return GameEntry::UIManager().GetShowingUI(screen); }
static bool InLevel() { return Showing(UISortingOrder::GameStageUI_UIView); }

UIController::UIController()
{
    GameEntry::Event().Subscribe<LevelStartEventArg>(*this, &UIController::OnLevelStart);
    GameEntry::UIManager().closedByMask.Add(this, [this] { ReturnToRetry(); });
    GameEntry::InAppPurchase().inAppPurchaseInfo.ShopUIBuyOver.Add(this, [this](const RewardSetInfo &reward) { ShopUIBuyOver(reward); });
}

// These two callbacks capture `this`, which also is the key that takes them off again.
UIController::~UIController()
{
    GameEntry::InAppPurchase().inAppPurchaseInfo.ShopUIBuyOver.Remove(this);
    GameEntry::UIManager().closedByMask.Remove(this);
}

// ---- coins ----

void UIController::NoGold(NoGoldFrom from)
{
    if(InLevel())
        GameEntry::Event().Fire(InGameNoGoldEventArg());
    // The shop is the fallback both when no free-coin ad can be shown and when its window fails to
    // open.
    if(!GameEntry::DataManager().RewardAdInfo.RewardAdCanShow(RewardADType::FreeCoinReceive) ||
       !GameEntry::UIManager().OpenUI(UISortingOrder::FreeCoinWin_UIView, from))
        JumpToShopUI();
}

void UIController::JumpToShopUI()
{
    AnalysisHelper::TraceEventWithData("open_inpur", {{"open_position", "没钱弹出"}});
    // In a level the shop opens as a screen of its own, while at home the main menu goes to it.
    // With neither showing, nothing happens.
    if(InLevel())
        GameEntry::UIManager().OpenUI(UISortingOrder::ShopUI_UIView);
    else if(auto *home = GameEntry::UIManager().GetShowingUI<MainMenu_UIView>())
        home->JumpToShopUI();
}

// ---- lives ----

void UIController::OpenHpWinUI()
{
    const PlayerHpData &lives = GameEntry::DataManager().PlayerHpData;
    if(!lives.IsInfiniteHP() && lives.hp != lives.hpMax)
        GameEntry::UIManager().OpenUI(UISortingOrder::PurchaseLivesUIWin_UIView);
}

void UIController::UpdateTimeUI() { GameEntry::DataManager().PlayerHpData.UpdateHp = true; }

void UIController::ReturnToRetry()
{
    // The flag is cleared even outside a level, so one retry leads back at most once and later
    // mask closings do nothing.
    if(!std::exchange(isRetrying, false) || !InLevel())
        return;
    if(const GameMode mode = GameEntry::GameController().GetCurentGameMode(); mode == GameMode::daily || mode == GameMode::dungeon)
        GameEntry::UIManager().OpenUI(UISortingOrder::PauseUIWin_UIView, 1);
    else
        GameEntry::UIManager().OpenUI(UISortingOrder::GainUI_UIView, GainState::NextTry);
}

// Over a level coins may help, and the shop leads back to it. Who is at home already is where everything else can be done.
void UIController::OnPurchaseLivesUIClosing()
{
    UIManager &ui = GameEntry::UIManager();
    if(isRetrying && InLevel())
    {
        // isRetrying stays set while the shop is open, so that closing it by the mask can still
        // lead back. If the shop doesn't open, the way back is taken at once.
        if(!ui.OpenUI(UISortingOrder::ShopUI_UIView))
            ReturnToRetry();
        return;
    }
    ui.CloseUI(UISortingOrder::DailyActivityUI_UIView);
    ui.CloseUI(UISortingOrder::DungeonUI_UIView);
}

// ---- what was bought ----

void UIController::ShopUIBuyOver(const RewardSetInfo &reward) { routines.Run(InPurShopItemFly(GetRewardTypeCnt(reward))); }

Task<> UIController::InPurShopItemFly(RewardCounts rewards)
{
    UIManager &ui = GameEntry::UIManager();
    // Lives as long as the coroutine, so input stays locked until the refresh below is done too.
    const gui::InputLock untouchable;
    co_await GameEntry::AnimationController().FlyRewards(std::move(rewards), gui::Stage::Current().Size() / 2);
    if(auto *hud = ui.GetShowingUI<GameStageUI_UIView>())
        hud->RefreshProp();
    // While the level-failed window is showing, the shop isn't told to return.
    if(auto *shop = ui.GetShowingUI<ShopUI_UIView>(); shop && !Showing(UISortingOrder::LevelFailedUIWin_UIView))
        shop->ReturnResurgenceUI();
    ui.CloseUI(UISortingOrder::ActivitySurpriseUIWin_View);
    GameEntry::Event().Fire(UIInfoUpdatedEventArg());
}
