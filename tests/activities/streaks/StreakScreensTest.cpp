/*
 * Plays the climbing tower and the streak cup through their screens: a simulated player taps named
 * parts, and the tests compare texts, coins and activity state. The fixtures choose the day, the
 * player's level, a second activity and the platform services, while their helpers put the player
 * on a floor or end the cup period. Taps are mixed with direct changes to the activity data; wins
 * added that way reach the tower screen through PopWindow. Screens need game time to settle, so
 * the helpers wait before they press.
 */
#include "activities/piggy_bank/ActivityLittlePig.h"
#include "activities/streak_climb/ActivityStreakClimb.h"
#include "activities/streak_rank/ActivityStreakRank.h"
#include "data/player/PlayerGameData.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/gui/List.h"
#include "engine/gui/Text.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/ui/UISortingOrder.h"
#include "tests/support/LiveGame.h"
#include "tests/support/PlayTest.h"
#include "tests/support/StandInActivity.h"
#include "tools/play/WindowCloser.h"
#include "ui/screens/home/HomePage.h"
#include "ui/screens/home/MainMenu_UIView.h"

using enum UISortingOrder;

static ActivityStreakClimb &Tower() { return GameEntry::DataManager().Get<ActivityStreakClimb>(); }
static ActivityStreakRank &Cup() { return GameEntry::DataManager().Get<ActivityStreakRank>(); }
static int Coins() { return GameEntry::DataManager().PlayerGameData.GoldCnt; }
// Expected prizes are read from the game's own table, so the tests hold for whatever amounts it
// carries.
static int CoinsIn(int rewardSet) { return GameEntry::ConfigManager().rewardSetInfoDic[rewardSet].GoldCnt; }

namespace
{
struct StreakScreens : PlayTest
{
    // The clock starts half a day before `day` full days have passed since newYear. Day 16 gives
    // 16 * 86400 - 43200 = 1339200 seconds, or 15.5 days. The tower is part of each setup, and
    // `other` adds the second activity.
    StreakScreens(int day, int level, ActivityType other, const char *services = "store=yes")
        : PlayTest({.level = level,
                    .now = LiveGame::newYear + day * 86400 - 43200,
                    .services = services,
                    .activities = {ActivityType::ActivityStreakClimb, other}})
    {
    }

    std::string Words(UISortingOrder screen, const std::string &path) { return static_cast<gui::Text &>(Part(screen, path)).GetText(); }
    // A failed ASSERT_TRUE returns from this helper only, so the calling test goes on with its
    // next step. The half second afterwards lets a screen that has just appeared settle before it
    // is tapped.
    void Await(UISortingOrder screen)
    {
        ASSERT_TRUE(WaitFor([&] { return Shows(screen); })) << int(screen);
        game.Pass(0.5);
    }
    void TapHomeButton(ActivityType type)
    {
        // The word `class` is needed here: `using enum` brings in an enumerator of the same name,
        // which hides the class in ordinary lookup.
        hand.Tap(*GameEntry::UIManager().GetShowingUI<class MainMenu_UIView>()->Middle().buttons.GetButtonByType(type));
    }
    // Walks through the pause window to its last question, where `button` is the answer. The
    // default quits the level; "PauseCom.Btn_Stay" gives the other answer. A streak question, if
    // one is due, is on screen when this returns.
    void AskToLeave(const char *button = "PauseCom.Btn_QuitConfirm")
    {
        Press(GameStageUI_UIView, "PauseBtn");
        game.Pass(0.5);
        Press(PauseUIWin_UIView, "PauseCom.Btn_Quit");
        game.Pass(0.5);
        Press(PauseUIWin_UIView, button);
        game.Pass(0.7);
    }
    void FailAndGiveUp()
    {
        // Must be stored before the level fails, so that the failure window already finds the free
        // revival marked as used.
        GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::isNewPlayerFreeRevived, true);
        FailLevel();
        GiveUp();
    }
    // Separate from FailAndGiveUp because a player who answers a streak question with "stay" is
    // back at the same failure window and can give up a second time without failing again.
    void GiveUp()
    {
        Await(LevelFailedUIWin_UIView);
        game.Pass(1.2);
        Press(LevelFailedUIWin_UIView, "LevelFailedCom.Com_LevelFailed.btn_GiveUp");
        game.Pass(0.7);
    }
};

struct TowerScreens : StreakScreens
{
    explicit TowerScreens(int level = 21, ActivityType other = ActivityType::StreakRank, const char *services = "store=yes")
        : StreakScreens(16, level, other, services)
    {
    }

    void AwaitLanding()
    {
        Await(StreakClimbUI_UIView);
        // The tower shows before it can be left: during the opening flight Btn_Close is not on
        // screen. Waiting until the button has a place to tap marks the end of the flight.
        ASSERT_TRUE(WaitFor([&] { return PlaceToTap(Part(StreakClimbUI_UIView, "Btn_Close")).has_value(); }));
        game.Pass(0.5);
    }
    // A new run stands on floor 1, so floor 7 takes 6 added wins. PopWindow then plays the climb,
    // and the second ReturnHome leaves the tower and any chests it opened, so that the test proper
    // starts from the home screen.
    void StartOnFloor(int floor)
    {
        ASSERT_TRUE(game.Start());
        Tower().AddStreakCnt(floor - 1);
        ReturnHome();
        Tower().PopWindow();
        ReturnHome();
    }
};

// Level 12 is one below the level 13 that the preview names, so the tower is still closed to this
// player.
struct LockedTower : TowerScreens
{
    LockedTower() : TowerScreens(12) {}
};

// Replaces the default store service with videos that take a while, which leaves time to tap
// something else before one ends.
struct TowerWithSlowVideos : TowerScreens
{
    TowerWithSlowVideos() : TowerScreens(21, ActivityType::StreakRank, "ads=yes,2500") {}
};

struct TowerWithOffer : TowerScreens
{
    TowerWithOffer() : TowerScreens(21, ActivityType::LittlePig) {}
};

struct CupScreens : StreakScreens
{
    CupScreens() : StreakScreens(8, 51, ActivityType::StreakRank) {}

    void WinTheCup()
    {
        // PlayerId counts from 1 and PlayerList from 0, so player 1 is entry 0. The score of 9000
        // also beats the 5000 that one test gives to a rival.
        Cup().PlayerList[std::size_t(Cup().PlayerId - 1)].Value = 9000;
        // Four days carry the clock past the end of the period; the result is there once
        // FinishRewardId is no longer 0.
        game.device.Pass(4 * 86400);
        ASSERT_TRUE(WaitFor([] { return Cup().FinishRewardId != 0; }));
    }
};
}

// Follows one run from floor 1: a win reaches floor 2 and its chest, a second win and an added one
// reach floor 4, a loss drops the player to 2, and 18 more wins lead to the top.
TEST_F(TowerScreens, APlayerClimbsStaysFallsAndReachesTheTop)
{
    ASSERT_TRUE(game.Start());
    Await(StreakClimbUI_UIView);
    hand.TakePicture("tower-top");
    EXPECT_TRUE(Part(StreakClimbUI_UIView, "RewardBubble").OnScreen());
    EXPECT_FALSE(Part(StreakClimbUI_UIView, "Btn_Close").OnScreen());
    AwaitLanding();
    hand.TakePicture("tower-ground");
    Press(StreakClimbUI_UIView, "Btn_Play");
    Await(GainUI_UIView);

    WinLevel(StreakClimbUI_UIView);
    Await(OpenChestUI_UIView);
    EXPECT_EQ(Tower().GetListOfRewardClaimedLevel(), std::vector{2});
    ReturnHome();
    WinLevel();
    Tower().AddStreakCnt(1);
    Tower().PopWindow();
    AwaitLanding();
    hand.TakePicture("tower-climbed");
    // The label names the floor where the tower was last shown, not the current one. It was last
    // seen on floor 2, though the player now stands on 4.
    EXPECT_EQ(Words(StreakClimbUI_UIView, "Text_CurrentLevel"), "Last stop: floor 2");

    player.EnterNextLevel();
    AskToLeave();
    EXPECT_FALSE(Shows(PauseUIWin_UIView));
    // While the question is open the level takes no input; staying has to give that back.
    EXPECT_FALSE(Levels().CanPropClick());
    EXPECT_EQ(Words(StreakClimbFailedUI_UIView, "StreakClimbUI.Text_Warning"), "You will drop to floor 2!");
    Press(StreakClimbFailedUI_UIView, "StreakClimbUI.Btn_Stay");
    game.Pass(0.5);
    EXPECT_TRUE(Levels().CanPropClick());

    FailAndGiveUp();
    Press(StreakClimbFailedUI_UIView, "StreakClimbUI.Btn_Stay");
    GiveUp();
    // Giving up twice with a "stay" in between must cost nothing yet. The floor drops only once
    // the quit is confirmed.
    EXPECT_EQ(Tower().CurrentProgress, 4);
    Press(StreakClimbFailedUI_UIView, "StreakClimbUI.Btn_QuitConfirm");
    AwaitLanding();
    EXPECT_EQ(Words(StreakClimbUI_UIView, "Text_CurrentLevel"), "Last stop: floor 4");
    ReturnHome();

    int coins = Coins();
    Tower().AddStreakCnt(18);
    // The sum has to be taken before PopWindow, while the chests are still listed as due.
    // Comparing it with the balance at the end shows that each due chest is paid exactly once.
    for(const Activity_StreakClimbInfo &chest : Tower().GetActivityInfoWithRewardNeedRecieve())
        coins += CoinsIn(chest.RewardSetID);
    Tower().PopWindow();
    game.Pass(3);
    hand.TakePicture("tower-flight");
    Await(OpenChestUI_UIView);
    ReturnHome();
    EXPECT_EQ(Coins(), coins);
    EXPECT_FALSE(Tower().ActivityCanShow());
    EXPECT_FALSE(Tower().IsUIPoping());
}

TEST_F(TowerScreens, ATowerTooShortToScrollOrWithoutFloorsTakesInput)
{
    StartOnFloor(1);
    // The one row left in the table gets 2, 1 and 0 in its third field in turn. InitActivity must
    // run after each change so that the activity takes up the new table. In each case the screen
    // has to land and close by its button.
    for(const int top : {2, 1, 0})
    {
        auto &floors = GameEntry::ConfigManager().activity_StreakClimbInfo.Change();
        floors = {};
        floors[1] = {1, 1, top, 1080, "1"};
        Tower().InitActivity();
        if(top == 1)
            Tower().SetRewardStatus(1, true);
        GameEntry::UIManager().OpenUI(StreakClimbUI_UIView);
        AwaitLanding();
        Press(StreakClimbUI_UIView, "Btn_Close");
        game.Pass(0.5);
        EXPECT_FALSE(Shows(StreakClimbUI_UIView)) << top;
    }
}

TEST_F(TowerScreens, AChestThatIsDueWhenTheRunEndsReachesTheCounter)
{
    StartOnFloor(1);
    // No PopWindow follows, so the chests of these floors are still unpaid when the run ends.
    Tower().AddStreakCnt(4);
    int coins = Coins();
    for(const Activity_StreakClimbInfo &chest : Tower().GetActivityInfoWithRewardNeedRecieve())
        coins += CoinsIn(chest.RewardSetID);
    // Guards against an empty check: without a due chest the final comparison would hold even if
    // nothing were paid.
    ASSERT_GT(coins, Coins());
    // Moves the clock to one minute past the end of the run, whatever the time is now.
    game.device.Pass(double(Tower().ActivityEndTime - TimeComponent::Ts() + 60));
    game.Pass(3);
    EXPECT_EQ(Coins(), coins);
    EXPECT_EQ(Words(MainMenu_UIView, "Btn_PlayerGold.Text_Cnt"), ToText(coins));
}

TEST_F(TowerWithOffer, TheQuestionBeforeAFallSellsAnOfferAndRestartsTheLevel)
{
    StartOnFloor(19);
    for(int win = 0; win < 30; ++win)
        GameEntry::DataManager().Get<ActivityLittlePig>().AddLittlePigGold();
    player.EnterNextLevel();
    // Staying in the pause window restarts the level, which costs the streak just as quitting
    // does, so the same question appears.
    AskToLeave("PauseCom.Btn_Stay");
    hand.TakePicture("tower-quit");
    EXPECT_EQ(Words(StreakClimbFailedUI_UIView, "StreakClimbUI.Climb.Jewel_0.Text_Index"), "17");
    auto &boxes = static_cast<gui::List &>(Part(StreakClimbFailedUI_UIView, "StreakClimbUI.Com_Box.Com_BoxList"));
    const int coins = Coins();
    ASSERT_GT(boxes.Count(), 0);
    hand.Tap(*boxes.RowAt(0)->Find("Buy_Btn"));
    game.Pass(6);
    EXPECT_GT(Coins(), coins);
    // The row is fetched again after the purchase instead of being kept from before, and its
    // button must no longer take taps. The question itself stays open, so the level is still
    // blocked.
    EXPECT_FALSE(boxes.RowAt(0)->Find("Buy_Btn")->Touchable()) << "sold";
    EXPECT_FALSE(Levels().CanPropClick());

    Press(StreakClimbFailedUI_UIView, "StreakClimbUI.Btn_QuitConfirm");
    AwaitLanding();
    hand.TakePicture("tower-fallen");
    EXPECT_EQ(Tower().CurrentProgress, 14);
    Press(StreakClimbUI_UIView, "Btn_Play");
    game.Pass(1);
    Press(GainUI_UIView, "GainUICom.PlayBtn");
    ASSERT_TRUE(WaitFor([&] { return !Shows(GainUI_UIView) && Levels().CanPropClick(); }));

    // The fall ended on floor 14. One win above it gives the player something to lose again,
    // without which no question would come.
    Tower().AddStreakCnt(1);
    Levels().GetLevel()->Fail(FailedType::out_of_time);
    Await(LevelFailedUIWin_UIView);
    game.Pass(1.2);
    Press(LevelFailedUIWin_UIView, "LevelFailedCom.Com_LevelFailed.Btn_Pay");
    game.Pass(1);
    AskToLeave();
    EXPECT_FALSE(Part(StreakClimbFailedUI_UIView, "StreakClimbUI.Com_Box").OnScreen()) << "only a full tray brings offers";
}

// The first quit drops the player from 7 to 5. Floor 5 holds, so the second loss asks nothing,
// goes straight on to the pre-level window and leaves the progress at 5.
TEST_F(TowerScreens, QuittingShowsTheFallAtHomeAndAChestFloorIsSafe)
{
    StartOnFloor(7);
    player.EnterNextLevel();
    AskToLeave();
    Press(StreakClimbFailedUI_UIView, "StreakClimbUI.Btn_QuitConfirm");
    AwaitLanding();
    EXPECT_TRUE(Shows(UISortingOrder::MainMenu_UIView));
    EXPECT_EQ(Words(StreakClimbUI_UIView, "Text_CurrentLevel"), "Last stop: floor 7");
    ReturnHome();

    player.EnterNextLevel();
    FailAndGiveUp();
    EXPECT_FALSE(Shows(StreakLeaveUI_UIView) || Shows(StreakClimbFailedUI_UIView)) << "nothing can be lost";
    Await(GainUI_UIView);
    EXPECT_EQ(Tower().CurrentProgress, 5);
}

TEST_F(TowerWithOffer, WithAStreakInTheCupOneQuestionShowsBoth)
{
    StartOnFloor(7);
    player.EnterNextLevel();
    // Stands in for a cup with a streak at stake, and has to live until the end of the test. With
    // both losses pending, one window must carry the cup's part and the tower's warning.
    const struct : StandInActivity, StreakRankRole
    {
        bool LosesStreakOnLeaving() const override { return true; }
    } cup; // the calendar never runs both at once, so the real one is not in this game
    AskToLeave();
    EXPECT_TRUE(Part(StreakLeaveUI_UIView, "Com_StreakRankLeave").OnScreen());
    EXPECT_EQ(Words(StreakLeaveUI_UIView, "Text_StreakClimbWarning"), "You will drop to floor 5!");
    hand.Press(Key::Escape);
    EXPECT_TRUE(WaitFor([&] { return Levels().CanPropClick(); })) << "Escape goes back to the level";
}

TEST_F(TowerScreens, ThePreLevelWindowTakesItsStateAsANumber)
{
    StartOnFloor(1);
    GameEntry::UIManager().OpenUI(GainUI_UIView, 0);
    Await(GainUI_UIView);
    Press(GainUI_UIView, "GainUICom.PlayBtn");
    EXPECT_TRUE(WaitFor([&] { return Levels().GetLevel() != nullptr; }));
}

TEST_F(TowerWithSlowVideos, AQuestionClosesWhenAVideoRevivesTheLevel)
{
    StartOnFloor(7);
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::isNewPlayerFreeRevived, true);
    player.EnterNextLevel();
    FailLevel();
    Await(LevelFailedUIWin_UIView);
    game.Pass(1.2);
    // The video is started first and the player gives up while it is still running. The question
    // is up 0.7 seconds later; when the video then revives the level, the question and the failure
    // window must both go.
    Press(LevelFailedUIWin_UIView, "LevelFailedCom.Com_LevelFailed.btn_WatchADRevive");
    Press(LevelFailedUIWin_UIView, "LevelFailedCom.Com_LevelFailed.btn_GiveUp");
    game.Pass(0.7);
    EXPECT_TRUE(Shows(StreakLeaveUI_UIView) || Shows(StreakClimbFailedUI_UIView));
    game.Pass(4);
    EXPECT_TRUE(Levels().CanPropClick());
    EXPECT_FALSE(Shows(StreakLeaveUI_UIView) || Shows(StreakClimbFailedUI_UIView) || Shows(LevelFailedUIWin_UIView));
    // Clearing the level shows that the revived level can really be played to its end.
    ClearLevel();
    ReturnHome();
}

TEST_F(LockedTower, ThePreviewNamesItsLevelAndClosesByItsMask)
{
    ASSERT_TRUE(game.Start());
    ReturnHome();
    TapHomeButton(ActivityType::ActivityStreakClimb);
    Await(PreviewStreakClimbUI_UIView);
    hand.TakePicture("tower-preview");
    EXPECT_EQ(Words(PreviewStreakClimbUI_UIView, "PreviewStreakClimbCom.Text_TipPreview"), "Opens at level 13");
    hand.Tap({540, 1800});
    game.Pass(0.5);
    EXPECT_FALSE(Tower().IsUIPoping());
}

// Covers the cup from its opening window to the prize. The streak is first kept for coins, then
// given up, and the result is claimed after the period ends.
TEST_F(CupScreens, APlayerJoinsKeepsTheStreakForCoinsAndIsPaidOnce)
{
    ASSERT_TRUE(game.Start());
    ReturnHome(StreakRankOpenUI_UIView);
    game.Pass(0.5);
    hand.TakePicture("cup-start");
    Press(StreakRankOpenUI_UIView, "Com_StreakRankOpen.Btn_Tip");
    Await(StreakRankTipUI_UIView);
    game.Pass(0.5);
    hand.TakePicture("cup-rules");
    hand.Tap({540, 1800});
    game.Pass(0.5);
    EXPECT_FALSE(Shows(StreakRankTipUI_UIView));
    Press(StreakRankOpenUI_UIView, "Com_StreakRankOpen.Btn_Go");
    WinLevel();
    EXPECT_EQ(Cup().ShowAddProgress, 0);

    TapHomeButton(ActivityType::StreakRank);
    Await(StreakRankUI_UIView);
    EXPECT_EQ(Words(StreakRankUI_UIView, "Com_StreakRank.Com_Self.Text_Score"), "10");
    hand.Tap(*static_cast<gui::List &>(Part(StreakRankUI_UIView, "Com_StreakRank.List_Rank")).RowAt(3)->Find("Ldr_Box"));
    game.Pass(0.5);
    EXPECT_TRUE(Part(StreakRankUI_UIView, "RewardBubble").OnScreen());
    hand.TakePicture("cup-board");

    player.EnterNextLevel();
    // With no coins left, playing on leads to the free coin window instead of a payment.
    GameEntry::DataManager().PlayerGameData.CostGold(Coins());
    FailAndGiveUp();
    hand.TakePicture("cup-leave");
    hand.Press(Key::Escape); // gives up nothing
    Press(StreakLeaveUI_UIView, "Com_StreakRankLeave.Btn_PlayOn");
    Await(FreeCoinWin_UIView);
    GameEntry::DataManager().PlayerGameData.AddGold(1000);
    GameEntry::UIManager().CloseUI(FreeCoinWin_UIView);
    game.Pass(1);
    Press(StreakLeaveUI_UIView, "Com_StreakRankLeave.Btn_PlayOn");
    // The second press is deliberate. From 1000 coins exactly 900 must remain, so the price of 100
    // is taken once although the button was pressed twice.
    Press(StreakLeaveUI_UIView, "Com_StreakRankLeave.Btn_PlayOn");
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick() && !Shows(StreakLeaveUI_UIView); }));
    EXPECT_EQ(Coins(), 900);
    EXPECT_EQ(Cup().GetPlayerWinStreakCount(), 1);

    game.Pass(1);
    AskToLeave();
    Press(StreakLeaveUI_UIView, "Com_StreakRankLeave.Btn_Leave");
    game.Pass(1);
    EXPECT_EQ(Cup().GetPlayerWinStreakCount(), 0);
    WinTheCup();
    ReturnHome(StreakRankFinishUI_UIView);
    game.Pass(0.5);
    hand.TakePicture("cup-result");
    // The prize is added up before the claim, because claiming resets FinishRewardId to 0.
    const int coins = Coins() + CoinsIn(Cup().FinishRewardId);
    Press(StreakRankFinishUI_UIView, "Com_StreakRankFinish.Btn_Claim");
    Await(OpenChestUI_UIView);
    ReturnHome();
    EXPECT_EQ(Coins(), coins);
    EXPECT_FALSE(Cup().ActivityCanShow());
}

TEST_F(CupScreens, TheBoardClosesWhenThePeriodEndsAndTheButtonLeadsToThePrize)
{
    ASSERT_TRUE(game.Start());
    ReturnHome();
    Cup().InitActivity();
    const int last = Cup().SortedPlayerIdList.back();
    // The score changes behind the sorted list, so the former last player comes first only if
    // opening the board sorts again.
    Cup().PlayerList[std::size_t(last - 1)].Value = 5000; // since the standings were sorted
    Cup().SelectOpenUI();
    Await(StreakRankUI_UIView);
    EXPECT_EQ(Cup().SortedPlayerIdList.front(), last);
    WinTheCup();
    ASSERT_TRUE(WaitFor([&] { return !Shows(StreakRankUI_UIView); }));
    const int prize = CoinsIn(Cup().FinishRewardId);
    // The same call that opened the board now leads to the result window, because a prize is
    // waiting.
    Cup().SelectOpenUI();
    Await(StreakRankFinishUI_UIView);
    const int coins = Coins();
    hand.Tap({540, 1850});
    // Checked straight after the tap and before the chest appears: the coins are booked at once,
    // and the chest only shows them.
    EXPECT_EQ(Coins(), coins + prize);
    Await(OpenChestUI_UIView);
    EXPECT_EQ(Cup().FinishRewardId, 0);
}
