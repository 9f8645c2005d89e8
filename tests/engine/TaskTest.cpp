/*
 * Runs coroutine tasks on a scheduler that the tests step by hand, so time passes only in Steps.
 * Routines write words to a shared trace as they go on, and Trail adds "~name" when their locals
 * are destroyed. The expected strings thus show what ran, what was ended early and in which order.
 * A Scope holds running routines and ends them when cancelled.
 */
#include "engine/base/Log.h"
#include "engine/base/Scheduler.h"
#include <gtest/gtest.h>
#include <stdexcept>

namespace
{
// Shared by the whole file, which is why the fixture empties it before each test.
std::string trace;

struct Trail // shows when the locals of a routine go
{
    std::string name;
    ~Trail() { trace += "~" + name + " "; }
};

Task<> Say(std::string word, double seconds)
{
    // A routine that finishes leaves "word ~word ", one that is ended while waiting only "~word ".
    const Trail trail{word};
    co_await Seconds(seconds);
    trace += word + " ";
}

Task<int> Sum(int a, int b)
{
    co_await NextFrame();
    co_return a + b;
}

Task<> Both()
{
    const int first = co_await Sum(1, 2);
    const int second = co_await Sum(first, 4);
    trace += Format("sum {0} ", second);
}

struct TaskTest : testing::Test
{
    TaskTest() { trace.clear(); }
    void Steps(int frames, double seconds = 0.1)
    {
        for(int i = 0; i < frames; ++i)
            scheduler.Step(seconds);
    }
    Scheduler scheduler;
};
}

TEST_F(TaskTest, WaitsAreServedInTheirOrderAndNeverBeforeTheyAreDue)
{
    Scope scope;
    // The odd 0.05 keeps due times between two frames, so rounding in the sum of 0.1 steps can't
    // decide the result: 0.45 is due with the fifth step, 0.95 with the tenth.
    scope.Run(Say("late", 0.95));
    scope.Run(Say("first", 0.45));
    scope.Run(Say("second", 0.45));
    scope.Run(Both());
    Steps(4);
    EXPECT_EQ(trace, "sum 7 ");
    Steps(1);
    EXPECT_EQ(trace, "sum 7 first ~first second ~second ");
    // At speed 0 frames go by but no time does, so "late" is still waiting after 50 of them.
    scheduler.speed = 0;
    Steps(50);
    scheduler.speed = 1;
    Steps(6);
    EXPECT_EQ(trace, "sum 7 first ~first second ~second late ~late ");
    EXPECT_EQ(scope.Running(), 0u);
}

// The inner task is a parameter and lives in the frame of this coroutine. When the frame is
// destroyed, locals go first and parameters after them, hence "~outer ~inner ".
static Task<> Outer(Task<> inner)
{
    const Trail trail{"outer"};
    co_await inner;
    trace += "never ";
}

TEST_F(TaskTest, LettingGoEndsARoutineAndAllItWaitsFor)
{
    {
        Task<> task = Outer(Say("inner", 1));
        Steps(2);
    }
    EXPECT_EQ(trace, "~outer ~inner ");
    Steps(20);
    EXPECT_EQ(trace, "~outer ~inner ");
}

static Task<> CloseFromInside(Scope *scope)
{
    co_await NextFrame();
    // Ends the other routines at once, but this one is running and goes on to its end. Its caller
    // is never resumed; only its locals are destroyed.
    scope->Cancel();
    trace += "closed ";
}
static Task<> Closing(Scope *scope)
{
    const Trail trail{"closing"};
    co_await CloseFromInside(scope);
    trace += "never ";
}

TEST_F(TaskTest, ARoutineMayEndItsOwnScope)
{
    Scope scope;
    scope.Run(Closing(&scope));
    scope.Run(Say("other", 0.3));
    Steps(10);
    EXPECT_EQ(trace, "~other closed ~closing ");
}

static Task<> Race(double limit)
{
    // Gives the position of the winner among the arguments. The loser is destroyed before this
    // routine goes on: "~a" comes before "winner 1".
    const std::size_t winner = co_await FirstOf(Say("a", 0.3), After(limit));
    trace += Format("winner {0} ", winner);
}

TEST_F(TaskTest, TheFirstOfSeveralEndsTheOthers)
{
    Scope scope;
    scope.Run(Race(1));
    Steps(5);
    EXPECT_EQ(trace, "a ~a winner 0 ");
    trace.clear();
    scope.Run(Race(0.15));
    // Long enough for "a" to have spoken at 0.3 if it were still alive.
    Steps(9);
    EXPECT_EQ(trace, "~a winner 1 ");
}

// The answer is taken by value, yet a Set on the caller's object arrives here: copies share one
// result.
static Task<> Receive(Later<std::string> answer) { trace += co_await answer; }

TEST_F(TaskTest, AnAnswerMayComeBeforeDuringOrAfterTheWait)
{
    Scope scope;
    Later<std::string> early, late, abandoned;
    early.Set("early ");
    // Already answered, so the routine runs through inside Run, without a step.
    scope.Run(Receive(early));
    scope.Run(Receive(late));
    EXPECT_EQ(trace, "early ");
    late.Set("late ");
    // The first answer counts; later ones are ignored.
    late.Set("twice ");
    Steps(1);
    EXPECT_EQ(trace, "early late ");
    scope.Run(Receive(abandoned));
    scope.Cancel();
    abandoned.Set("never");
    Steps(2);
    EXPECT_EQ(trace, "early late ");
}

static Task<int> Fail()
{
    co_await NextFrame();
    throw std::runtime_error("no more milk");
    co_return 1;
}
static Task<> Forward() { co_await Fail(); }

TEST_F(TaskTest, ErrorsReachTheCallerOrTheLog)
{
    const Log::Watch log;
    Scope scope;
    scope.Run(Forward());
    Steps(3);
    // Thrown in Fail, passed on by the co_await in Forward and caught by neither, the error is
    // logged once, not once per level.
    EXPECT_EQ(log.errors, 1);
    EXPECT_NE(log.text.find("no more milk"), std::string::npos);
}

TEST_F(TaskTest, WorkOfOtherThreadsRunsWithTheNextStep)
{
    scheduler.Post([] { trace += "posted "; });
    EXPECT_EQ(trace, "");
    Steps(1);
    EXPECT_EQ(trace, "posted ");
}
