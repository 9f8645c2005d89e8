#pragma once
#include <string>

struct DateTime;

// What a daily, dungeon or instance level needs of its activity. The defaults serve a game without that activity: they offer no level,
// store nothing and open no screen.

// The calendar with a level for each day.
class DailyHost
{
public:
    virtual ~DailyHost() = default;

    virtual bool IsWatchAd(const DateTime &) const { return false; } // a past day is unlocked by one video
    virtual void SetWatchAd(const DateTime &) {}
    virtual void DailyGameVictory(const DateTime &) {}
    virtual void OpenCalendar() {} // called on returning from a level
};

// A chain of levels that are passed in their order. Indexes count from 0.
class DungeonHost
{
public:
    struct Season
    {
        std::string dungeonName;
        int lookType = 1, lookSmallType = 1;
        bool costHeart = true, showAD = true;
        bool isTimeOver = true;
    };

    virtual ~DungeonHost() = default;

    virtual Season GetSeason() const { return {}; }
    virtual int GetLevelIdByIndex(int /*index*/) const { return 0; } // row of DungeonLevelInfo; 0: there is none
    virtual int GetRecoreCurentIndex() const { return -1; }          // the first that has not been passed; -1: there is none
    virtual void SetCurentPlayLevelIndex(int /*index*/) {}
    virtual void PassedLevel() {} // marks that level as passed and fires DungeonLevelCompleteEventArg

    // Opens the retry window over the ended level; OpenDungeonGame or LeaveGame follows. Returns false if it cannot be opened.
    virtual bool OpenPlayPopUI(int /*index*/) { return false; }
    virtual void OpenDungeonUI() {} // called on returning from a level
};

// A map of levels that are entered for tickets, each as a normal or a hard one.
class InstanceHost
{
public:
    struct Try
    {
        std::string activityId;
        int difficulty = 0; // 0 normal, 1 hard
        int tickets = 0;    // paid for it
    };

    virtual ~InstanceHost() = default;

    // All seasons have the same look and use the standard guide texts.
    static constexpr int GetLookType() { return 1; }
    static constexpr int GetSmallLookType() { return 0; }

    virtual int GetTicketsAtStake(int /*levelHard*/) const { return 0; } // what the main level being played would earn
    virtual int InstanceTickets(int /*levelHard*/) const { return 0; }   // what the main level just won has earned
    virtual Try GetCurrentTry() const { return {}; }
    virtual void PassLevel() {}
    virtual void PopWindow() {} // called on returning from a level
};
