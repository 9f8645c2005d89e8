/*
 * Leads a new player through the guides for props, for the first level and for the booster chosen
 * before a level. The fixture starts the game with guides switched on, so the first level brings
 * one by itself; several tests wait until props can be clicked, then move the player to another
 * level and open the window before it. ExpectFree is the common end: mask and words are gone, the
 * props answer and the clock runs.
 */
#include "data/player/GameConfigData.h"
#include "data/player/PlayerGameData.h"
#include "engine/gui/Controller.h"
#include "frame/ui/UISortingOrder.h"
#include "tests/support/PlayTest.h"
#include "tools/play/WindowCloser.h"

// The guides of a new player. Nothing of them may stay on the screen.
struct GuideTest : PlayTest
{
    static constexpr UISortingOrder hud = UISortingOrder::GameStageUI_UIView;

    GuideTest() : PlayTest({.withGuides = true}) {}
    bool IsDark() { return Part(hud, "GuideMask").Visible(); }
    void ExpectFree()
    {
        EXPECT_FALSE(IsDark());
        EXPECT_FALSE(Part(hud, "GuideTipCom").Visible());
        for(const char *prop : {"Prop1", "Prop2", "Prop3", "Prop4", "Prop5"})
            EXPECT_TRUE(Part(hud, prop).Touchable() || static_cast<gui::Component &>(Part(hud, prop)).FindController("IsLock")->Page() == 1)
                << prop;
        const float before = Levels().Clock().passWatchTime;
        game.Pass(0.5);
        EXPECT_GT(Levels().Clock().passWatchTime, before) << "the clock stands";
    }
};

// Shows the guide of a prop, tries to get past it, obeys it, and enters the same level again to
// see that it stays away.
TEST_F(GuideTest, EachPropIsShownOnceOnItsLevelAndTappingItEndsThat)
{
    struct Case
    {
        int level;
        const char *button;
        PropType prop;
    } cases[] = {{3, "Prop1", PropType::Tip},
                 {5, "Prop2", PropType::Revert},
                 {7, "Prop3", PropType::Refresh},
                 {9, "Prop4", PropType::StopTime},
                 {13, "Prop5", PropType::AddOneTile}};
    const PlayerGameData &wallet = GameEntry::DataManager().PlayerGameData;
    for(const auto &[level, button, prop] : cases)
    {
        SCOPED_TRACE(level);
        Enter(level);
        game.Pass(1);
        ASSERT_TRUE(IsDark());
        hand.TakePicture("guide-level-" + std::to_string(level));
        const int goods = Levels().GetLevel()->board.Count(), owned = wallet.GetProp(prop);
        const float clock = Levels().Clock().passWatchTime;
        Tap(*Next());
        // The wrong button on purpose: Prop4 when the guide asks for Prop1, and Prop1 for the
        // others. Neither this nor the tap on a good may change the board or the clock.
        Press(hud, prop == PropType::Tip ? "Prop4" : "Prop1");
        EXPECT_EQ(Levels().GetLevel()->board.Count(), goods) << "something else could be done";
        EXPECT_EQ(Levels().Clock().passWatchTime, clock);
        Press(hud, button);
        EXPECT_EQ(wallet.GetProp(prop), owned - 1);
        // A freeze stops the clock that ExpectFree wants to see running, so 16 seconds are passed
        // to outlast it. One second is enough for the other props.
        game.Pass(prop == PropType::StopTime ? 16 : 1);
        ExpectFree();
        Enter(level);
        game.Pass(1);
        ExpectFree();
    }
}

TEST_F(GuideTest, TheGuideStaysOnItsPropWhenTheWindowChangesItsSize)
{
    Enter(5);
    game.Pass(1);
    for(const int height : {1200, 700, 960})
    {
        game.app.stage.SetScreen(540, height);
        game.Pass(0.4);
        // The hole has to follow its button after each change: their centres may lie less than one
        // unit apart, with 0.4 seconds to settle.
        const Vec2 off = Part(hud, "GuideMask.Hole").Center() - Part(hud, "Prop2").Center();
        EXPECT_LT(off.Length(), 1) << height;
    }
}

TEST_F(GuideTest, AGuideEndsWithItsLevelHoweverThatIsLeft)
{
    Enter(7);
    game.Pass(1);
    ASSERT_TRUE(IsDark());
    Press(hud, "PauseBtn");
    game.Pass(1);
    ASSERT_TRUE(Shows(UISortingOrder::PauseUIWin_UIView)) << "the way out is never closed";
    // The level is closed while its guide still holds it, so a mask or a stopped clock that was
    // not cleared would show up in the next level.
    Levels().CloseGame();
    // The menu may already be open under the scene change, so both are asked for; what follows
    // needs the menu alone.
    ASSERT_TRUE(WaitFor([&] { return Shows(UISortingOrder::MainMenu_UIView) && !Shows(UISortingOrder::ChangeSceneUI_UIView); }));
    Levels().Open({});
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }));
    game.Pass(1);
    ExpectFree();
}

TEST_F(GuideTest, TheFirstLevelPointsAtThreeOfAKind)
{
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }, 30));
    game.Pass(1);
    EXPECT_TRUE(Part(hud, "GuideTipCom").Visible());
    hand.TakePicture("guide-1");
    // The first tap and the next two complete three of a kind. The words must outlast them and go
    // only with the tap near the bottom of the screen.
    Tap(*Next());
    game.Pass(0.5);
    hand.TakePicture("guide-1-second");
    Tap(*Next());
    Tap(*Next());
    game.Pass(2);
    hand.TakePicture("guide-1-third");
    EXPECT_TRUE(Part(hud, "GuideTipCom").Visible());
    hand.Tap({540, 1850});
    game.Pass(0.5);
    ExpectFree();
}

TEST_F(GuideTest, ANewBoosterIsChosenBeforeItsLevelAndFoundInIt)
{
    const UISortingOrder window = UISortingOrder::GainUI_UIView;
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }, 30));
    // Level 12 is the one whose booster is new, and the number has to be set before the window
    // opens for it.
    GameEntry::DataManager().LevelData.SetLevelIndex(12);
    Levels().CloseGame();
    ASSERT_TRUE(WaitFor([&] { return Shows(UISortingOrder::MainMenu_UIView) && !Shows(UISortingOrder::ChangeSceneUI_UIView); }));
    GameEntry::UIManager().OpenUI(window);
    game.Pass(1.5);
    hand.TakePicture("guide-magnet");
    ASSERT_TRUE(Part(window, "GainUICom.GuideMask").Visible());
    // Neither the place of the play button nor Escape may get past the mask, so the window has to
    // look the same half a second later.
    hand.Tap({540, 1572}); // play
    hand.Press(Key::Escape);
    game.Pass(0.5);
    ASSERT_TRUE(Part(window, "GainUICom.GuideMask").Visible()) << "only the magnet leads on";
    Press(window, "GainUICom.MagnetSelector");
    game.Pass(0.2);
    EXPECT_FALSE(Part(window, "GainUICom.GuideMask").Visible());
    Press(window, "GainUICom.PlayBtn");
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }));
    game.Pass(1);
    hand.TakePicture("guide-magnet-good");
    // The choice in the window must arrive in the level's entry; the guide inside the level then
    // asks for the magnet on the board.
    EXPECT_EQ(Levels().Entry().magnetPropState, 1);
    // Null when the guide asks for no good, hence the check before it is followed.
    const Block *magnet = Levels().GetGuides().AskedGood();
    ASSERT_TRUE(magnet);
    Tap(*magnet);
    game.Pass(2);
    ExpectFree();
}

TEST_F(GuideTest, ANewBoosterThatIsFreeForAWhileHoldsNobody)
{
    const UISortingOrder window = UISortingOrder::GainUI_UIView;
    PlayerGameData &wallet = GameEntry::DataManager().PlayerGameData;
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }, 30));
    GameEntry::DataManager().LevelData.SetLevelIndex(12);
    wallet.AutoClearCnt = 0;
    // The run that expires goes first, so that its time is used up before the second one adds 600
    // seconds.
    for(const bool runsOut : {true, false})
    {
        SCOPED_TRACE(runsOut);
        // Four seconds end while the window is open: 1.5 pass after the opening and 4 more below,
        // 5.5 in all. With 600 the mask goes only because the selector is pressed.
        wallet.AddAutoClearTime(runsOut ? 4 : 600);
        GameEntry::UIManager().OpenUI(window);
        game.Pass(1.5);
        ASSERT_TRUE(Part(window, "GainUICom.GuideMask").Visible());
        // No place to tap means that something covers the button, here the mask.
        EXPECT_FALSE(PlaceToTap(Part(window, "GainUICom.PlayBtn")));
        if(runsOut)
            game.Pass(4);
        else
            Press(window, "GainUICom.MagnetSelector");
        game.Pass(0.5);
        EXPECT_FALSE(Part(window, "GainUICom.GuideMask").Visible());
        EXPECT_TRUE(PlaceToTap(Part(window, "GainUICom.PlayBtn")));
        GameEntry::UIManager().CloseUI(window);
    }
}

TEST_F(GuideTest, APrizeForTheFirstTryIsSeenBeforeTheLevelAndInIt)
{
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }, 30));
    GameEntry::DataManager().LevelData.SetLevelIndex(20);
    Levels().CloseGame();
    ASSERT_TRUE(WaitFor([&] { return Shows(UISortingOrder::MainMenu_UIView) && !Shows(UISortingOrder::ChangeSceneUI_UIView); }));
    GameEntry::UIManager().OpenUI(UISortingOrder::GainUI_UIView);
    game.Pass(1.5);
    hand.TakePicture("prize-before");
    Press(UISortingOrder::GainUI_UIView, "GainUICom.PlayBtn");
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }));
    game.Pass(0.6);
    hand.TakePicture("prize-in-level");
    EXPECT_TRUE(Part(hud, "DisposableLevelRewardCom").Visible());
    // The strip closes by itself: it is seen 0.6 seconds after the level is ready and must be gone
    // 3 seconds later.
    game.Pass(3);
    EXPECT_FALSE(Part(hud, "DisposableLevelRewardCom").Visible());
}

TEST_F(GuideTest, TheHudKeepsNothingOfTheLevelBefore)
{
    // Level 23 has a list of wishes and level 24 has none, so entering them in this order shows
    // whether the list is taken down.
    Enter(23);
    EXPECT_TRUE(Part(hud, "TargetEliminateCom").Visible());
    Enter(24);
    EXPECT_FALSE(Part(hud, "TargetEliminateCom").Visible());
    EXPECT_EQ(Part(hud, "ComboCom.Plate").Alpha(), 0);
}
