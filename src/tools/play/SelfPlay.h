#pragma once
#include "engine/app/Hand.h"
#include <functional>
#include <string>

class App;
class Level;
struct Block;

// Plays the game on its real screens, as a careful person with a finger would, and takes pictures on the way. For machines without a
// display, and for tests.
class SelfPlay
{
public:
    SelfPlay(App &app, const std::string &pictures) : app(app), hand(app, pictures) {}

    // From the start of the game to the home screen. Throws, and says why, when a level is lost or the game stands still.
    void WinLevels(int count);

    // The steps of it. Each answers the windows on its way, and throws when none leads on.
    void EnterNextLevel();
    bool PlayLevel(const std::string &picture = {});       // false: it is lost
    void GoHome(const std::function<bool()> &unless = {}); // and hears all that the home screen has to tell

    static Block *ChooseGood(const Level &level); // null: nothing to tap now
    void Take(const Block &block);

private:
    App &app;
    Hand hand;
};
