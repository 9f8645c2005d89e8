/*
 * Checks that a club member's game recovers from failed logins, lost replies and restarts, and
 * that windows stay consistent while a life or a new name is on its way. The fixture starts the
 * game and joins club 1, whose members are simulated and answer by themselves. Faults are switched
 * on at the server before the action they should hit and lifted with Next(None, 0). Game time is
 * moved by Pass, but the chat needs real time and is awaited with Hear.
 */
#include "frame/ui/UISortingOrder.h"
#include "tests/screens/team/ClubTest.h"
#include "tests/support/ServerPlayTest.h"

namespace
{
constexpr UISortingOrder home = UISortingOrder::MainMenu_UIView, bank = UISortingOrder::AcceptLivesUIWin_UIView;

// A member of a club of simulated people.
struct ClubRecovery : ServerPlayTest
{
    ClubRecovery() : ServerPlayTest({.level = 24})
    {
        // EXPECT is used because ASSERT returns from the function, which a constructor does not
        // allow.
        EXPECT_TRUE(game.Start());
        Team().JoinTeam(1);
        game.Pass(3);
    }
    // Static, so the conditions below can use it without capturing the fixture, and looked up at
    // each call instead of being kept across a Restart.
    static TeamManager &Team() { return GameEntry::Team(); }

    void Tap(gui::Object &object)
    {
        hand.Tap(object);
        game.Pass(1);
    }
    // The chat arrives in real time.
    bool Hear(const std::function<bool()> &condition)
    {
        // At most 12,000 waits of 5 ms, so at least a minute of real time, during which the game
        // moves ahead by up to 1,200 seconds.
        for(int waits = 0; waits < 12'000 && !condition(); ++waits)
        {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            game.Pass(0.1);
        }
        return condition();
    }
};
}

TEST_F(ClubRecovery, ALoginThatFailedAtTheStartIsRepeatedOnTheClubPage)
{
    // Set before the restart, so that the login itself fails and not just the page.
    server->faults.Next(Faults::Kind::Error, 1000);
    ASSERT_TRUE(Restart());
    game.Pass(3);
    Tap(Part(home, "BottomCom.Btn_Bottom3"));
    EXPECT_TRUE(ClubPlayer::Club("RecommendCom.NoNetCom").OnScreen());

    server->faults.Next(Faults::Kind::None, 0);
    // Opening the tab again has to repeat the login. Only then does the game know its club and can
    // show the chat.
    Tap(ClubPlayer::Club("TeamsBtn"));
    EXPECT_TRUE(ClubPlayer::Club("ChatCom").OnScreen());
    EXPECT_EQ(Team().MyTeamInfo.TeamId, 1);
    EXPECT_TRUE(Hear([] { return GameEntry::UdpSocket().IsConnected; }));
}

TEST_F(ClubRecovery, AGivenLifeShowsAtOnceAndClosingTheBankDuringItsFlightKeepsTheCounterAlive)
{
    Tap(Part(home, "BottomCom.Btn_Bottom3"));
    ASSERT_TRUE(Hear([] { return GameEntry::UdpSocket().IsConnected; }));
    Tap(ClubPlayer::Club("ChatCom.AskBtn"));
    ASSERT_TRUE(Hear([] { return !Team().LivesBankList.empty(); }));
    hand.TakePicture("club-simulated");

    Tap(Part(home, "BottomCom.Btn_Bottom2"));
    Tap(Part(home, "Btn_PlayerHp"));
    // Two of five lives are spent, so the given one must lead to 4 and isn't hidden by a full
    // counter.
    ClubPlayer::Lives().CostHp();
    ClubPlayer::Lives().CostHp();
    // Uses hand.Tap, since Tap would let a second pass and the flight would be over before the
    // window is closed.
    hand.Tap(ClubPlayer::In(ClubPlayer::Part<gui::List>(bank, "AcceptLivesCom.LivesItemList").RowAt(0), "Btn_Add"));
    ASSERT_TRUE(WaitFor([] { return ClubPlayer::Lives().hp == 4; }));
    game.Pass(0.1);
    hand.Tap(Part(bank, "AcceptLivesCom.Btn_Cancel"));
    game.Pass(0.3);
    ASSERT_TRUE(Shows(bank)) << "no touch counts until the life has landed";
    // Closes the window from code, past the lock that has just swallowed the tap. The lock has to
    // be released with it.
    GameEntry::UIManager().CloseUI(bank);
    EXPECT_FALSE(gui::InputLock::Held());
    game.Pass(2);
    EXPECT_EQ(ClubPlayer::Part<gui::Text>(home, "Btn_PlayerHp.Text_HpLeftCnt").GetText(), "4");
}

TEST_F(ClubRecovery, AClubFoundedJustBeforeAKillIsPaidForOnce)
{
    Team().LeaveTeam();
    game.Pass(1);
    const int coins = ClubPlayer::Coins();
    // The club is founded but the reply is lost, so the game has not paid yet. The first restart
    // learns of the club and takes the 20 coins, and the second must not take them again.
    server->faults.Next(Faults::Kind::ReplyLost, 1000);
    Team().CreateTeam("Night Shelf ", 3, "", 0, 20);
    game.Pass(1);
    EXPECT_EQ(ClubPlayer::Coins(), coins);
    server->faults.Next(Faults::Kind::None, 0);
    for(int run = 0; run < 2; ++run)
    {
        ASSERT_TRUE(Restart());
        game.Pass(1);
        EXPECT_EQ(ClubPlayer::Coins(), coins - 20);
    }

    // Without the server, the page does not know the club and offers to found it again.
    server->faults.Next(Faults::Kind::Error, 1000);
    ASSERT_TRUE(Restart());
    Team().CreateTeam("Night Shelf", 3, "", 0, 20);
    game.Pass(20);
    server->faults.Next(Faults::Kind::None, 0);
    // The same founding is requested once more with the server back. The club exists and is paid
    // for, so the coins must stay at 20 below the start.
    Team().CreateTeam("Night Shelf", 3, "", 0, 20);
    game.Pass(3);
    EXPECT_EQ(Team().MyTeamInfo.Name, "Night Shelf");
    EXPECT_EQ(ClubPlayer::Coins(), coins - 20);
}

TEST_F(ClubRecovery, TheNewNameShowsInTheRankingBehindThePrompt)
{
    WinLevel();
    Tap(Part(home, "BottomCom.Btn_Bottom4"));
    auto &ranking = ClubPlayer::Ranks<gui::List>("SeasonRankList");
    // Ranks count from 1 and rows from 0: rank 7 is row 6. A player without a rank would give -1,
    // which the next check stops.
    const int row = int(Team().SeasonInfo.PlayerSeasonRank) - 1;
    ASSERT_GE(row, 0);
    // Brings the player's row into view first, so that RowAt has a row to read at the end.
    ranking.ScrollToRow(row);
    auto &name = ClubPlayer::Part<gui::TextInput>(UISortingOrder::RenameTipUI_UIView, "RenameTipCom.NameInput");
    Tap(name);
    name.SelectAll();
    hand.Type("Mia");
    Tap(Part(UISortingOrder::RenameTipUI_UIView, "RenameTipCom.ConfirmBtn"));
    EXPECT_EQ(ClubPlayer::Words(ranking.RowAt(row), "PlayerNameText"), "Mia");
}
