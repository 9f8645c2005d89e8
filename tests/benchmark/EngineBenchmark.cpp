/*
 * Times scheduler frames with waiting and with running coroutines, saves of preferences with and
 * without changes, and loads of whole bundles. Scheduler and preferences are set up before the
 * loop over state, because only that loop is timed.
 */
#include "engine/assets/Bundle.h"
#include "engine/assets/Preferences.h"
#include "engine/base/Scheduler.h"
#include "tests/support/TemporaryFolder.h"
#include <benchmark/benchmark.h>

static Task<> WaitForever()
{
    // A wait of 1e9 seconds lasts over 31 years, so steps of 1/60 s do not end it and no routine
    // is resumed.
    for(;;)
        co_await Seconds(1e9);
}

static void FrameWhileRoutinesWait(benchmark::State &state)
{
    Scheduler scheduler;
    Scope scope;
    for(int i = 0; i < state.range(0); ++i)
        scope.Run(WaitForever());
    for(auto _ : state)
        scheduler.Step(1. / 60);
}
// The run without routines gives the cost of a bare step to compare with.
BENCHMARK(FrameWhileRoutinesWait)->Arg(0)->Arg(100'000);

static Task<> Count(long *count)
{
    // The increment follows the await, so it counts resumptions and not starts.
    for(;; ++*count)
        co_await NextFrame();
}

static void FrameOfRunningRoutines(benchmark::State &state)
{
    Scheduler scheduler;
    Scope scope;
    long count = 0;
    for(int i = 0; i < state.range(0); ++i)
        scope.Run(Count(&count));
    for(auto _ : state)
        scheduler.Step(1. / 60);
    state.SetItemsProcessed(count);
}
BENCHMARK(FrameOfRunningRoutines)->Arg(1000);

// Saves what changes in a busy frame: a record of 2 KB and some numbers, among the 130 values of a player.
static void PreferencesSave(benchmark::State &state)
{
    const TemporaryFolder folder;
    Preferences preferences(folder / "player.db");
    for(int i = 0; i < 130; ++i)
        preferences.SetText("value" + std::to_string(i), std::string(1000, 'v'));
    // Writes the 130 values now, or the first timed save would have to carry them.
    preferences.Save();
    long long frame = 0;
    for(auto _ : state)
    {
        ++frame;
        // The letter differs from the last frame's, 'b' in frame 1 and 'a' in frame 26, so there
        // is a real change to save.
        preferences.SetText("record", std::string(2000, char('a' + frame % 26)));
        for(int i = 0; i < state.range(0); ++i)
            preferences.SetInteger("number" + std::to_string(i), frame);
        preferences.Save();
    }
}
BENCHMARK(PreferencesSave)->Arg(3)->Unit(benchmark::kMicrosecond);

static void FrameWithNothingToSave(benchmark::State &state)
{
    Preferences preferences("");
    for(auto _ : state)
        preferences.Save();
}
BENCHMARK(FrameWithNothingToSave);

static void BundleLoad(benchmark::State &state, const char *name)
{
    for(auto _ : state)
        if(!Bundle::Load(std::string(CONTENT_DIR) + "/" + name))
            return state.SkipWithError("missing");
}
BENCHMARK_CAPTURE(BundleLoad, sounds, "sounds.bundle")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(BundleLoad, tables, "tables.bundle")->Unit(benchmark::kMillisecond);
