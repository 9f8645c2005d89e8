/*
 * Plays one small transition on a test stage and checks the pose of its box and the order in which
 * hooks and callbacks speak. Open shows the component and fills the pointers that HookAll, Offset
 * and the tests go through, so it comes first. What is told gathers in trace, a word and a space
 * each time, so one comparison covers order, count and silence. Time moves through Steps, ten to a
 * second.
 */
#include "tests/engine/Gui.h"

using namespace gui;

namespace
{
struct TransitionTest : GuiTest
{
    // A box that slides from x 0 to 100 in the first second and back until 1.5 s; it appears at 0.2 s.
    static ComponentData Slide()
    {
        ComponentData data{.name = "Slide", .size = {500, 500}};
        data.elements.push_back(Element(Kind::Graph, "box", {40, 40, 10, 10}));
        TransitionData move{.name = "Move", .length = 1.5f};
        const auto offset = [](float x) { return Value{Property::Offset, x}; };
        // The order of the list is not that of time: the last tween hides the box at 0, the one
        // before it shows it at 0.2 s.
        move.tweens = {
            {.element = 0, .time = 1, .from = offset(0), .to = offset(100), .ease = Ease::Linear, .label = "out"},
            {.element = 0, .start = 1, .time = 0.5f, .from = offset(100), .to = offset(0), .ease = Ease::Linear},
            {.element = 0, .start = 0.2f, .to = {Property::Alpha, 1}},
            {.element = 0, .to = {Property::Alpha, 0}},
        };
        move.cues = {{.at = 0, .name = "start"}, {.at = 0.5f, .name = "half"}, {.at = 1.5f, .name = "end"}};
        data.transitions.push_back(move);
        return data;
    }
    float Offset() const
    {
        // The slide is kept as Offset, apart from Position, which stays at {40, 40}, so it has to
        // be read through Get.
        Value value{Property::Offset};
        box->Get(value);
        return value.x;
    }
    std::function<void()> Say(std::string word)
    {
        return [this, word] { trace += word + " "; };
    }
    void Open(const ComponentData &data = Slide())
    {
        window = &Show(data);
        box = window->Find("box");
        move = window->FindTransition("Move");
    }
    void HookAll()
    {
        // "out" is the label of a tween, the others are names of cues; SetHook finds both.
        for(const char *label : {"start", "half", "end", "out"})
            move->SetHook(label, Say(label));
    }
    Component *window = nullptr;
    Object *box = nullptr;
    Transition *move = nullptr;
    std::string trace;
};
}

TEST_F(TransitionTest, PlaysFromStartToEndAndTellsOnce)
{
    Open();
    move->Play(Say("done"));
    HookAll(); // also those at the start, set just after it began
    // Play sets the pose of time 0 at once, while the hooks wait for the first step.
    EXPECT_EQ(box->Alpha(), 0);
    EXPECT_EQ(trace, "");
    Steps(5);
    EXPECT_NEAR(Offset(), 50, 0.1);
    EXPECT_EQ(box->Alpha(), 1);
    EXPECT_EQ(box->Position(), (Vec2{40, 40})) << "ties and code may go on moving it";
    Steps(20);
    EXPECT_EQ(trace, "out start half end done ");
    EXPECT_FALSE(move->Playing());
    EXPECT_EQ(Offset(), 0);
}

TEST_F(TransitionTest, StoppingJumpsToTheEndAndTellsNobody)
{
    Open();
    HookAll();
    // Endless, yet Stop has an end to jump to: that of a single pass, with the box back at 0 and
    // visible.
    move->Play({.times = -1}, Say("never"));
    Steps(2);
    trace.clear();
    move->Stop();
    EXPECT_EQ(trace, "");
    EXPECT_EQ(Offset(), 0);
    EXPECT_EQ(box->Alpha(), 1);
    move->Play(Say("done"));
    // No step lies between Play and Stop, and the hooks that are jumped over stay silent, so only
    // the callback is heard.
    move->Stop(true);
    EXPECT_EQ(trace, "done ") << "unless it is asked to";
    move->Play(Say("never"));
    move->Play(Say("once"));
    Steps(30);
    EXPECT_EQ(trace, "done out start half end once ");
}

TEST_F(TransitionTest, BackwardsInPartsAndDelayed)
{
    Open();
    HookAll();
    move->Play({.reverse = true}, Say("done"));
    Steps(10); // at 0.5
    EXPECT_NEAR(Offset(), 50, 0.1);
    Steps(10);
    EXPECT_EQ(box->Alpha(), 0);
    EXPECT_EQ(trace, "end half start out done ");

    // An empty range sets its pose without waiting for a step: 0.7 of the way to 100.
    move->Play({.from = 0.7f, .to = 0.7f});
    EXPECT_NEAR(Offset(), 70, 0.1) << "only that pose";
    Steps(1);
    EXPECT_FALSE(move->Playing());

    trace.clear();
    move->Play({.delay = 1, .from = 0.4f, .to = 0.6f}, Say("done"));
    // 0.9 s is still within the delay, so the earlier pose stays. Four more steps get past the 0.2
    // s that this part lasts, and it rests at 0.6; of the hooks only "half" lies inside.
    Steps(9);
    EXPECT_NEAR(Offset(), 70, 0.1);
    Steps(4);
    EXPECT_NEAR(Offset(), 60, 0.1);
    EXPECT_EQ(trace, "half done ");
}

TEST_F(TransitionTest, CodeFillsInValues)
{
    Open();
    move->Play();
    Steps(5);
    // Changes the end of "out" while it runs: 0.9 of 300 is 270. The way back then starts at 300,
    // not at the 100 in its data, and after 0.1 of its 0.5 s it is at 240.
    move->SetValue("out", {.x = 300});
    Steps(4);
    EXPECT_NEAR(Offset(), 270, 0.1);
    Steps(2);
    EXPECT_NEAR(Offset(), 240, 0.5) << "the way back begins where this one ended";
}

TEST_F(TransitionTest, GoesOnWhileHiddenAndEndsSilentlyWithItsComponent)
{
    Open();
    HookAll();
    move->Play(Say("done"));
    window->SetVisible(false);
    Steps(6);
    EXPECT_EQ(trace, "out start half ");
    // Removal tells neither "end" nor "done", and the Play after it does not start anything.
    window->RemoveFromParent();
    EXPECT_FALSE(move->Playing());
    move->Play(Say("never"));
    EXPECT_FALSE(move->Playing());
    Steps(20);
    EXPECT_EQ(trace, "out start half ");
}

TEST_F(TransitionTest, AHookMayEndEverything)
{
    Open();
    move->SetHook("half", [&] {
        trace += "half ";
        // Replaces the transition from inside its own hook, which also drops the passes still to
        // come. Starting at 1 skips the cue at 0.5, so this hook is not called again.
        move->Play({.from = 1}, Say("again"));
    });
    move->Play({.times = 3}, Say("never"));
    Steps(12);
    EXPECT_EQ(trace, "half again ");
    move->SetHook("half", [&] { window->RemoveFromParent(); });
    move->Play(Say("never"));
    Steps(20);
    EXPECT_EQ(trace, "half again ");
}

static Task<> Wait(Task<> task, std::string *trace)
{
    co_await task;
    *trace += "over ";
}

TEST_F(TransitionTest, StartsByItselfWhenShownAndStartsThoseOfItsChildren)
{
    parts.push_back(Slide());
    ComponentData data{.name = "Window", .size = {900, 900}};
    ElementData child = Element(Kind::Component, "slide", {0, 0, 500, 500});
    child.source = "Test/Slide";
    data.elements.push_back(child);
    data.transitions.push_back({.name = "Open", .cues = {{0.3f, CueData::Do::Transition, 0, "Move"}}, .length = 0.5f, .automatic = true});
    Component &outer = Show(data);
    Transition &open = *outer.FindTransition("Open"), &inner = *outer.Find<Component>("slide")->FindTransition("Move");
    EXPECT_TRUE(open.Playing());
    Steps(4);
    EXPECT_TRUE(inner.Playing());
    open.Stop();
    EXPECT_FALSE(inner.Playing()) << "what it started stops with it";

    outer.SetVisible(false);
    outer.SetVisible(true);
    EXPECT_FALSE(open.Playing()) << "nobody has seen it go";
    outer.SetVisible(false);
    // One step while hidden is enough for the next showing to count as a new one; without it the
    // automatic start does not happen.
    Steps(1);
    outer.SetVisible(true);
    EXPECT_TRUE(open.Playing());
    open.Stop();

    Scope scope;
    scope.Run(Wait(inner.Played(), &trace));
    // Played starts Move itself, which lasts 1.5 s: after 1.4 s the waiting task is still held,
    // after 1.7 s it has gone on.
    Steps(14);
    EXPECT_EQ(trace, "");
    Steps(3);
    EXPECT_EQ(trace, "over ");
}
