/*
 * Runs one long club story once for each kind of server fault. The test at the bottom calls four
 * stages in order, and each stage builds on what the earlier ones left on the server, in the two
 * device folders and in the saved names and token. Within a stage, the steps that need the server
 * mostly go through Attempt, which meets the fault, waits for an outcome and tries again. The
 * games follow one another and do not overlap, because the helpers reach the running game through
 * the static GameEntry.
 */
#include "activities/team_shopping/ServerActivityTeamShopping.h"
#include "data/config/ConfigManager.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/gui/TouchKeyboard.h"
#include "frame/ui/UISortingOrder.h"
#include "net/ChatSocket.h"
#include "net/protocol/Messages.pb.h"
#include "tests/screens/team/ClubTest.h"
#include "ui/screens/home/HomePage.h"
#include "ui/screens/home/MainMenu_UIView.h"

// Two players take turns on one server, each with a game of their own: they found and join a club, chat, pass a life and claim a box.

namespace
{
using Fault = Faults::Kind;
constexpr UISortingOrder details = UISortingOrder::TeamInfoUI_UIView, bank = UISortingOrder::AcceptLivesUIWin_UIView;
// Holds markup, braces and several scripts. Heard compares whole texts, so the chat has to bring
// every character back unchanged, tags included.
const std::string greeting = "Hello [b]{count=1}[/b] こんにちは 안녕 Привет! A line that is long enough to need a second one.";

// The parameter is the fault that Attempt puts on requests. Each parameter gets a fixture of its
// own, and so new folders and new players.
struct ClubStory : WithServer, testing::TestWithParam<Fault>
{
    // The clock is static and FillAndClaimABox moves it on by days. Without this, the story for
    // the next fault would begin at that later time.
    ~ClubStory() override { ClubPlayer::clock = TestGame::defaultNow; }

    // Does something that needs the server, with the fault on its request. When the game reports a failure, the player tries again.
    void Attempt(ClubPlayer &player, const std::function<void()> &action, const std::function<bool()> &done)
    {
        player.Settle(); // the chat may just have caused a request whose overlay would swallow the tap
        // Watched only from here on, so that a failure logged by an earlier step does not count as
        // the outcome of this one.
        const Log::Watch log;
        // Armed after Settle, so that a request the chat caused does not meet the fault in place
        // of the one from `action`.
        server.server.faults.Next(GetParam(), 1);
        // Each step of the game would otherwise wait for replies that a silent server does not
        // send. It has to be off before `action` runs.
        player.waitsForReplies = GetParam() != Fault::Silent;
        action();
        // Ends on success or on the logged word for failure, so a fault that the game overcomes by
        // itself and one that it reports both get past the wait.
        const auto ended = [&] { return done() || log.text.find("失败") != std::string::npos; };
        ASSERT_TRUE(player.WaitFor(ended));
        if(GetParam() == Fault::Silent) // a request may be open although the chat has told its outcome
            player.game.Pass(16);
        player.waitsForReplies = true;
        // Takes back a fault that was not used up, so the second try and the steps after it run
        // without one.
        server.server.faults.Next(Fault::None, 0);
        player.Settle();
        // Repeats only what has not happened. An `action` must therefore bear being run twice, and
        // `done` must tell the result and not just that a tap was made.
        if(!done())
            action();
        ASSERT_TRUE(player.WaitFor(done));
        player.Settle();
    }

    static gui::List &Chat() { return ClubPlayer::Club<gui::List>("ChatCom.ChatList"); }
    static bool Heard(const std::string &words) { return ClubPlayer::RowWith(Chat(), "ChatText", words); }
    // The pictures' names do not carry the fault, so only the run without one takes them.
    // Otherwise all runs would write to the same names.
    static void See(ClubPlayer &player, const std::string &name)
    {
        if(GetParam() == Fault::None)
            player.See(name);
    }
    static void Say(ClubPlayer &player, const std::string &words)
    {
        // A game that has just started may not have its chat socket yet, so the words wait for the
        // connection.
        ASSERT_TRUE(player.WaitFor([] { return GameEntry::UdpSocket().IsConnected; }));
        player.Write(player.Club("ChatCom.MessageBtn"), words);
        player.hand.Press(Key::Enter);
        ASSERT_TRUE(player.WaitFor([&] { return Heard(words); }));
    }

    void FoundAndAsk();
    void JoinAndHelp();
    void TakeTheLifeAndSeeTheRanks();
    void FillAndClaimABox();
    void ClaimTheFirstBox(ClubPlayer &player);

    // Kept by the fixture and not by a stage: a game ends with its stage, but its player has to
    // come back from the same folder in a later one.
    TemporaryFolder annsDevice, bensDevice;
    // Copies of what later stages need to know about a player whose game is gone by then.
    std::string annsName, annsToken, bensName;
};

// Ann leaves a club with one greeting and one open ask in its chat. JoinAndHelp finds the club by
// its name and the ask by annsName.
void ClubStory::FoundAndAsk()
{
    ClubPlayer ann(server, annsDevice);
    annsName = ann.Team().User().PlayerName;
    annsToken = ann.Team().User().UserToken();
    ann.OpenClub();
    EXPECT_GT(ann.Club<gui::List>("RecommendCom.RecommendedTeamList").Count(), 0);
    See(ann, "recommended");

    ann.Tap(ann.Club("CreateBtn"));
    ann.Write(ann.Club("CreateCom.TeamNameInput"), "Night Shelf");
    ann.Write(ann.Club("CreateCom.DescriptionInput"), "We help each other every day, and in the night too, of course");
    ann.Tap(ann.Club("CreateCom.BrowseBtn"));
    // Rows count from 0, so this is the ninth badge. Its row number comes back as BadgeId 8 below.
    ann.Tap(*ann.Part<gui::List>(UISortingOrder::SelectBadgeUI_UIView, "SelectBadgeCom.BadgeList").RowAt(8));
    See(ann, "badges");
    ann.Press(UISortingOrder::SelectBadgeUI_UIView, "SelectBadgeCom.CloseBtn");
    See(ann, "create");
    const int coins = ann.Coins();
    // Goes through the tab button again, so that a second try starts from the same place. The bare
    // hand is used because Attempt does the waiting.
    const auto create = [&] {
        ann.hand.Tap(ann.Club("CreateBtn"));
        ann.hand.Tap(ann.Club("CreateCom.CreateBtn"));
    };
    Attempt(ann, create, [] { return Chat().OnScreen(); });
    // Exactly one price of 20, also when Attempt had to tap twice.
    EXPECT_EQ(ann.Coins(), coins - 20);
    EXPECT_EQ(ann.Team().MyTeamInfo.BadgeId, 8);
    // The description typed above has 61 characters and is cut to 50, which ends it at "too". All
    // of it is ASCII, so bytes and characters are the same count.
    EXPECT_EQ(ann.Team().MyTeamInfo.Description.size(), 50u);

    Say(ann, greeting);
    Attempt(
        ann, [&] { ann.hand.Tap(ann.Club("ChatCom.AskBtn")); }, [&] { return ann.RowWith(Chat(), "AskNameText", annsName) != nullptr; });
    EXPECT_TRUE(ann.WaitFor([&] { return !ann.Club("ChatCom.AskBtn").Touchable(); }));
    See(ann, "asked");
}

// Ben joins, talks and answers the ask. Needs Ann's name and token from FoundAndAsk, and leaves
// his own name for the text of the gift in her bank.
void ClubStory::JoinAndHelp()
{
    ClubPlayer ben(server, bensDevice);
    bensName = ben.Team().User().PlayerName;
    ben.OpenClub();
    ben.Tap(ben.Club("SearchBtn"));
    // Part of the name in small letters: the search has to find "Night Shelf" from it, and nothing
    // else.
    ben.Write(ben.Club("SearchCom.SearchInput"), "night sh");
    gui::List &found = ben.Club<gui::List>("SearchCom.SearchTeamList");
    Attempt(
        ben, [&] { ben.hand.Tap(ben.Club("SearchCom.SearchBtn")); }, [&] { return found.Count() == 1; });
    See(ben, "search");
    ben.Tap(ben.In(found.RowAt(0), "JoinBtn"));
    See(ben, "details");
    Attempt(
        ben, [&] { ben.hand.Tap(ben.Part(details, "TeamInfoCom.JoinBtn")); }, [] { return Chat().OnScreen(); });
    ASSERT_FALSE(ben.Shows(details));
    // Ann wrote the greeting before Ben was a member, so hearing it shows that a newcomer gets the
    // earlier talk as well.
    ASSERT_TRUE(ben.WaitFor([] { return Heard(greeting) && GameEntry::UdpSocket().IsConnected; }));
    ben.Write(ben.Club("ChatCom.MessageBtn"), "Hi Ann");
    TouchKeyboard::Reported.Fire(TouchKeyboard::Status::Done); // instead of Enter
    ASSERT_TRUE(ben.WaitFor([] { return Heard("Hi Ann"); }));

    // Ann answers from her own socket while Ben watches.
    ChatSocket annsSocket(ben.Team().User().SocketAdd, GameEntry::NetManager().Key(), [](std::string, std::string) {});
    // Ann has no game running here, so her message is put together by hand. Her saved token makes
    // it hers, while address, key and time are borrowed from Ben's game.
    pb::Message answer;
    answer.set_token(annsToken);
    answer.set_ts(ben.Team().User().SyncTs());
    answer.set_type(pb::Message::Chat);
    answer.set_seq(1);
    answer.set_content("Welcome!");
    annsSocket.Send(answer.SerializeAsString());
    ASSERT_TRUE(ben.WaitFor([] { return Heard("Welcome!"); }));
    ben.Settle();
    See(ben, "chat");

    const int coins = ben.Coins();
    // Looked up anew for each use, because the rows may change as messages come in. Without a
    // matching row, In throws.
    const auto helpButton = [&]() -> gui::Object & { return ben.In(ben.RowWith(Chat(), "AskNameText", annsName), "HelpBtn"); };
    // Two presses in a row, with no frame passed by the test in between. The check below still
    // allows only one coin for them.
    const auto helpTwice = [&] {
        helpButton().Click();
        ben.hand.Tap(helpButton());
    };
    Attempt(ben, helpTwice, [&] { return helpButton().Grey() && ben.Coins() > coins; });
    See(ben, "helped");
    EXPECT_EQ(ben.Coins(), coins + 1);
}

// Ann returns from her folder and finds the life that Ben gave. Needs JoinAndHelp to have run to
// its end.
void ClubStory::TakeTheLifeAndSeeTheRanks()
{
    ClubPlayer ann(server, annsDevice);
    ann.Press(ann.home, "Btn_PlayerHp");
    gui::List &lives = ann.Part<gui::List>(bank, "AcceptLivesCom.LivesItemList");
    ASSERT_EQ(lives.Count(), 1);
    // The space before "life" is one that does not break, and the comparison is exact.
    EXPECT_EQ(ann.Words(lives.RowAt(0), "OriginText"), bensName + " gives you a\u00a0life");
    ann.Tap(ann.In(lives.RowAt(0), "Btn_Add"));
    EXPECT_EQ(lives.Count(), 1) << "her lives are full";
    // Two lives spent make room: 5 - 2 = 3, and the gift makes it 4. That is why the wait below
    // asks for more than 3.
    ann.Lives().CostHp();
    ann.Lives().CostHp();
    ann.game.Pass(3);
    See(ann, "bank");
    Attempt(
        ann, [&] { ann.hand.Tap(ann.In(lives.RowAt(0), "Btn_Add")); }, [&] { return ann.Lives().hp > 3; });
    ann.game.Pass(2);
    EXPECT_EQ(ann.Lives().hp, 4);
    EXPECT_EQ(ann.Part<gui::Text>(bank, "Btn_PlayerHp.Text_HpLeftCnt").GetText(), "4");
    See(ann, "bank-empty");
    ann.Press(bank, "AcceptLivesCom.Request");
    ann.Settle();
    // Ben said this after her last game had ended, so the chat has to catch up on what she missed.
    ASSERT_TRUE(ann.WaitFor([] { return Heard("Hi Ann"); }));

    ann.OpenRanks();
    // The rename window comes up with the ranks. Press throws if it is not there, so its coming is
    // checked too.
    ann.Press(UISortingOrder::RenameTipUI_UIView, "RenameTipCom.CloseBtn");
    // Each button with the list it has to bring up. SeasonRankList and SeasonsRankList are two
    // different lists.
    const std::pair<const char *, const char *> rankings[] = {{"Com_SelectBtns.MidBtn", "LocalRankList"},
                                                              {"Com_SelectBtns.Mid2Btn", "PlayerRankList"},
                                                              {"Com_SelectBtns.RightBtn", "SeasonsRankList"},
                                                              {"Com_SelectBtns.LeftBtn", "SeasonRankList"},
                                                              {"TeamBtn", "TeamRankList"}};
    for(const auto &ranking : rankings)
    {
        gui::List &list = ann.Ranks<gui::List>(ranking.second);
        // A list can be on screen while the wait for its data still lies over it, so both are
        // asked.
        const auto shown = [&] { return list.OnScreen() && !ann.Shows(UISortingOrder::WaitNetUI_UIView); };
        Attempt(
            ann, [&] { ann.hand.Tap(ann.Ranks(ranking.first)); }, shown);
        EXPECT_TRUE(list.Count() > 0) << ranking.second;
        See(ann, ranking.second);
    }
    const std::vector<SeasonInfo> &past = ann.Team().SeasonsRankInfoList;
    EXPECT_NE(past.at(0).SeasonRankInfoList.at(0).Id, past.at(1).SeasonRankInfoList.at(0).Id) << "the simulated champions change";
    // PlayerRank counts from 1 and the list from 0: rank 3 stands at index 2.
    EXPECT_EQ(ann.Team().PlayerRankInfo.RankInfoList.at(std::size_t(ann.Team().PlayerRankInfo.PlayerRank - 1)).TeamName, "Night Shelf");
}

// Each wins half of the thirty levels that the first box of the club's treasure needs.
void ClubStory::FillAndClaimABox()
{
    const std::set treasure = {ActivityType::ActivityTeamShopping};
    const auto winFifteenLevels = [](ClubPlayer &player) {
        // No level is played. The index jumps from 24 to 39, and the seconds after it let the game
        // take notice before it is closed.
        GameEntry::DataManager().LevelData.SetLevelIndex(24 + 15);
        player.game.Pass(3);
    };
    // Set before the first player is made, because the constructor of ClubPlayer reads the clock
    // and adds its 120 seconds to it.
    ClubPlayer::clock = TestGame::defaultNow + 5 * 24 * 3600; // the cycle begins on January 15th
    {
        // The block ends Ann's game before Ben's begins. Her fifteen levels alone are only half of
        // what the box needs.
        ClubPlayer ann(server, annsDevice, 24, treasure);
        winFifteenLevels(ann);
    }
    {
        ClubPlayer ben(server, bensDevice, 24, treasure);
        winFifteenLevels(ben);
    }
    // Both open the same box, each in a new game, and each has to get the whole prize.
    for(const TemporaryFolder *device : {&annsDevice, &bensDevice})
    {
        ClubPlayer player(server, *device, 24 + 15, treasure);
        ASSERT_NO_FATAL_FAILURE(ClaimTheFirstBox(player));
    }
}

void ClubStory::ClaimTheFirstBox(ClubPlayer &player)
{
    constexpr UISortingOrder window = UISortingOrder::TeamShoppingUI_UIView, chest = UISortingOrder::OpenChestUI_UIView;
    const HomePage &home = GameEntry::UIManager().GetShowingUI<MainMenu_UIView>()->Middle();
    player.game.Pass(5);
    // The window may have come up by itself in the seconds before. Only when it has not is the
    // button on the home screen needed.
    if(!player.Shows(window))
        player.Tap(*home.buttons.GetButtonByType(ActivityType::ActivityTeamShopping));
    player.game.Pass(1);
    const int coins = player.Coins();
    // Read from the tables by the id of the first reward, so the test still holds when the prize
    // is changed there.
    const int prize = GameEntry::ConfigManager().rewardSetInfoDic[int(TeamShopping().treasureInfo.rewards.at(0))].GoldCnt;
    const auto claim = [&] { player.hand.Tap(player.Part(window, "TeamShoppingCom.PB_TeamShopping.T1.Btn_OpenBox")); };
    ASSERT_NO_FATAL_FAILURE(Attempt(player, claim, [&] { return player.Shows(chest) != nullptr; }));
    EXPECT_EQ(player.Coins(), coins + prize);
}

std::string FaultName(const testing::TestParamInfo<Fault> &info)
{
    // Picked by the number of the enumerator, so the order here must be that of Faults::Kind, and
    // a new kind needs a name in its place. Googletest takes only letters, digits and underscores.
    constexpr const char *names[] = {"NoFault", "RequestLost", "ReplyLost", "Error", "Garbled", "Late", "Silent"};
    return names[int(info.param)];
}
}

TEST_P(ClubStory, TwoPlayersFoundAndJoinAClubChatPassALifeAndClaimABox)
{
    // An ASSERT inside a stage only leaves the function it stands in. This wrapper ends the whole
    // story, since the later stages make no sense without the earlier ones.
    ASSERT_NO_FATAL_FAILURE(FoundAndAsk());
    ASSERT_NO_FATAL_FAILURE(JoinAndHelp());
    ASSERT_NO_FATAL_FAILURE(TakeTheLifeAndSeeTheRanks());
    ASSERT_NO_FATAL_FAILURE(FillAndClaimABox());
}

INSTANTIATE_TEST_SUITE_P(Club, ClubStory,
                         testing::Values(Fault::None, Fault::RequestLost, Fault::ReplyLost, Fault::Error, Fault::Garbled, Fault::Late,
                                         Fault::Silent),
                         FaultName);
