#pragma once
#include "data/player/DataManager.h"
#include "data/player/PlayerRecord.h"
#include "frame/ActivityType.h"
#include <map>

struct ActivityOpenInfo;
struct ActivityUnlockInfo;

// A time in which one kind of activity is open.
struct ActivityTimeInfo
{
    ::ActivityType ActivityType = ::ActivityType::Null;
    std::int64_t StartTime = 0, EndTime = 0; // seconds since 1970
    bool ManualFinished = false;             // the player has done with it before its end

    bool operator==(const ActivityTimeInfo &) const = default;
    static void Members(auto &&member)
    {
        member("ActivityType", &ActivityTimeInfo::ActivityType);
        member("StartTime", &ActivityTimeInfo::StartTime);
        member("EndTime", &ActivityTimeInfo::EndTime);
        member("ManualFinished", &ActivityTimeInfo::ManualFinished);
    }
};

// Which kinds of activities are open now, by the calendar, the player's level and country. What an activity does while it is open is its
// own business. Most end by themselves; some wait until the player has finished them, and their next time waits as long.
class ActivityManager final : public PlayerPart, public ITime, public Trackable
{
public:
    using Windows = std::map<ActivityType, ActivityTimeInfo>;

    void Load() override;
    void CheckInfo() override; // opens and ends what is due

    Windows CurrentActivityTimeInfo() const;                  // a kind that waits for the player is current after its end, too
    const ActivityTimeInfo *Current(ActivityType type) const; // null: not open
    bool ManualFinishActivity(ActivityType type);             // true: its next time was waiting

    bool IsRegionOpen(ActivityType type) const;
    bool IsPreviewLevelUnlocked(ActivityType type) const; // may be seen
    bool IsLevelUnlocked(ActivityType type) const;        // and played
    bool IsAtLevelUnlocked(ActivityType type) const;      // from this very level on
    int GetActivityUnlockLevel(ActivityType type) const;
    int GetActivityCreateDays(ActivityType type) const; // how old the account must be

private:
    const ActivityUnlockInfo *Rules(ActivityType type) const; // null, and it never opens: the table does not know it
    static const ActivityOpenInfo *GetTodayOpenInfo();
    void OnServerAsync();
    void CalcTodayOpenInfo();
    void GetBeforeActivityOpenInfo();
    void DropWithdrawn();
    void GetTodayActivityOpenInfo();
    void ArrangeActivity();
    bool IsDue(const ActivityTimeInfo &window) const;
    void SaveData() const;

    std::map<ActivityType, const ActivityUnlockInfo *> unlockInfo;
    int today = 0; // day since 1970 that these two are of
    const ActivityOpenInfo *TodayOpenInfo = nullptr;
    Windows TodayActivityTimeInfo;
    Windows beforeActivityTimeInfo; // the current ones, as they are saved
    Windows todayActivityTimeInfo;  // wait until the player has finished the one before
    GameEntry::Registered<ActivityManager> registered{*this};
};
