#pragma once
#include "engine/app/Hand.h"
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

    static Block *ChooseGood(const Level &level); // null: nothing to tap now
    void Take(const Block &block);

private:
    void WinLevel();

    App &app;
    Hand hand;
};
