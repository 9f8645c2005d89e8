/*
 * Plays a range of levels unattended and writes one CSV row for each, to measure how much of a
 * level a scripted player clears. A key press starts a coroutine that speeds up the scheduler,
 * opens the same level once per run, taps goods until the game ends and records the cleared share.
 * The flag isAutoGameRunning ties this together: the callback given to the level sets it, and the
 * waits and the tapping loop poll it. The normal speed comes back at the end, also after a
 * standard exception.
 */
#include "tools/play/AutoGame.h"
#include "data/player/DataManager.h"
#include "data/player/TableVariants.h"
#include "engine/app/App.h"
#include "engine/base/Log.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GameController.h"
#include "game/play/GoodsSelection.h"
#include "tools/levels/LevelTestData.h"
#include <fstream>

static constexpr int AUTO_GAME_TEST_KEY = 'u';
static constexpr double AUTO_GAME_SPEED = 8, SELECT_GOODS_INTERVAL_TIME = 0.02;
static constexpr double longestWait = 60; // game seconds for a level to start or to end

AutoGame::AutoGame(App &app, const std::string &folder, const Levels &levels)
    : app(app), autoGameDataFilePath(folder + "/自动通关数据.csv"), levels(levels)
{
    app.input.Add(this, [this](const InputEvent &event) {
        if(event.kind == InputEvent::Kind::KeyDown && event.key == AUTO_GAME_TEST_KEY && !isAutoGame)
            test.Run(Run());
    });
}

// The handler captures this object, so it must not outlive it.
AutoGame::~AutoGame() { app.input.Remove(this); }

void AutoGame::ClearAutoGameDataFile() const { std::ofstream file(autoGameDataFilePath, std::ios::trunc); }

void AutoGame::LogAutoGameDataToCSV(const std::string &lines) const
{
    // Opening and flushing on each call keeps the rows of finished levels in the file when a later
    // level fails. Without the flush, a write error would surface in the destructor of the stream,
    // which reports nothing.
    std::ofstream file(autoGameDataFilePath, std::ios::app);
    if(!(file << lines).flush())
        throw std::runtime_error("cannot write " + autoGameDataFilePath);
}

// A level cannot open while the game is loading or a curtain is falling for another scene.
static bool IsSceneChanging()
{
    using enum UISortingOrder;
    const UIManager &ui = GameEntry::UIManager();
    return ui.GetShowingUI(LoadingUI_UIView) || ui.GetShowingUI(ChangeSceneUI_UIView) || ui.GetShowingUI(DungeonChangeSceneUI_UIView);
}

Task<> AutoGame::Run()
{
    // Set before the first wait, so that another press of the key during a scene change starts no
    // second test.
    isAutoGame = true;
    while(IsSceneChanging())
        co_await NextFrame();
    try
    {
        InitializeAutoGame();
        co_await ExecuteLevelTests();
    }
    catch(const std::exception &)
    {
        Log::Exception("automatic play", std::current_exception());
    }
    FinalizeAutoGame();
}

void AutoGame::InitializeAutoGame()
{
    app.scheduler.speed = AUTO_GAME_SPEED;
    ClearAutoGameDataFile();
    LogAutoGameDataToCSV(LevelTestData::Head(GameEntry::DataManager().TableVariants.LevelType));
}

void AutoGame::FinalizeAutoGame()
{
    app.scheduler.speed = 1;
    isAutoGame = false;
    if(GameEntry::GameController().GetLevel())
        GameEntry::GameController().CloseGame();
}

Task<> AutoGame::ExecuteLevelTests()
{
    // Both ends are included: the default range of 50 to 100 gives 51 rows.
    for(int level = levels.first; level <= levels.last; ++level)
    {
        LevelTestData data;
        co_await ExecuteCurrentLevelTests(level, data);
        CalculateAndLogLevelTestData(level, data);
    }
}

Task<> AutoGame::ExecuteCurrentLevelTests(int level, LevelTestData &data)
{
    while(data.Runs() < levels.runs)
        co_await ExecuteSingleGameTest(level, data);
}

void AutoGame::CalculateAndLogLevelTestData(int level, const LevelTestData &data) const
{
    LogAutoGameDataToCSV(data.ToLine(level, GameEntry::GameController().GetMapDataIndex()));
}

Task<> AutoGame::ExecuteSingleGameTest(int number, LevelTestData &data)
{
    GameController &game = GameEntry::GameController();
    LevelEntry entry;
    entry.id = number;
    entry.costHp = false;
    entry.tested = [this](bool runs) { isAutoGameRunning = runs; };
    // Cleared before Open, because the callback may already report the start from inside it. A
    // stale true from a run that timed out would also pass for a start.
    isAutoGameRunning = false;
    game.Open(entry);
    co_await WaitForGameStart(number);

    // Counted before the first tap, since this total is the base of the cleared share.
    const int all = game.GetLevel()->GetCurrentAllBlockNum();
    co_await ExecuteAutoGameLoop();
    co_await WaitForGameEnd();
    const int left = game.GetLevel() ? game.GetLevel()->GetCurrentAllBlockNum() : all; // the level may have been closed by hand
    HandleGameResult(all, left, data);
}

void AutoGame::HandleGameResult(int all, int left, LevelTestData &data)
{
    // With 90 goods and 18 left, the run counts as 0.8 cleared. The casts matter: in integers, 18
    // / 90 would be 0. A level closed by hand has left equal to all and counts as 0.
    data.Add(1 - float(left) / float(all));
    Log::Info(left ? "自动通关失败" : "自动通关胜利");
}

Task<> AutoGame::ExecuteAutoGameLoop()
{
    GameController &game = GameEntry::GameController();
    GoodsSelection selection(*game.GetLevel(), game.random);
    while(isAutoGameRunning && !game.GetLevel()->isGameOver)
    {
        SelectGoodsByPriority(selection);
        co_await Seconds(SELECT_GOODS_INTERVAL_TIME);
    }
}

void AutoGame::SelectGoodsByPriority(GoodsSelection &selection)
{
    if(Block *block = selection.GetBlockByPriority())
        GameEntry::GameController().GetLevel()->BlockClick(*block);
    else
    {
        Log::Info("未选择到物品，结束自动通关");
        // This ends the tapping loop and also lets WaitForGameEnd return at once. The goods still
        // on the board then count as not cleared.
        isAutoGameRunning = false;
    }
}

Task<> AutoGame::WaitForGameStart(int level)
{
    // The deadline is in scheduler time, so at eight times the speed the 60 seconds pass in 7.5
    // real ones. Missing it throws, which ends the whole test and not just this level.
    const double deadline = app.scheduler.Now() + longestWait;
    while(!isAutoGameRunning && app.scheduler.Now() < deadline)
        co_await NextFrame();
    if(!isAutoGameRunning)
        throw std::runtime_error(Format("level {0} does not start", level));
}

Task<> AutoGame::WaitForGameEnd()
{
    // Unlike a missed start, a missed end does not throw: the run is scored with the goods left at
    // that moment.
    const double deadline = app.scheduler.Now() + longestWait;
    while(isAutoGameRunning && app.scheduler.Now() < deadline)
        co_await NextFrame();
}
