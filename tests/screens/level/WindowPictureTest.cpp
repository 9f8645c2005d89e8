/*
 * Plays through windows that open, close and cover each other, compares what is drawn with what is
 * expected, and counts how often the game draws when nothing moves. Watch steps and draws the game
 * by hand, so its checks fall on known frames. CountDrawn hands control to the app's own loop
 * instead and lets that loop decide when to draw. It closes the app, so it has to be the last
 * thing a test does.
 */
#include "engine/app/Window.h"
#include "frame/ui/UISortingOrder.h"
#include "tests/support/PictureCheck.h"
#include "tests/support/PlayTest.h"

using enum UISortingOrder;

struct WindowPictureTest : PlayTest
{
    WindowPictureTest() : PlayTest({.level = 30, .allActivities = true}) {}

    void Watch(double seconds, const std::string &what)
    {
        for(int frame = 0; frame < int(seconds * 60); ++frame)
        {
            game.Pass(Hand::frame);
            game.app.Draw();
            const Picture picture = game.app.window.Read();
            // Each frame is drawn and read back, but one in ten is compared: Watch(1) runs 60
            // frames and checks 9, 19 and so on up to 59.
            const int wrong = frame % 10 == 9 ? check.CountWrongPixels(picture, Format("{0}-{1}", what, frame)) : 0;
            EXPECT_LE(wrong, PictureCheck::tolerated) << what << ", frame " << frame;
        }
    }

    int CountDrawn() // of 60 frames; ends the game
    {
        int frames = 0, drawn = 0;
        game.app.drawScene.Add(this, [&] { ++drawn; });
        game.app.stepped.Add(this, [&](float) {
            if(++frames == 60)
                game.app.Close();
        });
        // Returns once the sixtieth step has closed the app; the check on frames below shows that
        // the loop did not end early.
        game.app.Run();
        EXPECT_EQ(frames, 60);
        return drawn;
    }

    PictureCheck check{game.app};
};

TEST_F(WindowPictureTest, StaysRightWhileWindowsComeAndGoAndGoodsFly)
{
    ASSERT_TRUE(game.Start());
    player.GoHome();
    Watch(1, "home");
    GameEntry::UIManager().OpenUI(SettingWin_UIView);
    Watch(1, "settings");
    Shows(SettingWin_UIView)->Close();
    Watch(0.6, "settings-close");
    GameEntry::UIManager().OpenUI(GainUI_UIView);
    Watch(1, "before-level");
    Shows(GainUI_UIView)->Close();
    Levels().Open({});
    Watch(4, "curtain");
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }));
    for(int i = 0; i < 5; ++i)
    {
        Tap(*Next());
        Watch(0.4, Format("tap-{0}", i));
    }
    GameEntry::UIManager().OpenUI(PauseUIWin_UIView);
    Watch(1, "pause");
    Shows(PauseUIWin_UIView)->Close();
    Watch(0.6, "pause-close");
    FailLevel();
    Watch(3, "lost");
}

TEST_F(WindowPictureTest, IsDrawnOnceASecondWhileAStillWindowCoversTheRest)
{
    ASSERT_TRUE(game.Start());
    player.GoHome();
    GameEntry::UIManager().OpenUI(SettingWin_UIView);
    game.Pass(2);
    EXPECT_LE(CountDrawn(), 4); // a slow machine takes longer than a second
}

TEST_F(WindowPictureTest, IsDrawnOnceASecondWhileAStillRulesPageCoversTheRest)
{
    ASSERT_TRUE(game.Start());
    player.GoHome();
    GameEntry::UIManager().OpenUI(RaceTipUI_UIView);
    game.Pass(6);
    ASSERT_TRUE(Shows(RaceTipUI_UIView));
    EXPECT_LE(CountDrawn(), 4);
}
