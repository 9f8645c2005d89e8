/*
 * Lists the club's members and gives its leader a menu to hand over the club or remove someone.
 * Load fetches the members and draws them; a click on a row stores that player in SelectPlayerId
 * and opens the menu. Its buttons go through Confirm, which asks the player first, and then Apply,
 * which sends the change and reloads the page on success.
 */
#include "ui/screens/team/MemberTab.h"
#include "engine/base/Log.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "net/LogOutcome.h"
#include "ui/GuiGameStage/UI_MemberItem.h"
#include "ui/screens/team/ConfirmData.h"
#include "ui/screens/team/TeamWidgets.h"

using namespace TeamWidgets;

MemberTab::MemberTab(GuiGameStage::UI_MemberCom &memberCom) : memberCom(memberCom)
{
    memberCom.m_DetailsBtn.OnClick([] { GameEntry::UIManager().OpenUI(UISortingOrder::TeamInfoUI_UIView, GameEntry::Team().MyTeamInfo); });
    memberCom.m_MemberList.RowClicked().Set([this](int index, gui::Component &row) { OnFocusInMemberItem(index, row); });
    // The menu is placed by the row's position at the click, so it would point at the wrong member
    // after scrolling.
    memberCom.m_MemberList.Scrolled().Set([&menu = memberCom.m_LeaderEditCom] { menu.SetVisible(false); });
    memberCom.TouchBegin().Set([this](gui::Touch &touch) { OnTouch(touch); });
    memberCom.m_LeaderEditCom.m_TransferBtn.OnClick([this] { Confirm("你确定要转让公会吗", &TeamManager::TransferTeam); });
    memberCom.m_LeaderEditCom.m_RemoveBtn.OnClick([this] { Confirm("你确定要踢掉该成员吗", &TeamManager::ExpelTeam); });
}

Task<> MemberTab::Load()
{
    Log::Info("InitMember");
    HideMenu();
    // Shows the head from what is known already; it is drawn again below with the server's answer.
    ShowHead();
    memberCom.m_net.Select("online");
    memberCom.m_MemberList.SetCount(0);
    const bool answered = co_await GameEntry::Team().GetMyTeamInfo(false, true);
    LogOutcome("GetMyTeamInfo", answered);
    if(!answered)
    {
        memberCom.m_net.Select("offline");
        co_return;
    }
    ShowHead();
    // OnFocusInMemberItem looks up the clicked index here, so this must hold the members in the
    // order of the rows.
    shown = GameEntry::Team().MyTeamInfo.MembersData;
    Log::Info("members count is {0}", shown.size());
    ShowRows<GuiGameStage::UI_MemberItem>(memberCom.m_MemberList, shown, ShowMember);
}

void MemberTab::ShowHead()
{
    const TeamInfo &team = GameEntry::Team().MyTeamInfo;
    ShowBadge(memberCom.m_BadgeIcon, team.BadgeId);
    memberCom.m_TeamNameText.SetWords(team.Name);
    memberCom.m_MemberText.SetText(MemberCount(int(team.MembersData.size())));
}

// ---- the leader's menu ----

// The menu opens below the row, or above it where the list has no room.
void MemberTab::OnFocusInMemberItem(int index, const gui::Object &row)
{
    auto &menu = memberCom.m_LeaderEditCom;
    const UserInfo &user = GameEntry::Team().User();
    SelectPlayerId = shown.at(std::size_t(index)).PlayerId;
    Log::Info("Click playerId is {0}", SelectPlayerId);
    // The menu is for the leader and for other members only. A click on a row while it is open
    // closes it rather than moving it.
    if(!user.TeamLeader || SelectPlayerId == user.PlayerId || menu.Visible())
        return HideMenu();

    const gui::List &list = memberCom.m_MemberList;
    const float middle = memberCom.FromStage(row.Center()).y;
    // With a list that ends at 900 and a menu 200 high, a row centred at 650 has room below, since
    // 850 fits, and the menu starts at 650. At 750 it would reach 950, so it goes above and starts
    // at 550.
    const bool below = middle + menu.Height() <= list.Y() + list.Height();
    menu.m_direction.Select(below ? "below" : "above");
    menu.SetY(below ? middle : middle - menu.Height());
    menu.SetVisible(true);
    memberCom.m_ShowMenu.Play();
}

// A touch beside the menu and the rows hides the menu.
void MemberTab::OnTouch(const gui::Touch &touch)
{
    // The touched object is often a child deep inside a row or the menu, so its parents are
    // searched as well. Touches on rows are left to the row's click handler.
    for(const gui::Object *object = touch.target; object; object = object->Parent())
        if(object == &memberCom.m_LeaderEditCom || memberCom.m_MemberList.IndexOf(*object) >= 0)
            return;
    HideMenu();
}

void MemberTab::Confirm(const std::string &question, Change change)
{
    HideMenu();
    // The player's id is captured now, as a later click may change SelectPlayerId. The tab is held
    // weakly because it may be gone when the answer comes.
    const auto confirmed = [tab = Weak<MemberTab>(this), change, playerId = SelectPlayerId] {
        if(tab)
            tab->changing = tab->Apply(change, playerId);
    };
    GameEntry::UIManager().OpenUI(UISortingOrder::TeamConfirmUI_UIView, ConfirmData{Localized(question), confirmed});
}

Task<> MemberTab::Apply(Change change, std::int64_t playerId)
{
    const TeamManager::Outcome outcome = (GameEntry::Team().*change)(playerId);
    const TeamManager::Result changed = co_await outcome;
    // The change is a pointer to a member function, compared here only to pick the name for the
    // log.
    LogOutcome(change == &TeamManager::TransferTeam ? "OnTransfer" : "OnRemove", changed);
    if(changed)
        InitMember();
    else
        TipFailure(changed.refusal);
}
