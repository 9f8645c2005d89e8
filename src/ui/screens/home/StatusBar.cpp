/*
 * Connects the lives, coin and settings buttons of the home screen to their windows and writes the
 * lives data into the counter. The lives counter is gated by the UpdateHp flag in the player data:
 * ShowLives leaves the widget alone until the flag is set, and ReleaseLives sets it and redraws.
 */
#include "ui/screens/home/StatusBar.h"
#include "data/player/DataManager.h"
#include "data/player/PlayerHpData.h"
#include "engine/base/Text.h"
#include "frame/TimeComponent.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "team/TeamManager.h"
#include "ui/screens/common/AnimationController.h"
#include "ui/screens/home/UIController.h"

StatusBar::StatusBar(GuiGameStage::UI_MainMenu &screen) : playerHPUI(screen.m_Btn_PlayerHp), goldUI(screen.m_Btn_PlayerGold)
{
    playerHPUI.OnClick([this] { OnClickHPUI(); });
    goldUI.OnClick([] { GameEntry::UIController().NoGold(NoGoldFrom::Home); });
    screen.m_Btn_Setting.OnClick([] { GameEntry::UIManager().OpenUI(UISortingOrder::SettingWin_UIView); });
}

// ---- lives ----

void StatusBar::ShowLives(GuiGameStage::UI_MainMenuHPButton &playerHPUI)
{
    const PlayerHpData &lives = GameEntry::DataManager().PlayerHpData;
    // While the flag is off the widget keeps its old values, so lives that are still flying do not
    // appear early.
    if(!lives.UpdateHp)
        return;
    const std::size_t freeLives = GameEntry::Team().LivesBankList.size();
    // Page 2 stands for unlimited lives, page 1 for a count that is not full and page 0 for a full
    // one.
    playerHPUI.m_HpType.SelectSilently(lives.IsInfiniteHP() ? 2 : lives.hp != lives.hpMax);
    playerHPUI.m_Text_HpLeftCnt.SetText(ToText(lives.hp));
    playerHPUI.m_Text_RecoverTime.SetText(TimeComponent::GetTimeStringInfiniteTime(lives.timeRecover));
    playerHPUI.m_Text_InfiniteTime.SetText(TimeComponent::GetTimeStringInfiniteTime(double(lives.infiniteHpTime)));
    playerHPUI.m_haveFreeLives.SelectSilently(freeLives ? 0 : 1);
    playerHPUI.m_FreeLivesNum.SetText(ToText(freeLives));
}

void StatusBar::ReleaseLives()
{
    // The flag must be set first, otherwise ShowLives returns without drawing.
    UIController::UpdateTimeUI();
    SetHPUIInfo();
}

void StatusBar::OnClickHPUI()
{
    const PlayerHpData &lives = GameEntry::DataManager().PlayerHpData;
    if(lives.hp != lives.hpMax)
        return GameEntry::UIController().OpenHpWinUI();
    GameEntry::UIController().OpenFreeLivesUI();
}

// ---- coins ----

void StatusBar::RefreshGoldCount() { GameEntry::AnimationController().ShowGoldOn(goldUI); }
