/*
 * Keeps a level paused while a shop is shown on top of it and hands the list of goods to
 * ShopUIControl. OnOpen wires the buttons and builds that control, while OnEnable and OnDisable
 * pair up: one pauses the game and hides the banner, the other undoes both where conditions allow.
 * Two events lead to ShowGold, which keeps the coin display current.
 */
#include "ui/screens/shop/ShopUI_UIView.h"
#include "data/DataManager.h"
#include "data/GameConfigData.h"
#include "data/InPurchaseData.h"
#include "engine/base/Text.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "game/GameController.h"
#include "platform/AdManager.h"
#include "ui/screens/AnimationController.h"
#include "ui/screens/UIController.h"
#include "ui/screens/shop/ShopUIControl.h"

static const Screen<ShopUI_UIView> screen(UISortingOrder::ShopUI_UIView);

// Both are defined here because the header only declares ShopUIControl, and the unique_ptr needs
// the complete type to delete it.
ShopUI_UIView::ShopUI_UIView() = default;
ShopUI_UIView::~ShopUI_UIView() = default;

static bool OverRunningLevel() { return GameEntry::UIManager().GetShowingUI(UISortingOrder::GameStageUI_UIView); }

void ShopUI_UIView::OnOpen()
{
    ui().m_InGame.Select("yes");
    ui().m_Btn_PlayerGold.SetTouchable(false);
    ui().m_Btn_Close.OnClick([this] { ReturnResurgenceUI(); });
    GameEntry::DataManager().InPurchaseData.AddShopOpenCount();
    control = std::make_unique<ShopUIControl>(ui());
    control->InitShopUI();
}

void ShopUI_UIView::OnEnable()
{
    GameEntry::GameController().PauseGame();
    if(OverRunningLevel())
        AdManager::HideBannerAd();
    GameEntry::Event().Subscribe<GoldUpdateEventArg>(*this, &ShopUI_UIView::ShowGold);
    GameEntry::Event().Subscribe<UIInfoUpdatedEventArg>(*this, &ShopUI_UIView::ShowGold);
    GameEntry::Event().Fire(StreakRankSetPlayOnEventArg());
    ShowGold();
}

void ShopUI_UIView::ShowGold() { GameEntry::AnimationController().ShowGoldOn(ui().m_Btn_PlayerGold); }

void ShopUI_UIView::ReturnResurgenceUI()
{
    // The action is set before Close, so that it is in place when the screen goes.
    SetCloseAction([] { GameEntry::UIController().ReturnToRetry(); });
    Close();
}

void ShopUI_UIView::OnDisable()
{
    // While DungeonPlayPopUI_UIView is showing, the game stays paused after the shop goes.
    if(!GameEntry::UIManager().GetShowingUI(UISortingOrder::DungeonPlayPopUI_UIView))
        GameEntry::GameController().StopPauseGame();
    if(OverRunningLevel() && GameEntry::DataManager().GameConfigData.BannerSwitch())
        AdManager::ShowBannerAd("GameReStart");
}
