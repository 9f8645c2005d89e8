/*
 * Runs the whole application on an off-screen window and checks how input, routines, saved values
 * and drawing work together. Events enter through Hand, App::Send or the SDL queue, the UI takes
 * its share, and the fixture records the rest in left. Tests that call App::Run block until the
 * app closes, so a second thread or a step callback has to end them. The window outlives a test,
 * which is why focus and size are put back at the end.
 */
#include "engine/app/App.h"
#include "engine/app/Hand.h"
#include "engine/gui/Picture.h"
#include "engine/gui/Tween.h"
#include "tests/support/Drawing.h"
#include "tests/support/TemporaryFolder.h"
#include <SDL2/SDL_events.h>
#include <gtest/gtest.h>
#include <thread>

namespace
{
struct AppTest : testing::Test
{
    AppTest() : app(OffScreen(), folder / "player.db", clock), hand(app)
    {
        // The button covers the top left 200 by 100 units, so a tap at (100, 50) hits it and one
        // at (500, 500) goes past it.
        gui::Object &button = app.stage.Root().AddChild(std::make_unique<gui::Object>());
        button.SetSize({200, 100});
        button.OnClick([this] { app.routines.Run(Earn(this)); });
        app.input.Set([this](const InputEvent &event) { left.push_back(event.kind); });
    }
    // The pointer is a parameter because parameters are kept in the coroutine frame and are still
    // there after the wait. Captures of a coroutine lambda would be gone with the lambda.
    static Task<> Earn(AppTest *test)
    {
        co_await Seconds(0.5);
        test->app.preferences.SetInteger("coins", 5);
    }
    // Opens the file anew, so a value that is held only in the memory of the app does not count.
    int Saved() const { return int(Preferences(folder / "player.db").GetInteger("coins")); }

    const TemporaryFolder folder;
    SettableClock clock;
    App app;
    Hand hand;
    std::vector<InputEvent::Kind> left;
};
using Kind = InputEvent::Kind;
}

TEST_F(AppTest, ATapTakesTheWayThroughUiAndRoutinesToTheFile)
{
    hand.Tap({100, 50});
    EXPECT_EQ(Saved(), 0);
    hand.Wait(0.5);
    EXPECT_EQ(Saved(), 5);
    EXPECT_TRUE(left.empty());
}

TEST_F(AppTest, TheGameGetsWhatTheUiLeaves)
{
    hand.Tap({500, 500});
    hand.Press(Key::Escape);
    EXPECT_EQ(left, (std::vector{Kind::TouchBegin, Kind::TouchEnd, Kind::KeyDown}));
}

// Losing the focus cancels the touch, so the later TouchEnd has no finger left and is dropped. The
// repeated FocusLost changes nothing, which leaves one false and one true.
TEST_F(AppTest, LosingTheFocusTakesTheFingerAway)
{
    std::vector<bool> focus;
    app.focusChanged.Set([&](bool value) { focus.push_back(value); });
    const Vec2 pixel = Vec2{500, 500} * app.stage.PixelsPerUnit();
    for(const Kind kind : {Kind::TouchBegin, Kind::FocusLost, Kind::FocusLost, Kind::TouchEnd, Kind::FocusGained})
        app.Send({.kind = kind, .position = pixel});
    app.Step(0.01);
    EXPECT_EQ(left, (std::vector{Kind::TouchBegin, Kind::TouchCancel}));
    EXPECT_EQ(focus, (std::vector{false, true}));
}

TEST_F(AppTest, ARowThatFadesInIsNotLeftInvisibleWhenTheWindowLosesTheFocus)
{
    gui::Object &row = app.stage.Root().ChildAt(0);
    gui::Tween(row, gui::Property::Alpha, {.x = 1}).From({.x = 0}).In(0.25f);
    app.Send({.kind = Kind::FocusLost});
    // Run blocks this thread, so the quit event comes from another one. Two seconds are ample for
    // a fade of a quarter of a second, even though the window has lost the focus.
    const std::jthread closing([] {
        std::this_thread::sleep_for(std::chrono::seconds(2));
        SDL_Event quit{.type = SDL_QUIT};
        SDL_PushEvent(&quit);
    });
    app.Run();
    EXPECT_EQ(row.Alpha(), 1);
    app.Send({.kind = Kind::FocusGained}); // or the next tests stay silent
    app.Step(0);
}

TEST_F(AppTest, AWindowThatIsResizedWithoutTheFocusIsLaidOutAtOnceAndRestsAgain)
{
    const int width = app.window.Width(), height = app.window.Height();
    Vec2 laidOut;
    double passed = 0, drawn = 0;
    int resized = 0;
    app.stepped.Set([&](float seconds) { laidOut = app.stage.Size(), passed += seconds; });
    app.drawScene.Set([&] {
        EXPECT_EQ(laidOut, app.stage.Size());
        resized += app.window.Width() != width;
        // No time has passed since the last drawing, so this one only answers the uncovering. The
        // size is changed right here, at rest, and the check above then demands that the new size
        // is laid out before it is drawn.
        if(std::exchange(drawn, passed) == passed) // at rest, and just uncovered
            SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), 900, 700);
    });
    app.Send({.kind = Kind::FocusLost});
    const std::jthread system([] {
        // The first event uncovers the window after 1.5 seconds, and the second ends Run after 3.
        for(const Uint32 type : {SDL_WINDOWEVENT, SDL_QUIT})
        {
            std::this_thread::sleep_for(std::chrono::milliseconds(1500));
            SDL_Event event{.type = type};
            event.window.event = SDL_WINDOWEVENT_EXPOSED;
            SDL_PushEvent(&event);
        }
    });
    app.Run();
    EXPECT_GT(resized, 0);
    // Run lasts about three seconds but may step through only about one, so the app has rested for
    // the remainder.
    EXPECT_NEAR(passed, 1, 0.3);
    SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), width, height);
    // Takes the events of the resizing out of the queue before the next test can get them.
    app.window.TakeEvents();
    app.Send({.kind = Kind::FocusGained}); // or the next tests stay silent
    app.Step(0);
}

// A window darkens the moving game behind it.
TEST(App, StopsDrawingOnlyBelowAStillWindowThatHidesOrDarkensEverything)
{
    const struct
    {
        const char *window;
        bool inPart;
        const char *name;
        float alpha;
        bool hole, rests;
    } cases[] = {
        {"a window", false, "", 0.7f, false, true},
        {"a rules page", true, "BG", 0.7f, false, true},
        {"a bright window", false, "", 0.3f, false, false},
        {"a guide", true, "Ground", 0.7f, true, false},
    };
    for(const auto &[name, inPart, ground, alpha, hole, rests] : cases)
    {
        constexpr int frames = 30;
        const SettableClock clock;
        App app(OffScreen(), "", clock);
        const gui::GraphData plain{.shape = gui::Shape::Rectangle};
        const auto add = [](gui::Component &parent, Vec2 size, const gui::GraphData &shape) -> gui::Graph & {
            gui::Graph &graph = parent.AddNew(std::make_unique<gui::Graph>());
            graph.SetShape(shape);
            graph.SetSize(size);
            return graph;
        };
        gui::Graph &game = add(app.stage.Root(), {200, 200}, plain);
        gui::Component &window = app.stage.Root().AddNew(std::make_unique<gui::Component>());
        // The shade lies either in the window itself or one component deeper, and both have to be
        // found.
        gui::Component &part = inPart ? window.AddNew(std::make_unique<gui::Component>()) : window;
        gui::Graph &shade = add(part, app.stage.Size(), {.shape = gui::Shape::Rectangle, .fill = {0, 0, 0, alpha}});
        shade.SetName(ground);
        if(hole)
            part.SetMask(&add(part, {300, 300}, plain), true);

        int steps = 0, drawn = 0;
        app.drawScene.Set([&] { ++drawn; });
        app.stepped.Set([&](float) {
            // The game moves in every step, so only the shade above it can be a reason not to
            // draw.
            game.SetX(float(steps));
            if(++steps == frames)
                app.Close();
        });
        app.Run();
        if(rests)
            EXPECT_LE(drawn, 3) << name; // once a second, and a slow machine takes longer
        else
            EXPECT_EQ(drawn, frames) << name;
    }
}
