#pragma once
#include "activities/core/ActivityData.h"
#include <deque>
#include <vector>

using PassedFlags = std::deque<bool>; // JSON cannot read into the packed bits of a vector

// The player's progress in one dungeon.
struct DungeonProgress
{
    PassedFlags currentLevelPassed;  // one flag per level
    PassedFlags showingLevelPassed;  // the flags as the map last showed them
    std::vector<int> rewardedLevels; // numbers, from 1, of the levels whose chest was handed out
    int currentSelectLevelIndex = 0; // the level being played
    bool isFirstIn = false;          // the player has not seen the map yet
    std::string lastPopUiDay;        // the last greeting by the device's clock: "31/01/2026 18:05:00"
    bool isAfterFiveLevelPopFeedbackUI = false, isAfterAllLevelPopFeedbackUI = false;
    bool isSayGoodBye = false; // the farewell has been shown or is no longer due

    static void Members(auto &&member)
    {
        member("currentLevelPassed", &DungeonProgress::currentLevelPassed);
        member("showingLevelPassed", &DungeonProgress::showingLevelPassed);
        member("rewardedLevels", &DungeonProgress::rewardedLevels);
        member("currentSelectLevelIndex", &DungeonProgress::currentSelectLevelIndex);
        member("isFirstIn", &DungeonProgress::isFirstIn);
        member("lastPopUiDay", &DungeonProgress::lastPopUiDay);
        member("isAfterFiveLevelPopFeedbackUI", &DungeonProgress::isAfterFiveLevelPopFeedbackUI);
        member("isAfterAllLevelPopFeedbackUI", &DungeonProgress::isAfterAllLevelPopFeedbackUI);
        member("isSayGoodBye", &DungeonProgress::isSayGoodBye);
    }
};

// The record of one period. Its activityClass is a row of DungeonInfo.
struct ActivityDungeonServerData : ActivityData, DungeonProgress
{
    void Clamp() override;

    static void Members(auto &&member)
    {
        ActivityData::Members(member);
        DungeonProgress::Members(member);
    }
};

// The save of versions in which the calendar ran the dungeon.
struct OldActivityDungeonData : DungeonProgress
{
    std::int64_t startDungeonTime = 0;
    int dungeonInfoId = 0;
    bool isFirstInitOver = false;

    OldActivityDungeonData()
    {
        currentSelectLevelIndex = -1;
        isFirstIn = isSayGoodBye = true;
    }

    static void Members(auto &&member)
    {
        DungeonProgress::Members(member);
        member("startDungeonTime", &OldActivityDungeonData::startDungeonTime);
        member("dungeonInfoId", &OldActivityDungeonData::dungeonInfoId);
        member("isFirstInitOver", &OldActivityDungeonData::isFirstInitOver);
    }
};
