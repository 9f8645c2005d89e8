#include "ui/screens/home/StatusBar.h"
#include "data/DataManager.h"
#include "data/PlayerHpData.h"
#include "engine/base/Text.h"
#include "frame/TimeComponent.h"
#include "frame/ui/UIManager.h"
#include "net/NetManager.h"
#include "net/UserInfo.h"
#include "ui/screens/AnimationController.h"
#include "ui/screens/UIController.h"

StatusBar::StatusBar(GuiGameStage::UI_MainMenu &screen) : screen(screen), playerHPUI(screen.m_Btn_PlayerHp), goldUI(screen.m_Btn_PlayerGold)
{
    playerHPUI.OnClick([this] { OnClickHPUI(); });
}

// ---- lives ----

void StatusBar::SetHPUIInfo()
{
    const PlayerHpData &lives = GameEntry::DataManager().PlayerHpData;
    if(!lives.UpdateHp)
        return;
    const std::size_t freeLives = GameEntry::NetManager().User().LivesBank.size();
    playerHPUI.m_HpType.SelectSilently(lives.IsInfiniteHP() ? 2 : lives.hp != lives.hpMax);
    playerHPUI.m_Text_HpLeftCnt.SetText(ToText(lives.hp));
    playerHPUI.m_Text_RecoverTime.SetText(TimeComponent::GetTimeStringInfiniteTime(lives.timeRecover));
    playerHPUI.m_Text_InfiniteTime.SetText(TimeComponent::GetTimeStringInfiniteTime(double(lives.infiniteHpTime)));
    playerHPUI.m_haveFreeLives.SelectSilently(freeLives ? 0 : 1);
    playerHPUI.m_FreeLivesNum.SetText(ToText(freeLives));
}

void StatusBar::OnClickHPUI()
{
    const PlayerHpData &lives = GameEntry::DataManager().PlayerHpData;
    const UserInfo &user = GameEntry::NetManager().User();
    if(lives.hp == lives.hpMax)
        GameEntry::UIManager().OpenUI(user.LivesBank.empty() && !user.TeamId ? UISortingOrder::TeamTipUI_UIView
                                                                             : UISortingOrder::AcceptLivesUIWin_UIView);
    else
        GameEntry::UIController().OpenHpWinUI();
}

// ---- coins ----

void StatusBar::RefreshGoldCount() { goldUI.m_Text_Cnt.SetText(ToText(GameEntry::AnimationController().ShownGold())); }
