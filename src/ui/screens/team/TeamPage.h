#pragma once
#include "ui/GuiGameStage/UI_TeamUI.h"
#include "ui/screens/home/MenuPage.h"
#include "ui/screens/team/ChatTab.h"
#include "ui/screens/team/JoinTabs.h"
#include "ui/screens/team/MemberTab.h"

// The club page of the home screen. It is locked below the club level; otherwise it shows one of three tabs, which depend on whether
// the player is in a club. It lives while the home screen shows, and sends requests only while it is the current page.
class TeamPage final : public MenuPage
{
public:
    explicit TeamPage(GuiGameStage::UI_TeamUI &teamUI);
    void InitTeamUI(); // the page has become the current one
    void OnLeave() override;
    void InitTeamLanguage();

private:
    void OnEnter() override { InitTeamUI(); }
    void OnLanguage() override { InitTeamLanguage(); }
    void InitSelect();
    void OnSelectTab();
    void InitUnlockTeam();

    GuiGameStage::UI_TeamUI &teamUI;
    GoodPictures pictures;
    RecommendTab recommend;
    CreateTab create;
    SearchTab search;
    ChatTab chat;
    MemberTab members;
    bool isCurrent = false;
};
