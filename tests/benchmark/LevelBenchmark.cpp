#include "data/player/DataManager.h"
#include "data/player/LevelData.h"
#include "data/tables/ConfigTables.h"
#include "data/tables/GoodModelInfo.h"
#include "data/tables/Record.h"
#include "engine/base/Log.h"
#include "game/flow/GameController.h"
#include "game/view/LevelScene.h"
#include "tests/support/TestGame.h"
#include "tools/levels/Workshop.h"
#include <benchmark/benchmark.h>

// The fullest level of the main road: 84 goods; level 58 has most hanging shelves, tied and locked ones too. GPU work is left out.
struct FullLevel : TestGame
{
    explicit FullLevel(int level = 155) : TestGame({.level = level})
    {
        Log::SetLevel(Log::Level::Error);
        app.dry = true;
        Start();
        Pass(1);
        app.Draw(); // letters and pictures are made when they are first drawn
    }
    void Open()
    {
        levels.Open({});
        while(!levels.CanPropClick())
            Pass(Hand::frame);
        app.Draw();
    }
    GameController &levels = GameEntry::GameController();
};

// From the tap on the start button to a level that can be played: the longest frame is the one that builds it.
static void LevelOpens(benchmark::State &state)
{
    FullLevel game;
    double longest = 0;
    for(auto _ : state)
    {
        game.levels.Open({});
        while(!game.levels.CanPropClick())
        {
            const auto start = std::chrono::steady_clock::now();
            game.Pass(Hand::frame);
            game.app.Draw();
            longest = std::max(longest, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
        }
    }
    state.counters["longest frame, ms"] = longest;
}
BENCHMARK(LevelOpens)->Unit(benchmark::kMillisecond)->Iterations(5);

// Logic, layout and submission of a frame; "taps": a good is taken every so many frames, and put back when the tray is full.
static void FrameOfPlay(benchmark::State &state)
{
    FullLevel game(int(state.range(1)));
    game.Open();
    game.levels.PauseGame(); // the clock stands still, the rules do not
    Level &level = *game.levels.GetLevel();
    int frame = 0;
    double longest = 0;
    for(auto _ : state)
    {
        const auto start = std::chrono::steady_clock::now();
        if(state.range(0) && ++frame % state.range(0) == 0)
        {
            Goods front = level.board.FrontGoods();
            std::erase_if(front, [&](const Block *block) { return !level.CanLift(*block); });
            if(level.tray.GetBottomBlockNum() >= 5)
                level.RevertBlock();
            else if(!front.empty())
                level.BlockClick(*front[std::size_t(frame) % front.size()]);
            level.Continue(); // a tied shelf may have filled the tray
        }
        game.app.Step(Hand::frame);
        game.app.Draw();
        longest = std::max(longest, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    }
    state.counters["goods"] = level.board.Count();
    Canvas hud;
    hud.dry = true;
    game.app.stage.Draw(hud);
    state.counters["draw calls"] = game.levels.Picture().DrawCalls() + hud.DrawCalls();
    state.counters["longest, ms"] = longest;
}
BENCHMARK(FrameOfPlay)->ArgNames({"taps", "level"})->ArgsProduct({{0, 6}, {155, 58}})->Unit(benchmark::kMicrosecond);

// The same level without a picture, played by itself to its end.
static void AutomaticPlay(benchmark::State &state)
{
    const ConfigTables tables(CONTENT_DIR);
    Trial trial{.level = 155, .levelInfo = CloneAs<GameInfo>(tables.levelInfoDic[155])};
    for(const auto &[id, model] : *tables.goodModelInfoDic)
        trial.rules.models.push_back(&model);
    trial.rules.allModels = true;
    trial.map = MapData_Json::LoadLogicMapDataByIndex(tables.files, trial.levelInfo.mapDataIndex);
    constexpr int games = 100;
    for(auto _ : state)
        PlayOften(trial, TapByPriority, games);
    state.SetItemsProcessed(games * state.iterations());
}
BENCHMARK(AutomaticPlay)->Unit(benchmark::kMillisecond);
