#pragma once
#include "engine/base/Geometry.h"
#include "frame/GameTypes.h"
#include "game/view/GuideDisplay.h"
#include <functional>
#include <string>
#include <vector>

// The interface of the screen that shows a level's counters, clock and props. This base class shows nothing, for automatic play and tests.
// Positions are in pixels from the lower left corner of the screen.
class Hud
{
public:
    struct Look // parameters for opening the screen
    {
        int level = 0, levelHard = 0;
        int goods = 0;  // number of goods to clear
        float time = 0; // time limit in seconds, 0: none
        int gold = 0;   // number of golden goods
        GameMode mode = GameMode::normal;
        int month = 1, day = 1;        // of a daily level
        int lookType = 0;              // theme of a dungeon or an instance
        int difficulty = 0;            // of an instance
        bool isDropBoardMode = false;  // the shelves hang
        bool isBottomLockMode = false; // all goods count, not only the collect targets
    };

    struct Target // a collect target
    {
        std::string model;
        int count;
    };

    // The HUD does not call back. To continue after an animation, wait for its duration:
    static constexpr float targetFlightTime = 1.2f; // until the third good reaches its counter
    static constexpr float unlockFlightTime = 0.5f; // until the spark reaches its lock
    static constexpr float tokenFlightTime = 1.25f; // until the booster's token reaches the tray
    static constexpr float hammerTime = 0.5f;       // until the hammer strikes

    // Height of the counters below the notch in UI units, without and with collect targets
    static constexpr float countersHeight = 224, targetsHeight = 332;

    virtual ~Hud() = default;

    virtual void TweenStartUIPos(std::function<void()> done) { done(); } // the HUD slides in, then the level starts
    virtual void PlayWinStreakAnimation(int /*wins*/) {}
    virtual bool IsWinStreakAnimationPlay() const { return false; }
    virtual void RefreshProgressBar(int /*left*/) {}
    virtual void RefreshProp() {}
    virtual void EditorUseTipProp() {} // uses the hint
    virtual void RefreshTimeCom(float /*left*/) {}
    virtual void PlayAddTimeAnimation(Vec2, float /*seconds*/) {} // a stopwatch flies to the timer
    virtual void PlayTimeAddAnimation(int /*bonus*/) {}           // "+10s" beside the timer

    virtual void InitConveyorTargetUI(const std::vector<Target> &) {}
    virtual void PlayConveyorEliminateAnimation(Vec2, int /*target*/, int /*left*/) {} // three goods fly to the counter
    virtual void RefreshConveyorTarget(int /*target*/, int /*left*/) {}                // without animation
    virtual void PlayTargetCollectAnimation(int /*target*/, Vec2 /*lock*/) {} // a spark flies from the completed target to the lock
    virtual void PlayClearConveyorAnimation(Vec2) {}                          // a shopping bag flies to the progress display

    virtual void PlayEliminateAnimation(Vec2) {}
    virtual void PlayAddStarAnimation(Vec2, int /*combo*/, int /*stars*/) {} // stars: the total of this level, including the new ones
    virtual void ShowComboNumAni(int /*combo*/) {}
    virtual void ShowCombo(float /*whole*/, float /*left*/) {} // duration of the combo's window, and the time left
    virtual void HideCombo() {}
    virtual void PlayGoldAnimation(Vec2, int /*count*/, bool /*isIce*/) {} // count: total so far; 0: only the foil breaks
    virtual void PlayBombExplode(Vec2) {}
    virtual void PlayRevertAnimation(Vec2) {}          // a good has returned to its shelf
    virtual void PlayBreakBoardAnimation(Vec2) {}      // a hammer strikes the planks of a locked shelf
    virtual void PlayStartAddOneZoneAnimation(Vec2) {} // a token flies to the new slot

    virtual void PlayFrostAnimation(float /*seconds*/) {}
    virtual bool IsGameFrozenPlaying() const { return false; }
    virtual void PlayStopWatchAnimation(float /*seconds*/) {} // the timer swings, for ten seconds at most
    virtual void StopFrostAnimation() {}                      // also ends the swinging
    virtual void SetFrostPaused(bool) {}                      // pauses both animations

    virtual GuideDisplay &GetGuideDisplay() { return noGuides; }

private:
    GuideDisplay noGuides;
};
