#pragma once
#include "team/TeamManager.h"
#include "ui/GuiGameStage/UI_RankUI.h"
#include "ui/screens/home/MenuPage.h"

// The rank page of the home screen: the current season, the player's country, all players, past seasons, and the clubs. Every tap on a tab
// fetches its ranking anew. It lives while the home screen shows.
class RankPage final : public MenuPage
{
public:
    explicit RankPage(GuiGameStage::UI_RankUI &rankUI);
    void InitRankUI(); // the page has become the current one
    void InitRankLanguage();

    static std::string ConvertTimeToSeasonsTitle(const SeasonInfo &season); // "S3.Mar - May 2025"

private:
    void OnEnter() override { InitRankUI(); }
    void OnLeave() override {}
    void OnLanguage() override { InitRankLanguage(); }

    enum PlayerRankType
    {
        Season = 1,
        Local,
        All,
        HallOfFame
    };

    void OnClickPlayer();
    void Select(PlayerRankType type);
    Task<> Load(const char *start, const char *end, gui::List &list, TeamManager::Outcome request, void (RankPage::*build)());

    void InitSeasonList();
    void InitLocalList();
    void InitPlayerList();
    void InitSeasonsList();
    void InitTeamList();
    void InitSeasonText(const SeasonInfo &season);
    void ShowOwnRow(std::int64_t rank, std::int64_t score);
    void OnUpdatePlayerName();
    void BindSeasonTip();

    GuiGameStage::UI_RankUI &rankUI;
    Task<> loading;
};
