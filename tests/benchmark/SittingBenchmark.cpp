// What a player would notice in a sitting: memory, long frames, frame rate, idle load and start time, all with drawing. Processor times
// hold on a busy machine too.
//     LP_NUM_THREADS=2 build/tests/benchmarks --benchmark_filter=Sitting
// Run these alone, because memory is that of the whole process. LONG_FRAMES=1 lists every frame above the limit.
#include "data/player/DataManager.h"
#include "data/player/PlayerHpData.h"
#include "engine/base/Log.h"
#include "engine/graphics/KeptFrame.h"
#include "engine/gui/List.h"
#include "frame/GameTypes.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GameController.h"
#include "game/play/Level.h"
#include "tests/support/Drawing.h"
#include "tests/support/TestGame.h"
#include "tools/play/SelfPlay.h"
#include "ui/screens/activities/cross_river/RiverScreen.h"
#include "ui/screens/home/chests/FullSCreenRewardUIPram.h"
#include "ui/screens/home/chests/OpenedChest.h"
#include <SDL2/SDL_events.h>
#include <benchmark/benchmark.h>
#include <epoxy/gl.h>
#include <fstream>
#include <optional>
#include <thread>
#include <unistd.h>

namespace
{
using Screens = UISortingOrder;
constexpr double frameLimit = 17; // ms

double Milliseconds(clockid_t clock)
{
    timespec time{};
    clock_gettime(clock, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

// Measures from its construction. Processor times hold on a busy machine too; the wall clock does not.
struct Stopwatch
{
    double Wall() const { return Milliseconds(CLOCK_MONOTONIC) - wall; }
    double MainThread() const { return Milliseconds(CLOCK_THREAD_CPUTIME_ID) - thread; }
    double AllThreads() const { return Milliseconds(CLOCK_PROCESS_CPUTIME_ID) - process; }

    double wall = Milliseconds(CLOCK_MONOTONIC), thread = Milliseconds(CLOCK_THREAD_CPUTIME_ID);
    double process = Milliseconds(CLOCK_PROCESS_CPUTIME_ID);
};

double ResidentMegabytes()
{
    double reserved = 0, resident = 0; // pages
    std::ifstream("/proc/self/statm") >> reserved >> resident;
    return resident * double(sysconf(_SC_PAGESIZE)) / (1 << 20);
}

double EmptyWindowMegabytes() // the first call measures
{
    static const double empty = [] {
        Log::SetLevel(Log::Level::Error);
        setenv("SDL_AUDIODRIVER", "dummy", false);
        OffScreen().Begin();
        glFinish();
        return ResidentMegabytes();
    }();
    return empty;
}

bool Shows(Screens screen) { return GameEntry::UIManager().GetShowingUI(screen); }

void DrawFrame(App &app)
{
    app.Draw();
    if(KeptFrame *frame = KeptFrame::Current())
        frame->End();
    glFinish();
}

// Draws while the test steps the game, and records the longest frames. A frame runs from one step to the next.
class Recorder
{
public:
    Recorder(App &app, std::function<void(int frame)> draw) : app(app), draw(std::move(draw))
    {
        app.stepped.Add(this, [this](float) { EndFrame(); });
    }
    ~Recorder() { app.stepped.Remove(this); }

    std::string phase;
    struct Longest
    {
        double wall = 0, thread = 0; // ms
    };
    std::map<std::string, Longest> longest; // by phase

private:
    void EndFrame()
    {
        const bool covered = Shows(Screens::LoadingUI_UIView) || Shows(Screens::ChangeSceneUI_UIView);
        draw(++frames);
        const double spent = frame.Wall();
        if(!covered)
            longest[phase] = {std::max(longest[phase].wall, spent), std::max(longest[phase].thread, frame.MainThread())};
        if(!covered && spent > frameLimit && std::getenv("LONG_FRAMES"))
            std::printf("%s, frame %d: %.1f ms\n", phase.c_str(), frames, spent);
        frame = {};
    }

    App &app;
    std::function<void(int)> draw;
    int frames = 0;
    Stopwatch frame;
};

struct Sitting : TestGame
{
    explicit Sitting(int level) : TestGame({.level = level, .allActivities = true}) {}

    void StartDrawn()
    {
        for(int frame = 0; frame < 1800 && (!game.Started() || Shows(Screens::LoadingUI_UIView)); ++frame)
        {
            Pass(Hand::frame);
            DrawFrame(app);
        }
    }
    void PassUntil(const std::function<bool()> &done)
    {
        for(int frame = 0; frame < 1800 && !done(); ++frame)
            Pass(Hand::frame);
    }
    void Enter()
    {
        PassUntil([] { return !Shows(Screens::LoadingUI_UIView); });
        GameEntry::DataManager().PlayerHpData.hp = 5;
        levels.Open({});
        Pass(1);
        PassUntil([this] { return levels.CanPropClick(); });
    }
    // Takes a few goods and is then given the rest.
    void Win()
    {
        for(int taps = 0; taps < 6 && !levels.GetLevel()->isGameOver; ++taps)
            if(const Block *good = SelfPlay::ChooseGood(*levels.GetLevel()))
                player.Take(*good);
        Pass(1);
        levels.GetLevel()->Skip();
        Pass(5);
    }
    void Lose()
    {
        player.LoseLevel();
        Pass(3);
    }

    GameController &levels = GameEntry::GameController();
    SelfPlay player{app, std::filesystem::temp_directory_path()};
};
}

// From an open window to the first home frame without the loading screen, with every frame on the way drawn.
static void SittingStart(benchmark::State &state)
{
    const Stopwatch opening;
    EmptyWindowMegabytes();
    state.counters["window, ms"] = opening.Wall();
    for(auto _ : state)
    {
        const Stopwatch watch;
        Sitting game(30);
        game.StartDrawn();
        state.counters["to home, ms"] = watch.Wall();
        state.counters["main thread, ms"] = watch.MainThread();
    }
}
BENCHMARK(SittingStart)->Unit(benchmark::kMillisecond)->Iterations(1);

// Resident memory above that of an empty window, over levels with a visit home after each.
static void SittingMemory(benchmark::State &state)
{
    EmptyWindowMegabytes();
    Sitting game(30);
    game.StartDrawn();
    double megabytes = 0;
    const Recorder recorder(game.app, [&](int frame) {
        if(frame % 100)
            return;
        DrawFrame(game.app);
        megabytes = std::max(megabytes, ResidentMegabytes() - EmptyWindowMegabytes());
    });
    int won = 0;
    for(auto _ : state)
    {
        game.Enter();
        game.Win();
        game.player.GoHome();
        if(++won % 10 == 0)
            state.counters[Format("MB, levels {0}-{1}", won - 9, won)] = std::exchange(megabytes, 0);
    }
}
BENCHMARK(SittingMemory)->Unit(benchmark::kMillisecond)->Iterations(30);

// The longest frame outside loading screen and curtain, with its drawing.
static void SittingLongFrames(benchmark::State &state)
{
    EmptyWindowMegabytes();
    Sitting game(30);
    game.StartDrawn();
    Recorder recorder(game.app, [&](int) { DrawFrame(game.app); });
    for(auto _ : state)
    {
        recorder.phase = "first home";
        game.Pass(1);
        recorder.phase = "pre-level window";
        GameEntry::UIManager().OpenUI(Screens::GainUI_UIView);
        game.Pass(1);
        recorder.phase = "level";
        game.player.EnterNextLevel();
        recorder.phase = "win";
        game.Win();
        recorder.phase = "to next level";
        game.Enter();
        recorder.phase = "loss";
        game.Lose();
    }
    for(const auto &[phase, longest] : recorder.longest)
    {
        state.counters[phase + ", ms"] = longest.wall;
        state.counters[phase + ", main thread, ms"] = longest.thread;
    }
}
BENCHMARK(SittingLongFrames)->Unit(benchmark::kMillisecond)->Iterations(1);

// A player who takes four goods a second. 155 is the fullest level, 425 and 564 are the most expensive ones with a belt.
static void SittingPlay(benchmark::State &state)
{
    constexpr int framesBetweenTaps = 15;
    EmptyWindowMegabytes();
    Sitting game(int(state.range(0)));
    game.StartDrawn();
    {
        const Recorder drawing(game.app, [&](int) { DrawFrame(game.app); }); // shaders are compiled behind the curtain
        game.Enter();
    }
    double longest = 0, main = 0, all = 0, wall = 0;
    int frames = 0;
    const auto draw = [&] {
        const Stopwatch frame;
        game.Pass(Hand::frame);
        DrawFrame(game.app);
        longest = std::max(longest, frame.Wall());
        wall += frame.Wall();
        main += frame.MainThread();
        all += frame.AllThreads();
        ++frames;
    };
    for(int i = 0; i < framesBetweenTaps; ++i)
        draw();
    longest = main = all = wall = frames = 0;
    for(auto _ : state)
    {
        if(const Block *good = SelfPlay::ChooseGood(*game.levels.GetLevel()); good && !game.levels.GetLevel()->isGameOver)
            game.player.Take(*good);
        for(int i = 0; i < framesBetweenTaps; ++i)
            draw();
    }
    state.counters["longest, ms"] = longest;
    state.counters["frames a second"] = frames * 1000 / wall;
    state.counters["main thread, ms"] = main / frames;
    state.counters["all threads, ms"] = all / frames;
}
BENCHMARK(SittingPlay)->ArgName("level")->Arg(30)->Arg(155)->Arg(425)->Arg(564)->Unit(benchmark::kMillisecond)->Iterations(12);

// The load of the real main loop without any touch, which drains the battery. With a graphics card, each drawn frame is a whole one:
// GRAPHICS=card shows how many there are. SETTLE=15 waits so many seconds before.
static void MeasureRest(benchmark::State &state, Sitting &game, double settle) // ms
{
    constexpr double measured = 3000; // ms
    for(auto _ : state)
    {
        const Stopwatch opened;
        std::optional<Stopwatch> watch;
        int frames = 0, drawnBefore = 0;
        game.app.stepped.Add(&game, [&](float) {
            if(!watch && opened.Wall() > settle)
            {
                watch.emplace();
                drawnBefore = game.app.window.Drawn();
            }
            else if(watch && ++frames && watch->Wall() > measured)
                game.app.Close();
        });
        game.app.Run();
        game.app.stepped.Remove(&game);
        state.counters["cores"] = watch->AllThreads() / watch->Wall();
        state.counters["frames a second"] = frames * 1000 / watch->Wall();
        state.counters["drawn a second"] = (game.app.window.Drawn() - drawnBefore) * 1000 / watch->Wall();
    }
}

// Goods of five kinds, as often in the middle of a level.
static void FillTray(Level &level)
{
    const Goods &tray = level.tray.bottomBlocks;
    for(Block *good : Goods(level.board.FrontGoods()))
        if(tray.size() < 5 && level.CanLift(*good) && !std::ranges::count(tray, good->blockId, &Block::blockId))
            level.BlockClick(*good);
}

static void SittingQuiet(benchmark::State &state, int level, Screens top)
{
    EmptyWindowMegabytes();
    Sitting game(level ? level : 30);
    game.Start();
    game.player.GoHome();
    if(level)
    {
        game.Enter();
        FillTray(*game.levels.GetLevel());
    }
    if(!Shows(top))
        GameEntry::UIManager().OpenUI(top);
    MeasureRest(state, game, std::getenv("SETTLE") ? 1000 * std::atof(std::getenv("SETTLE")) : 4000);
}
#define QUIET(name, level, top) BENCHMARK_CAPTURE(SittingQuiet, name, level, Screens::top)->Unit(benchmark::kMillisecond)->Iterations(1)
QUIET(home, 0, MainMenu_UIView);
QUIET(settings, 0, SettingWin_UIView);
QUIET(before_level, 0, GainUI_UIView);
QUIET(level_30, 30, GameStageUI_UIView);
QUIET(level_155, 155, GameStageUI_UIView);
QUIET(level_425, 425, GameStageUI_UIView);
QUIET(level_564, 564, GameStageUI_UIView);
QUIET(paused_level, 30, PauseUIWin_UIView);

// Celebrations wait for a tap, also while the player is elsewhere. They are measured when their decoration has come to rest; the pointer
// over the prizes of a won level, new goods, a chest's rewards, the prizes of finished series and rafts keep moving.
static void SittingCelebration(benchmark::State &state, const std::function<void(Sitting &)> &open)
{
    EmptyWindowMegabytes();
    Sitting game(30);
    game.Start();
    game.player.GoHome();
    open(game);
    MeasureRest(state, game, 15000);
}
template <class Data> static auto Opens(Screens window, Data data)
{
    return [window, data](Sitting &) { GameEntry::UIManager().OpenUI(window, data); };
}
static auto WinsLevel(Screens result)
{
    return [result](Sitting &game) {
        game.Enter();
        game.Win();
        for(const Screens window : {Screens::GameWinCollectUI_UIView, Screens::LevelSuccessUIWin_UIView})
            GameEntry::UIManager().CloseUI(window);
        GameEntry::UIManager().OpenUI(result,
                                      GameWinData{.starCount = 36, .collectMax = 5, .collectCurent = 3, .unlockModes = {302, 704, 307}});
    };
}
#define CELEBRATION(name, ...) BENCHMARK_CAPTURE(SittingCelebration, name, __VA_ARGS__)->Unit(benchmark::kMillisecond)->Iterations(1)
CELEBRATION(won_level, WinsLevel(Screens::LevelSuccessUIWin_UIView));
CELEBRATION(new_goods, WinsLevel(Screens::GameWinCollectUI_UIView));
CELEBRATION(welcome_back, Opens(Screens::FullSCreenRewardUI_UIView, FullSCreenRewardUIPram{.RewardId = 101}));
CELEBRATION(chest, Opens(Screens::OpenChestUI_UIView, OpenedChest{.rewards = {{RewardType::GoldCnt, 50}, {RewardType::TipCnt, 1}}}));
CELEBRATION(gift, Opens(Screens::GetCollectUI_UIView, 1));
CELEBRATION(new_place, Opens(Screens::CollectUnLockUI_UIView, 2));
CELEBRATION(finished_series, [](Sitting &) {
    gui::Component &home = *GameEntry::UIManager().GetShowingUI(Screens::MainMenu_UIView)->GetRootGcom();
    home.Find("BottomCom.Btn_Bottom1")->Click();
    home.Find<gui::List>("MenuList")->RowAt(1)->Find("CollectPage3")->Click();
});
CELEBRATION(rafts, [](Sitting &) {
    CrossRiver().SetGuided();
    GameEntry::UIManager().OpenUI(Screens::CrossRiverUI_UIView);
});

// The real main loop for three seconds, in a level, without focus.
static void SittingMinimised(benchmark::State &state)
{
    EmptyWindowMegabytes();
    Sitting game(30);
    game.Start();
    game.Enter();
    DrawFrame(game.app);
    game.app.Send({.kind = InputEvent::Kind::FocusLost});
    game.app.Step(Hand::frame);
    SDL_FlushEvent(SDL_WINDOWEVENT); // the new window asks for one more frame
    for(auto _ : state)
    {
        const Stopwatch watch;
        const std::jthread closer([] {
            std::this_thread::sleep_for(std::chrono::seconds(3));
            SDL_Event quit{.type = SDL_QUIT};
            SDL_PushEvent(&quit);
        });
        game.app.Run();
        state.counters["% of a core"] = 100 * watch.AllThreads() / watch.Wall();
    }
}
BENCHMARK(SittingMinimised)->Unit(benchmark::kMillisecond)->Iterations(1);
