#pragma once
#include <string>

struct DateTime;

// The activities that have levels of their own, as those levels see them. These are the hosts of a game without any: they offer no level,
// remember nothing, and leave the player on the home screen.

// The calendar with a level for each day.
class DailyHost
{
public:
    virtual ~DailyHost() = default;

    virtual bool IsWatchAd(const DateTime &) const { return false; } // a day that has passed is opened by a video, once
    virtual void SetWatchAd(const DateTime &) {}
    virtual void DailyGameVictory(const DateTime &) {}
    virtual void OpenCalendar() {} // back from a level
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
    virtual void PassedLevel() {} // that first one; it tells the records with DungeonLevelCompleteEventArg

    // Asks over the ended level whether to try it again: OpenDungeonGame or LeaveGame follows. False: it cannot ask.
    virtual bool OpenPlayPopUI(int /*index*/) { return false; }
    virtual void OpenDungeonUI() {} // back from a level
};

// A map of levels that are entered for tickets, each as a normal or a hard one.
class InstanceHost
{
public:
    struct Try
    {
        int activityId = 0;
        int difficulty = 0; // 0 normal, 1 hard
        int tickets = 0;    // paid for it
    };

    virtual ~InstanceHost() = default;

    virtual Try GetCurrentTry() const { return {}; }
    virtual void PassLevel() {}
    virtual void PopWindow() {} // back from a level
};
