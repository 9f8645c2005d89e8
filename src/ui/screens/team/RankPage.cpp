/*
 * Fills the rankings of the home screen, one tab at a time. A tap picks a tab and starts Load,
 * which clears that tab's list, waits for the request and, after an answer, calls the build method
 * it was given. The build methods take no data from Load: they read what TeamManager holds once
 * the request has been answered. The row renderers build on each other, with ShowRank doing what
 * player and club rows share. The row for the player's own place is a single component that the
 * tabs share, so Load hides it and the build methods that need it show it again.
 */
#include "ui/screens/team/RankPage.h"
#include "data/player/DataManager.h"
#include "data/player/LevelData.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/LanguageDataComponent.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/TimeComponent.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "net/LogOutcome.h"
#include "ui/GuiGameStage/UI_SeasonItem.h"
#include "ui/screens/team/TeamWidgets.h"

using namespace TeamWidgets;
using GuiGameStage::UI_RankItem;
using GuiGameStage::UI_SeasonItem;

// This static object registers the page under the Ranks entry during static initialization, before
// any function of the page runs.
static const RegisterMenuPage<RankPage, GuiGameStage::UI_RankUI> page(MainMenu_UIView::Ranks);

static TeamManager &Team() { return GameEntry::Team(); }

// Binds the handlers that last as long as the page. No request is sent here; the first one comes
// from InitRankUI or a tap.
RankPage::RankPage(GuiGameStage::UI_RankUI &rankUI) : rankUI(rankUI)
{
    rankUI.m_PlayerBtn.OnClick([this] { OnClickPlayer(); });
    rankUI.m_TeamBtn.OnClick([this] {
        // The constructor's parameter hides the member of the same name and is not captured, so
        // the member has to be reached through this. TeamRank() is called at the tap, not when the
        // handler is bound.
        loading = Load("Init Team Rank", "Get Team Rank Info ", this->rankUI.m_TeamRankList, Team().TeamRank(), &RankPage::InitTeamList);
    });
    auto &selector = rankUI.m_Com_SelectBtns;
    selector.m_LeftBtn.OnClick([this] { Select(Season); });
    selector.m_MidBtn.OnClick([this] { Select(Local); });
    selector.m_Mid2Btn.OnClick([this] { Select(All); });
    selector.m_RightBtn.OnClick([this] { Select(HallOfFame); });
    BindSeasonTip();
    GameEntry::Event().Subscribe<UpdatePlayerNameEventArg>(*this, &RankPage::OnUpdatePlayerName);
    // Own row and season head have nothing to show before a reply, so they stay hidden until
    // ShowOwnRow and InitSeasonList turn them on.
    rankUI.m_SelfRankItem.SetVisible(false);
    rankUI.m_SeasonHead.SetVisible(false);
}

void RankPage::InitRankUI()
{
    // Loads the current player tab again on entering. While the clubs are showing, OnClickPlayer
    // does nothing, so their list stays as it was.
    OnClickPlayer();
    PlayerSettingComponent &settings = GameEntry::PlayerSettingComponent();
    if(settings.ReadSetting(PlayerSettingEnum::RenameTipPrompted))
        return;
    // Saved before the window opens, so the next time the page is entered the check above returns
    // early and the tip does not come twice.
    settings.SaveSetting(PlayerSettingEnum::RenameTipPrompted, true);
    GameEntry::UIManager().OpenUI(UISortingOrder::RenameTipUI_UIView);
}

void RankPage::InitRankLanguage()
{
    // The titles of past seasons and the season texts are put together in code from localized
    // formats, month names and dates, so they must be built again after a change of language.
    rankUI.m_SeasonsRankList.Refresh();
    InitSeasonText(Team().SeasonInfo);
}

// ---- loading ----

void RankPage::OnClickPlayer()
{
    // Page 0 of the controller is no PlayerRankType, so it is raised to Season: max(1, 0) gives 1,
    // while page 3 stays All. A tab chosen earlier is therefore kept.
    if(rankUI.m_RankType.PageName() == "players")
        Select(PlayerRankType(std::max<int>(Season, rankUI.m_PlayerRankType.Page())));
}

// The enum values double as page numbers of both controllers, so the order of PlayerRankType must
// match the pages in the layout.
void RankPage::Select(PlayerRankType type)
{
    // Selected before the request starts, because ShowOwnRow later reads this page to tell whether
    // it shows a season score.
    rankUI.m_PlayerRankType.Select(type);
    rankUI.m_Com_SelectBtns.m_Selected.Select(type);
    if(type == Season)
        loading = Load("Init SeasonRank", "Get Season Rank Info ", rankUI.m_SeasonRankList, Team().SeasonRank(), &RankPage::InitSeasonList);
    else if(type == Local)
        loading = Load("Init Local Rank", "OnGetLocalRankInfo", rankUI.m_LocalRankList, Team().LocalRank(), &RankPage::InitLocalList);
    else if(type == All)
        loading = Load("Init Player Rank", "OnGetPlayerRankInfo", rankUI.m_PlayerRankList, Team().PlayerRank(), &RankPage::InitPlayerList);
    else
        loading =
            Load("Init SeasonsRank", "Get Seasons Rank Info ", rankUI.m_SeasonsRankList, Team().SeasonsRank(), &RankPage::InitSeasonsList);
}

// The coroutine outlives the call, so the request is taken by value and kept in its frame, while
// `start` and `end` must be string literals or live as long. `list` belongs to the page's own
// layout.
Task<> RankPage::Load(const char *start, const char *end, gui::List &list, TeamManager::Outcome request, void (RankPage::*build)())
{
    Log::Info(start);
    // Clears the previous ranking, so no old rows stand there during the wait or after a failure.
    list.SetCount(0);
    rankUI.m_SelfRankItem.SetVisible(false);
    const bool answered = co_await request;
    LogOutcome(end, answered);
    rankUI.m_net.Select(answered ? "online" : "offline");
    // Without an answer the list stays empty and the own row hidden; the "offline" page is what
    // the player sees.
    if(answered)
        (this->*build)();
}

// ---- players and clubs ----

static void ShowClubOf(UI_RankItem &row, const std::string &teamName, int badgeId)
{
    // An empty club name stands for a player without a club and picks the layout page without one.
    row.m_team.Select(teamName.empty() ? "player" : "member");
    row.m_TeamNameText.SetWords(teamName);
    ShowBadge(row.m_TeamLoader, badgeId);
}

// `own` is decided by the caller, because info.Id is compared with a player id in one ranking and
// with a club id in the other. m_team is left to the caller for the same reason.
static void ShowRank(UI_RankItem &row, int index, const RankInfo &info, bool own)
{
    ShowPlace(row.m_RankLoader, row.m_RankText, index, "排名{0}");
    ShowRowGround(row.m_BG, own);
    row.m_own.Select(own ? "yes" : "no");
    row.m_PlayerNameText.SetWords(info.PlayerName);
    row.m_ScoreText.SetText(ToText(info.Score));
}

static void PlayerListItemRenderer(UI_RankItem &row, int index, const RankInfo &player)
{
    // Taking the own name from User() is also what lets OnUpdatePlayerName get by with a refresh
    // of the lists instead of a new request.
    ShowRank(row, index, player, player.Id == Team().User().PlayerId);
    if(player.Id == Team().User().PlayerId) // it may have changed since the reply
        row.m_PlayerNameText.SetWords(Team().User().PlayerName);
    ShowClubOf(row, player.TeamName, player.BadgeId);
}

// Counts the levels won in this season.
static void SeasonListItemRenderer(UI_RankItem &row, int index, const RankInfo &player)
{
    PlayerListItemRenderer(row, index, player);
    row.m_season.Select("yes");
}

static void TeamListItemRenderer(UI_RankItem &row, int index, const RankInfo &club)
{
    ShowRank(row, index, club, club.Id == Team().User().TeamId);
    row.m_team.Select("club");
    ShowBadge(row.m_ClubLoader, club.BadgeId);
}

void RankPage::InitLocalList()
{
    ShowRows<UI_RankItem>(rankUI.m_LocalRankList, Team().LocalRankInfo.RankInfoList, PlayerListItemRenderer);
    // The place comes from the reply, but the score is the level held on this device, so it can be
    // ahead of the player's row in the list.
    ShowOwnRow(Team().LocalRankInfo.PlayerRank, GameEntry::DataManager().LevelData.levelIndex);
}

void RankPage::InitPlayerList()
{
    ShowRows<UI_RankItem>(rankUI.m_PlayerRankList, Team().PlayerRankInfo.RankInfoList, PlayerListItemRenderer);
    ShowOwnRow(Team().PlayerRankInfo.PlayerRank, GameEntry::DataManager().LevelData.levelIndex);
}

// Has no own row: the one hidden by Load stays hidden, and the player's club is marked inside the
// list.
void RankPage::InitTeamList() { ShowRows<UI_RankItem>(rankUI.m_TeamRankList, Team().TeamRankInfoList, TeamListItemRenderer); }

void RankPage::ShowOwnRow(std::int64_t rank, std::int64_t score)
{
    UI_RankItem &row = rankUI.m_SelfRankItem;
    row.SetVisible(true);
    row.m_RankLoader.SetVisible(false);
    row.m_RankText.SetVisible(true);
    // A rank of 0 or less means the player has no place in the ranking: 57 shows "57", 0 shows
    // "1000+". The place is always text here, even for the first three.
    row.m_RankText.SetText(rank > 0 ? ToText(rank) : "1000+");
    row.m_season.Select(rankUI.m_PlayerRankType.Page() == Season ? "yes" : "no");
    row.m_ScoreText.SetText(ToText(score));
    ShowRowGround(row.m_BG, true);
    row.m_own.Select("yes");
    ShowClubOf(row, Team().MyTeamInfo.Name, Team().MyTeamInfo.BadgeId);
    row.m_PlayerNameText.SetWords(Team().User().PlayerName);
}

// Renames the player without asking the server. The club list and the hall of fame are left alone,
// since their renderers show names just as the reply gave them.
void RankPage::OnUpdatePlayerName()
{
    rankUI.m_SelfRankItem.m_PlayerNameText.SetWords(Team().User().PlayerName);
    for(gui::List *list : {&rankUI.m_SeasonRankList, &rankUI.m_LocalRankList, &rankUI.m_PlayerRankList})
        list->Refresh();
}

// ---- the current season ----

void RankPage::InitSeasonList()
{
    const SeasonInfo &season = Team().SeasonInfo;
    // A SeasonID of 0 means there is no season to show, so the page turns to "offline" although
    // the request was answered.
    if(season.SeasonID == 0)
        return rankUI.m_net.Select("offline");
    rankUI.m_SeasonHead.SetVisible(true);
    InitSeasonText(season);
    // Uses the levels won in the season, where the local and the overall ranking use the player's
    // level.
    ShowOwnRow(season.PlayerSeasonRank, season.SeasonLevel);
    ShowRows<UI_RankItem>(rankUI.m_SeasonRankList, season.SeasonRankInfoList, SeasonListItemRenderer);
}

// A local date as the player's language writes it in digits.
static std::string ShortDate(std::int64_t time)
{
    const DateTime date = TimeComponent::GetDateTime(time);
    // Adds a leading zero below ten: 7 becomes "07", 12 stays "12".
    const auto padded = [](int number) { return (number < 10 ? "0" : "") + ToText(number); };
    // For 5 March 2025 the cases give, from top to bottom, 3/5/2025, 2025/03/05, 2025/3/5, "2025.
    // 3. 5.", 05.03.2025 and, for the remaining languages, 05/03/2025.
    switch(GameEntry::LanguageData().CurLanguage())
    {
    case Language::English:
        return Format("{0}/{1}/{2}", date.month, date.day, date.year);
    case Language::Japanese:
        return Format("{0}/{1}/{2}", date.year, padded(date.month), padded(date.day));
    case Language::TraditionalChinese:
        return Format("{0}/{1}/{2}", date.year, date.month, date.day);
    case Language::Korean:
        return Format("{0}. {1}. {2}.", date.year, date.month, date.day);
    case Language::German:
    case Language::Russian:
        return Format("{0}.{1}.{2}", padded(date.day), padded(date.month), date.year);
    default:
        return Format("{0}/{1}/{2}", padded(date.day), padded(date.month), date.year);
    }
}

void RankPage::InitSeasonText(const SeasonInfo &season)
{
    // Whole days are shown from one day upwards and hours below that. 200000 seconds give 200000 /
    // 86400 = 2 days; 5000 seconds give 5000 / 3600 + 1 = 2 hours. The added hour keeps the last
    // minutes at 1 instead of 0.
    const bool inDays = season.reaminingSeconds >= TimeComponent::day;
    rankUI.m_Text_SeasonLastTimeDay.SetVisible(inDays);
    rankUI.m_Text_SeasonLastTimeDay.SetVar("day", season.reaminingSeconds / TimeComponent::day);
    rankUI.m_Text_SeasonLastTimeHour.SetVisible(!inDays);
    rankUI.m_Text_SeasonLastTimeHour.SetVar("hour", season.reaminingSeconds / TimeComponent::hour + 1);

    auto &tip = rankUI.m_Com_SeasonTip.m_Com_TipDesc;
    tip.m_Text_SeasonNum.SetVar("num", season.SeasonID);
    tip.m_Text_SeasonTime.SetText(ShortDate(season.startTime) + " - " + ShortDate(season.endTime));
}

void RankPage::BindSeasonTip()
{
    auto &tip = rankUI.m_Com_SeasonTip;
    // A touch anywhere on the page closes the tip, except while its opening animation plays. `tip`
    // is a reference to a part of the layout, so capturing it by reference stays valid after this
    // method returns.
    rankUI.TouchBegin().Set([&tip](gui::Touch &) {
        if(!tip.m_Trans_TipScale.Playing())
            tip.m_Com_TipDesc.SetVisible(false);
    });
    tip.m_Loader_BlueCircle.OnClick([&tip] {
        tip.m_Com_TipDesc.SetVisible(true);
        tip.m_Trans_TipScale.Play();
    });
}

// ---- the hall of fame ----

// A season that ends at midnight on the first of a month belongs to the month before.
std::string RankPage::ConvertTimeToSeasonsTitle(const SeasonInfo &season)
{
    // Taking one second off the end moves it into the last month: a season from 1 November 2025 to
    // 1 January 2026, 00:00, ends on 31 December, so both years are 2025 and the short form "Nov -
    // Dec 2025" applies. Universal time keeps the title the same in all time zones.
    const DateTime start = TimeComponent::GetUniversalDateTime(season.startTime),
                   end = TimeComponent::GetUniversalDateTime(season.endTime - 1);
    const std::string from = TimeComponent::RetMonthString(start), to = TimeComponent::RetMonthString(end);
    // The whole pattern is the localization key, so a translation can put the number, months and
    // years in another order.
    return start.year == end.year ? Format(Localized("S{0}.{1} - {2} {3}"), season.SeasonID, from, to, end.year)
                                  : Format(Localized("S{0}.{1} {2} - {3} {4}"), season.SeasonID, from, start.year, to, end.year);
}

static void InitSeasonsTrophyCom(GuiGameStage::UI_SeasonsRankTrophy &trophy, const RankInfo &winner)
{
    trophy.m_Text_PlayerName.SetWords(winner.PlayerName);
    trophy.m_ScoreText.SetText(ToText(winner.Score));
    trophy.m_team.Select(winner.TeamName.empty() ? "player" : "member");
    trophy.m_TeamLoader.m_Text_TeamName.SetWords(winner.TeamName);
    ShowBadge(trophy.m_TeamLoader.m_TeamLoader, winner.BadgeId);
}

static void SeasonsListItemRenderer(UI_SeasonItem &row, int, const SeasonInfo &season)
{
    row.m_Text_SeasonLastTime.SetText(RankPage::ConvertTimeToSeasonsTitle(season));
    // The three places are read without a check; InitSeasonsList has to drop shorter seasons
    // before the rows are made.
    InitSeasonsTrophyCom(row.m_GoldTrophy, season.SeasonRankInfoList[0]);
    InitSeasonsTrophyCom(row.m_SilverTrophy, season.SeasonRankInfoList[1]);
    InitSeasonsTrophyCom(row.m_BronzeTrophy, season.SeasonRankInfoList[2]);
}

// A season with fewer than three winners is left out.
void RankPage::InitSeasonsList()
{
    gui::List &list = rankUI.m_SeasonsRankList;
    // A copy, so that dropping seasons does not change the list TeamManager holds.
    std::vector<SeasonInfo> seasons = Team().SeasonsRankInfoList;
    std::erase_if(seasons, [](const SeasonInfo &season) { return season.SeasonRankInfoList.size() < 3; });
    ShowRows<UI_SeasonItem>(list, seasons, SeasonsListItemRenderer);
    for(int index = 0; index < list.Count(); ++index)
        if(gui::Component *row = list.RowAt(index))
            static_cast<UI_SeasonItem *>(row)->m_Land.Play();
}
