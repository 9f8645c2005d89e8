/*
 * Checks the short messages and the waiting screens that lie over the rest of the interface: where
 * their lines go, what they let through and what ends them. Each test opens them through the
 * UIManager on top of the home screen and reads the list of lines or taps beneath it.
 */
#include "engine/gui/Controller.h"
#include "engine/gui/List.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "tests/support/TestGame.h"
#include <gtest/gtest.h>

// Toasts and the wait overlay, which show over any screen.
struct OverlayTest : testing::Test
{
    // Declared before the hand, which is built from its app.
    TestGame game{{.level = 2}};
    Hand hand{game.app, "pictures"};

    // EXPECT, because gtest's ASSERT cannot be used in a constructor.
    OverlayTest() { EXPECT_TRUE(game.Start()); }
    BaseUIView *Shows(UISortingOrder screen) { return GameEntry::UIManager().GetShowingUI(screen); }
    void Tip(const std::string &text) { GameEntry::UIManager().OpenUI(UISortingOrder::TipUI_UIView, text); }
    gui::List &Lines() { return *Shows(UISortingOrder::TipUI_UIView)->GetRootGcom()->Find<gui::List>("List"); }
};

TEST_F(OverlayTest, MessagesHaveLinesOfTheirOwnWhichAreUsedAgain)
{
    Tip("Not enough coins");
    Tip("The video is still on its way. Please try again in a moment.");
    ASSERT_EQ(Lines().Count(), 2);
    EXPECT_EQ(Lines().RowAt(0)->FindController("mode")->PageName(), "normal");
    EXPECT_EQ(Lines().RowAt(1)->FindController("mode")->PageName(), "wide");
    game.Pass(0.7);
    hand.TakePicture("toast");
    // The tap lands on the play button while both messages still show, so they have to let it
    // through.
    hand.Tap({540, 1572}); // play
    game.Pass(0.1);
    EXPECT_TRUE(Shows(UISortingOrder::GainUI_UIView)) << "a message is in the way";
    GameEntry::UIManager().ClearAll();
    EXPECT_TRUE(Shows(UISortingOrder::TipUI_UIView)) << "a level begins under a message";
    game.Pass(2);
    Tip("Again");
    // The old lines have gone by now, and the new message takes one of them instead of adding a
    // third.
    EXPECT_EQ(Lines().Count(), 2);
}

TEST_F(OverlayTest, TheNewestOfManyMessagesIsOnTheScreenAndALaterOneWhereTheFirstWas)
{
    const auto newest = [this] { return Lines().RowAt(Lines().Count() - 1); };
    Tip("Not enough coins");
    const float first = newest()->ToStage({}).y;
    for(int message = 1; message < 12; ++message)
    {
        Tip("Not enough coins");
        // The lower edge of the newest line has to stay on the stage however many came before it.
        EXPECT_LE(newest()->ToStage(newest()->Size()).y, game.app.stage.Size().y) << message;
    }
    game.Pass(0.5);
    hand.TakePicture("toasts");
    game.Pass(2);
    Tip("Not enough coins");
    EXPECT_FLOAT_EQ(newest()->ToStage({}).y, first);
}

TEST_F(OverlayTest, WaitingForTheClubEndsWithATapAndForTheStoreDoesNot)
{
    struct Case
    {
        UISortingOrder screen;
        bool endsWithATap;
    } cases[] = {{UISortingOrder::WaitUI_UIView, false}, {UISortingOrder::WaitNetUI_UIView, true}};
    for(const auto &[screen, endsWithATap] : cases)
    {
        GameEntry::UIManager().OpenUI(screen);
        // Opened twice on purpose: one tap or one CloseUI still has to end it, so the openings are
        // not counted.
        GameEntry::UIManager().OpenUI(screen);
        game.Pass(1);
        ASSERT_TRUE(Shows(screen));
        hand.TakePicture("wait");
        hand.Tap({540, 1500});
        game.Pass(0.5);
        EXPECT_EQ(!Shows(screen), endsWithATap) << int(screen);
        GameEntry::UIManager().CloseUI(screen);
        EXPECT_FALSE(Shows(screen));
    }
    EXPECT_TRUE(Shows(UISortingOrder::MainMenu_UIView));
}
