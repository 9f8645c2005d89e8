#pragma once
#include "game/guides/GuideDisplay.h"
#include <deque>
#include <functional>

class GameController;
struct Block;

// The guides that a player sees once. The numbers are those of their settings.
enum class Guide
{
    None = 0,
    Tip = 1,
    Retreat = 2,
    Remap = 3,
    FreezeTime = 4,
    AutoMagnet = 5,
    AutoAddTime = 6, // for the stopwatch good, which no level deals at present
    Conveyor = 7,
    BottomLock = 8,
    LinkBoard = 9,
    IceBlock = 10,
    AddOneZone = 11,
    EliminateBarExtend = 12, // shown before the level
    Curtain = 13,
    Bomb = 14,
    LockBoard = 15,
    WatchAD = 16,
    LockBoardNormal = 17,
    Box = 18
};

// One thing that a guide shows, what the player may do meanwhile, and what ends it.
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
        Finger, // and the belt runs twice as fast
        FingerAndClock
    };

    std::function<GuideLook()> look;    // asked every frame: goods fall and ride, and windows change their size
    std::optional<GuideTimeType> until; // the moment that ends it
    Tap tap = Tap::Never;               // whether a tap anywhere is that moment
    std::function<bool()> isOver;       // it also ends when this is so
    Hold hold = Hold::FingerAndClock;
    const Block *good = nullptr; // can be taken nevertheless
};

// What a guide teaches. Without steps there is nothing to show in this level, and the guide stays for another.
struct Lesson
{
    std::deque<GuideStep> steps;
    bool countsAtItsEnd = false; // who leaves half way sees it again
    std::string traced;          // its name in the reports; empty: it is not reported
};

// When a guide is due. Making its lesson may prepare the level for it.
struct Curriculum
{
    struct Entry
    {
        Guide guide;
        std::function<Lesson()> make;
    };
    static std::vector<Entry> DueAt(GuideTimeType moment, GameController &game); // the most urgent first
    static int LevelIndex(const GameController &game);                           // of the main road, also in a daily level
};
