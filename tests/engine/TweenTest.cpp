/*
 * Checks the easing curves by their values and then tweens on one coin: who takes over from whom,
 * delays, paths, repeats and what happens when an object or a stage goes away. A test starts a
 * tween, moves time by Steps of 0.1 s and compares the coin with the value worked out for that
 * moment. Say writes to trace when a tween ends, so a word that is missing shows a callback that
 * was dropped.
 */
#include "tests/engine/Gui.h"

using namespace gui;

namespace
{
struct TweenTest : GuiTest
{
    Graph &coin = stage.Root().AddNew(std::make_unique<Graph>());
    std::string trace;
    std::function<void()> Say(std::string word)
    {
        return [this, word] { trace += word + " "; };
    }
};
}

TEST(Ease, StartsAndEndsExactlyAndIsSmoothBetween)
{
    // Covers the curves listed before Hold in the enum; one added after it would not be tested
    // here.
    for(int i = 0; i < int(Ease::Hold); ++i)
    {
        const Ease ease = Ease(i);
        EXPECT_EQ(Eased(ease, 0), 0) << i;
        EXPECT_EQ(Eased(ease, 1), 1) << i;
        // A change below 0.05 within 0.002 rules out jumps, not steep parts.
        for(float t = 0; t < 1; t += 0.002f)
            ASSERT_LT(std::abs(Eased(ease, t + 0.002f) - Eased(ease, t)), 0.05f) << i << " at " << t;
    }
    EXPECT_NEAR(Eased(Ease::QuadOut, 0.5f), 0.75f, 1e-6);
    // The Back curves leave the range 0 to 1, so nothing may clamp them. The two values mirror
    // each other: 1 + 0.0994 at 0.6.
    EXPECT_NEAR(Eased(Ease::BackIn, 0.4f), -0.0994f, 1e-3);
    EXPECT_NEAR(Eased(Ease::BackOut, 0.6f), 1.0994f, 1e-3);
    EXPECT_NEAR(Eased(Ease::CubicInOut, 0.25f), 0.0625f, 1e-6);
}

TEST_F(TweenTest, ANewOneOfTheSamePropertyTakesOver)
{
    Tween first = Tween(coin, Property::Position, {.x = 100, .y = 100}).In(1, Ease::Linear).Then(Say("never"));
    Tween(coin, Property::Alpha, {.x = 0}).In(0.55f, Ease::Linear).Then(Say("faded"));
    Steps(5);
    EXPECT_NEAR(coin.X(), 50, 0.01);
    // Starts where the coin is, at 50, not where the first one began: a tenth of the way to 0 is
    // 45. The alpha tween is not disturbed and ends in the same step.
    Tween(coin, Property::Position, {.x = 0, .y = 200}).In(1, Ease::Linear).Then(Say("moved"));
    Steps(1);
    EXPECT_FALSE(first.Running());
    EXPECT_NEAR(coin.X(), 45, 0.01);
    EXPECT_EQ(trace, "faded ");
    // Takes only y away from the running tween, which still brings x to 0 and still reports its
    // end.
    Tween(coin, Property::Y, {.x = 7}).In(2); // one direction goes its own way
    Steps(20);
    EXPECT_EQ(coin.Position(), (Vec2{0, 7}));
    EXPECT_EQ(trace, "faded moved ");
}

TEST_F(TweenTest, ADelayedOneLetsTheOthersEndFirst)
{
    Tween(coin, Property::Alpha, {.x = 0.5f}).In(0.2f).Then(Say("half"));
    // Takes over when its delay is past, not when it is made, so "half" is still told.
    Tween(coin, Property::Alpha, {.x = 0}).In(0.2f).After(1).Then(Say("gone"));
    Steps(5);
    EXPECT_EQ(coin.Alpha(), 0.5f);
    Steps(8);
    EXPECT_EQ(coin.Alpha(), 0);
    EXPECT_EQ(trace, "half gone ");
}

static Task<> Wait(Task<> task, std::string *trace)
{
    co_await task;
    *trace += "over ";
}

TEST_F(TweenTest, EndsWithItsObjectAndWhoWaitsGoesOn)
{
    Scope scope;
    Tween tween = Tween(coin, Property::X, {.x = 9}).In(1).Then(Say("never"));
    scope.Run(Wait(tween.Done(), &trace));
    Steps(2);
    coin.RemoveFromParent();
    // The callback is dropped, but the task from Done ends all the same; otherwise a waiting
    // coroutine would hang for good.
    EXPECT_FALSE(tween.Running());
    Steps(2);
    EXPECT_EQ(trace, "over ");
    tween.Stop(true); // nothing is left to move
}

TEST_F(TweenTest, Paths)
{
    coin.SetPosition({0, 0});
    // Halfway, a curve with one control point has half of that point's y: 0.5 * 200 = 100.
    Tween(coin, Property::Position, {.x = 200, .y = 0}).In(1, Ease::Linear).Bezier({100, 200});
    Steps(5);
    EXPECT_NEAR(coin.Y(), 100, 0.01);
    // Goes past the end of the first path, so that it can't move the coin again after the reset.
    Steps(6);
    coin.SetPosition({0, 0});
    Tween(coin, Property::Position, {.x = 200, .y = 0}).In(1, Ease::Linear).Through({{100, 80}});
    Steps(5);
    EXPECT_NEAR(coin.X(), 100, 0.01);
    EXPECT_NEAR(coin.Y(), 80, 0.01);
    Steps(6);
    EXPECT_EQ(coin.Position(), (Vec2{200, 0}));
}

TEST_F(TweenTest, RepeatsToAndFroAndStopsWhereItWouldEnd)
{
    Tween swing = Tween(coin, Property::Rotation, {.x = 10}).In(0.2f, Ease::Linear).Repeat(-1, true);
    Steps(1);
    EXPECT_NEAR(coin.Rotation(), 5, 0.01);
    Steps(2);
    EXPECT_NEAR(coin.Rotation(), 5, 0.01);
    Steps(100);
    // Each full swing ends at 0, so that is where an endless one is put, wherever it happens to
    // be.
    swing.Stop(true);
    EXPECT_NEAR(coin.Rotation(), 0, 0.01);
    // Repeat counts the passes after the first: 2 makes three, 0.3 s in all.
    Tween(coin, Property::Scale, {.x = 2}).In(0.1f).Repeat(2).Then(Say("three"));
    Steps(2);
    EXPECT_EQ(trace, "");
    Steps(1);
    EXPECT_EQ(trace, "three ");
    EXPECT_EQ(coin.Scale(), (Vec2{2, 2}));
}

TEST_F(TweenTest, AStepMayStopItsOwnTween)
{
    // Has no object, so StopTweens(coin) leaves it running: 2.5, 5, 7.5 and 10 are cut to whole
    // numbers.
    Tween count = Tween(0, 10, [&](float value) {
        trace += std::to_string(int(value)) + " ";
        if(value >= 5)
            StopTweens(coin);
    });
    count.In(0.4f, Ease::Linear);
    Tween move(coin, Property::X, {.x = 100});
    move.In(0.4f).OnStep([&](float) { move.Stop(); }).Then(Say("never"));
    Steps(6);
    EXPECT_EQ(trace, "2 5 7 10 ");
    EXPECT_FALSE(move.Running());
}

TEST_F(TweenTest, OneWithoutAnObjectEndsWithItsStage)
{
    const auto held = std::make_shared<int>();
    {
        Stage other;
        // Belongs to the stage made last, which is other and not that of the fixture. The
        // function's copy of held shows when the tween lets go of it.
        Tween(0, 1, [held](float) {}).In(10).Then(Say("never"));
        Tween(other.Root(), Property::X, {.x = 5}).In(1);
        other.Step(0.1f);
        EXPECT_EQ(held.use_count(), 2) << "it still runs";
    }
    EXPECT_EQ(held.use_count(), 1);
    EXPECT_EQ(trace, "");
}
