#pragma once
#include "engine/app/Hand.h"
#include <functional>
#include <string>

class App;
class Level;
struct Block;

// Plays the game on its real screens by touch, as a careful player would, and takes pictures on the way. For tests and for machines
// without a display. Every operation is bounded: when the game makes no progress, it throws and names a picture of the screen.
class SelfPlay
{
public:
    enum class Help
    {
        None,
        FreeHints // a hint that costs nothing completes a triple before the tray fills up
    };

    SelfPlay(App &app, const std::string &pictures) : app(app), hand(app, pictures) {}

    // From the start of the game to the home screen. Throws when a level is lost.
    void WinLevels(int count);

    // These follow the guides and close the windows that open on their way. A failure window is answered by giving up.
    void EnterNextLevel();
    bool PlayLevel(const std::string &picture = {}, Help help = Help::None); // false: the level is lost
    void LoseLevel();                                                        // fills the tray with different goods
    void GoHome(const std::function<bool()> &unless = {});                   // until no more windows open, or `unless` is true

    double pace = 0.5; // seconds between two taps outside of levels

    static Block *ChooseGood(const Level &level); // null: nothing to tap now
    void Take(const Block &block);

private:
    Vec2 PlaceOf(const Block &block) const;
    void PlayToEnd(const std::function<const Block *(Level &)> &choose);

    App &app;
    Hand hand;
};
