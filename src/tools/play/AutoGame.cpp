#include "tools/play/AutoGame.h"
#include "data/config/TableVariants.h"
#include "data/player/DataManager.h"
#include "engine/app/App.h"
#include "engine/base/Log.h"
#include "game/flow/GameController.h"
#include "game/play/GoodsSelection.h"
#include "tools/levels/LevelTestData.h"
#include <fstream>

static constexpr int AUTO_GAME_TEST_KEY = 'u';
static constexpr double AUTO_GAME_SPEED = 8, SELECT_GOODS_INTERVAL_TIME = 0.02;

AutoGame::AutoGame(App &app, const std::string &folder, const Levels &levels)
    : app(app), autoGameDataFilePath(folder + "/自动通关数据.csv"), levels(levels)
{
    app.input.Add(this, [this](const InputEvent &event) {
        if(event.kind == InputEvent::Kind::KeyDown && event.key == AUTO_GAME_TEST_KEY && !isAutoGame)
            test.Run(Run());
    });
}

AutoGame::~AutoGame() { app.input.Remove(this); }

void AutoGame::Write(const std::string &line, bool anew) const
{
    std::ofstream file(autoGameDataFilePath, anew ? std::ios::trunc : std::ios::app);
    if(!(file << line).flush())
        Log::Error("cannot write {0}", autoGameDataFilePath);
}

Task<> AutoGame::Run()
{
    isAutoGame = true;
    app.scheduler.speed = AUTO_GAME_SPEED;
    Write(LevelTestData::Head(GameEntry::DataManager().TableVariants.LevelType), true);
    for(int level = levels.first; level <= levels.last; ++level)
    {
        LevelTestData data;
        while(data.Runs() < levels.runs)
            co_await ExecuteSingleGameTest(level, data);
        Write(data.ToLine(level, GameEntry::GameController().GetMapDataIndex()));
    }
    app.scheduler.speed = 1;
    isAutoGame = false;
    GameEntry::GameController().CloseGame();
}

Task<> AutoGame::ExecuteSingleGameTest(int number, LevelTestData &data)
{
    GameController &game = GameEntry::GameController();
    LevelEntry entry;
    entry.id = number;
    entry.costHp = false;
    entry.tested = [this](bool runs) { isAutoGameRunning = runs; };
    isAutoGameRunning = false;
    game.Open(entry);
    while(!isAutoGameRunning)
        co_await NextFrame();

    const int all = game.GetLevel()->GetCurrentAllBlockNum();
    GoodsSelection selection(*game.GetLevel(), game.random);
    while(isAutoGameRunning && !game.GetLevel()->isGameOver)
    {
        if(Block *block = selection.GetBlockByPriority())
            game.GetLevel()->BlockClick(*block);
        else
            isAutoGameRunning = false;
        co_await Seconds(SELECT_GOODS_INTERVAL_TIME);
    }
    while(isAutoGameRunning)
        co_await NextFrame();
    const int left = game.GetLevel() ? game.GetLevel()->GetCurrentAllBlockNum() : all; // somebody may have closed it
    data.Add(1 - float(left) / float(all));
    Log::Info(left ? "自动通关失败" : "自动通关胜利");
}
