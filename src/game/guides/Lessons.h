#pragma once
#include "game/view/GuideDisplay.h"
#include <deque>
#include <functional>

struct RunningLevel;
struct Block;

// The guides that are shown once. Their numbers are stored in the player's settings.
enum class Guide
{
    None = 0,
    Tip = 1,
    Retreat = 2,
    Remap = 3,
    FreezeTime = 4,
    AutoMagnet = 5,
    AutoAddTime = 6, // the stopwatch good, which no level uses at present
    Conveyor = 7,
    BottomLock = 8,
    LinkBoard = 9,
    IceBlock = 10,
    AddOneZone = 11,
    EliminateBarExtend = 12, // shown in the pre-level window
    Curtain = 13,
    Bomb = 14,
    LockBoard = 15,
    WatchAD = 16,
    LockBoardNormal = 17,
    Box = 18
};

// A step of a guide: what it shows, what it blocks, and how it ends.
struct GuideStep
{
    enum class Tap
    {
        Never,
        AtOnce,
        WhenTyped
    };
    enum class Hold
    {
        Nothing,
        Finger, // and the belt runs at double speed
        FingerAndClock
    };

    std::function<GuideLook()> look;      // called every frame, because goods and windows can move
    std::optional<GuideTimeType> until{}; // the step ends at this moment
    Tap tap = Tap::Never;                 // whether a tap anywhere ends the step
    std::function<bool()> isOver{};       // the step also ends when this returns true
    Hold hold = Hold::FingerAndClock;
    Block *good = nullptr; // can be taken although input is blocked
};

// The steps of a guide. If there are none, the guide is not shown in this level and is tried again in another.
struct Lesson
{
    std::deque<GuideStep> steps;
    bool countsAtItsEnd = false; // set: a guide that is interrupted will be shown again
    std::string traced{};        // name for analytics; empty: not reported
};

// Decides which guides are due. Creating a lesson may change the level to prepare it.
struct Curriculum
{
    struct Entry
    {
        Guide guide;
        std::function<Lesson()> make;
    };
    static std::vector<Entry> DueAt(GuideTimeType moment, RunningLevel &game); // by priority
    static int LevelIndex(const RunningLevel &game);                           // the main level, also during a daily level
};
