/*
 * Pauses the game while the shop window is open and shows the player's gold, kept current by two
 * events. OnEnable and OnDisable are a pair: what the first pauses or hides, the second resumes or
 * restores. The list itself belongs to the control made in OnShow.
 */
#include "ui/screens/home/shop/ShopUI_UIView.h"
#include "data/player/DataManager.h"
#include "data/player/GameConfigData.h"
#include "data/player/InPurchaseData.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GameController.h"
#include "game/view/Hud.h"
#include "platform/ads/AdManager.h"
#include "ui/screens/common/AnimationController.h"
#include "ui/screens/home/UIController.h"

static const Screen<ShopUI_UIView> screen(UISortingOrder::ShopUI_UIView);

static bool OverRunningLevel() { return GameEntry::UIManager().GetShowingUI(UISortingOrder::GameStageUI_UIView); }

void ShopUI_UIView::OnOpen()
{
    ui().m_InGame.Select("yes");
    ui().m_Btn_PlayerGold.SetTouchable(false);
    ui().m_Btn_Close.OnClick([this] { ReturnResurgenceUI(); });
}

void ShopUI_UIView::OnEnable()
{
    GameEntry::DataManager().InPurchaseData.AddShopOpenCount(); // may change the offers
    GameEntry::GameController().PauseGame();
    if(OverRunningLevel())
        AdManager::HideBannerAd();
    GameEntry::Event().Subscribe<GoldUpdateEventArg>(*this, &ShopUI_UIView::ShowGold);
    GameEntry::Event().Subscribe<UIInfoUpdatedEventArg>(*this, &ShopUI_UIView::ShowGold);
    GameEntry::Event().Fire(StreakRankSetPlayOnEventArg());
    ShowGold();
}

// A new control each time, so "Show More" and its tap mark start afresh.
void ShopUI_UIView::OnShow() { control.emplace(ui()).InitShopUI(); }

void ShopUI_UIView::ShowGold() { GameEntry::AnimationController().ShowGoldOn(ui().m_Btn_PlayerGold); }

void ShopUI_UIView::ReturnResurgenceUI()
{
    // The lock is taken before closing starts and released in OnDisable; the close action must
    // also be set before Close.
    leaving.emplace();
    SetCloseAction([] { GameEntry::UIController().ReturnToRetry(); });
    Close();
}

void ShopUI_UIView::OnDisable()
{
    leaving.reset();
    GameEntry::GameController().StopPauseGame(); // ends only its own pause; a window below may keep the level paused
    // The banner was hidden only over a running level, so only then is it brought back.
    if(!OverRunningLevel())
        return;
    GameEntry::GameController().GetHud().RefreshProp();
    if(GameEntry::DataManager().GameConfigData.BannerSwitch())
        AdManager::ShowBannerAd("GameReStart");
}
