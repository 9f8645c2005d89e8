#pragma once
#include "engine/base/Geometry.h"
#include "engine/base/Task.h"
#include <map>

class GameController;

// Shows with a delay what the rules have already counted: target goods fly to their counter, and from a finished counter a spark flies
// to a lock of the tray and opens it. It runs on fixed times and never waits for an animation.
class TargetCounting
{
public:
    explicit TargetCounting(GameController &game) : game(game) {}

    void Start(); // the HUD is there
    void Stop();
    void OnEliminate(int kind, Vec2 pixel);       // three have vanished there
    void OnTargetsChanged();                      // a magnet has taken some away
    bool Settled() const { return pending == 0; } // the ending waits for this

private:
    int Index(int kind) const; // in the HUD
    Task<> CountTriple(int kind, int left);
    Task<> CountMagnet(int kind, int left);
    Task<> OpenLock(int kind);
    Task<> HoldEnding(float seconds);

    GameController &game;
    std::map<int, int> counters; // by kind: what is left once all that is on its way has arrived
    int locks = 0;               // to which no spark has started yet
    int pending = 0;             // triples that hold the ending back
    Scope routines;
};
