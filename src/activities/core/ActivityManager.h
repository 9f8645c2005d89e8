#pragma once
#include "activities/core/ActivityData.h"
#include "data/player/DataManager.h"
#include "data/player/PlayerRecord.h"
#include "frame/ActivityType.h"
#include <map>

struct ActivityOpenInfo;
struct ActivityUnlockInfo;
struct ServerReply;

// One period of one kind of activity.
struct ActivityTimeInfo
{
    ::ActivityType ActivityType = ::ActivityType::Null;
    std::int64_t StartTime = 0, EndTime = 0; // seconds since 1970
    bool ManualFinished = false;             // the player has finished it

    bool operator==(const ActivityTimeInfo &) const = default;
    static void Members(auto &&member)
    {
        member("ActivityType", &ActivityTimeInfo::ActivityType);
        member("StartTime", &ActivityTimeInfo::StartTime);
        member("EndTime", &ActivityTimeInfo::EndTime);
        member("ManualFinished", &ActivityTimeInfo::ManualFinished);
    }
};

// Which win streaks end if the player leaves the level.
enum class StreakLeavelType
{
    None = 0,
    StreakClimb = 1,
    StreakRank = 2,
    StreakClimbNRank = 3
};

// Decides which kinds of activity are open, from the calendar and the player's level and country. Most periods end on time. Some kinds stay
// current until they are finished by hand, and their next period waits until then.
class ActivityManager final : public PlayerPart, public ITime, public Trackable
{
public:
    using Windows = std::map<ActivityType, ActivityTimeInfo>;

    void Load() override;
    void CheckInfo() override; // opens and ends what is due

    const ActivityTimeInfo *Current(ActivityType type) const; // null: not open
    bool ManualFinishActivity(ActivityType type);             // true if its next period was waiting

    bool IsRegionOpen(ActivityType type) const;
    bool IsPreviewLevelUnlocked(ActivityType type) const; // its button shows
    bool IsLevelUnlocked(ActivityType type) const;        // it can be played
    bool IsAtLevelUnlocked(ActivityType type) const;      // the player is exactly at its unlock level
    int GetActivityUnlockLevel(ActivityType type) const;
    int GetActivityCreateDays(ActivityType type) const; // minimum age of the account
    bool IsCreateDaysReached(ActivityType type) const;
    bool HasUnlockRow(ActivityType type) const { return Rules(type) != nullptr; }
    bool FinishesAutomatically(ActivityType type) const;

    static StreakLeavelType GetStreakLeaveType();

    // ---- periods that the server schedules; see ServerActivity.h ----

    void RequestActivityInfo(); // Fetches the server's copies of the player's records, then the running periods. Does not wait.
    void RequestActivityOpen(); // fetches the running periods again
    void OnActivityList(const ServerReply &reply, bool init); // `init` is false for the copies and true for the running periods
    void RequestUploadActivityData(const ActivityData &data, const std::string &json); // dropped unless the kind is listed
    void RequestFinishActivityData(const ServerActivityData &data);                    // has the server delete its copy of an old period

    bool IsListed(const std::string &periodId) const;
    bool IsListed(ActivityType type) const;
    bool ActivityCanShow(ActivityType type) const; // false for kinds that the server does not schedule

    // Reserved: nothing in the game calls these.
    std::vector<ActivityType> GetOpeingActivitys() const; // the kinds of the server that show now, in ascending order
    Windows CurrentActivityTimeInfo() const;              // includes expired periods that await ManualFinish

private:
    Task<> FetchSavedCopies();
    Task<> FetchRunningPeriods();
    Task<> AskForTheNewDay();
    Task<> Upload(std::string periodId, bool finished, std::string json);
    Task<> ReportFinished(std::string periodId);
    void OnActivityServerData(const ServerActivityData *period, ActivityType type, bool init); // null: the kind is not listed
    void OnUploadResult(const ServerReply &reply);

    const ActivityUnlockInfo *Rules(ActivityType type) const; // null without a table row; such a kind never opens
    static const ActivityOpenInfo *GetTodayOpenInfo();
    void OnServerAsync();
    void ReadTodaysPlan();
    void LoadCurrentPeriods();
    void DropWithdrawn();
    void OpenDuePeriods();
    void EndDuePeriods();
    bool IsDue(const ActivityTimeInfo &window) const;
    void SaveData() const;

    std::map<ActivityType, const ActivityUnlockInfo *> unlockInfo;
    int today = 0; // days since 1970; the next two fields belong to this day
    const ActivityOpenInfo *TodayOpenInfo = nullptr;
    Windows plannedPeriods;
    Windows currentPeriods;                              // saved; an expired one stays until it is finished
    Windows waitingPeriods;                              // each until the current one of its kind is finished
    std::vector<ServerActivityData> ServerActivityDatas; // the last list received
    Scope requests;
    GameEntry::Registered<ActivityManager> registered{*this};
};
