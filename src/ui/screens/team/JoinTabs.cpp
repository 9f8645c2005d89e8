/*
 * Runs three pages for a player looking for a club: recommended clubs, search by name, and
 * creation of a new one. The first two ask the server and draw its answer through the shared
 * ShowTeam, whose button opens the club's info window. The third collects its input in the team's
 * CreateTeamInfo draft, checks it in OnClickCreateTeam and sends it in Create. Each page has an
 * online and an offline state that follows the server's answer.
 */
#include "ui/screens/team/JoinTabs.h"
#include "data/player/DataManager.h"
#include "data/player/PlayerGameData.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/SharedNames.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "net/LogOutcome.h"
#include "net/protocol/Words.h"
#include "ui/GuiGameStage/UI_TeamItem.h"
#include "ui/screens/team/TeamForm.h"
#include "ui/screens/team/TeamWidgets.h"

using namespace TeamWidgets;
using GuiGameStage::UI_TeamItem;

// The input is bound with the larger limit, while OnClickCreateTeam accepts only 15. A name of 16
// to 20 can thus be typed and is then refused with a reason.
static constexpr std::size_t typedNameLimit = 20, nameLimit = 15;
static constexpr int fullPrice = 50, reducedPrice = 20; // coins

static void ShowTeam(UI_TeamItem &row, int index, const TeamInfo &team)
{
    ShowBadge(row.m_BadgeLoader, team.BadgeId);
    row.m_NameText.SetWords(team.Name);
    row.m_MembersNumberText.SetText(MemberCount(team.MembersNumber));
    // The club is captured by value, because a later answer may replace the list that it came
    // from.
    row.m_JoinBtn.OnClick([index, team] {
        Log::Info("click index is {0}", index);
        GameEntry::UIManager().OpenUI(UISortingOrder::TeamInfoUI_UIView, team);
    });
}

// ---- recommended clubs ----

void RecommendTab::InitRecommendTeam()
{
    // The three pictures are set together, so the first one being empty stands for all of them.
    if(recommendCom.m_Good1.Empty())
    {
        pictures.Show(recommendCom.m_Good1, "teddy");
        pictures.Show(recommendCom.m_Good2, "penguin");
        pictures.Show(recommendCom.m_Good3, "duck");
    }
    loading = Load();
}

Task<> RecommendTab::Load()
{
    Log::Info("InitRecommendTeamCom");
    recommendCom.m_net.Select("online");
    // Clears the earlier clubs while the new request is on its way.
    recommendCom.m_RecommendedTeamList.SetCount(0);
    const bool answered = co_await GameEntry::Team().RecommendTeam();
    LogOutcome("Recommend", answered);
    if(answered)
        ShowRows<UI_TeamItem>(recommendCom.m_RecommendedTeamList, GameEntry::Team().RecommendList, ShowTeam);
    else
        recommendCom.m_net.Select("offline");
}

// ---- search ----

SearchTab::SearchTab(GuiGameStage::UI_SearchCom &searchCom) : searchCom(searchCom)
{
    searchCom.m_SearchBtn.OnClick([this] { OnClickSearchTeam(); });
    searchCom.m_SearchInput.Submitted.Set([this] { OnClickSearchTeam(); });
}

void SearchTab::InitSearchLanguage() { searchCom.m_SearchInput.SetPrompt(Localized("搜索公会名字提示语")); }

void SearchTab::InitSearchTeam()
{
    Log::Info("InitSearchTeam");
    // A late answer to an earlier search would otherwise fill the list that is cleared here.
    searching.Cancel();
    searchCom.m_net.Select("online");
    searchCom.m_SearchTeamList.SetCount(0);
}

void SearchTab::OnClickSearchTeam()
{
    // Only a wholly empty input is stopped; a name made of spaces is searched for.
    if(searchCom.m_SearchInput.GetText().empty())
        return Log::Info("请输入关键字");
    searching = Search(searchCom.m_SearchInput.GetText());
}

// The name is taken by value so that it lives in the coroutine during the wait, whatever happens
// to the input.
Task<> SearchTab::Search(std::string name)
{
    TeamManager &team = GameEntry::Team();
    const bool answered = co_await team.SearchTeam(name);
    LogOutcome("OnSearch", answered);
    searchCom.m_net.Select(answered ? "online" : "offline");
    // The tip needs an answer without clubs. After a failed request the offline page speaks
    // instead, and the old rows are left as they are.
    searchCom.m_NoResultTipText.SetVisible(answered && team.SearchList.empty());
    if(answered)
        ShowRows<UI_TeamItem>(searchCom.m_SearchTeamList, team.SearchList, ShowTeam);
}

// ---- a new club ----

CreateTab::CreateTab(GuiGameStage::UI_CreateCom &createCom) : createCom(createCom)
{
    createCom.m_BrowseBtn.OnClick([] { GameEntry::UIManager().OpenUI(UISortingOrder::SelectBadgeUI_UIView); });
    createCom.m_CreateBtn.OnClick([this] { OnClickCreateTeam(); });
    GameEntry::Event().Subscribe<UpdateBadgeSelectEventArg>(*this, &CreateTab::OnUpdateBadgeSelect);
}

void CreateTab::InitCreateLanguage()
{
    createCom.m_TeamNameInput.SetPrompt(Localized("创建处输入公会名称提示语"));
    createCom.m_DescriptionInput.SetPrompt(Localized("创建处输入公会描述提示语"));
}

void CreateTab::InitCreateTeam()
{
    Log::Info("InitCreateTeam");
    TeamInfo &draft = GameEntry::Team().CreateTeamInfo;
    // Of the draft's fields only the level is reset here, before the inputs are bound to it.
    draft.LevelLimit = 0;
    TeamForm::BindText(createCom.m_TeamNameInput, draft.Name, typedNameLimit);
    TeamForm::BindDescription(createCom.m_DescriptionInput);
    TeamForm::BindRequiredLevel(createCom.m_RequiredLevelInput, createCom.m_ReduceBtn, createCom.m_AddBtn);
    OnUpdateBadgeSelect();
    createCom.m_net.Select("online");
    // Comes before Price, which reads the selected page: "reduced" gives 20 coins, "full" gives
    // 50.
    createCom.m_CreateBtn.m_type.Select("reduced");
    createCom.m_CreateBtn.m_cost.SetText(ToText(Price()));
}

// The button's page is the only record of which price applies, so the cost shown, the check of the
// coins and the price sent to the server agree.
int CreateTab::Price() const { return createCom.m_CreateBtn.m_type.PageName() == "full" ? fullPrice : reducedPrice; }

void CreateTab::OnUpdateBadgeSelect() { ShowBadge(createCom.m_BadgeLoader, GameEntry::Team().CreateTeamInfo.BadgeId); }

static void Refuse(const char *reason)
{
    Log::Warning(reason);
    Tip(reason);
}

// The first failed check decides the message. At the reduced price, a name of 15 with 20 coins
// passes, a name of 16 is refused for its length, and 19 coins are too few. Once all checks pass,
// a click during a running creation is ignored.
void CreateTab::OnClickCreateTeam()
{
    const std::string &name = GameEntry::Team().CreateTeamInfo.Name;
    if(Trimmed(name).empty())
        Refuse("公会名不能为空");
    else if(TeamForm::Length(name) > nameLimit)
        Refuse("公会名称长度不能超过15");
    else if(GameEntry::DataManager().PlayerGameData.GoldCnt < Price())
        Refuse(TextKey::NotEnoughCoins);
    else if(creating.Done())
        creating = Create();
}

// On success the page moves to the new club's chat by UpdateTeamUIEventArg.
Task<> CreateTab::Create()
{
    TeamManager &team = GameEntry::Team();
    const TeamInfo &draft = team.CreateTeamInfo;
    const TeamManager::Result created = co_await team.CreateTeam(draft.Name, draft.BadgeId, draft.Description, draft.LevelLimit, Price());
    LogOutcome("Create", created);
    if(created)
        co_return;
    // A failure without a refusal means that no usable answer came, which shows as offline. A
    // refusal by reason leaves the form in place and tells the player why.
    if(created.refusal == TeamManager::Refusal::None)
        createCom.m_net.Select("offline");
    else
        TipFailure(created.refusal);
}
