/*
 * Follows a level from its last move to the window after it: won, lost, revived, given up, paused
 * or interrupted by a restart. Most tests enter a level, force its end with Win or Lose, wait for
 * the window and press its buttons, then compare coins, counters and visible windows. Several
 * first mark the new player's free revival as used, because the failure window otherwise offers
 * that instead of its usual buttons. After a revival they wait until goods can be tapped again
 * before they force the next end.
 */
#include "activities/chests/ActivityLoopChest.h"
#include "data/player/InPurchaseData.h"
#include "data/player/PlayerGameData.h"
#include "data/player/RewardGetData.h"
#include "engine/graphics/Effect.h"
#include "engine/gui/Controller.h"
#include "engine/gui/List.h"
#include "engine/gui/Picture.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/TimeComponent.h"
#include "frame/ui/UISortingOrder.h"
#include "game/view/LevelScene.h"
#include "platform/ads/AdManager.h"
#include "tests/support/ServerPlayTest.h"
#include "tests/support/StandInActivity.h"
#include "ui/screens/level/LevelSuccessUIWin_UIView.h"

// The end of a level and the windows that follow it.
struct EndingTest : PlayTest
{
    using PlayTest::PlayTest;
    static constexpr UISortingOrder failed = UISortingOrder::LevelFailedUIWin_UIView, won = UISortingOrder::LevelSuccessUIWin_UIView,
                                    unlocked = UISortingOrder::GameWinCollectUI_UIView, before = UISortingOrder::GainUI_UIView,
                                    pause = UISortingOrder::PauseUIWin_UIView;

    // Compared with an earlier reading in the tests, which expect it to grow by one per level
    // given up.
    int GivenUp() { return GameEntry::DataManager().LevelData.failedTimesSinceLastLvl; }
    int Coins() { return GameEntry::DataManager().PlayerGameData.GoldCnt; }
    // Shared by all tests that look at the failure window. It also presses Escape each time, so
    // every such look checks that the window stays. The ASSERTs end this method, not the test that
    // called it.
    void SeeFailure(const std::string &picture)
    {
        ASSERT_TRUE(WaitFor([&] { return Shows(failed); }));
        game.Pass(2);
        hand.TakePicture(picture);
        hand.Press(Key::Escape);
        game.Pass(0.5);
        ASSERT_TRUE(Shows(failed)) << "Escape gives up no level";
    }
};

TEST(Wheel, MultipliesByWhatThePointerIsOver)
{
    // The wheel is symmetric over a width of 638: the edge at 118 has its mirror at 638 - 118 =
    // 520, and the one at 252 at 638 - 252 = 386. Both ends, 0 and 638, still count, and a pointer
    // beyond them gives 0.
    struct Case
    {
        float x;
        double times;
    } cases[] = {{-1, 0}, {0, 1.5}, {117, 1.5}, {118, 2}, {252, 3}, {385, 3}, {386, 2}, {520, 1.5}, {638, 1.5}, {639, 0}};
    for(const auto &[x, times] : cases)
        EXPECT_EQ(LevelSuccessUIWin_UIView::Multiplier(x), times) << x;
}

TEST_F(EndingTest, AWonLevelLeadsToTheNextOne)
{
    Enter(4);
    Win();
    ASSERT_TRUE(WaitFor([&] { return Shows(UISortingOrder::GameWinEffUI_UIView); }));
    game.Pass(1.4);
    hand.TakePicture("win-effects");
    ASSERT_TRUE(WaitFor([&] { return Shows(won); }));
    game.Pass(0.3);
    hand.TakePicture("win-star");
    game.Pass(2);
    hand.TakePicture("win");
    Press(won, "LevelSuccessCom.BtnNext");
    game.Pass(1);
    EXPECT_TRUE(Shows(before));
    EXPECT_FALSE(Shows(won));
    // Level 4 was won, so the index already names level 5 while the window before it is open.
    EXPECT_EQ(GameEntry::DataManager().LevelData.levelIndex, 5);
}

TEST_F(EndingTest, AWinDependsOnNoEffect)
{
    Enter(4);
    // From here on there are no effects to play, so a win that waited for the end of one would
    // never show its window.
    Effect::Load(nullptr);
    Win();
    ASSERT_TRUE(WaitFor([&] { return Shows(won); }));
    game.Pass(2);
    Press(won, "LevelSuccessCom.BtnBackHome");
    EXPECT_TRUE(WaitFor([&] { return Shows(UISortingOrder::MainMenu_UIView); }));
}

TEST_F(EndingTest, NewGoodsAreShownBeforeTheStars)
{
    Enter(14);
    GameEntry::DataManager().Get<ActivityStarChest>().SetCurrentProgress(40, 0); // a full one would lead home
    Win();
    ASSERT_TRUE(WaitFor([&] { return Shows(unlocked); }));
    game.Pass(0.8);
    hand.TakePicture("unlocked-box");
    game.Pass(1.5);
    hand.TakePicture("unlocked");
    Press(unlocked, "GameWinCollectUICom.ClaimBtn");
    game.Pass(3);
    hand.TakePicture("win-wheel");
    ASSERT_TRUE(Shows(won));
    EXPECT_FALSE(Shows(unlocked));

    // After this button the video, the counting of the stars and the step to the next level follow
    // without another press.
    Press(won, "LevelSuccessCom.SuccessReceiveBtn");
    game.Pass(1);
    hand.TakePicture("win-video");
    ASSERT_TRUE(WaitFor([&] { return Part(won, "LevelSuccessCom.CloseMask").OnScreen(); })) << "the stars were not counted up";
    game.Pass(0.8);
    hand.TakePicture("win-counting");
    EXPECT_TRUE(WaitFor([&] { return Shows(before) && !Shows(won); }));
}

TEST_F(EndingTest, ALostLevelGoesOnForCoinsAndIsGivenUpInTheEnd)
{
    Enter(21);
    const int already = GivenUp();
    // Brings the purse to exactly 300, whatever the player had, as the difference may be negative
    // too. The four losses then run 300 (free), 200 (paid 100), 50 (paid 150) and 50 (cannot pay).
    GameEntry::DataManager().PlayerGameData.AddGold(300 - Coins());
    Lose();
    SeeFailure("lost-first");
    Press(failed, "LevelFailedCom.NewPlayerLevelFailedUI.NewPlayerReviveBtn");
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }));
    EXPECT_EQ(Coins(), 300) << "the first time is free";

    Lose();
    SeeFailure("lost-space");
    Press(failed, "LevelFailedCom.Com_LevelFailed.Btn_Pay");
    game.Pass(1);
    EXPECT_EQ(Coins(), 200);
    EXPECT_FALSE(Shows(failed));
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }));

    Lose();
    SeeFailure("lost-again");
    Press(failed, "LevelFailedCom.Com_LevelFailed.Btn_Pay");
    game.Pass(1);
    EXPECT_EQ(Coins(), 50) << "the second time is dearer";
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }));

    Lose();
    SeeFailure("lost-poor");
    Press(failed, "LevelFailedCom.Com_LevelFailed.Btn_Pay");
    game.Pass(0.5);
    hand.TakePicture("lost-no-coins");
    EXPECT_EQ(Coins(), 50);
    EXPECT_TRUE(Shows(failed)) << "whoever cannot pay may still do something else";
    // The failed payment has opened the window for free coins above the failure window, which
    // stays open beneath it.
    Press(UISortingOrder::FreeCoinWin_UIView, "n0.BtnVideo");
    ASSERT_TRUE(WaitFor([&] { return Coins() > 50 && !Shows(UISortingOrder::FreeCoinWin_UIView); }));
    game.Pass(0.5);
    // The failure window was open all the while, so its purse has to be refreshed when the coins
    // arrive.
    const auto &purse = dynamic_cast<const gui::Text &>(Part(failed, "LevelFailedCom.Com_LevelFailed.Text_Gold"));
    EXPECT_EQ(purse.GetText(), ToText(Coins()));

    Press(failed, "LevelFailedCom.Com_LevelFailed.btn_GiveUp");
    game.Pass(1);
    EXPECT_TRUE(Shows(before));
    EXPECT_FALSE(Shows(failed));
    // Four losses but one more level given up: those that were revived do not count.
    EXPECT_EQ(GivenUp(), already + 1);
}

TEST_F(EndingTest, EveryFailureLeavesAWayOnAndAWayOut)
{
    Enter(21);
    // The level is really lost once. After that the window is only closed and opened again with
    // another type, without playing on.
    Lose();
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::isNewPlayerFreeRevived, true);
    struct Case
    {
        FailedType type;
        const char *on, *picture;
    } cases[] = {{FailedType::out_of_space, "Btn_Pay", "failed-space"},
                 {FailedType::BombExplode, "UndoBtn", "failed-bomb"},
                 {FailedType::out_of_time, "btn_WatchADRevive", "failed-time"},
                 {FailedType::lock_shelf, "Btn_Pay", "failed-lock"}};
    for(const auto &[type, on, picture] : cases)
    {
        GameEntry::UIManager().CloseUI(failed);
        GameEntry::UIManager().OpenUI(failed, type);
        SeeFailure(picture);
        for(const char *way : {on, "btn_GiveUp"})
        {
            const gui::Object &button = Part(failed, std::string("LevelFailedCom.Com_LevelFailed.") + way);
            EXPECT_TRUE(button.OnScreen()) << picture << ": " << way;
            // Being on the screen is not enough: the topmost object at the button's centre has to
            // be the button or a direct child of it, or something else would catch the finger.
            const gui::Object *touched = game.app.stage.ObjectAt(button.Center());
            EXPECT_TRUE(touched == &button || (touched && touched->Parent() == &button)) << picture << ": " << way;
        }
    }
}

TEST_F(EndingTest, TheFullTrayIsShownWithItsLocksAndItsEighthPlace)
{
    Enter(21);
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::isNewPlayerFreeRevived, true);
    // Locks and goods together fill the tray: 2 + 5 = 7 places in the first level, and 0 + 8 = 8
    // in the second, where AddOneZone gives the eighth.
    struct Case
    {
        LevelEntry entry;
        bool hasEight;
        int locks, goods;
        const char *picture;
    } cases[] = {{{.id = 7, .mode = GameMode::dungeon, .row = 7, .lookType = 4}, false, 2, 5, "failed-tray-locks"},
                 {{.id = 21}, true, 0, 8, "failed-tray-eight"}};
    for(const auto &[entry, hasEight, locks, goods, picture] : cases)
    {
        SCOPED_TRACE(picture);
        GameEntry::UIManager().CloseUI(failed);
        Levels().Open(entry);
        game.Pass(1);
        ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }));
        Level &level = *Levels().GetLevel();
        if(hasEight)
            level.AddOneZone();
        Lose();
        SeeFailure(picture);
        ASSERT_EQ(level.GetUnCollectedGoodLogicNum(), locks);
        ASSERT_EQ(level.tray.GetBottomBlockNum(), goods);
        // Asked from the level itself, so the magnets in the window are compared with what a
        // revival would really take.
        const std::vector<int> rescued = level.KindsThatAReviveTakes();
        const std::string tray = "LevelFailedCom.Com_LevelFailed.Tray.";
        // The locked places come first and the goods after them. With 2 locks, place 3 shows
        // bottomBlocks[3 - 2], and its parts are Good4 and Magnet4, because the names count from
        // 1.
        for(int place = 0; place < locks + goods; ++place)
        {
            const auto &shown = dynamic_cast<gui::Loader &>(Part(failed, tray + Format("Good{0}", place + 1)));
            EXPECT_TRUE(shown.OnScreen() && !shown.Empty()) << place;
            // A lock fills its loader without a picture address, while goods have one, which tells
            // the two apart.
            EXPECT_EQ(shown.PictureUrl().empty(), place >= locks) << place;
            const bool leaves = place >= locks && std::ranges::count(rescued, level.tray.bottomBlocks[std::size_t(place - locks)]->blockId);
            EXPECT_EQ(Part(failed, tray + Format("Magnet{0}", place + 1)).OnScreen(), leaves) << place;
        }
    }
}

TEST_F(EndingTest, TheLastSecondIsFollowedByThirtyMore)
{
    Enter(28); // a race
    // Nobody plays here: the clock of the level simply runs out, within 600 seconds at most.
    ASSERT_TRUE(WaitFor([&] { return Shows(failed); }, 600));
    game.Pass(2);
    hand.TakePicture("lost-time");
    Press(failed, "LevelFailedCom.Com_LevelFailed.btn_WatchADRevive");
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick() && !Shows(failed); }));
    EXPECT_NEAR(Levels().Clock().Left(), 30, 2);
    // The 30 new seconds run out as well, so the second failure has to come within 40.
    ASSERT_TRUE(WaitFor([&] { return Shows(failed); }, 40));
}

struct EndingAndRestartTest : ServerPlayTest
{
    EndingAndRestartTest() : ServerPlayTest({.level = 23}) { game.Start(); }

    // Everything that a win changes, whether or not it has been carried home.
    static auto Belongings()
    {
        // Coins and stars are added up from what is owned and what still waits to be collected.
        // Moving them from one to the other leaves the sums equal, so tuples from before and after
        // the collecting can be compared.
        const DataManager &data = GameEntry::DataManager();
        return std::tuple(data.LevelData.levelIndex, data.LevelData.failedTimesSinceLastLvl, data.PlayerHpData.hp,
                          data.PlayerGameData.GoldCnt + data.RewardGetData.CoinGet,
                          data.RewardGetData.StarChestCnt + data.Get<ActivityStarChest>().CurrentProgress);
    }
};

TEST_F(EndingAndRestartTest, AWinCountsWhileItsLastGoodsStillFlyToTheirCounter)
{
    GameEntry::DataManager().Get<ActivityStarChest>().SetCurrentProgress(40, 0); // a full one would pay
    Enter(23);
    // Read after the level was entered. The win is expected to raise it by one.
    const int lives = GameEntry::DataManager().PlayerHpData.hp;
    Win();
    ASSERT_TRUE(WaitFor([&] { return Levels().Picture().Settled(); }, 1));
    game.Pass(0.5);
    hand.TakePicture("win-counting-targets");
    // The win window has not come yet, but the level, the life and the rewards must already be
    // counted.
    ASSERT_FALSE(Shows(UISortingOrder::GameWinEffUI_UIView));
    const auto won = Belongings();
    EXPECT_EQ(std::get<0>(won), 24);
    EXPECT_EQ(std::get<2>(won), lives + 1);
    // The second start would reveal a reward that is paid again each time the game is loaded.
    for(int starts = 0; starts < 2; ++starts)
    {
        ASSERT_TRUE(Restart());
        player.GoHome();
        EXPECT_EQ(Belongings(), won);
    }
}

struct EndingWithSlowVideosTest : EndingTest
{
    // The videos take much longer than the steps of the test, so one is still running when the
    // next level is lost.
    EndingWithSlowVideosTest() : EndingTest({.services = "ads=yes,3000"}) {}
};

TEST_F(EndingWithSlowVideosTest, AVideoThatPaysAfterTheAnswerDoesNotReviveTheNextLoss)
{
    Enter(21);
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::isNewPlayerFreeRevived, true);
    // Enough for the payment that has to overtake the video.
    GameEntry::DataManager().PlayerGameData.AddGold(1000);
    FailLevel();
    SeeFailure("failed-video");
    // The video is started first and the coins are paid while it runs, so two answers to the same
    // loss are under way. The coins win, and the reward of the video arrives during the second
    // loss, which it must not undo.
    Press(failed, "LevelFailedCom.Com_LevelFailed.btn_WatchADRevive");
    Press(failed, "LevelFailedCom.Com_LevelFailed.Btn_Pay");
    ASSERT_TRUE(WaitFor([&] { return !Shows(failed); }, 1));
    FailLevel();
    ASSERT_TRUE(WaitFor([&] { return Shows(failed); }, 1));
    // Makes sure that the case is really met: the second loss has come before the video has ended.
    ASSERT_TRUE(AdManager::IsShowing());
    ASSERT_TRUE(WaitFor([&] { return !AdManager::IsShowing(); }));
    game.Pass(1);
    EXPECT_TRUE(Shows(failed));
    EXPECT_TRUE(Levels().GetLevel()->isGameOver);
}

TEST_F(EndingTest, AnOfferBesideALostLevelIsBoughtOnce)
{
    Enter(21);
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::isNewPlayerFreeRevived, true);
    game.device.Pass(2 * TimeComponent::day); // who plays since yesterday gets one
    Lose();
    SeeFailure("failed-offer");
    const int coins = Coins();
    auto &cards = dynamic_cast<gui::List &>(Part(failed, "LevelFailedCom.Com_Box.Com_BoxList"));
    ASSERT_EQ(cards.Count(), 1);
    hand.Tap(*cards.RowAt(0)->Find("Buy_Btn"));
    ASSERT_TRUE(WaitFor([&] { return Coins() > coins; }));
    game.Pass(1);
    hand.TakePicture("failed-bought");
    // The only offer was bought, so the list of offers disappears and does not stay as an empty
    // box.
    EXPECT_FALSE(cards.OnScreen());
    GameEntry::UIManager().CloseUI(failed);
    GameEntry::UIManager().OpenUI(failed, FailedType::BombExplode);
    game.Pass(3); // its window has none to count down
}

namespace
{
// A seller whose offer is there until the first purchase of any kind and then gone. This lets the
// list beside the lost level shrink while the finger is still tapping.
struct Box : StandInSeller
{
    Box(ActivityType type, FailedBoxType kind, int product)
        : StandInSeller(type), offer({.kind = kind, .title = "Piggy bank", .purchaseId = product})
    {
    }
    std::optional<LevelOffer> GetLevelOffer() const override
    {
        return GameEntry::DataManager().InPurchaseData.InPurchaseCnt ? std::nullopt : std::optional(offer);
    }
    const LevelOffer offer;
};
}

TEST_F(EndingTest, TheFingerThatBoughtAnOfferBesideALostLevelAsksForNoOther)
{
    const Box jar(ActivityType::LittlePig, FailedBoxType::Pig, 14); // who pays so much gets another personal offer
    Enter(21);
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::isNewPlayerFreeRevived, true);
    game.device.Pass(2 * TimeComponent::day);
    Lose();
    SeeFailure("failed-two-offers");
    auto &cards = dynamic_cast<gui::List &>(Part(failed, "LevelFailedCom.Com_Box.Com_BoxList"));
    ASSERT_EQ(cards.Count(), 2);
    // The place is kept, not the button, because the cards move after a purchase while the finger
    // stays where it was.
    const Vec2 price = cards.RowAt(0)->Find("Buy_Btn")->Center();
    // Six taps on one spot with pauses between 0.1 and 3 seconds fall before, during and after the
    // purchase. Whatever card lies under the finger by then, one purchase is all they may cause.
    for(const double pause : {0.1, 0.3, 0.7, 1.2, 3., 1.})
    {
        hand.Tap(price);
        game.Pass(pause);
    }
    hand.TakePicture("failed-one-bought");
    EXPECT_EQ(GameEntry::DataManager().InPurchaseData.InPurchaseCnt, 1);
    // Moving the list by 700 to the left brings the other offer under the same spot, and a tap
    // after this deliberate swipe does buy it.
    hand.Drag(price, price - Vec2{700, 0});
    game.Pass(1);
    hand.Tap(price);
    EXPECT_TRUE(WaitFor([&] { return GameEntry::DataManager().InPurchaseData.InPurchaseCnt == 2; })) << "the other one is a swipe away";
}

TEST_F(EndingTest, APausedLevelWaits)
{
    Enter(28);
    const int already = GivenUp();
    Press(UISortingOrder::GameStageUI_UIView, "PauseBtn");
    game.Pass(1);
    hand.TakePicture("pause");
    const float left = Levels().Clock().Left();
    game.Pass(3);
    // Compared exactly, since a paused clock may not lose even a fraction in these 3 seconds.
    EXPECT_EQ(Levels().Clock().Left(), left);
    Press(pause, "PauseCom.Btn_Resume");
    game.Pass(1);
    EXPECT_LT(Levels().Clock().Left(), left);
    EXPECT_TRUE(Levels().CanPropClick());

    Press(UISortingOrder::GameStageUI_UIView, "PauseBtn");
    game.Pass(1);
    // The first press only asks what would be lost. The level is left with the confirmation, and
    // only then is it counted as given up.
    Press(pause, "PauseCom.Btn_Quit");
    game.Pass(1);
    hand.TakePicture("pause-leave");
    Press(pause, "PauseCom.Btn_QuitConfirm");
    ASSERT_TRUE(WaitFor([&] { return Shows(UISortingOrder::MainMenu_UIView); }));
    game.Pass(2);
    EXPECT_FALSE(Shows(pause));
    EXPECT_EQ(GivenUp(), already + 1) << "told once";
}
