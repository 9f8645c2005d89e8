#pragma once
#include <functional>
#include <limits>

// Measures the time of a level, with its time limit and pauses. The time window of the combo uses the same clock.
class LevelClock
{
public:
    static constexpr float None = std::numeric_limits<float>::infinity();

    void Start(float limit)
    {
        *this = LevelClock();
        gameEndTime = limit > 0 ? limit : None;
    }
    void PauseStopWatch(float seconds) { frozen = seconds; } // replaces the remaining frozen time
    // Stops the timer while the player can continue to play. Replaces a running pause. With isDelay it lasts half a second longer.
    void PauseGameCanPlay(float seconds, bool isDelay) { paused = seconds + (isDelay ? 0.5f : 0); }
    void AddTime(float seconds) { gameEndTime += seconds; }
    bool Step(float seconds, bool isOver, bool isPaused); // returns true when the time runs out

    bool IsTimed() const { return gameEndTime != None; }
    bool IsFrozen() const { return frozen > 0; }
    float FrozenLeft() const { return frozen; }
    float Left() const { return gameEndTime - passWatchTime; }
    float passWatchTime = 0;         // playing time without pauses and frozen time
    float gameRunTimeWithForzen = 0; // also includes frozen time
    bool isStopCountTime = false;    // stopped by a guide

private:
    float gameEndTime = None, frozen = 0, paused = 0;
};

// Triples in quick succession, which earn more and more stars.
class Combo
{
public:
    int Add(double now);                                       // how many in a row now
    void StartComboCount(double now) { end = now + Window(); } // reopens the window
    void AddStarCount() { starCount += comboCount; }
    bool Step(double now); // returns true when the combo ends
    float Window() const;
    float Left(double now) const { return float(end - now); }

    int comboCount = 0, maxComboCount = 0, starCount = 0;

private:
    double end = 0;
};
