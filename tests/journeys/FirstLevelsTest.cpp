/*
 * Plays the first levels from a fresh start, partly by direct taps and partly through the
 * automatic player, and checks the level number, the lives and the way between home and level.
 * Each test first waits until goods can be tapped, or leaves that to the player helper.
 */
#include "frame/ui/UISortingOrder.h"
#include "tests/support/PlayTest.h"

TEST_F(PlayTest, TheFirstStartLeadsIntoTheFirstLevelWhichCanBeWon)
{
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }, 30));
    EXPECT_FALSE(Shows(UISortingOrder::LoadingUI_UIView));
    hand.TakePicture("first-level");
    // The limit turns a level that never ends into a failed IsWon below instead of an endless
    // loop.
    for(int taps = 0; taps < 100 && !Levels().GetLevel()->isGameOver; ++taps)
    {
        Block *block = Next();
        ASSERT_TRUE(block);
        const int before = Levels().GetLevel()->board.Count();
        Tap(*block);
        game.Pass(0.1);
        EXPECT_LT(Levels().GetLevel()->board.Count(), before) << "a tap did not take its good";
    }
    EXPECT_TRUE(Levels().GetLevel()->IsWon());
    game.Pass(2);
    hand.TakePicture("first-win");
    EXPECT_EQ(GameEntry::DataManager().LevelData.levelIndex, 2);
    EXPECT_EQ(GameEntry::DataManager().PlayerHpData.hp, 5);
}

TEST_F(PlayTest, FromTheHomeScreenIntoALevelThatIsLost)
{
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }, 30));
    GameEntry::DataManager().LevelData.SetLevelIndex(11); // has a clock, props, and goods in two layers
    // The number is set before the level closes, so the home screen already leads to level 11.
    Levels().CloseGame();
    // The home screen can show while ChangeSceneUI still covers it, so the tap has to wait for
    // both conditions.
    ASSERT_TRUE(WaitFor([&] { return Shows(UISortingOrder::MainMenu_UIView) && !Shows(UISortingOrder::ChangeSceneUI_UIView); }));
    game.Pass(1);
    hand.TakePicture("home");
    hand.Tap({540, 1572}); // play
    ASSERT_TRUE(WaitFor([&] { return Shows(UISortingOrder::GainUI_UIView); }));
    game.Pass(1);
    hand.TakePicture("before-level");
    hand.Tap({540, 1572}); // play
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }));
    hand.TakePicture("level-11");

    Lose();
    game.Pass(2);
    hand.TakePicture("lost");
}

TEST_F(PlayTest, PlaysByItself)
{
    player.WinLevels(2);
    EXPECT_EQ(GameEntry::DataManager().LevelData.levelIndex, 3);
}

TEST_F(PlayTest, WhoLeavesTheVeryFirstLevelCanComeBackToIt)
{
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }, 30));
    Levels().CloseGame();
    ASSERT_TRUE(WaitFor([&] { return Shows(UISortingOrder::MainMenu_UIView) && !Shows(UISortingOrder::ChangeSceneUI_UIView); }));
    for(int start = 0; start < 2; ++start) // also from the level itself
    {
        Levels().Open({});
        // In the second round the old level could still answer CanPropClick with true, so a second
        // passes before the question.
        game.Pass(1);
        ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }));
        EXPECT_EQ(Levels().GetPlayLevelIndex(), 1);
    }
}
