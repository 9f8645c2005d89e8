/*
 * Drives the club and ranking pages of a player against a test server, and at the end without one.
 * A ClubPlayer is one running game on one folder; the tests keep a single one alive at a time and
 * end it by leaving its scope, so a second player or a restart is simply the next ClubPlayer.
 * Requests made directly through Team() prepare a situation, taps on the page act in it, and
 * WaitFor bridges the time until the server has answered. The checks cover both the data in the
 * TeamManager and what is on screen.
 */
#include "frame/ui/UISortingOrder.h"
#include "net/protocol/Messages.pb.h"
#include "tests/screens/team/ClubTest.h"
#include "ui/screens/home/MainMenu_UIView.h"
#include "ui/screens/home/PopupQueue.h"
#include "ui/screens/team/RankPage.h"

namespace
{
constexpr UISortingOrder details = UISortingOrder::TeamInfoUI_UIView, confirm = UISortingOrder::TeamConfirmUI_UIView,
                         edit = UISortingOrder::EditTeamUI_UIView, invitation = UISortingOrder::TeamTipUI_UIView,
                         toast = UISortingOrder::TipUI_UIView;

struct ClubPage : WithServer, testing::Test
{
    // True when the answer has come in time and the log, watched while waiting, contains no "失败"
    // (failure). An answer alone is not enough, because a refusal arrives as well.
    static bool Succeeds(ClubPlayer &player, const TeamManager::Outcome &request)
    {
        const Log::Watch log;
        return player.WaitFor([&] { return request.Arrived(); }) && log.text.find("失败") == std::string::npos;
    }
    // Outlives the players inside a test, so a second ClubPlayer on it continues as the same
    // person.
    TemporaryFolder device;
};
}

TEST_F(ClubPage, TheLeaderEditsExpelsHandsOverAndLeaves)
{
    std::int64_t club = 0;
    {
        // Ann's game has to end before the other members start theirs. Only the id of the club is
        // carried out of the block.
        ClubPlayer ann(server, device);
        ASSERT_TRUE(Succeeds(ann, ann.Team().CreateTeam("Night Shelf", 3, "", 0, 0)));
        club = ann.Team().MyTeamInfo.TeamId;
    }
    // The levels tell the members apart later: 22 ends up in row 1 and 21 in row 2, below the
    // leader in row 0.
    for(const int level : {22, 21})
    {
        const TemporaryFolder other;
        ClubPlayer mate(server, other, level);
        ASSERT_TRUE(Succeeds(mate, mate.Team().JoinTeam(club)));
    }
    ClubPlayer ann(server, device);
    ann.OpenClub();
    ann.Tap(ann.Club("MyTeamBtn"));
    gui::List &members = ann.Club<gui::List>("MemberCom.MemberList");
    gui::Object &menu = ann.Club("MemberCom.LeaderEditCom");
    ASSERT_EQ(members.Count(), 3);

    ann.Tap(ann.Club("MemberCom.DetailsBtn"));
    ann.See("details-leader");
    ann.Press(details, "TeamInfoCom.EditBtn");
    ann.Write(ann.Part(edit, "EditTeamCom.DescriptionInput"), "Be kind");
    // One press raises the level limit from the 0 given at the founding to the 1 checked below.
    ann.Press(edit, "EditTeamCom.AddBtn");
    ann.See("edit");
    ann.Press(edit, "EditTeamCom.SaveBtn");
    ASSERT_TRUE(ann.WaitFor([&] { return !ann.Shows(edit) && !ann.Shows(details); }));
    EXPECT_EQ(ann.Team().MyTeamInfo.Description, "Be kind");
    EXPECT_EQ(ann.Team().MyTeamInfo.LevelLimit, 1);

    // Goes through the whole dialogue for one member: select the row, choose an action from the
    // leader's menu, answer the confirmation. The row counts from 0 and has to exist, since RowAt
    // is dereferenced.
    const auto choose = [&](int row, const char *action, const char *answer) {
        ann.Tap(*members.RowAt(row));
        ann.See("members");
        ann.Tap(ann.Club(std::string("MemberCom.LeaderEditCom.") + action));
        ann.See("confirm");
        ann.Press(confirm, std::string("TeamConfirmCom.") + answer);
    };
    ann.Tap(ann.Club("MyTeamBtn"));
    ann.Tap(*members.RowAt(0));
    EXPECT_FALSE(menu.OnScreen()) << "her own row";
    // Answered with no, so the member with level 22 must stay. The check of row 1 further down
    // would find nobody of that level had the answer been ignored.
    choose(1, "RemoveBtn", "NoBtn");
    choose(2, "RemoveBtn", "YesBtn");
    ASSERT_TRUE(ann.WaitFor([&] { return members.Count() == 2; }));
    ann.Settle();
    EXPECT_EQ(ann.Words(members.RowAt(1), "LevelCountText"), "22");
    choose(1, "TransferBtn", "YesBtn");
    ASSERT_TRUE(ann.WaitFor([&] { return !ann.Team().User().TeamLeader; }));
    ann.Settle();
    // The same tap that opened the menu for the leader must do nothing once the club has been
    // handed over.
    ann.Tap(*members.RowAt(1));
    EXPECT_FALSE(menu.OnScreen());

    ann.Tap(ann.Club("MemberCom.DetailsBtn"));
    EXPECT_FALSE(ann.Part(details, "TeamInfoCom.EditBtn").OnScreen());
    ann.Press(details, "TeamInfoCom.LeaveBtn");
    ann.Press(confirm, "TeamConfirmCom.YesBtn");
    EXPECT_TRUE(ann.WaitFor([&] { return ann.Club("RecommendCom").OnScreen() && !ann.Shows(details); }));
    // Messages of the old club must not remain for a player who has left it.
    EXPECT_TRUE(ann.Team().ChatInfoList.empty());
}

TEST_F(ClubPage, AClubThatCannotBeCreatedCostsNothing)
{
    ClubPlayer ann(server, device);
    ann.OpenClub();
    const std::vector<TeamInfo> &clubs = ann.Team().RecommendList;
    ASSERT_FALSE(clubs.empty());
    // The shortest name is taken because the input cuts long ones: a cut name would no longer be
    // taken, and the refusal would not be tested.
    const std::string taken = std::ranges::min(clubs, {}, [](const TeamInfo &club) { return club.Name.size(); }).Name;
    ann.Tap(ann.Club("CreateBtn"));
    auto &name = ann.Club<gui::TextInput>("CreateCom.TeamNameInput"), &level = ann.Club<gui::TextInput>("CreateCom.RequiredLevelInput");
    // Selects the old text first, so typing replaces it instead of adding to it.
    const auto replace = [&](gui::TextInput &input, const std::string &text) {
        ann.Tap(input);
        input.SelectAll();
        ann.hand.Type(text);
    };
    // The order of the rows matters. "x" is no number and keeps the 24 of the row before; "25" and
    // "-1" are out of range and fall back to 0, with a valid 7 between them to show that the 0 is
    // set anew.
    for(const auto &[typed, kept] : {std::pair{"24", 24}, {"x", 24}, {"25", 0}, {"7", 7}, {"-1", 0}})
    {
        replace(level, typed);
        EXPECT_EQ(ann.Team().CreateTeamInfo.LevelLimit, kept) << typed;
    }
    // The emoji takes up several units of the text but no longer fits. It has to vanish entirely,
    // as half of it would be broken text.
    replace(name, "nineteen characters😀");
    EXPECT_EQ(name.GetText(), "nineteen characters") << "cut at a whole character";

    // Each row has one fault: a blank name, a name of 16 characters, one coin less than the other
    // rows have, and a name that another club bears.
    for(const auto &[typed, coins] : {std::pair<std::string, int>{"  ", 20}, {"Sixteen letters!", 20}, {"Fine", 19}, {taken, 20}})
    {
        // A message left from the previous row would satisfy the check below even if this row
        // showed none.
        GameEntry::UIManager().CloseUI(toast);
        ann.Coins() = coins;
        replace(name, typed);
        ann.Tap(ann.Club("CreateCom.CreateBtn"));
        EXPECT_TRUE(ann.Shows(toast)) << typed;
        EXPECT_TRUE(name.OnScreen()) << typed;
        EXPECT_EQ(ann.Coins(), coins);
        EXPECT_EQ(ann.Team().User().TeamId, 0);
    }
}

// Waits for one request and stores why it was refused. The outcome is taken by value so that it
// lives as long as the coroutine; refusal is a reference, so the caller's variable has to outlive
// the task.
static Task<> KeepRefusal(TeamManager::Outcome outcome, TeamManager::Refusal &refusal)
{
    const TeamManager::Result result = co_await outcome;
    refusal = result.refusal;
}

TEST_F(ClubPage, RequestsAtTheSameTimeAreRefusedForTheirOwnReasons)
{
    std::int64_t club = 0;
    {
        ClubPlayer ann(server, device);
        ASSERT_TRUE(Succeeds(ann, ann.Team().CreateTeam("Night Shelf", 3, "", 24, 0)));
        club = ann.Team().MyTeamInfo.TeamId;
    }
    const TemporaryFolder other;
    ClubPlayer ben(server, other, 21);
    // Declared before the tasks that write to them, and therefore destroyed after them.
    TeamManager::Refusal join{}, create{};
    const Task<> joining = KeepRefusal(ben.Team().JoinTeam(club), join);
    // Sent while the first request is still open. Ben's level 21 is below the limit of 24, and the
    // name is Ann's, so swapped or shared results would show as the wrong reason.
    const Task<> creating = KeepRefusal(ben.Team().CreateTeam("Night Shelf", 3, "", 0, 0), create);
    ASSERT_TRUE(ben.WaitFor([&] { return joining.Done() && creating.Done(); }));
    EXPECT_EQ(join, TeamManager::Refusal::LevelTooLow);
    EXPECT_EQ(create, TeamManager::Refusal::NameTaken);
}

TEST_F(ClubPage, WhileTheServerFailsPagesSaySoAndNothingChanges)
{
    ClubPlayer ann(server, device);
    ASSERT_TRUE(Succeeds(ann, ann.Team().CreateTeam("Night Shelf", 3, "", 0, 0)));
    ann.Settle();
    // Otherwise the prompt for a name could lie over the ranking and take the taps.
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::RenameTipPrompted, true);
    for(const Faults::Kind fault : {Faults::Kind::RequestLost, Faults::Kind::Error, Faults::Kind::Garbled})
    {
        // The large count makes repeated requests fail too, not just the first one of a page.
        server.server.faults.Next(fault, 1000);
        ann.OpenClub();
        ann.Tap(ann.Club("MyTeamBtn"));
        EXPECT_TRUE(ann.Club("MemberCom.NoNetCom").OnScreen());
        ann.OpenRanks();
        EXPECT_TRUE(ann.Ranks("NoNetCom").OnScreen());
        // A failed or unreadable answer must not overwrite what is known about the club.
        EXPECT_EQ(ann.Team().MyTeamInfo.Name, "Night Shelf");
    }
    ann.See("offline");
    server.server.faults.Next(Faults::Kind::None, 0);
    ann.Tap(ann.Ranks("Com_SelectBtns.LeftBtn"));
    ann.Tap(ann.Ranks("Com_SeasonTip.Loader_BlueCircle"));
    EXPECT_TRUE(ann.Ranks("Com_SeasonTip.Com_TipDesc").OnScreen());
    ann.See("season-tip");

    ann.OpenClub();
    ann.Write(ann.Club("ChatCom.MessageBtn"), "Anybody there?");
    // Makes the chat appear disconnected just before the message is submitted. The text has to
    // stay in the input, so the player can send it later without typing it again.
    GameEntry::UdpSocket().IsConnected = false;
    auto &input = ann.Club<gui::TextInput>("ChatCom.MessageBtn.input");
    input.Submitted.Fire();
    EXPECT_EQ(input.GetText(), "Anybody there?");
    EXPECT_TRUE(ann.Shows(toast));
}

TEST_F(ClubPage, LivesOfARewardWaitInTheBankAndAKillLosesNone)
{
    {
        ClubPlayer ann(server, device);
        GameEntry::DataManager().AddProp({{RewardType::HpCnt, 3}}, "test");
        // The three lives arrive as three entries in the bank, not in the counter.
        ASSERT_TRUE(ann.WaitFor([&] { return ann.Team().LivesBankList.size() == 3; }));
        ann.Lives().CostHp();
        ann.Lives().CostHp();
        // The server carries out the request but the game never hears of it, so the counter stays
        // at 5 - 2 = 3 when this game ends.
        server.server.faults.Next(Faults::Kind::ReplyLost, 1000);
        ann.Team().UseLife(ann.Team().LivesBankList[0].HelpId);
        ann.game.Pass(1);
        EXPECT_EQ(ann.Lives().hp, 3);
    }
    server.server.faults.Next(Faults::Kind::None, 0);
    // The first run must finish the life in transit: two remain in the bank and the counter goes
    // from 3 to 4. The second must not add it again. Waiting for more than 3 and then checking for
    // exactly 4 also catches a 5.
    for(int run = 0; run < 2; ++run)
    {
        ClubPlayer ann(server, device);
        EXPECT_TRUE(ann.WaitFor([&] { return ann.Team().LivesBankList.size() == 2 && ann.Lives().hp > 3; }));
        EXPECT_EQ(ann.Lives().hp, 4);
    }
}

TEST_F(ClubPage, AUsedLifeBringsTheServersBankWithLivesThatTheGameHasNotHeardOf)
{
    ClubPlayer ann(server, device);
    GameEntry::DataManager().AddProp({{RewardType::HpCnt, 2}}, "test");
    ASSERT_TRUE(ann.WaitFor([&] { return ann.Team().LivesBankList.size() == 2; }));
    NetManager &net = GameEntry::NetManager();
    // Asks the server directly, past the TeamManager, so the server's bank gains a life while the
    // game still counts two.
    const Task<ServerReply> unheard = net.Ask(net.GameUrl.rootUrl + "/live/get", pb::Empty());
    ASSERT_TRUE(ann.WaitFor([&] { return unheard.Done(); }));
    ASSERT_EQ(ann.Team().LivesBankList.size(), 2);

    ann.Lives().CostHp();
    ann.Team().UseLife(ann.Team().LivesBankList[0].HelpId);
    EXPECT_TRUE(ann.WaitFor([&] { return ann.Lives().hp == ann.Lives().hpMax; }));
    // Two known lives minus the used one plus the unheard one: the reply has to replace the game's
    // list, not just shorten it to one.
    EXPECT_EQ(ann.Team().LivesBankList.size(), 2);
}

TEST_F(ClubPage, BelowItsLevelThePageIsLocked)
{
    ClubPlayer ann(server, device, 19);
    ann.OpenClub();
    ann.Tap(ann.Club("CreateBtn"));
    EXPECT_TRUE(ann.Club("UnlockTipText").OnScreen());
    EXPECT_FALSE(ann.Club("CreateCom").OnScreen());
    // A locked page has no clubs to recommend either.
    EXPECT_TRUE(ann.Team().RecommendList.empty());
    ann.See("locked");
}

namespace
{
struct ClubWithoutServer : PlayTest
{
    ClubWithoutServer() : PlayTest({.level = 20}) {}
};
}

TEST_F(ClubWithoutServer, TheQueueInvitesOnceAndWaitsUntilThePlayerIsBack)
{
    // The invitation is normally among the steps left out in tests. It has to be put back before
    // the start, because the queue runs then.
    PopupQueue::skippedSteps.erase(PopupOrder::TeamTip);
    ASSERT_TRUE(game.Start());
    ASSERT_TRUE(WaitFor([&] { return Shows(invitation); }));
    game.Pass(0.5);
    hand.TakePicture("club-invitation");
    Press(invitation, "TeamTipCom.JoinBtn");
    game.Pass(2);
    EXPECT_TRUE(ClubPlayer::Club("RecommendCom.NoNetCom").OnScreen());
    PopupQueue &queue = GameEntry::UIManager().GetShowingUI<MainMenu_UIView>()->Popups();
    // The queue must not open the next window while the player is looking at the club page. It
    // goes on after the return to the home page.
    EXPECT_TRUE(queue.Running());
    Press(ClubPlayer::home, "BottomCom.Btn_Bottom2");
    EXPECT_TRUE(WaitFor([&] { return !queue.Running(); }));
    // Started again, the queue has to finish without anyone pressing a button; a second invitation
    // would keep it waiting.
    queue.StartAutoPopWindow();
    EXPECT_TRUE(WaitFor([&] { return !queue.Running(); }));
}

TEST_F(ClubWithoutServer, ASeasonIsNamedAfterItsMonths)
{
    ASSERT_TRUE(game.Start());
    SeasonInfo season;
    season.SeasonID = 3;
    season.startTime = 1'740'787'200; // March 1st 2025
    // The end is the first moment after the season, so June 1st must be named as May.
    season.endTime = 1'748'736'000;   // June 1st
    EXPECT_EQ(RankPage::ConvertTimeToSeasonsTitle(season), "S3.Mar - May 2025");
    // Has to come before startTime is overwritten: the old start, March 1st, becomes the end. The
    // season now crosses a new year, and both years are named.
    season.endTime = season.startTime;
    season.startTime = 1'733'011'200; // December 1st 2024
    EXPECT_EQ(RankPage::ConvertTimeToSeasonsTitle(season), "S3.Dec 2024 - Feb 2025");
}
