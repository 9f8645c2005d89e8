#pragma once
#include "data/tables/GameInfo.h"
#include "engine/base/Random.h"
#include "game/play/Level.h"
#include "game/play/LevelClock.h"
#include "game/view/LevelEntry.h"
#include <memory>

class Hud;
class LevelScene;

// Counts the help that the player used in a level.
struct LevelCounts
{
    int addTimeCount = 0, addSpaceCount = 0; // revives: the second counts those after a full tray, the first all others
    int useHintCount = 0, useWithdrawCount = 0, useMessCount = 0, useFrozenCount = 0;
};

// The level that is being played, with its displays and its clock. GameController fills it; guides, props, reports and others share it.
struct RunningLevel
{
    Random &random;
    Hud *hud;                              // never null
    std::unique_ptr<LevelScene> picture{}; // null until the first level opens
    std::unique_ptr<Level> level{};        // null between levels

    LevelEntry entry{};
    GameInfo levelInfo{};
    int disposableLevelRewardID = 0; // the additional reward for winning it for the first time; 0: none
    bool isInfiniteHp = false;       // it was entered without paying a life
    int allGoods = 0;                // number of goods to clear

    LevelClock clock{};
    float stopWatchTime = 0; // total bonus seconds from stopwatch goods, over all levels
    Combo combo{};
    LevelCounts counts{};
};
