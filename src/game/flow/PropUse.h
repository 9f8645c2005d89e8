#pragma once
#include "engine/base/Task.h"
#include "frame/GameTypes.h"

struct RunningLevel;

// Uses the props, and the boosters that were chosen before the level. Counts them for the reports.
class PropUse
{
public:
    explicit PropUse(RunningLevel &game) : game(game) {}

    bool Use(PropType prop);                                         // returns false, at no cost, if it has no effect now
    void UseBoosters();                                              // call when the level starts
    void CountUndo();                                                // also for the undo that revives after a bomb
    void PullMagnet() { routines.Run(AutoMagnetBlock()); }           // a magnet good was taken
    void ShuffleThroughRings() { routines.Run(GatherAndShuffle()); } // first gathers all goods in rings
    bool IsAnimation() const { return isPropAnimation; }
    void Stop();

private:
    void FreezeStopWatch();
    bool AddOneZone(bool isBooster);
    Task<> PlayStartAddOneZoneAnimation();
    Task<> AutoMagnetBlock();
    Task<> GatherAndShuffle();

    RunningLevel &game;
    bool isPropAnimation = false; // the slot booster's token is flying, or goods gather for a shuffle
    Scope routines;
};
