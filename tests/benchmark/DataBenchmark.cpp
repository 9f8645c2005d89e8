/*
 * Measures how long it takes to save a player's records, to load a player and to read the content
 * tables. The saving benchmarks build one game before the timed loop and repeat only the change
 * and its storage; the loading ones build everything anew in each pass.
 */
#include "data/tables/ActivityOpenInfo.h"
#include "data/tables/DailyLevelInfo.h"
#include "data/tables/LanguageInfo.h"
#include "data/tables/LevelInfo.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/base/Log.h"
#include "tests/data/PlayerGame.h"
#include "tests/support/TemporaryFolder.h"
#include <benchmark/benchmark.h>

// The cost of a change to the player's data: writing the record as text and storing it.
static void SaveWallet(benchmark::State &state)
{
    Log::SetLevel(Log::Level::Warning);
    // Declared before the game, so it is destroyed after it, when the database inside is no longer
    // in use.
    const TemporaryFolder folder;
    PlayerGame game(folder / "player.db");
    for(auto _ : state)
    {
        // Changes the record in every pass, so there is something new to store.
        ++game.wallet.GoldCnt;
        game.wallet.SaveToLocal();
        game.preferences.Save();
    }
}
BENCHMARK(SaveWallet);

static void SaveLevelAfterPlaying(benchmark::State &state)
{
    const TemporaryFolder folder;
    PlayerGame game(folder / "player.db");
    // Fills the list before timing starts; an argument of 100 gives 99 levels. Comparing the two
    // sizes shows how the cost grows with the record.
    for(int level = 1; level < state.range(0); ++level)
        game.level.LevelIndexPlayed.push_back(level);
    for(auto _ : state)
    {
        ++game.level.totalGameCnt;
        game.level.SaveToLocal();
        game.preferences.Save();
    }
}
BENCHMARK(SaveLevelAfterPlaying)->Arg(100)->Arg(3000);

// Loads the tables and the player's records.
static void LoadPlayer(benchmark::State &state)
{
    // Taking the game down again is part of the measured time.
    for(auto _ : state)
        PlayerGame game;
}
BENCHMARK(LoadPlayer)->Unit(benchmark::kMillisecond);

static void ReadAllTables(benchmark::State &state)
{
    for(auto _ : state)
    {
        ConfigTables tables(CONTENT_DIR);
        // Uses the sizes so that the reading cannot be optimised away.
        benchmark::DoNotOptimize(tables.activityOpenInfoDic->Size() + tables.dailyLevelInfoDic->Size());
        benchmark::DoNotOptimize(tables.languageInfoDic->Size() + tables.levelInfoDic->Size() + tables.rewardSetInfoDic->Size());
    }
}
BENCHMARK(ReadAllTables)->Name("ReadTheLargestTables")->Unit(benchmark::kMillisecond);
