/*
 * Opens what the buttons of the home screen lead to, taps each window's close button twice with a
 * gap of 0.02 to 0.3 seconds, and expects no window to be left. The second tap may land on a home
 * button that the closed window has uncovered.
 */
#include "frame/ui/UISortingOrder.h"
#include "tests/support/ServerPlayTest.h"
#include "tools/play/WindowCloser.h"

// Home with every activity, whose buttons lie beneath the close buttons of the windows.
struct DoubleTapTest : ServerPlayTest
{
    DoubleTapTest() : ServerPlayTest({.level = 120, .now = Noon(2026, 12, 28), .allActivities = true}) {}

    std::optional<Vec2> CloseButton()
    {
        const auto window = WindowCloser::TopWindow();
        // The words are tried in this order, so a "close" button wins over a "back" button.
        for(const char *word : {"close", "back", "cancel"})
            if(const auto buttons = window ? FindButtons(*Shows(*window)->GetRootGcom(), word) : std::vector<const gui::Object *>();
               !buttons.empty())
                return PlaceToTap(*buttons[0]);
        return {};
    }
};

TEST_F(DoubleTapTest, OnACloseButtonOnlyClosesTheWindow)
{
    ASSERT_TRUE(game.Start());
    player.GoHome();
    std::vector<std::pair<std::string, Vec2>> buttons;
    for(const gui::Object *button : FindButtons(*Shows(UISortingOrder::MainMenu_UIView)->GetRootGcom()))
        buttons.emplace_back(button->Name(), *PlaceToTap(*button));
    int windows = 0;
    for(const auto &[name, place] : buttons)
        for(const double gap : {0.02, 0.1, 0.2, 0.3}) // seconds
        {
            player.GoHome();
            hand.Tap(place);
            game.Pass(1.5);
            const auto close = CloseButton();
            // Leaves only the loop over the gaps: a button without a closable window is not tried
            // again.
            if(!close)
                break;
            ++windows;
            hand.Tap(*close);
            game.Pass(gap);
            hand.Tap(*close);
            game.Pass(1.5);
            const auto left = WindowCloser::TopWindow();
            EXPECT_FALSE(left) << name << " opens a window; two taps on its X after " << gap << " s opened " << int(*left);
        }
    // Each window counts once per gap, so 7 buttons give 28 at most and at least 8 must open one.
    EXPECT_GT(windows, 30);
}
