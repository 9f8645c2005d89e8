#pragma once
#include "engine/base/Geometry.h"
#include "frame/GameTypes.h"
#include "game/guides/GuideDisplay.h"
#include <functional>
#include <string>
#include <vector>

// What a running level asks of the screen that shows its counters, its clock and its props. This one shows nothing: automatic play and
// tests need no more. Places are pixels from the lower left corner of the screen.
class Hud
{
public:
    struct Look // the screen is opened with it
    {
        int level = 0, levelHard = 0;
        int goods = 0;  // to clear
        float time = 0; // seconds, 0: no clock
        int gold = 0;   // covered goods to find
        GameMode mode = GameMode::normal;
        int month = 1, day = 1;        // of a daily level
        int lookType = 0;              // the theme of a dungeon or an instance
        int difficulty = 0;            // of an instance
        bool isDropBoardMode = false;  // its shelves hang by themselves
        bool isBottomLockMode = false; // all its goods count, beside those to be found
    };

    struct Target // goods to be found
    {
        std::string model;
        int count;
    };

    // Nothing calls back. Who wants to go on when something has arrived waits so many seconds.
    static constexpr float targetFlightTime = 1.2f; // the third good is at its counter
    static constexpr float unlockFlightTime = 0.5f; // the spark at its lock
    static constexpr float tokenFlightTime = 1.25f; // the booster's token is at the tray
    static constexpr float hammerTime = 0.5f;       // the hammer strikes

    // Units of the UI that it hides below the notch: without and with goods to be found
    static constexpr float countersHeight = 224, targetsHeight = 332;

    virtual ~Hud() = default;

    virtual void TweenStartUIPos(std::function<void()> done) { done(); } // the parts slide in, then the level begins
    virtual void PlayWinStreakAnimation(int /*wins*/) {}
    virtual bool IsWinStreakAnimationPlay() const { return false; }
    virtual void RefreshProgressBar(int /*left*/) {}
    virtual void RefreshProp() {}
    virtual void EditorUseTipProp() {} // as if the hint were tapped
    virtual void RefreshTimeCom(float /*left*/) {}
    virtual void PlayAddTimeAnimation(Vec2, float /*seconds*/) {} // a stopwatch flies to the timer
    virtual void PlayTimeAddAnimation(int /*bonus*/) {}           // "+10s" beside the timer

    virtual void InitConveyorTargetUI(const std::vector<Target> &) {}
    virtual void PlayConveyorEliminateAnimation(Vec2, int /*target*/, int /*left*/) {} // three more of it
    virtual void RefreshConveyorTarget(int /*target*/, int /*left*/) {}                // at once
    virtual void PlayTargetCollectAnimation(int /*target*/, Vec2 /*lock*/) {}          // it is complete, and opens this lock
    virtual void PlayClearConveyorAnimation(Vec2) {}                                   // a shopping bag flies to the progress display

    virtual void PlayEliminateAnimation(Vec2) {}
    virtual void PlayAddStarAnimation(Vec2, int /*combo*/, int /*stars*/) {} // stars: all of this level, with the new ones
    virtual void ShowComboNumAni(int /*combo*/) {}
    virtual void ShowCombo(float /*whole*/, float /*left*/) {} // seconds of the combo's window
    virtual void HideCombo() {}
    virtual void PlayGoldAnimation(Vec2, int /*count*/, bool /*isIce*/) {} // count: collected so far; 0: only the foil breaks
    virtual void PlayBombExplode(Vec2) {}
    virtual void PlayRevertAnimation(Vec2) {}          // a good is back on its shelf
    virtual void PlayBreakBoardAnimation(Vec2) {}      // a hammer, for the boards of a locked shelf
    virtual void PlayStartAddOneZoneAnimation(Vec2) {} // the tray gets this place

    virtual void PlayFrostAnimation(float /*seconds*/) {}
    virtual bool IsGameFrozenPlaying() const { return false; }
    virtual void PlayStopWatchAnimation(float /*seconds*/) {} // the timer swings, for at most ten
    virtual void StopFrostAnimation() {}                      // and the shaking
    virtual void SetFrostPaused(bool) {}                      // both

    virtual GuideDisplay &GetGuideDisplay() { return noGuides; }

private:
    GuideDisplay noGuides;
};
