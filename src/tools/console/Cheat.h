#pragma once
#include "tools/console/CheatLogInfo.h"
#include "tools/console/CheatPlayerDataInfo.h"
#include "tools/console/FPS.h"

class App;
struct InfoPage;
namespace GuiConsole
{
class UI_CheatCompact;
}

enum class DisplayWindowType
{
    FPS, // only the frame rate, in the upper left corner
    Console,
    PlayerData,
    Memory,
    System,
    Screen,
    Quality,
    Environment
};

// The debug console, drawn over the running game. Only developers create one; without it, nothing is loaded, measured or captured.
class Cheat
{
public:
    Cheat(App &app, const std::string &content); // throws if its package is not in that folder of bundles
    ~Cheat();
    Cheat(const Cheat &) = delete;

    GuiConsole::UI_CheatCompact &compact;
    GuiConsole::UI_CheatWindow &window;

private:
    void Update();
    void Select(DisplayWindowType type);
    void ShowPage();
    void Show(const InfoPage &page);

    App &app;
    DisplayWindowType windowType = DisplayWindowType::FPS;
    const int targetFrameRate;
    double lastFrame;
    Vec2 screen; // the size that the page was made for
    FPS fps;
    CheatLogInfo log;
    CheatPlayerDataInfo tunables;
};
