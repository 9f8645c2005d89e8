/*
 * Plays the team shopping activity against a test server: the player joins a club, wins a level,
 * waits for the club's points and claims boxes. The server can be told to spoil its next replies,
 * and the tests check that a box is still paid once, also across restarts and the end of a cycle.
 * The helpers build on each other, from joining through waiting to an open window with the first
 * box ready. Expected coins come from the treasure and the reward table, so they are read before a
 * claim or restart changes that state.
 */
#include "activities/core/ActivityManager.h"
#include "activities/team_shopping/ServerActivityTeamShopping.h"
#include "data/config/ConfigManager.h"
#include "data/player/PlayerGameData.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/gui/List.h"
#include "engine/gui/Text.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/ui/UISortingOrder.h"
#include "team/TeamManager.h"
#include "tests/support/ServerPlayTest.h"
#include "ui/screens/home/HomePage.h"
#include "ui/screens/home/MainMenu_UIView.h"
#include "ui/screens/home/PopupQueue.h"
#include <thread>

namespace
{
using Fault = Faults::Kind;
constexpr UISortingOrder home = UISortingOrder::MainMenu_UIView, window = UISortingOrder::TeamShoppingUI_UIView,
                         intro = UISortingOrder::OpenTeamShoppingUI_View, rules = UISortingOrder::TeamShoppingTipUI_View,
                         chest = UISortingOrder::OpenChestUI_UIView, overlay = UISortingOrder::WaitNetUI_UIView;
// Ends in a dot so that a box part can be appended, as in bar + "T1.Btn_OpenBox". T1 is the box
// with index 0.
const std::string bar = "TeamShoppingCom.PB_TeamShopping.";

// A player on the first day of the cycle from January 15th to 19th.
struct ShoppingTest : ServerPlayTest
{
    // Uses EXPECT instead of ASSERT because a fatal assertion returns, which a constructor does
    // not allow. Each test therefore begins with the intro window open.
    explicit ShoppingTest(int level = 30)
        : ServerPlayTest({.level = level, .now = Noon(2026, 1, 15), .activities = {ActivityType::ActivityTeamShopping}})
    {
        EXPECT_TRUE(game.Start());
        EXPECT_TRUE(WaitFor([this] { return Shows(intro); }));
        game.Pass(1);
    }

    static MainMenu_UIView &Home() { return *GameEntry::UIManager().GetShowingUI<MainMenu_UIView>(); }
    static gui::Object *HomeButton() { return Home().Middle().buttons.GetButtonByType(ActivityType::ActivityTeamShopping); }
    static const TreasureInfo &Treasure() { return TeamShopping().treasureInfo; }
    static int Coins() { return GameEntry::DataManager().PlayerGameData.GoldCnt; }
    // `box` is an index into the treasure's rewards, which hold reward set ids; the coins are
    // looked up in a second step.
    static int CoinsIn(std::size_t box) { return GameEntry::ConfigManager().rewardSetInfoDic[int(Treasure().rewards.at(box))].GoldCnt; }

    void Tap(gui::Object &object)
    {
        hand.Tap(object);
        game.Pass(1);
    }
    void Open()
    {
        Tap(*HomeButton());
        ASSERT_TRUE(Shows(window));
    }
    // One second passes per tap, and the limit of 30 keeps a chest that never closes from hanging
    // the test. If no chest is showing, this does nothing but wait a second.
    void TapThroughChests()
    {
        for(int taps = 0; taps < 30 && Shows(chest); ++taps)
            Tap(*Shows(chest)->GetRootGcom());
        ASSERT_FALSE(Shows(chest));
        game.Pass(1);
    }

    // Needs the intro window, whose button leads to the club page.
    void JoinAClub()
    {
        Tap(Part(intro, "OpenTeamShoppingCom.Btn_Join"));
        gui::Component &page = *static_cast<gui::List &>(Part(home, "MenuList")).RowAt(3);
        Tap(*page.Find<gui::List>("RecommendCom.RecommendedTeamList")->RowAt(0)->Find<gui::Object>("JoinBtn"));
        // Tapping a recommended club may not join it at once. While TeamId is still 0, the join is
        // completed in the club's info window.
        if(GameEntry::Team().User().TeamId == 0)
            Tap(Part(UISortingOrder::TeamInfoUI_UIView, "TeamInfoCom.JoinBtn"));
        ASSERT_NE(GameEntry::Team().User().TeamId, 0);
        Tap(Part(home, "BottomCom.Btn_Bottom2"));
        EXPECT_FALSE(TeamShopping().IsUIPoping());
    }
    // The simulated members win the rest.
    void WaitForTheClub(int points)
    {
        // Goes on hour by hour and asks the server again each time, since Treasure() changes only
        // with a new reply. At most 80 hours pass, from noon on the 15th to 20:00 on the 18th,
        // which stays inside the cycle.
        for(int hours = 0; hours < 80 && Treasure().Level < points; ++hours)
        {
            game.device.Pass(3600);
            game.Pass(0.1);
            TeamShopping().GetTreasureInfo(false);
            game.Pass(0.1);
        }
        ASSERT_GE(Treasure().Level, points);
    }
    // The player's own win is essential: the club can reach 30 points alone, but a member who
    // contributed nothing cannot claim.
    void EarnTheFirstBox()
    {
        ASSERT_NO_FATAL_FAILURE(JoinAClub());
        WinLevel();
        ASSERT_NO_FATAL_FAILURE(WaitForTheClub(30));
        ASSERT_NO_FATAL_FAILURE(Open());
    }
};

struct ShoppingWithFault : ShoppingTest, testing::WithParamInterface<Fault>
{
};

struct LockedShoppingTest : ShoppingTest
{
    LockedShoppingTest() : ShoppingTest(20) {}
};
}

// The first half has a box the club earned without the player, which must neither raise a red dot
// nor open. One win then makes the same box claimable.
TEST_F(ShoppingTest, APlayerJoinsContributesAndClaimsABox)
{
    hand.TakePicture("shopping-join");
    ASSERT_NO_FATAL_FAILURE(JoinAClub());
    ASSERT_NO_FATAL_FAILURE(WaitForTheClub(30));
    EXPECT_EQ(TeamShopping().Face().waiting, 0) << "no red dot without a contribution";
    ASSERT_NO_FATAL_FAILURE(Open());
    Tap(Part(window, bar + "T1.Btn_OpenBox"));
    EXPECT_FALSE(Shows(chest));
    auto &ranking = static_cast<gui::List &>(Part(window, "TeamShoppingCom.List_TeamRank"));
    EXPECT_EQ(ranking.Count(), std::ssize(Treasure().members) + 1) << "with one heading";
    ranking.ScrollToRow(ranking.Count() - 1);
    hand.TakePicture("shopping-idle");

    Tap(Part(window, "TeamShoppingCom.Btn_QuestionMark"));
    hand.TakePicture("shopping-rules");
    Tap(Part(rules, "TeamShoppingTipCom.Btn_Play"));
    EXPECT_TRUE(Shows(UISortingOrder::GainUI_UIView) && !Shows(window));
    ReturnHome();
    WinLevel(home);
    // The "+1" shows only for a while on the home button, so it is awaited here; after ReturnHome
    // the progress still to be shown must be back at 0.
    EXPECT_TRUE(
        WaitFor([] { return static_cast<gui::Component *>(HomeButton())->Find<gui::Text>("Com_Collection.title")->GetText() == "+1"; }));
    ReturnHome();
    EXPECT_EQ(TeamShopping().Data().ShowAddProgress, 0);
    EXPECT_EQ(Treasure().PlayerLevel, 1);
    EXPECT_GT(TeamShopping().Face().waiting, 0);
    hand.TakePicture("shopping-home");

    ASSERT_NO_FATAL_FAILURE(Open());
    hand.TakePicture("shopping-ready");
    // Taken after the win, so that only the box can change the balance from here on.
    const int coins = Coins();
    hand.Tap(Part(window, bar + "T1.Loader_Box"));
    game.Pass(1);
    EXPECT_TRUE(Shows(chest) && !Shows(window));
    ASSERT_NO_FATAL_FAILURE(TapThroughChests());
    ASSERT_GT(CoinsIn(0), 0);
    EXPECT_EQ(Coins(), coins + CoinsIn(0));
    EXPECT_FALSE(Part(window, bar + "T1.Btn_OpenBox").OnScreen());
    hand.TakePicture("shopping-claimed");
    // The same picture that claimed the box before now only shows its contents in a bubble.
    Tap(Part(window, bar + "T1.Loader_Box"));
    EXPECT_TRUE(Part(window, "RewardBubble").OnScreen());
    hand.TakePicture("shopping-bubble");
    Tap(Part(window, "TeamShoppingCom.Btn_Close"));

    ASSERT_TRUE(Restart());
    game.Pass(3);
    EXPECT_FALSE(TeamShopping().IsUIPoping()) << "it opens by itself once per period";
    EXPECT_EQ(Treasure().RewardStatus.at(0), RewardStatus::Opened);
}

TEST_P(ShoppingWithFault, ABoxIsPaidOnce)
{
    ASSERT_NO_FATAL_FAILURE(EarnTheFirstBox());
    const int coins = Coins();
    server->faults.Next(GetParam(), 1);
    // A silent server sends no reply to wait for, so the game must run on without one.
    waitsForReplies = GetParam() != Fault::Silent;
    // Two claims in a row, the first given directly to the button and the second by hand. Together
    // with the fault they must still bring a single payment.
    Part(window, bar + "T1.Btn_OpenBox").Click();
    hand.Tap(Part(window, bar + "T1.Btn_OpenBox"));
    // Without waiting for replies, game time would outrun the server, so each frame also sleeps 5
    // ms. At worst, 60000 frames take 5 minutes of real time.
    for(int frame = 0; frame < 60'000 && !Shows(chest); ++frame)
    {
        if(!waitsForReplies)
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        game.Pass(Hand::frame);
    }
    waitsForReplies = true;
    ASSERT_TRUE(Shows(chest));
    ASSERT_NO_FATAL_FAILURE(TapThroughChests());
    EXPECT_EQ(Coins(), coins + CoinsIn(0));
    EXPECT_TRUE(Shows(window) && !Shows(overlay));
}

// Each fault becomes a test case of its own, six in all.
INSTANTIATE_TEST_SUITE_P(Claim, ShoppingWithFault,
                         testing::Values(Fault::RequestLost, Fault::ReplyLost, Fault::Error, Fault::Garbled, Fault::Late, Fault::Silent));

TEST_F(ShoppingTest, AClaimCutOffByAKillIsPaidAfterTheRestartAndNeverAgain)
{
    ASSERT_NO_FATAL_FAILURE(EarnTheFirstBox());
    const int coins = Coins(), prize = CoinsIn(0);
    // The replies stay lost for both attempts, so the player gets no coins yet, and after 9
    // seconds the waiting overlay must have let go.
    server->faults.Next(Fault::ReplyLost, 1000);
    for(int attempt = 0; attempt < 2; ++attempt) // the second claim is sent while the first is still being repeated
    {
        hand.Tap(Part(window, bar + "T1.Btn_OpenBox"));
        game.Pass(9);
        EXPECT_FALSE(Shows(overlay));
    }
    EXPECT_EQ(Coins(), coins);
    server->faults.Next(Fault::None, 0);

    ASSERT_TRUE(Restart());
    // Stops at the chest, which appears by itself: the restarted game finishes the open claim
    // without another tap. The second restart shows that it is then settled for good.
    ReturnHome(chest);
    ASSERT_NO_FATAL_FAILURE(TapThroughChests());
    EXPECT_EQ(Coins(), coins + prize);
    ASSERT_TRUE(Restart());
    game.Pass(3);
    EXPECT_FALSE(Shows(chest));
    EXPECT_EQ(Coins(), coins + prize);
}

TEST_F(ShoppingTest, LeftoverBoxesAreClaimedAfterTheEndAndTheNextCycleStartsAfresh)
{
    ASSERT_NO_FATAL_FAILURE(EarnTheFirstBox());
    SkipTo(Noon(2026, 1, 19));
    game.Pass(1);
    Tap(Part(window, "TeamShoppingCom.Btn_Close"));
    EXPECT_FALSE(HomeButton());
    EXPECT_EQ(Treasure().RemainingSeconds, 0);
    // Added up before the restart, while the old treasure and its unlocked boxes are still loaded.
    // More than one box is required, so that paying just the first would be noticed.
    int expected = Coins();
    ASSERT_GT(TeamShopping().UnlockedBoxes().size(), 1u);
    for(const int box : TeamShopping().UnlockedBoxes())
        expected += CoinsIn(std::size_t(box));

    ASSERT_TRUE(Restart());
    ASSERT_TRUE(WaitFor([this] { return Shows(chest); }));
    EXPECT_EQ(Coins(), expected) << "all are paid before the first one is shown";
    ASSERT_NO_FATAL_FAILURE(TapThroughChests());

    ASSERT_TRUE(RestartAt(Noon(2026, 1, 29)));
    EXPECT_TRUE(WaitFor([this] { return Shows(window); }));
    // The 29th lies in the next cycle. The club remains, so the main window opens instead of the
    // intro, but the old contribution no longer counts.
    EXPECT_EQ(TeamShopping().GetRewardState(), RewardState::NeedContribute);
}

TEST_F(ShoppingTest, ACycleThatBeginsWhileTheGameIsOpenIsReadAtOnce)
{
    const std::int64_t first = Treasure().Id;
    // Passes through the gap between two cycles without a restart. A greater Id together with
    // remaining time proves that the new cycle was read and not the old one kept.
    SkipTo(Noon(2026, 1, 19));
    game.Pass(1);
    SkipTo(Noon(2026, 1, 29));
    GameEntry::ActivityManager().RequestActivityOpen();
    EXPECT_TRUE(WaitFor([first] { return Treasure().Id > first && Treasure().RemainingSeconds > 0; }));
}

TEST_F(ShoppingTest, TheTreasureAppearsWhenTheLoginSucceedsLate)
{
    // Enough errors to spoil the whole login, so the game starts without a treasure and without
    // its button.
    server->faults.Next(Fault::Error, 1000);
    ASSERT_TRUE(Restart());
    game.Pass(3);
    EXPECT_FALSE(HomeButton());
    server->faults.Next(Fault::None, 0);
    Tap(Part(home, "BottomCom.Btn_Bottom3")); // the club page repeats the login
    EXPECT_TRUE(WaitFor([] { return HomeButton() != nullptr; }));
}

TEST_F(ShoppingTest, ASilentServerHoldsThePlayerOnlyForAMoment)
{
    GameEntry::UIManager().CloseUI(intro);
    server->faults.Next(Fault::Silent, 1000);
    waitsForReplies = false;
    // Runs the checks after login by hand while no reply can come. The queue of home windows must
    // finish within the limit of 2, and the input lock must be free again.
    TeamShopping().PostLoginCheck();
    Home().StartAutoPopWindow();
    EXPECT_TRUE(WaitFor([] { return !Home().Popups().Running(); }, 2));
    EXPECT_FALSE(gui::InputLock::Held());
    waitsForReplies = true;
}

// With an empty reward table the box's reward set cannot be found, so the activity has to withdraw
// instead of offering a prize it cannot pay.
TEST_F(ShoppingTest, ABoxThatTheGameCannotPayHidesTheTreasure)
{
    GameEntry::ConfigManager().rewardSetInfoDic.Change() = {};
    TeamShopping().GetTreasureInfo(false);
    game.Pass(1);
    EXPECT_FALSE(TeamShopping().ActivityCanShow() || HomeButton());
}

TEST_F(ShoppingTest, ALegacyRecordMovesOnceAndSurvivesTheOpening)
{
    // The intro has already been shown in this game, so the new record is removed first; otherwise
    // the restart would have no need of the old one. The intro staying away shows that hasPoped
    // was carried over, and its absence from the old record shows that it was moved and not
    // copied.
    GameEntry::PlayerSettingComponent().DeleteSetting(PlayerSettingEnum::ServerActivityTeamShopping);
    SaveText(PlayerSettingEnum::ActivityTeamShopping, R"({"hasPoped":true,"ShowAddProgress":0})");
    game.Pass(0.1);
    ASSERT_TRUE(Restart());
    game.Pass(3);
    EXPECT_TRUE(TeamShopping().ActivityCanShow() && !Shows(intro));
    EXPECT_EQ(ReadText(PlayerSettingEnum::ActivityTeamShopping).find("hasPoped"), std::string::npos);
}

// Turns the awaited result into a plain variable the test can read. `refusal` is held by
// reference, so it must outlive the task.
static Task<> Refuse(TeamManager::Outcome outcome, TeamManager::Refusal &refusal)
{
    const TeamManager::Result result = co_await outcome;
    refusal = result.refusal;
}

TEST_F(ShoppingTest, WinsForAnotherClubLoseTheBoxes)
{
    ASSERT_NO_FATAL_FAILURE(JoinAClub());
    WinLevel();
    // Picks a club that is certainly different: from club 1 to 2, from any other to 1.
    const std::int64_t next = GameEntry::Team().User().TeamId == 1 ? 2 : 1;
    GameEntry::Team().LeaveTeam();
    game.Pass(1);
    GameEntry::Team().JoinTeam(next);
    game.Pass(1);
    ASSERT_NO_FATAL_FAILURE(Open());
    EXPECT_EQ(TeamShopping().GetRewardState(), RewardState::LoseQualification);
    EXPECT_TRUE(Part(window, "TeamShoppingCom.PB_TeamShopping").Grey());
    // Starts as None, so a claim that never wrote its answer would fail the comparison below.
    auto refusal = TeamManager::Refusal::None;
    const Task<> claim = Refuse(TeamShopping().GetTreasureRewardInfo({0}), refusal);
    ASSERT_TRUE(WaitFor([&] { return claim.Done(); }));
    EXPECT_EQ(refusal, TeamManager::Refusal::Other) << "not a missing connection";
    hand.TakePicture("shopping-other-club");
}

// At level 20 the intro offers a preview labelled "Level 21". One spoiled request must end in a
// tip with nothing left open, and the next tap must work as usual.
TEST_F(LockedShoppingTest, ThePreviewNamesTheLevelAndAFailedRequestLeavesTheButtonUsable)
{
    EXPECT_TRUE(Part(intro, "OpenTeamShoppingCom.Btn_Preview").OnScreen());
    EXPECT_EQ(static_cast<gui::Text &>(Part(intro, "OpenTeamShoppingCom.Btn_Preview.title")).GetText(), "Level 21");
    hand.TakePicture("shopping-locked");
    Tap(Part(intro, "OpenTeamShoppingCom.Btn_Close"));
    server->faults.Next(Fault::Error, 1);
    Tap(*HomeButton());
    EXPECT_TRUE(Shows(UISortingOrder::TipUI_UIView));
    EXPECT_FALSE(TeamShopping().IsUIPoping() || Shows(overlay));
    Tap(*HomeButton());
    EXPECT_TRUE(Shows(intro));
}
