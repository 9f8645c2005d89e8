#pragma once
#include "engine/base/Geometry.h"
#include "engine/base/Task.h"

struct RunningLevel;

// Shows the level's clock in the HUD: the time left, bonus seconds, the frost while it is frozen, and the time left for the next combo.
class ClockDisplay
{
public:
    explicit ClockDisplay(RunningLevel &game) : game(game) {}

    void Step(bool isPaused);                                                 // call every frame
    void AddBonus(Vec2 pixel) { routines.Run(PlayGainTimeAnimation(pixel)); } // a stopwatch good was taken at this position
    void Stop();

private:
    void UpdateFrost(bool isPaused);
    Task<> PlayGainTimeAnimation(Vec2 pixel);
    void AddGameTime(float addTime);
    Task<> TweenTextValue(float time, int count, float startTime, float endTime);

    RunningLevel &game;
    Task<> TweenTextValueCoroutine; // writes the timer's text
    Scope routines;
};
