#pragma once
#include "engine/base/Geometry.h"
#include "engine/base/Task.h"
#include <map>

struct RunningLevel;

// Displays the progress of collect targets with a delay: goods fly to their counter, and a completed counter sends a spark that opens a
// lock of the tray. Uses fixed times and never waits for an animation.
class TargetCounting
{
public:
    explicit TargetCounting(RunningLevel &game) : game(game) {}

    void Start(); // call when the HUD is open
    void Stop();
    void OnEliminate(int kind, Vec2 pixel);       // three goods vanished at this position
    void OnTargetsChanged();                      // a magnet has reduced targets
    bool Settled() const { return pending == 0; } // a failure and the celebration of a win wait for this

private:
    int Index(int kind) const; // position in the HUD
    Task<> CountTriple(int kind, int left);
    Task<> CountMagnet(int kind, int left);
    Task<> OpenLock(int kind);
    Task<> HoldEnding(float seconds);

    RunningLevel &game;
    std::map<int, int> counters; // shown values by kind, once all flying goods have arrived
    int locks = 0;               // locks that still need a spark
    int pending = 0;             // triples that delay the end of the level
    Scope routines;
};
