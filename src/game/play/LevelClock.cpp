/*
 * Advances the level timer and the combo window by the times the caller passes in; frozen or
 * paused time is recorded but does not use up the limit.
 */
#include "game/play/LevelClock.h"
#include <algorithm>
#include <iterator>

bool LevelClock::Step(float seconds, bool isOver, bool isPaused)
{
    // Read before the counters shrink: with 0.1 seconds frozen and a step of 0.3, the whole step
    // is free.
    const bool isGamePause = frozen > 0 || paused > 0;
    if(isPaused || ((isOver || isStopCountTime) && !isGamePause))
        return false;
    gameRunTimeWithForzen += seconds;
    frozen = std::max(0.f, frozen - seconds);
    paused = std::max(0.f, paused - seconds);
    if(isGamePause)
        return false;
    passWatchTime += seconds;
    return passWatchTime > gameEndTime;
}

float Combo::Window() const
{
    static constexpr float comboTimes[] = {23, 21, 19, 16, 13, 10, 7, 4};
    return comboTimes[std::clamp(comboCount - 1, 0, int(std::size(comboTimes)) - 1)];
}

int Combo::Add(double now)
{
    // The count rises first, so three triples in a row earn 1 + 2 + 3 stars.
    maxComboCount = std::max(maxComboCount, ++comboCount);
    AddStarCount();
    StartComboCount(now);
    return comboCount;
}

bool Combo::Step(double now)
{
    if(!comboCount || now < end)
        return false;
    comboCount = 0;
    return true;
}
