// The small windows of team shopping: its introduction and its rules.
#include "activities/team_shopping/ServerActivityTeamShopping.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "team/TeamManager.h"
#include "ui/GuiActivityTeamShopping/UI_OpenTeamShoppingUI.h"
#include "ui/GuiActivityTeamShopping/UI_TeamShoppingTipUI.h"
#include "ui/screens/common/TimeLeft.h"
#include "ui/screens/home/UIController.h"
#include "ui/screens/level/GainUI_UIView.h"

using namespace GuiActivityTeamShopping;

// Shown instead of the treasure to a player who has no club or has not reached the unlock level.
class OpenTeamShoppingUI_View final : public ScreenOf<UI_OpenTeamShoppingUI>
{
public:
    void OnOpen()
    {
        // A TeamId of 0 means the player has no club.
        const bool inClub = GameEntry::Team().User().TeamId != 0;
        // The lock is tested first, so a club member for whom ActivityCanOpen() is false still
        // gets "locked". Once it is true, TeamId 0 gives "join" and TeamId 7 gives "member".
        Window().m_type.Select(!TeamShopping().ActivityCanOpen() ? "locked" : inClub ? "member" : "join");
        Window().m_Btn_Close.OnClick([this] { Close(); });
        Window().m_Btn_Join.OnClick([this] { OnClickJoinBtn(); });
        Window().m_Btn_Continue.OnClick([this] { OnClickContinueBtn(); });
        // Fills in the remaining time at once, so that the window does not open with an empty
        // label until the next tick.
        UpdateBySecond();
    }

private:
    UI_OpenTeamshoppingCom &Window() const { return ui().m_OpenTeamShoppingCom; }
    void OnLanguage() override { UIController::PreViewBtnLanguage(Window().m_Btn_Preview, ActivityType::ActivityTeamShopping); }
    void UpdateBySecond() override { Window().m_TimeText.SetTitle(TimeLeft(TeamShopping().EndTime())); }

    // The window closes wherever the player is, but the jump to the team screen happens from home
    // alone. The flag is raised before the jump, so it is already set when the team screen opens.
    // Nothing after Close() touches a member of this window.
    void OnClickJoinBtn()
    {
        Close();
        if(!UIController::AtHome())
            return;
        TeamShopping().isUIPoping = true;
        GameEntry::UIController().JumpToTeamUI();
    }
    void OnClickContinueBtn()
    {
        GameEntry::UIManager().OpenUI(UISortingOrder::TeamShoppingUI_UIView);
        Close();
    }
};

// Explains the treasure, and leads to the next level.
class TeamShoppingTipUI_View final : public ScreenOf<UI_TeamShoppingTipUI>
{
public:
    void OnOpen()
    {
        ui().m_TeamShoppingTipCom.m_Btn_Close.OnClick([this] { Close(); });
        ui().m_TeamShoppingTipCom.m_Btn_Play.OnClick([this] { OnClickPlayBtn(); });
        UpdateBySecond();
    }

private:
    void UpdateBySecond() override { ui().m_TeamShoppingTipCom.m_TimeText.SetTitle(TimeLeft(TeamShopping().EndTime())); }

    // Both this window and the treasure window are closed before the level's window opens, so
    // neither stays behind it.
    void OnClickPlayBtn()
    {
        Close();
        GameEntry::UIManager().CloseUI(UISortingOrder::TeamShoppingUI_UIView);
        GameEntry::UIManager().OpenUI(UISortingOrder::GainUI_UIView, GainState::FirstTry);
    }
};

// Static objects, so both windows are registered during static initialisation and no other code
// has to name these classes.
static const Screen<OpenTeamShoppingUI_View> startScreen(UISortingOrder::OpenTeamShoppingUI_View);
static const Screen<TeamShoppingTipUI_View> rulesScreen(UISortingOrder::TeamShoppingTipUI_View);
