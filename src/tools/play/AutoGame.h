#pragma once
#include "engine/base/Task.h"
#include <string>

class App;
class GoodsSelection;
class LevelTestData;

// Measures how hard the levels are in the running game: plays each one ten times at eight times the speed and writes one CSV row for it.
// A developer starts it with the key U. An error, or a level that does not start, ends the test and restores the normal speed.
class AutoGame
{
public:
    static constexpr int AUTO_GAME_TEST_START_LEVEL = 50, AUTO_GAME_TEST_END_LEVEL = 100, PER_LEVEL_TEST_COUNT = 10;

    struct Levels
    {
        int first = AUTO_GAME_TEST_START_LEVEL, last = AUTO_GAME_TEST_END_LEVEL, runs = PER_LEVEL_TEST_COUNT;
    };

    AutoGame(App &app, const std::string &folder, const Levels &levels);
    AutoGame(App &app, const std::string &folder) : AutoGame(app, folder, Levels()) {}
    ~AutoGame();

private:
    Task<> Run();
    void InitializeAutoGame();
    Task<> ExecuteLevelTests();
    Task<> ExecuteCurrentLevelTests(int level, LevelTestData &data);
    Task<> ExecuteSingleGameTest(int level, LevelTestData &data);
    Task<> ExecuteAutoGameLoop();
    Task<> WaitForGameStart(int level);
    void SelectGoodsByPriority(GoodsSelection &selection); // taps one good, or ends the run
    Task<> WaitForGameEnd();
    static void HandleGameResult(int all, int left, LevelTestData &data);
    void CalculateAndLogLevelTestData(int level, const LevelTestData &data) const;
    void FinalizeAutoGame();
    void ClearAutoGameDataFile() const;
    void LogAutoGameDataToCSV(const std::string &lines) const;

    App &app;
    const std::string autoGameDataFilePath;
    const Levels levels;
    bool isAutoGame = false, isAutoGameRunning = false;
    Scope test;
};
