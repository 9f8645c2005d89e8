#pragma once
#include "engine/base/Geometry.h"
#include "engine/base/Task.h"
#include <map>

class GameController;

// Lets the player see, a little later, what the rules have counted already: goods that were wished for fly to their counter, and from a
// finished one a spark flies to a lock of the tray, which opens. It goes by the clock, so it never waits for a picture.
class TargetCounting
{
public:
    explicit TargetCounting(GameController &game) : game(game) {}

    void Start(); // the HUD is there
    void Stop();
    void OnEliminate(int kind, Vec2 pixel); // three have vanished there
    void OnTargetsChanged();                // a magnet has taken some away

private:
    struct Counter
    {
        int index; // in the HUD
        int left;  // once all that is on its way has arrived
    };
    Task<> ShowTarget(int kind, Counter counter, float after);

    GameController &game;
    std::map<int, Counter> counters; // by kind
    int locks = 0;                   // to which no spark has started yet
    Scope routines;
};
