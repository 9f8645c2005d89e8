#include "engine/base/Log.h"
#include "tests/start/TestGame.h"
#include <benchmark/benchmark.h>

// From nothing to a home screen that can be played on, the window and the graphics card's work left out.
static void StartToHome(benchmark::State &state)
{
    Log::SetLevel(Log::Level::Error);
    for(auto _ : state)
    {
        TestGame game({.level = 2});
        game.Start();
    }
}
BENCHMARK(StartToHome)->Unit(benchmark::kMillisecond);
