/*
 * Puts a simulated question on a stage and checks that it blocks touches, survives a resize and
 * returns the chosen button. The question runs as a coroutine, so the scheduler and the stage must
 * both be stepped for it to appear and to finish. No window input is involved: touches go straight
 * to the stage.
 */
#include "engine/base/Scheduler.h"
#include "engine/graphics/Canvas.h"
#include "engine/gui/Stage.h"
#include "frame/LanguageDataComponent.h"
#include "platform/device/SimulationPanelUI.h"
#include "tests/support/Drawing.h"
#include "tests/support/Fonts.h"
#include <gtest/gtest.h>

// Writes the answer only once the task has finished, so the caller's -1 means that nothing was
// chosen yet.
static Task<> Keep(Task<int> task, int *answer) { *answer = co_await task; }

TEST(SimulationPanel, AsksAboveEverythingAndLeavesWithItsRoutine)
{
    Window &window = OffScreen();
    TestFont();
    Scheduler scheduler;
    gui::Stage stage;
    stage.SetScreen(540, 960);
    const LanguageDataComponent language({});
    SimulationPanelUI panel(stage);
    panel.ShowBanner(true);
    int answer = -1;
    const SimulationPanel::Question question{
        "Simulated purchase", "It costs you nothing.", {"Buy", "Cancel", "Let it fail", "Pay but crash"}, 4};
    const Task<> asking = Keep(panel.Ask(question), &answer);
    for(int frame = 0; frame < 20; ++frame)
    {
        scheduler.Step(0.1);
        stage.Step(0.1f);
    }

    Canvas canvas;
    window.Begin();
    stage.Draw(canvas);
    SavePicture(window.Read(), "simulation-panel");
    window.Show();

    EXPECT_TRUE(stage.TouchBegin({10, 10}, 0)) << "nothing behind it can be touched";
    stage.TouchEnd({10, 10}, 0.1);
    EXPECT_EQ(answer, -1);

    // At double the width, x = 1070 lies outside the old 540, so the panel must have grown with
    // the stage.
    stage.SetScreen(1080, 960);
    scheduler.Step(0.1);
    EXPECT_TRUE(stage.TouchBegin({1070, 10}, 0.2)) << "nor after the window was enlarged";
    stage.TouchEnd({1070, 10}, 0.3);
    stage.SetScreen(540, 960);
    scheduler.Step(0.1);

    // This point is meant for the 540 wide layout restored above. It hits "Cancel", whose index
    // counted from 0 is 1.
    stage.TouchBegin({370, 550}, 1);
    stage.TouchEnd({370, 550}, 1.1);
    scheduler.Step(0.1);
    stage.Step(0.1f);
    EXPECT_EQ(answer, 1);
    panel.ShowBanner(false);
    EXPECT_EQ(stage.Root().ChildCount(), 0);
}
