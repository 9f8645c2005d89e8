/*
 * Shows the club treasure with its bar, boxes and ranking, and lets the player claim boxes.
 * InitTeamShopping copies the shared treasureInfo and draws from that copy; Update redraws when
 * the shared reward status differs from it. A click on a box leads through OnClickBox to Claim,
 * which asks the server. Paid boxes arrive in the shared unshownBoxes, where Update finds them and
 * starts OpenRewardBox, whoever made the claim.
 */
#include "activities/team_shopping/ServerActivityTeamShopping.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "frame/GameUtils.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiActivityTeamShopping/UI_TeamShoppingListTipItem.h"
#include "ui/GuiActivityTeamShopping/UI_TeamShoppingUI.h"
#include "ui/screens/activities/team_shopping/TeamShoppingBoxes.h"
#include "ui/screens/common/TimeLeft.h"
#include "ui/screens/home/RewardBubble.h"
#include "ui/screens/team/TeamWidgets.h"

using namespace GuiActivityTeamShopping;

// The club's total with its three boxes, and what each member has contributed.
class TeamShoppingUI_UIView final : public ScreenOf<UI_TeamShoppingUI>
{
public:
    void OnOpen();

private:
    UI_TeamShoppingCom &Window() const { return ui().m_TeamShoppingCom; }
    UI_TeamShoppingBox &Box(int index) const;
    void OnEnable() override { InitTeamShopping(); }
    void Update() override;
    void UpdateBySecond() override { Window().m_TimeText.SetTitle(TimeLeft(TeamShopping().EndTime())); }

    void InitTeamShopping();
    void InitTeamShoppingPB();
    void InitTreasureInfoList();
    void OnClickPicture(int index);
    void OnClickBox(int index);
    Task<> Claim(int index);
    Task<> OpenRewardBox();

    TreasureInfo treasureInfo; // as shown
};

static const Screen<TeamShoppingUI_UIView> screen(UISortingOrder::TeamShoppingUI_UIView);

static constexpr int boxes = ServerActivityTeamShopping::boxes;

void TeamShoppingUI_UIView::OnOpen()
{
    Window().m_Btn_Close.OnClick([this] { Close(); });
    Window().m_Btn_QuestionMark.OnClick([] { GameEntry::UIManager().OpenUI(UISortingOrder::TeamShoppingTipUI_View); });
}

// Any index other than 0 and 1 gives the third box, so callers must keep to 0 to 2.
UI_TeamShoppingBox &TeamShoppingUI_UIView::Box(int index) const
{
    auto &bar = Window().m_PB_TeamShopping;
    return index == 0 ? bar.m_T1 : index == 1 ? bar.m_T2 : bar.m_T3;
}

// The answer to a claim may come long after the wait overlay has given up.
void TeamShoppingUI_UIView::Update()
{
    // Paid boxes come before a redraw. ShowPaidTeamShoppingBoxes takes the list over as it starts,
    // so later calls of Update find it empty and do not show the same boxes twice.
    if(!TeamShopping().unshownBoxes.empty())
        Run(OpenRewardBox());
    else if(treasureInfo.RewardStatus != TeamShopping().treasureInfo.RewardStatus)
        InitTeamShopping();
}

void TeamShoppingUI_UIView::InitTeamShopping()
{
    Log::Debug("Init TeamShopping");
    // The copy is taken before anything is drawn, because the bar, the ranking and the later click
    // handlers all read it. It also resets the comparison in Update.
    treasureInfo = TeamShopping().treasureInfo;
    const TeamInfo &team = GameEntry::Team().MyTeamInfo;
    Window().m_TeamNameText.SetWords(team.Name);
    TeamWidgets::ShowBadge(Window().m_TeamLoader, team.BadgeId);
    UpdateBySecond();
    InitTeamShoppingPB();
    InitTreasureInfoList();
}

// ---- the bar and its boxes ----

void TeamShoppingUI_UIView::InitTeamShoppingPB()
{
    auto &bar = Window().m_PB_TeamShopping;
    const std::vector<int> &stages = treasureInfo.Stages;
    // Each of the three lists is indexed up to the last box, rewards by OnClickPicture. With a
    // shorter list the bar is hidden, and only the club's level is written, without a target.
    const bool isComplete = stages.size() >= boxes && treasureInfo.RewardStatus.size() >= boxes && treasureInfo.rewards.size() >= boxes;
    bar.SetVisible(isComplete);
    Window().m_Text_VoucherCnt.SetText(isComplete ? Format("{0}/{1}", treasureInfo.Level, stages[2]) : ToText(treasureInfo.Level));
    if(!isComplete)
        return;

    for(int index = 0; index < boxes; ++index)
    {
        UI_TeamShoppingBox &box = Box(index);
        const bool opened = treasureInfo.RewardStatus[std::size_t(index)] == RewardStatus::Opened;
        box.m_Text_TargetCnt.SetText(ToText(stages[std::size_t(index)]));
        // Opened is tested first, so a claimed box does not turn ready again although the level
        // still reaches its stage. For a stage of 50, level 49 gives ahead and level 50 gives
        // ready.
        box.m_OpenState.Select(opened ? "claimed" : treasureInfo.Level >= stages[std::size_t(index)] ? "ready" : "ahead");
        box.m_Loader_Box.OnClick([this, index] { OnClickPicture(index); });
        box.m_Btn_OpenBox.OnClick([this, index] { OnClickBox(index); });
    }
    // The boxes stand at equal distances, whatever their stages.
    const std::vector<float> totals = {0, float(stages[0]), float(stages[1]), float(stages[2])};
    bar.SetMaximum(float(stages[2]));
    bar.SetValue(bar.Maximum() * GameUtils::Remap(totals, {0, 1, 2, 3}, float(treasureInfo.Level)));
    bar.SetEnabled(TeamShopping().GetRewardState() != RewardState::LoseQualification);
}

void TeamShoppingUI_UIView::OnClickPicture(int index)
{
    // The picture of a ready box claims it just as its button does; in other states it shows what
    // the box holds. The state is read back from the page chosen in InitTeamShoppingPB, so the
    // page name must be the same in both places.
    if(Box(index).m_OpenState.PageName() == "ready")
        OnClickBox(index);
    else
        ShowRewardBubble(ui(), Box(index).m_Loader_Box, int(treasureInfo.rewards[std::size_t(index)]));
}

void TeamShoppingUI_UIView::OnClickBox(int index)
{
    // The tips count boxes from 1, so index 0 uses the tip that ends in 1. A player who still has
    // to contribute gets this tip, and no request is sent.
    if(TeamShopping().GetRewardState() == RewardState::NeedContribute)
        TeamWidgets::Tip(Format("需要贡献{0}", index + 1));
    else if(!TeamShopping().IsUIPopingReward())
        Run(Claim(index));
}

Task<> TeamShoppingUI_UIView::Claim(int index)
{
    // The lock lives in the coroutine until it ends, so it also covers the wait for the server,
    // when a second click could send the same claim again.
    const InputLock lock(*this);
    const std::vector<int> indexes = {index};
    co_await ClaimTeamShoppingBoxes(indexes);
    // Acts on the answer at once: paid boxes are opened, or a changed status is redrawn. If the
    // claim changed neither, this does nothing.
    Update();
}

// The window steps aside, so that the rewards can be seen flying to their counters.
Task<> TeamShoppingUI_UIView::OpenRewardBox()
{
    constexpr UISortingOrder self = UISortingOrder::TeamShoppingUI_UIView;
    // The flag stays up for the whole time that the window is hidden but due to return, and it is
    // lowered only after ShowUI. Whoever waits for the flag therefore does not take the hidden
    // window for a closed one.
    TeamShopping().isUIPoping = true;
    GameEntry::UIManager().HideUI(self);
    co_await ShowPaidTeamShoppingBoxes();
    GameEntry::UIManager().ShowUI(self);
    TeamShopping().isUIPoping = false;
}

// ---- the ranking ----

// Entries of the ranking that are headings instead of indexes of members.
static constexpr int noContribution = -1, otherClub = -2;

// Lists the rows of the ranking: an entry of 0 or more is an index into members, a negative one a
// heading. Each heading is added once, before the first member it fits, so levels 5, 0, 0 within
// one club give 0, -1, 1, 2. Nothing is sorted here; a heading fits the rows below it only if
// members arrive grouped that way.
static std::vector<int> InitListIndexInfo(const std::vector<MemberInfo> &members, std::int64_t club)
{
    std::vector<int> entries;
    bool idleSeen = false, strangerSeen = false;
    for(int index = 0; index < std::ssize(members); ++index)
    {
        const MemberInfo &member = members[std::size_t(index)];
        // The exchange runs only when the level test holds, so the flag is not used up by a member
        // who has contributed.
        if(member.Level <= 0 && !std::exchange(idleSeen, true))
            entries.push_back(noContribution);
        // A ClubId of 0 does not count as another club. A member who is the first of both kinds
        // gets both headings, this one second.
        if(member.ClubId != 0 && member.ClubId != club && !std::exchange(strangerSeen, true))
            entries.push_back(otherClub);
        entries.push_back(index);
    }
    return entries;
}

static void ShowMember(UI_TeamShoppingListItem &row, std::int64_t rank, const std::string &name, std::int64_t points, bool own)
{
    row.m_Type.Select(own ? "own" : "other");
    // Medals need points as well as a place: rank 2 with points selects page 2, while rank 2
    // without points and rank 4 select page 0.
    row.m_Medal.Select(rank <= 3 && points > 0 ? int(rank) : 0);
    row.m_RankText.SetText(ToText(rank));
    row.m_PlayerNameText.SetWords(name);
    row.m_ScoreText.SetText(ToText(points));
}

void TeamShoppingUI_UIView::InitTreasureInfoList()
{
    const UserInfo &user = GameEntry::Team().User();
    ShowMember(Window().m_Com_SelfItem, treasureInfo.PlayerRank, user.PlayerName, treasureInfo.PlayerLevel, true);

    const std::vector<int> entries = InitListIndexInfo(treasureInfo.members, user.TeamId);
    gui::List &list = Window().m_List_TeamRank;
    // The list is emptied before its callbacks are replaced, so that no rows are left over from
    // the old data while the kinds and the renderer are being changed.
    list.SetCount(0);
    // The callbacks hold copies, because entries is a local variable and treasureInfo is
    // overwritten at the next refresh.
    list.SetKinds([entries](int index) {
        return std::string(entries[std::size_t(index)] < 0 ? UI_TeamShoppingListTipItem::URL : UI_TeamShoppingListItem::URL);
    });
    list.SetRenderer([entries, members = treasureInfo.members, self = user.PlayerId](int index, gui::Component &row) {
        const int entry = entries[std::size_t(index)];
        // The sign test matches the one that chose the row's kind above, which is what makes the
        // two casts valid. Change them together.
        if(entry < 0)
            return static_cast<UI_TeamShoppingListTipItem &>(row).m_type.Select(entry == otherClub ? "stranger" : "idle");
        const MemberInfo &member = members[std::size_t(entry)];
        // The rank comes from the member's index and not from the row's, so headings are not
        // counted: with entries 0, -1, 1 the third row shows rank 2.
        ShowMember(static_cast<UI_TeamShoppingListItem &>(row), entry + 1, member.Name, member.Level, member.PlayerId == self);
    });
    list.SetCount(int(entries.size()));
}
