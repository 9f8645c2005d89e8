#include "engine/base/Scheduler.h"
#include "engine/graphics/Texture.h"
#include "engine/gui/Stage.h"
#include "platform/SimulationPanelUI.h"
#include "tests/Drawing.h"
#include "tests/Fonts.h"
#include <epoxy/gl.h>
#include <gtest/gtest.h>

static Task<> Keep(Task<int> task, int *answer) { *answer = co_await task; }

TEST(SimulationPanel, AsksAboveEverythingAndLeavesWithItsRoutine)
{
    OffScreen();
    LoadFonts();
    Scheduler scheduler;
    gui::Stage stage;
    stage.SetScreen(540, 960);
    SimulationPanelUI panel(stage);
    int answer = -1;
    const SimulationPanel::Question question{
        "Simulated purchase, nothing is charged", "goods.003 $4.99", {"Confirm", "Cancel", "Fail", "Pay but crash"}, 4};
    const Task<> asking = Keep(panel.Ask(question), &answer);
    for(int frame = 0; frame < 20; ++frame)
    {
        scheduler.Step(0.1);
        stage.Step(0.1f);
    }

    RenderTarget target(540, 960, false, 4);
    target.Begin();
    glClearColor(0.4f, 0.7f, 0.6f, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    Canvas canvas;
    stage.Draw(canvas);
    target.End();
    SavePicture(target.Read(), "simulation-panel");

    EXPECT_TRUE(stage.TouchBegin({10, 10}, 0)) << "nothing behind it can be touched";
    stage.TouchEnd({10, 10}, 0.1);
    EXPECT_EQ(answer, -1);
    stage.TouchBegin({370, 550}, 1);
    stage.TouchEnd({370, 550}, 1.1);
    scheduler.Step(0.1);
    stage.Step(0.1f);
    EXPECT_EQ(answer, 1);
    EXPECT_EQ(stage.Root().ChildCount(), 0);
}
