/*
 * Drives whole levels through the helpers of PlayTest and checks that wins, losses, guides and
 * unfamiliar windows all lead back to the home screen. The fixture starts at level 11 with the
 * guides switched on.
 */
#include "data/player/GameConfigData.h"
#include "frame/ui/UISortingOrder.h"
#include "tests/support/PlayTest.h"

namespace
{
struct RoundTripTest : PlayTest
{
    RoundTripTest() : PlayTest({.level = 11, .withGuides = true}) {}
    static DataManager &Data() { return GameEntry::DataManager(); }
};
}

TEST_F(RoundTripTest, EveryFormEndsAtHomeWithItsResult)
{
    ASSERT_TRUE(game.Start());
    WinLevel();
    EXPECT_GT(Levels().GetCombo().starCount, 0);
    WinLevelByTouch();
    // Two wins lead from 11 to 13; the two losses that follow must leave it there.
    EXPECT_EQ(Data().LevelData.levelIndex, 13);
    LoseLevel();
    LoseLevelByTouch();
    EXPECT_EQ(Data().LevelData.levelIndex, 13);
    EXPECT_FALSE(Levels().GetLevel());
    WinLevel(UISortingOrder::LevelSuccessUIWin_UIView);
    EXPECT_EQ(Data().LevelData.levelIndex, 14);
}

TEST_F(RoundTripTest, PassesTheGuidesOfBoostersBoxesAndBelts)
{
    ASSERT_TRUE(game.Start());
    const GameConfigData &config = Data().GameConfigData;
    // The numbers come from the game's configuration, so the test follows the guides when they
    // move to other levels.
    for(const int level : {int(config.EliminateBarExtendLevel), int(config.BoxGuideLevel), int(config.ConveyorLevel)})
    {
        Data().LevelData.SetLevelIndex(level);
        player.EnterNextLevel();
        player.PlayLevel(); // without hints, so that it has to wait for the belt
        // Has to come before ReturnHome, since no level exists any more at home.
        EXPECT_TRUE(Levels().GetLevel()->isGameOver) << level;
        ReturnHome();
    }
}

TEST_F(RoundTripTest, ClosesWindowsThatItDoesNotKnow)
{
    using enum UISortingOrder;
    ASSERT_TRUE(game.Start());
    for(const UISortingOrder window : {SettingWin_UIView, PurchaseLivesUIWin_UIView, WinStreakTipUI_UIView, CollectActivityUI_UIView})
    {
        ASSERT_TRUE(GameEntry::UIManager().OpenUI(window));
        ReturnHome();
        // Each window must be gone before the next one opens, so a failure names the one that
        // stayed.
        EXPECT_FALSE(Shows(window));
    }
}
