#pragma once
#include "engine/base/Task.h"
#include <string>

class App;
class LevelTestData;

// Measures how hard the levels are in the game itself: plays each of them ten times, eight times as fast as people, and writes a line on
// each. A developer starts it with the key U.
class AutoGame
{
public:
    struct Levels
    {
        int first = 50, last = 100, runs = 10;
    };

    AutoGame(App &app, const std::string &folder, const Levels &levels);
    AutoGame(App &app, const std::string &folder) : AutoGame(app, folder, Levels()) {}
    ~AutoGame();

private:
    Task<> Run();
    Task<> ExecuteSingleGameTest(int level, LevelTestData &data);
    void Write(const std::string &line, bool anew = false) const;

    App &app;
    const std::string autoGameDataFilePath;
    const Levels levels;
    bool isAutoGame = false, isAutoGameRunning = false;
    Scope test;
};
