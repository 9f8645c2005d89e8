/*
 * Checks how the stage finds the object under a touch, passes the touch up through its parents,
 * and handles focus, places and screen sizes. The fixture builds a window with a button in it;
 * listeners made by Say append words to a shared trace, so one string comparison proves both who
 * was told and in what order. Places given to a Box are relative to its parent, while those given
 * to ObjectAt and TouchBegin are on the stage: the button at 100 100 in the window covers 200 to
 * 400 across and 200 to 300 down.
 */
#include "tests/engine/Gui.h"

using namespace gui;

namespace
{
struct StageTest : GuiTest
{
    Component &Box(Component &parent, Rect place)
    {
        Component &box = parent.AddNew(std::make_unique<Component>());
        box.SetPosition(place.Corner());
        box.SetSize(place.Size());
        // Opaque boxes take touches on their empty area. Without this, ObjectAt would pass through
        // them.
        box.SetOpaque(true);
        return box;
    }
    Component &window = Box(stage.Root(), {100, 100, 800, 800});
    // Built inside window, so window has to stay declared above it: members are initialised in the
    // order of their declaration.
    Component &button = Box(window, {100, 100, 200, 100});
    std::string trace;
    std::function<void(Touch &)> Say(std::string word)
    {
        return [this, word](Touch &) { trace += word + " "; };
    }
};
}

TEST_F(StageTest, ATouchReachesTheStageThenTheInnermostAndComesOut)
{
    // The this given to Add is the owner of the listener, not the object touched.
    stage.AnyTouch().Add(this, Say("stage"));
    window.TouchBegin().Add(this, Say("begin-window"));
    button.TouchBegin().Add(this, Say("begin-button"));
    button.TouchEnd().Add(this, Say("end"));
    window.Clicked().Add(this, Say("window"));
    button.Clicked().Add(this, Say("button"));
    Tap(button);
    EXPECT_EQ(trace, "stage begin-button begin-window end button window ");

    trace.clear();
    // After this neither "button" nor "window" may appear: the stopped touch doesn't climb on to
    // the window.
    button.Clicked().Set([this](Touch &touch) {
        trace += "stopped ";
        touch.Stop();
    });
    Tap(button);
    EXPECT_EQ(trace, "stage begin-button begin-window end stopped ");

    trace.clear();
    stage.TouchBegin(button.Center(), 50);
    // 700 700 is outside the button but inside the window. The button still hears the end of the
    // touch that began on it, but the click goes to the window, which holds both places.
    stage.TouchEnd({700, 700}, 51); // let go elsewhere in the window
    EXPECT_EQ(trace, "stage begin-button begin-window end window ");
}

TEST_F(StageTest, WhatCanBeTouched)
{
    Graph &plate = button.AddNew(std::make_unique<Graph>());
    plate.SetSize({200, 100});
    EXPECT_EQ(stage.ObjectAt({250, 250}), &button) << "an empty place lets touches through";
    // A click handler is enough to make the plate a target, though it isn't opaque. It covers the
    // whole button, so it's found instead of it.
    plate.OnClick([] {});
    EXPECT_EQ(stage.ObjectAt({250, 250}), &plate);
    // Takes the plate out of reach together with its parent, so the window behind them is found.
    button.SetTouchable(false);
    EXPECT_EQ(stage.ObjectAt({250, 250}), &window);
    button.SetTouchable(true);
    button.SetRotation(90); // around its middle, 300 250
    // Turned by 90 degrees, the 200 by 100 button covers 250 to 350 across and 150 to 350 down. So
    // 300 160 is now inside and 210 250, which was inside before, is not.
    EXPECT_EQ(stage.ObjectAt({300, 160}), &plate);
    EXPECT_EQ(stage.ObjectAt({210, 250}), &window);
    window.SetOpaque(false);
    EXPECT_EQ(stage.ObjectAt({210, 250}), nullptr);
    // False tells the caller that no object of the stage took the touch.
    EXPECT_FALSE(stage.TouchBegin({210, 250}, 0)) << "belongs to the scene behind";
    stage.TouchCancel();
    {
        const InputLock lock;
        Say("")(*std::make_unique<Touch>());
        button.OnClick([&] { trace = "clicked"; });
        // Under the lock the stage still claims the touch, so that it doesn't fall through to the
        // scene, but the button's handler isn't called.
        EXPECT_TRUE(stage.TouchBegin(button.Center(), 0));
        stage.TouchEnd(button.Center(), 0);
    }
    EXPECT_NE(trace, "clicked");
    button.SetTouchable(false);
    button.Click();
    EXPECT_EQ(trace, "clicked") << "code may click what the player cannot";
}

TEST_F(StageTest, ADoubleTapStaysOnItsScreen)
{
    Component &other = Box(stage.Root(), {100, 100, 800, 800});
    // Puts this screen behind the window although it was added later. Both cover the same place,
    // so it gets the taps as soon as the window is hidden.
    other.SetSortingOrder(-1);
    other.Clicked().Add(this, Say("below"));
    const auto tap = [&](double at) {
        stage.TouchBegin(button.Center(), at);
        stage.TouchEnd(button.Center(), at + 0.05);
    };
    // The tap at 1 closes the window. Those at 1.1 and 1.4 would land on the screen below and are
    // swallowed. The one at 1.6 is heard, though only 0.2 after the last: the wait counts from the
    // tap that was heard, and swallowed ones don't prolong it.
    button.OnClick([this] { window.SetVisible(false); });
    tap(1);
    tap(1.1);
    tap(1.4);
    EXPECT_EQ(trace, "");
    tap(1.6); // impatient taps are heard soon
    EXPECT_EQ(trace, "below ");
    window.SetVisible(true);
    window.Clicked().Add(this, Say("above"));
    // Swallowed too: the tap at 1.6 went to the other screen, and the window has only just come to
    // lie above it.
    tap(1.7);
    EXPECT_EQ(trace, "below ");
    // Long after the last one, so it's heard: the button hides the window and the click climbs to
    // "above". The tap at 3.1 then adds no "below".
    tap(3);
    tap(3.1);
    EXPECT_EQ(trace, "below above ") << "the second one went through the window that the first one closed";
}

TEST_F(StageTest, AHandlerMayRemoveAllAroundIt)
{
    // A weak handle doesn't keep the button. It reads as gone right after the click, before any
    // frame has passed, although the object itself may still be used inside the handler.
    const Weak<Object> alive = button;
    button.OnClick([&] {
        window.RemoveFromParent();
        trace += button.Name() + "removed "; // it lives until the frame ends
    });
    // Neither of these may run, because the first handler takes the whole window off the stage in
    // the middle of the click.
    button.Clicked().Add(this, Say("never"));
    window.Clicked().Add(this, Say("never"));
    button.Click();
    EXPECT_EQ(trace, "removed ");
    EXPECT_FALSE(alive);
    Steps(2);
    EXPECT_EQ(trace, "removed ");
    EXPECT_EQ(stage.Root().ChildCount(), 0);
}

TEST_F(StageTest, ATapElsewhereTakesTheFocusAway)
{
    Component &tip = Box(stage.Root(), {0, 1200, 400, 200});
    Component &inside = Box(tip, {50, 50, 100, 100});
    tip.FocusOut().Add(this, [&] {
        trace += "out ";
        // Hiding the tip from its own handler must not report the loss of focus a second time.
        tip.SetVisible(false);
    });
    tip.TakeFocus();
    // The focus stays, since the tapped box is a descendant of the tip that holds it.
    Tap(inside);
    EXPECT_EQ(trace, "");
    Tap(button);
    EXPECT_EQ(trace, "out ");
    tip.SetVisible(true);
    // Now a child has the focus, and the tip is still told when it's lost by hiding the parent.
    // The check comes after one step.
    inside.TakeFocus();
    tip.SetVisible(false);
    Steps(1);
    EXPECT_EQ(trace, "out out ") << "hidden things have no focus";
}

TEST_F(StageTest, PlacesAreKeptWhenAnObjectMovesToAnotherParent)
{
    window.SetScale(0.5f); // around its middle, 500 500
    // From the window's middle the button's centre was 200 left and 250 up. Half of that gives 500
    // - 100 and 500 - 125.
    EXPECT_EQ(button.Center(), (Vec2{400, 375}));
    Component &other = Box(stage.Root(), {300, 1000, 200, 200});
    other.Adopt(button);
    EXPECT_EQ(button.Center(), (Vec2{400, 375}));
    EXPECT_EQ(button.Parent(), &other);
    button.SetPivot({0.5f, 1}, true);
    EXPECT_EQ(button.Center(), (Vec2{400, 375}));
    button.SetPosition({100, 0}); // of the middle of its lower edge
    // The pivot is now the point that SetPosition places: 300 + 100 and 1000 + 0 on the stage. The
    // centre lies 50 higher, half of the full height of 100, as the new parent isn't scaled.
    EXPECT_EQ(button.Center(), (Vec2{400, 950}));
    // On the stage this point is 400 1100. Seen from the window's middle, 500 500, that is -100
    // 600, doubled to -200 1200 by undoing the scale, and counted from its corner 200 1600.
    EXPECT_EQ(other.ToOther(window, {100, 100}), (Vec2{200, 1600}));
}

TEST_F(StageTest, SortingOrderGoesBeforeTheIndex)
{
    Component &above = Box(window, {100, 100, 200, 100});
    EXPECT_EQ(stage.ObjectAt({250, 250}), &above);
    button.SetSortingOrder(2);
    EXPECT_EQ(stage.ObjectAt({250, 250}), &button);
    // An index past the end means the last place. It shows only once the sorting order is equal
    // again: the button then stays on top by its index, and the other box has moved down to 0.
    window.SetIndexOf(button, 99);
    button.SetSortingOrder(0);
    EXPECT_EQ(stage.ObjectAt({250, 250}), &button);
    EXPECT_EQ(window.IndexOf(above), 0);
}

TEST_F(StageTest, WhatHasShrunkToNothingTakesNoTouch)
{
    for(const Vec2 scale : {Vec2{1, 0}, Vec2{0, 1}, Vec2{0, 0}})
    {
        button.SetScale(scale);
        EXPECT_EQ(stage.ObjectAt({250, 250}), &window);
        // A scale of zero can't be undone, so a place far outside must not count as a hit either.
        EXPECT_EQ(stage.ObjectAt({50, 50}), nullptr);
    }
}

TEST_F(StageTest, OtherScreensKeepDistancesFromTheirEdges)
{
    ComponentData data{.name = "Hud", .size = Stage::Design};
    const auto add = [&](std::string name, Rect place, TieData tie, int parent = -1) {
        ElementData element = Element(parent < 0 ? Kind::Component : Kind::Graph, std::move(name), place);
        element.tie = tie;
        element.parent = parent;
        data.elements.push_back(element);
    };
    add("right", {900, 10, 100, 100}, {Tie::End, Tie::Start});
    add("middle", {440, 1700, 200, 100}, {Tie::Middle, Tie::End});
    add("ground", {0, 0, 1080, 1920}, {Tie::Stretch, Tie::Stretch});
    add("scaled", {490, 430, 100, 100}, {Tie::Scale, Tie::Scale});
    // The parent is given by its position in the list: 2 is "ground", which stretches with the
    // screen and so carries its own end along.
    add("inner", {900, 1800, 100, 100}, {Tie::End, Tie::End}, 2);
    Component &hud = Show(data);

    struct Case
    {
        // Sizes are in design units. 1920 by 1280 is scaled by 1280 / 1920, which makes the stage
        // 2880 by 1920: "right" moves by the 1800 gained, "middle" by half of it. "scaled" keeps
        // the share of its centre: 540 of 1080 becomes 1440, less 50 is 1390. At 540 by 960 the
        // proportions are those of the design and nothing moves.
        int width, height;
        Vec2 right, middle, ground, scaled, inner;
    } cases[] = {
        {1080, 2640, {900, 10}, {440, 2420}, {1080, 2640}, {490, 610}, {900, 2520}},
        {1920, 1280, {2700, 10}, {1340, 1700}, {2880, 1920}, {1390, 430}, {2700, 1800}},
        {540, 960, {900, 10}, {440, 1700}, {1080, 1920}, {490, 430}, {900, 1800}},
    };
    for(const Case &c : cases)
    {
        stage.SetScreen(c.width, c.height);
        hud.SetSize(stage.Size());
        EXPECT_EQ(hud.Find("right")->Position(), c.right) << c.width;
        EXPECT_EQ(hud.Find("middle")->Position(), c.middle) << c.width;
        EXPECT_EQ(hud.Find("ground")->Size(), c.ground) << c.width;
        EXPECT_EQ(hud.Find("scaled")->Position(), c.scaled) << c.width;
        EXPECT_EQ(hud.Find("inner")->Position(), c.inner) << c.width;
    }
}
