#pragma once
#include <functional>
#include <limits>

// The time of a level: how long it runs, how long it may, and who holds it up. Also of the combo, whose window closes by it.
class LevelClock
{
public:
    static constexpr float None = std::numeric_limits<float>::infinity();

    void Start(float limit)
    {
        *this = LevelClock();
        gameEndTime = limit > 0 ? limit : None;
    }
    void PauseStopWatch(float seconds) { frozen = seconds; } // anew, not longer
    // Stops the timer while the player plays on; replaces a pause that is running. With isDelay it lasts half a second longer.
    void PauseGameCanPlay(float seconds, bool isDelay) { paused = seconds + (isDelay ? 0.5f : 0); }
    void AddTime(float seconds) { gameEndTime += seconds; }
    bool Step(float seconds, bool isOver, bool isPaused); // true: the time is up now

    bool IsTimed() const { return gameEndTime != None; }
    bool IsFrozen() const { return frozen > 0; }
    float FrozenLeft() const { return frozen; }
    float Left() const { return gameEndTime - passWatchTime; }
    float passWatchTime = 0;         // played, without pauses and frozen time
    float gameRunTimeWithForzen = 0; // runs on while the clock is frozen
    bool isStopCountTime = false;    // a guide explains something

private:
    float gameEndTime = None, frozen = 0, paused = 0;
};

// Eliminations soon after each other are worth more and more stars.
class Combo
{
public:
    int Add(double now);                                       // how many in a row now
    void StartComboCount(double now) { end = now + Window(); } // reopens the window
    void AddStarCount() { starCount += comboCount; }
    bool Step(double now); // true: the window has just closed
    float Window() const;
    float Left(double now) const { return float(end - now); }

    int comboCount = 0, maxComboCount = 0, starCount = 0;

private:
    double end = 0;
};
