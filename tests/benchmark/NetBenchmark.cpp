/*
 * Times requests to a test server that the benchmark starts itself, a request after that server is
 * gone, and the start of a server. Requests are coroutine tasks that advance only while the
 * client's scheduler is stepped, which Wait does until the task is done.
 */
#include "engine/base/Log.h"
#include "net/protocol/Messages.pb.h"
#include "tests/net/Client.h"
#include <benchmark/benchmark.h>

// Frames run without a pause, so this measures the round trip to the server.
template <class T> static void Wait(Client &game, const Task<T> &task)
{
    // There is no limit on the steps, so the task must end by itself, also when it fails. A
    // million steps make one second of scheduler time.
    while(!task.Done())
        game.scheduler.Step(1e-6);
}

static void LogIn(benchmark::State &state)
{
    Log::SetLevel(Log::Level::Warning);
    const TemporaryFolder folder;
    TestServer server(folder);
    Client game(server.server.Url(), server.key, "the-device");
    for(auto _ : state)
        Wait(game, game.net.LoginIEnumrator());
}
BENCHMARK(LogIn)->Unit(benchmark::kMillisecond)->UseRealTime();

static void AskForAClub(benchmark::State &state)
{
    const TemporaryFolder folder;
    TestServer server(folder);
    Client game(server.server.Url(), server.key, "the-device");
    // Logs in before the loop, so that only the club request is timed.
    Wait(game, game.net.LoginIEnumrator());
    pb::Club club;
    club.set_id(7);
    for(auto _ : state)
        Wait(game, game.net.Ask(game.Path("/club/detail"), club));
}
BENCHMARK(AskForAClub)->Unit(benchmark::kMillisecond)->UseRealTime();

static void AskWithoutAServer(benchmark::State &state)
{
    const TemporaryFolder folder;
    // The temporary server lives to the end of this statement, long enough for its address to be
    // copied.
    const std::string url = std::make_unique<TestServer>(folder)->server.Url(); // nobody is there any more
    Client game(url, folder / "server.key", "the-device");
    for(auto _ : state)
        Wait(game, game.net.Ask(game.Path("/live/bank"), pb::Empty()));
}
BENCHMARK(AskWithoutAServer)->Unit(benchmark::kMillisecond)->UseRealTime();

static void StartTheServer(benchmark::State &state)
{
    const TemporaryFolder folder;
    // The server is destroyed at the end of each turn, so stopping it is timed too.
    for(auto _ : state)
        TestServer server(folder);
}
BENCHMARK(StartTheServer)->Unit(benchmark::kMillisecond)->UseRealTime();
