/*
 * Chooses what the club page shows from the player's level and membership, then starts the tab
 * that is selected. InitSelect works out the state and runs on creation, on entering and on each
 * club event; OnSelectTab starts the content, and InitSelect calls it only while the page is
 * current. Leaving the page clears the chat and holds back further loading.
 */
#include "ui/screens/team/TeamPage.h"
#include "data/config/GameConfig.h"
#include "data/player/DataManager.h"
#include "data/player/LevelData.h"
#include "engine/base/Log.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "team/TeamManager.h"

static const RegisterMenuPage<TeamPage, GuiGameStage::UI_TeamUI> page(MainMenu_UIView::Club);

namespace
{
// The values are page numbers of the m_team controller, so their order must match the layout.
enum State
{
    Locked,
    NoClub,
    InClub
};
}

// `recommend` is given `pictures`, which the class declares before it and which is therefore built
// first.
TeamPage::TeamPage(GuiGameStage::UI_TeamUI &teamUI)
    : teamUI(teamUI), recommend(teamUI.m_RecommendCom, pictures), create(teamUI.m_CreateCom), search(teamUI.m_SearchCom),
      chat(teamUI.m_ChatCom), members(teamUI.m_MemberCom)
{
    for(gui::Object *tab : {&teamUI.m_TeamsBtn, &teamUI.m_CreateBtn, &teamUI.m_ChatBtn, &teamUI.m_MyTeamBtn, &teamUI.m_SearchBtn})
        tab->OnClick([this] { OnSelectTab(); });
    GameEntry::Event().Subscribe<UpdateTeamUIEventArg>(*this, &TeamPage::InitSelect);
    InitSelect(); // the page can be seen while it is swiped in
}

void TeamPage::InitTeamUI()
{
    // Must be set before InitSelect, which would otherwise choose the tab without loading it.
    isCurrent = true;
    InitSelect();
    Log::Info("team index {0}", teamUI.m_team.Page());
}

void TeamPage::OnLeave()
{
    isCurrent = false;
    chat.ClearChat();
}

void TeamPage::InitTeamLanguage()
{
    create.InitCreateLanguage();
    search.InitSearchLanguage();
    chat.InitChatLanguage();
}

void TeamPage::InitSelect()
{
    if(GameEntry::DataManager().LevelData.levelIndex < GameConfig::TeamOpenLevel)
        teamUI.m_team.Select(Locked);
    else
        teamUI.m_team.Select(GameEntry::Team().User().TeamId != 0 ? InClub : NoClub);
    // Goes back to the first tab, since the tabs with and without a club differ. A club event
    // therefore also moves the player there.
    teamUI.m_content.Select(teamUI.m_team.Page() == Locked ? "none" : "first");
    if(isCurrent)
        OnSelectTab();
}

void TeamPage::OnSelectTab()
{
    // Cleared on each switch, even to the chat itself, which InitChat then fills again.
    chat.ClearChat();
    const bool inClub = teamUI.m_team.Page() == InClub;
    if(teamUI.m_team.Page() == Locked)
        InitUnlockTeam();
    else if(teamUI.m_content.PageName() == "first")
        inClub ? chat.InitChat() : recommend.InitRecommendTeam();
    else if(teamUI.m_content.PageName() == "second")
        inClub ? members.InitMember() : create.InitCreateTeam();
    else
        search.InitSearchTeam();
}

// The goods behind the sign are only drawn when the page is opened.
void TeamPage::InitUnlockTeam()
{
    // The first picture stands for all three: once it is there, later visits draw nothing.
    if(!teamUI.m_Good1.Empty())
        return;
    pictures.Show(teamUI.m_Good1, "teddy");
    pictures.Show(teamUI.m_Good2, "penguin");
    pictures.Show(teamUI.m_Good3, "duck");
}
