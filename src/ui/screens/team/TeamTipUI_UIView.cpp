/*
 * Invites the player to join a club, as a window and as a step of the home screen's pop-up queue.
 * The queue step asks IsDue whether the invitation applies and, if so, Show records it as given
 * and opens the window. The join button closes the window and jumps to the club page.
 */
#include "data/config/GameConfig.h"
#include "data/player/DataManager.h"
#include "data/player/LevelData.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "team/TeamManager.h"
#include "ui/GuiGameStage/UI_TeamTipUI.h"
#include "ui/screens/home/PopupQueue.h"
#include "ui/screens/home/UIController.h"

// Invites a player without a club to join one.
class TeamTipUI_UIView final : public ScreenOf<GuiGameStage::UI_TeamTipUI>
{
public:
    void OnOpen()
    {
        ui().m_TeamTipCom.m_CloseBtn.OnClick([this] { Close(); });
        ui().m_TeamTipCom.m_JoinBtn.OnClick([this] { OnClickJoin(); });
    }

private:
    void OnLanguage() override
    {
        // From the club level on, the layout's own invitation stays; below it, text and button are
        // replaced.
        if(GameEntry::DataManager().LevelData.levelIndex >= GameConfig::TeamOpenLevel)
            return;
        ui().m_TeamTipCom.m_JoinTipText.SetText(GetLang("Clubs open at level 20"));
        ui().m_TeamTipCom.m_JoinBtn.SetTitle(GetLang("Go")); // to the locked page
    }
    void OnClickJoin()
    {
        Close();
        GameEntry::UIController().JumpToTeamUI();
    }
};

static const Screen<TeamTipUI_UIView> screen(UISortingOrder::TeamTipUI_UIView);

// ---- once, from the pop-up queue ----

static bool IsDue()
{
    // Due when it has not been shown before, the level is reached (the exact level counts) and the
    // player has no club.
    return !GameEntry::PlayerSettingComponent().ReadSetting(PlayerSettingEnum::TeamTipPrompted) &&
           GameEntry::DataManager().LevelData.levelIndex >= GameConfig::TeamOpenLevel && GameEntry::Team().User().TeamId == 0;
}

static Task<> Show(PopupQueue &queue)
{
    // Saved before the window opens, so quitting the game while it shows does not bring it back.
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::TeamTipPrompted, true);
    return queue.ShowWindow(UISortingOrder::TeamTipUI_UIView);
}

static const RegisterPopup step(PopupOrder::TeamTip, IsDue, Show);
