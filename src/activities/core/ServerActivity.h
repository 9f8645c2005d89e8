#pragma once
#include "activities/core/ActivityBase.h"
#include "activities/core/ActivityData.h"
#include "data/player/PlayerRecord.h"
#include "engine/base/Log.h"
#include <map>
#include <memory>
#include <optional>

struct GameWinData;
struct LevelCompleteEventArg;

// An activity whose periods the server schedules. This class chooses the record of the current period (the local save, the server's copy
// or a fresh one), opens and ends it, saves it and uploads it. Kinds derive from ServerActivity<T> below and say what opening, updating
// and ending mean. A kind stays dormant until the server lists it.
//
// A period goes through these states, which its record keeps:
//
//   State      Means                                                      Then
//   listed     it opens as soon as ActivityCanInit allows it              opening
//   opening    the player takes part                                      ended, when its time is up or a later period is listed
//   ended      what was won is paid, or waits for the player to see it    finished; opening, if a wrong date had ended it
//   finished   nothing is left to settle                                  the next period takes its place
//
// Kinds with `autoFinish` in their unlock row finish as soon as they end. The others stay current until they call ManualFinish, and the
// next period waits behind them.
class ServerActivityBase : public ActivityBase
{
public:
    void Load() override {} // the record is read when the server's list arrives

    // Called by ActivityManager. `init` is false for the server's saved copies and true for the running periods.
    void OnServerData(const ServerActivityData &listed, bool init);
    virtual void OnServerClosed() {}                       // called for every list of running periods that lacks this kind
    std::optional<ServerActivityData> LatestBegun() const; // the latest period that the player has opened, also before the first list

    bool ActivityExist() const;              // the server has listed the kind, and the current period is not finished
    bool ActivityOutOfDate() const override; // the period exists, but its time is up or a later one waits
    bool ActivityCanShow() const override;
    bool ActivityCanOpen() const override;
    virtual bool ActivityCanInit() const; // whether the period may be opened on this device now
    ActivityFace Face() const override;   // counts down to the period's end
    std::int64_t GetActivityEndTime() const;

    bool IsRegionOpen() const;
    bool IsPreviewLevelUnlocked() const;
    bool IsLevelUnlocked() const;
    bool IsAtLevelUnlocked() const;
    bool IsCreateDaysReached() const;
    int GetActivityUnlockLevel() const;

    void SaveToLocal() const;
    void SaveToServer(); // saves locally, and uploads unless the last upload was less than five seconds ago
    void OnActivityUpdate();
    virtual void ManualFinish(); // Finishes the current period. A period that waits behind it opens at once.
    static void UpdateUIInfo();

protected:
    virtual const PlayerSetting<std::string> &SaveKey() const = 0;
    virtual void SubscribeEvents();    // Called once, when the kind is first listed. Overrides call this one too.
    virtual void MergeOldData() {}     // takes over the save of an older version of the game
    virtual void OnOpenActivity() = 0; // The period opens for the first time. Must set `opening`; the record is saved afterwards.
    virtual void OnUpdateActivity() {} // an opened period is taken up again, listed again, or a level was won
    virtual void OnEndActivity() {}    // The period has run out. Called once; the record is saved afterwards.
    // A period that had ended goes on, because a wrong date had ended it. What its end has paid must count as taken.
    virtual void OnResumeActivity() {}
    virtual void OnLevelComplete(const GameWinData &) {} // a level was won while the activity can be played
    virtual void AutoFinish();

    // For MergeOldData. An old save counts only while the calendar has the kind open. KeepOldSave marks the period as opened, saves the
    // record that was filled from the old save, and deletes the latter.
    bool IsInCalendar() const;
    void KeepOldSave(const PlayerSetting<std::string> &oldKey);

    // For OnServerClosed: makes an opened, unfinished period current so that it can be settled, and sets ActivityClosed.
    void OnClientInit();

    ActivityData *Head() const { return activityQuene.empty() ? nullptr : activityQuene.front().get(); }

    bool ServerInit = false;     // the server has listed the kind in this run
    bool ClientInit = false;     // the current period has been opened or taken up in this run
    bool ActivityClosed = false; // the server no longer lists the kind, and the current period awaits settlement

private:
    using Record = std::unique_ptr<ActivityData>;
    virtual Record NewRecord() const = 0;
    virtual std::vector<std::string> ReadRecord(const std::string &json, ActivityData &record) const = 0; // as Json::Read
    virtual std::string WriteRecord(const ActivityData &record) const = 0;

    Record ReadLocal() const;
    Record ReadCopy(const std::string &id) const;
    ActivityData *FindQueued(const std::string &id) const;
    bool FinishesAutomatically() const;
    void OnInit(const ServerActivityData &listed);
    void ReportOldPeriods(const std::string &currentId);
    void TakeListed(const ServerActivityData &listed);
    void KeepPastPeriod() const;
    void ResumeIfEndedEarly();
    void HandleLevelComplete(const LevelCompleteEventArg &win);
    void CheckEnd();
    void EndPeriod();
    Task<> WatchEnd();

    std::vector<Record> activityQuene; // the current period, and at most one that waits behind it
    std::map<std::string, ServerActivityData> serverSavedDatas;
    std::int64_t RequestedTime = 0; // game time of the last upload
    Task<> endCheck;
};

// Binds a kind to its record type, which derives from ActivityData.
template <class T> class ServerActivity : public ServerActivityBase
{
public:
    T *curActivityData() const { return static_cast<T *>(Head()); } // Null without a period. Do not keep it across frames.

    // The current record, or a blank one that is never saved, so that a window may outlive its period without null checks.
    T &Data() const { return Head() ? *curActivityData() : blank; }

protected:
    // For MergeOldData: fills the part `Old` of the record from the save of an older version. `name` is for the log.
    template <class Old> void TakeOldSave(const PlayerSetting<std::string> &oldKey, std::string_view name)
    {
        Old old;
        if(!IsInCalendar())
            return;
        if(!ReadJson(oldKey, old))
            return Log::Debug("{0} old data is null", name);
        static_cast<Old &>(Data()) = std::move(old);
        KeepOldSave(oldKey);
    }

private:
    std::unique_ptr<ActivityData> NewRecord() const final { return std::make_unique<T>(); }
    std::vector<std::string> ReadRecord(const std::string &json, ActivityData &record) const final
    {
        return Json::Read(json, static_cast<T &>(record));
    }
    std::string WriteRecord(const ActivityData &record) const final { return Json::Write(static_cast<const T &>(record)); }

    mutable T blank;
};
