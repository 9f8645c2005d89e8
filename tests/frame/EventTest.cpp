/*
 * Checks how events travel from Fire to their listeners. Fire queues an event until the next
 * Frame, FireNow delivers it on the spot, and both reach the handlers in the order of their
 * subscriptions. Listeners write what they hear into one shared text, so a single comparison shows
 * who was called, in what order and with which event.
 */
#include "engine/base/Log.h"
#include "frame/GameEvents.h"
#include "tests/frame/SmallGame.h"
#include <gtest/gtest.h>
#include <thread>

namespace
{
struct StageEventArg
{
    int Stage = 0;
};

// Being Trackable ties the subscriptions to the listener's life. The text belongs to the test and
// has to outlive it.
struct Listener : Trackable
{
    std::string &heard;
    char name;
    bool showing = true;

    Listener(std::string &heard, char name) : heard(heard), name(name) {}
    // Asked at delivery: while it is false the event is missed, not kept for later.
    bool IsShowing() const { return showing; }
    void OnStage(const StageEventArg &event) { heard += name + std::to_string(event.Stage) + ' '; }
    void OnGold() { heard += std::string(1, name) + "gold "; }
    void OnFailing(const GoldUpdateEventArg &) { throw std::runtime_error("broken handler"); }
};

struct Events : testing::Test
{
    SmallGame game;
    std::string heard;
    // Empties the text as it returns it, so each check sees only what came since the last one.
    std::string Heard() { return std::exchange(heard, ""); }
};
}

TEST_F(Events, AreDeliveredNextFrameInOrderAndFireNowOvertakes)
{
    Listener a(heard, 'a'), b(heard, 'b');
    game.events.Subscribe(b, &Listener::OnStage);
    game.events.Subscribe(a, &Listener::OnStage);
    // A second subscription of the same handler adds nothing: b is heard once, keeps its place
    // before a, and one Unsubscribe removes it.
    game.events.Subscribe(b, &Listener::OnStage);
    // The handler takes no argument, so the event type has to be named.
    game.events.Subscribe<GoldUpdateEventArg>(a, &Listener::OnGold);

    game.events.Fire(StageEventArg{1});
    game.events.Fire(GoldUpdateEventArg{});
    game.events.Fire(StageEventArg{2});
    game.events.Fire(LangChangeEventArg{}); // has no subscriber
    EXPECT_EQ(Heard(), "");
    game.events.FireNow(StageEventArg{3});
    EXPECT_EQ(Heard(), "b3 a3 ");
    game.Frame();
    EXPECT_EQ(Heard(), "b1 a1 agold b2 a2 ");

    game.events.Unsubscribe(b, &Listener::OnStage);
    game.events.FireNow(StageEventArg{4});
    EXPECT_EQ(Heard(), "a4 ");
}

TEST_F(Events, EndWithTheirSubscriberAndAreNotHeardWhileHidden)
{
    Listener a(heard, 'a');
    auto b = std::make_unique<Listener>(heard, 'b');
    game.events.Subscribe(a, &Listener::OnStage);
    game.events.Subscribe(*b, &Listener::OnStage);
    game.events.Fire(StageEventArg{1});
    // The event is already queued for b when b goes away; delivery must not reach it.
    b.reset();
    game.Frame();
    EXPECT_EQ(Heard(), "a1 ");

    a.showing = false;
    game.events.FireNow(StageEventArg{2});
    a.showing = true;
    game.events.FireNow(StageEventArg{3});
    EXPECT_EQ(Heard(), "a3 ");
}

TEST_F(Events, SurviveAHandlerThatFails)
{
    Log::Watch log;
    Listener a(heard, 'a'), b(heard, 'b');
    // Subscribed first, so that b is heard only if the exception does not end the delivery.
    game.events.Subscribe(a, &Listener::OnFailing);
    game.events.Subscribe<GoldUpdateEventArg>(b, &Listener::OnGold);
    game.events.Fire(GoldUpdateEventArg{});
    game.Frame();
    EXPECT_EQ(Heard(), "bgold ");
    EXPECT_NE(log.text.find("broken handler"), std::string::npos);
}

TEST_F(Events, FromAnotherThreadArriveOnTheMainOne)
{
    Listener a(heard, 'a');
    game.events.Subscribe(a, &Listener::OnStage);
    std::thread chat([&] {
        for(int i = 0; i < 3; ++i)
            game.events.Fire(StageEventArg{i});
    });
    // Joining first makes sure that all three events are queued, and that nothing was delivered on
    // the other thread.
    chat.join();
    EXPECT_EQ(Heard(), "");
    game.Frame();
    EXPECT_EQ(Heard(), "a0 a1 a2 ");
}

TEST(Game, MayFollowAnotherOne)
{
    // The second turn shows that a game clears the static access when it goes, and that the next
    // one can take its place.
    for(int i = 0; i < 2; ++i)
    {
        SmallGame game;
        EXPECT_TRUE(GameEntry::InitEnd());
        EXPECT_EQ(&GameEntry::Event(), &game.events);
    }
    EXPECT_FALSE(GameEntry::InitEnd());
}
