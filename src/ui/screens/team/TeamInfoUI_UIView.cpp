/*
 * Shows one club, first with the data its opener passed in and then with the server's detailed
 * reply. The player's relation to the club selects the layout page, and with it the visitor,
 * member or leader view. Joining and leaving both run through CloseOnSuccess and share one task,
 * so they cannot overlap. A club event closes the window when the player's membership no longer
 * matches what it shows.
 */
#include "engine/base/Text.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "net/LogOutcome.h"
#include "ui/GuiGameStage/UI_MemberItem.h"
#include "ui/GuiGameStage/UI_TeamInfoUI.h"
#include "ui/screens/team/ConfirmData.h"
#include "ui/screens/team/TeamWidgets.h"

using namespace TeamWidgets;

// One club in detail, fetched anew with every opening. A visitor joins it, a member leaves it, its leader edits it.
class TeamInfoUI_UIView final : public ScreenOf<GuiGameStage::UI_TeamInfoUI>
{
public:
    void OnOpen(const TeamInfo &team);

private:
    // Both coroutines go on to use this window after their reply, so they are cancelled when it is
    // disabled.
    void OnDisable() override
    {
        loading.Cancel();
        changing.Cancel();
    }
    void InitSelect();
    void OnTeamChanged();
    Task<> GetTeamDetailInfo();
    void InitData(const TeamInfo &detailInfo);
    void JoinTeam();
    void LeaveTeam();
    Task<> CloseOnSuccess(const char *step, TeamManager::Outcome outcome);

    std::int64_t teamId = 0;
    Task<> loading, changing;
};

static const Screen<TeamInfoUI_UIView> screen(UISortingOrder::TeamInfoUI_UIView);

void TeamInfoUI_UIView::OnOpen(const TeamInfo &team)
{
    // Set first, because InitSelect and the detail request below both read it.
    teamId = team.TeamId;
    auto &window = ui().m_TeamInfoCom;
    window.m_CloseBtn.OnClick([this] { Close(); });
    window.m_JoinBtn.OnClick([this] { JoinTeam(); });
    window.m_LeaveBtn.OnClick([this] { LeaveTeam(); });
    window.m_EditBtn.OnClick([] { GameEntry::UIManager().OpenUI(UISortingOrder::EditTeamUI_UIView); });
    InitSelect();
    InitData(team); // what the opener knows, until the reply comes
    loading = GetTeamDetailInfo();
    GameEntry::Event().Subscribe<UpdateTeamUIEventArg>(*this, &TeamInfoUI_UIView::OnTeamChanged);
}

void TeamInfoUI_UIView::InitSelect()
{
    const UserInfo &user = GameEntry::Team().User();
    // The test for 0 comes first so that a player without a club counts as a visitor even if
    // teamId is 0 too.
    const bool visitor = user.TeamId == 0 || user.TeamId != teamId;
    ui().m_TeamInfoCom.m_team.Select(visitor ? "visitor" : user.TeamLeader ? "leader" : "member");
}

// The chat may tell of a join or a leave whose reply never came.
void TeamInfoUI_UIView::OnTeamChanged()
{
    // The page name still tells how things stood when the window opened, while User() is already
    // up to date. After a leave, "member" meets a different TeamId and the window closes; a change
    // that leaves membership alone keeps it open.
    const bool wasMember = ui().m_TeamInfoCom.m_team.PageName() != "visitor";
    if(wasMember != (GameEntry::Team().User().TeamId == teamId))
        Close();
}

Task<> TeamInfoUI_UIView::GetTeamDetailInfo()
{
    const TeamManager::Detail detailInfo = co_await GameEntry::Team().GetDetailTeamInfo(teamId);
    LogOutcome("OnGetDetailInfo", detailInfo);
    // After a failure the opener's data stays on screen, and a tip gives the reason.
    if(detailInfo)
        InitData(detailInfo.team);
    else
        TipFailure(detailInfo.refusal);
}

void TeamInfoUI_UIView::InitData(const TeamInfo &detailInfo)
{
    auto &window = ui().m_TeamInfoCom;
    ShowBadge(window.m_TeamBadgeLoader, detailInfo.BadgeId);
    window.m_TeamNameText.SetWords(detailInfo.Name);
    window.m_TeamDescriptionText.SetWords(detailInfo.Description);
    window.m_MembersText.SetText(MemberCount(detailInfo.MembersNumber));
    window.m_TeamScoreText.SetText(ToText(detailInfo.Score));
    window.m_WeeklyHelpsText.SetText(ToText(detailInfo.HelpCount));
    window.m_RequiredLevelText.SetText(ToText(detailInfo.LevelLimit));

    std::vector<MemberInfo> members = detailInfo.MembersData;
    // Shows no more members than the club's own count, and the minimum keeps resize from adding
    // blank ones: 12 entries with a count of 10 give 10 rows, 5 entries give 5.
    members.resize(std::min(members.size(), std::size_t(detailInfo.MembersNumber)));
    const float width = window.m_MemberList.Width();
    ShowRows<GuiGameStage::UI_MemberItem>(window.m_MemberList, members, [width](auto &row, int index, const MemberInfo &member) {
        row.SetWidth(width);
        ShowMember(row, index, member);
    });
}

void TeamInfoUI_UIView::JoinTeam()
{
    // A second tap while a join or leave is still running is ignored.
    if(changing.Done())
        changing = CloseOnSuccess("OnJoin", GameEntry::Team().JoinTeam(teamId));
}

void TeamInfoUI_UIView::LeaveTeam()
{
    // The answer comes from another window, by which time this one may be gone; the weak reference
    // then makes "yes" do nothing. Done() is checked at the answer, not at the question, since a
    // request may have started in between.
    const auto confirmed = [window = Weak<TeamInfoUI_UIView>(this)] {
        if(window && window->changing.Done())
            window->changing = window->CloseOnSuccess("OnLeave", GameEntry::Team().LeaveTeam());
    };
    GameEntry::UIManager().OpenUI(UISortingOrder::TeamConfirmUI_UIView, ConfirmData{GetLang("你确定要离开公会吗"), confirmed});
}

// Closes the window only after the server has agreed. Otherwise it stays open, so the player can
// read the tip and try again.
Task<> TeamInfoUI_UIView::CloseOnSuccess(const char *step, TeamManager::Outcome outcome)
{
    const TeamManager::Result changed = co_await outcome;
    LogOutcome(step, changed);
    if(changed)
        Close();
    else
        TipFailure(changed.refusal);
}
