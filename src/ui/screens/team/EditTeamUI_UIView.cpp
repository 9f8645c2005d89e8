/*
 * Lets the player edit the club through a draft, the same CreateTeamInfo that the page for new
 * clubs fills in. OnOpen copies the current values into the draft and binds the inputs to it.
 * OnClickSave starts Save, which sends the draft to the server and closes the window on success.
 */
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "net/LogOutcome.h"
#include "ui/GuiGameStage/UI_EditTeamUI.h"
#include "ui/screens/team/TeamForm.h"
#include "ui/screens/team/TeamWidgets.h"

// The leader changes the club's description and required level. Its name and badge stay as they were created.
class EditTeamUI_UIView final : public ScreenOf<GuiGameStage::UI_EditTeamUI>
{
public:
    void OnOpen()
    {
        TeamManager &team = GameEntry::Team();
        // Save sends the draft, so without this copy it could send values left over from another
        // form.
        team.CreateTeamInfo.Description = team.MyTeamInfo.Description;
        team.CreateTeamInfo.LevelLimit = team.MyTeamInfo.LevelLimit;

        auto &window = ui().m_EditTeamCom;
        TeamWidgets::ShowBadge(window.m_BadgeLoader, team.MyTeamInfo.BadgeId);
        window.m_TeamNameText.SetWords(team.MyTeamInfo.Name);
        TeamForm::BindDescription(window.m_DescriptionInput);
        TeamForm::BindRequiredLevel(window.m_RequiredLevelInput, window.m_ReduceBtn, window.m_AddBtn);
        GameEntry::Event().Subscribe<UpdateBadgeSelectEventArg>(*this, &EditTeamUI_UIView::OnUpdateBadgeSelect);
        window.m_CloseBtn.OnClick([this] { Close(); });
        window.m_SaveBtn.OnClick([this] { OnClickSave(); });
    }

private:
    // A reply that arrives after the window has gone must not close windows or show a tip.
    void OnDisable() override { saving.Cancel(); }

    void OnUpdateBadgeSelect() { TeamWidgets::ShowBadge(ui().m_EditTeamCom.m_BadgeLoader, GameEntry::Team().CreateTeamInfo.BadgeId); }

    void OnClickSave()
    {
        // A second click while a save is waiting does nothing.
        if(saving.Done())
            saving = Save();
    }

    Task<> Save()
    {
        TeamManager &team = GameEntry::Team();
        const TeamManager::Result saved = co_await team.ModifyTeam(team.CreateTeamInfo.Description, team.CreateTeamInfo.LevelLimit);
        LogOutcome("OnModify", saved);
        if(!saved)
        {
            TeamWidgets::TipFailure(saved.refusal);
            // The window stays open, so the player can change the input and save again.
            co_return;
        }
        // The club's info window goes too, as it was opened with the values from before the
        // change.
        GameEntry::UIManager().CloseUI(UISortingOrder::TeamInfoUI_UIView);
        Close();
    }

    Task<> saving;
};

static const Screen<EditTeamUI_UIView> screen(UISortingOrder::EditTeamUI_UIView);
