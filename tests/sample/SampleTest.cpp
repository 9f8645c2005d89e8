/*
 * Plays through the sample page with a simulated hand on an off-screen window. It buys a ware,
 * scrolls the list, switches to the tools tab, types a name and turns the model. The steps build
 * on each other, so their order matters, and waits let animations finish before values are read.
 */
#include "engine/app/Hand.h"
#include "engine/base/Log.h"
#include "engine/scene/Showcase.h"
#include "tests/sample/SamplePage.h"
#include "tests/support/Drawing.h"
#include "tests/support/TemporaryFolder.h"
#include <gtest/gtest.h>

// Uses the whole engine as a player would: window, touches, UI, coroutines, scene and preferences. Saves screenshots.
TEST(Sample, AnswersThePlayer)
{
    // Watches from before the app exists, so the final check for an empty log covers its start
    // too.
    const Log::Watch log;
    const TemporaryFolder folder;
    const SystemClock clock;
    App app(OffScreen(1080, 1920), folder / "player.db", clock);
    SamplePage page(app);
    Hand hand(app);
    hand.Wait(1);
    hand.TakePicture("sample-wares");

    // Row 1 is the clock for 45, which leaves 120 - 45 = 75 coins. The second Preferences object
    // reads the file itself, so the sum must have been saved.
    hand.Tap(static_cast<Sample::UI_SampleWare &>(*page.ui.m_Wares.RowAt(1)).m_Btn_Buy);
    EXPECT_EQ(page.coins, 75);
    EXPECT_EQ(Preferences(folder / "player.db").GetInteger("coins"), 75);
    const Vec2 middle = page.ui.m_Wares.Center();
    hand.Drag(middle, middle - Vec2{0, 400});
    hand.Wait(1);
    EXPECT_TRUE(page.ui.m_Wares.AtEnd());
    hand.TakePicture("sample-bought");

    hand.Tap(page.ui.m_Tab_Tools);
    EXPECT_EQ(page.ui.m_Tab.PageName(), "tools");
    hand.Tap(page.ui.m_Name);
    hand.Type("Mia");
    hand.Press(Key::Enter);
    EXPECT_EQ(page.ui.m_Greeting.GetText(), "Good morning, Mia!");
    hand.Tap(page.ui.m_Btn_More);
    hand.Tap(page.ui.m_Btn_More);
    // Stock goes from 3 to 4 to 5, and the third tap must change nothing.
    hand.Tap(page.ui.m_Btn_More);
    hand.Tap(page.ui.m_Light);
    hand.Wait(0.7);
    EXPECT_EQ(page.ui.m_Stock.Value(), 5);
    EXPECT_TRUE(page.ui.m_Lamp.Playing());
    hand.TakePicture("sample-tools");

    const auto &good = static_cast<scene::Showcase &>(*page.ui.m_Window.GetGuest());
    const Vec2 window = page.ui.m_Window.Center();
    // This tap stops the model's own rotation. The drag of 100 to the right then turns it by -20,
    // and the wait shows that it does not start again.
    hand.Tap(window - Vec2{80, 0});
    const float turned = good.Turned();
    EXPECT_GT(turned, 20) << "by itself, until now";
    hand.Drag(window, window + Vec2{100, 30});
    hand.Wait(1);
    EXPECT_NEAR(good.Turned(), turned - 20, 0.01);
    EXPECT_EQ(log.text, "");
}
