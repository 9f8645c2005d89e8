/*
 * Takes an activity through the periods that the server lists, from opening to the end and the
 * upload. OnServerData puts a listed period into activityQuene, where the front one is played and
 * a second may wait until the player has finished it. OnActivityUpdate opens the front period once
 * its conditions hold, a check each second ends it, and AutoFinish or ManualFinish settles it.
 * ServerInit tells that a listed period has been taken, ClientInit that the front one has been
 * started in this session. The front record is saved on the device, and replaced ones go to
 * PastPeriods.
 */
#include "activities/core/ServerActivity.h"
#include "activities/core/ActivityManager.h"
#include "activities/core/PastPeriods.h"
#include "data/player/Countdown.h"
#include "engine/base/Log.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/TimeComponent.h"
#include <algorithm>

static constexpr int uploadInterval = 5; // seconds

static ActivityManager &Manager() { return GameEntry::ActivityManager(); }

// ---- state ----

bool ServerActivityBase::ActivityExist() const { return ServerInit && Head() && !Head()->finished; }

bool ServerActivityBase::ActivityOutOfDate() const
{
    // A waiting period puts the front one out of date even if that has time left.
    return ActivityExist() && (activityQuene.size() > 1 || Head()->ended || Head()->finishTime < TimeComponent::Ts());
}

bool ServerActivityBase::ActivityCanShow() const { return ActivityExist() && ClientInit && Head()->opening; }
bool ServerActivityBase::ActivityCanOpen() const { return ActivityCanShow() && IsLevelUnlocked(); }

// A period that ran out before the player ever saw it is not opened.
bool ServerActivityBase::ActivityCanInit() const
{
    // A period that was opened and must be finished by hand passes even after its time. Otherwise
    // ClientInit would stay false after a restart, and CheckEnd would never end it.
    if(!ActivityExist() || (ActivityOutOfDate() && (FinishesAutomatically() || !Head()->WasOpened())))
        return false;
    return IsPreviewLevelUnlocked() && IsRegionOpen() && IsCreateDaysReached() && CheckAssetReady();
}

ActivityFace ServerActivityBase::Face() const { return {.endTime = GetActivityEndTime()}; }
std::int64_t ServerActivityBase::GetActivityEndTime() const { return Head() ? Head()->finishTime : 0; }

bool ServerActivityBase::IsRegionOpen() const { return Manager().IsRegionOpen(GetActivityType()); }
bool ServerActivityBase::IsPreviewLevelUnlocked() const { return Manager().IsPreviewLevelUnlocked(GetActivityType()); }
bool ServerActivityBase::IsLevelUnlocked() const { return Manager().IsLevelUnlocked(GetActivityType()); }
bool ServerActivityBase::IsAtLevelUnlocked() const { return Manager().IsAtLevelUnlocked(GetActivityType()); }
bool ServerActivityBase::IsCreateDaysReached() const { return Manager().IsCreateDaysReached(GetActivityType()); }
int ServerActivityBase::GetActivityUnlockLevel() const { return Manager().GetActivityUnlockLevel(GetActivityType()); }
bool ServerActivityBase::FinishesAutomatically() const { return Manager().FinishesAutomatically(GetActivityType()); }

void ServerActivityBase::UpdateUIInfo() { GameEntry::Event().Fire(UIInfoUpdatedEventArg{}); }

// ---- taking a listed period ----

void ServerActivityBase::OnServerData(const ServerActivityData &listed, bool init)
{
    // Stored even when `init` is false, since ReadCopy may need this copy later.
    if(!listed.data.empty())
        serverSavedDatas[listed.id] = listed;
    if(!init || !Manager().HasUnlockRow(GetActivityType()))
        return;

    if(!ServerInit)
        OnInit(listed);
    else
        TakeListed(listed);

    // Null if TakeListed turned the period away because another one in the queue is still listed.
    if(ActivityData *period = FindQueued(listed.id))
    {
        ActivityClosed = false;
        period->OnServerInfo(listed);
    }
    OnActivityUpdate();
    SaveToLocal();
    CheckEnd();
}

std::optional<ServerActivityData> ServerActivityBase::LatestBegun() const
{
    const Record local = Head() ? nullptr : ReadLocal();
    const ActivityData *latest = local.get();
    // The last opened period wins: with A opened and B still waiting unopened, the answer is A.
    // The record from the save counts only while the queue is empty.
    for(const Record &period : activityQuene)
        if(!latest || period->WasOpened())
            latest = period.get();
    if(!latest || !latest->WasOpened())
        return {};
    return ServerActivityData{.id = latest->id,
                              .type = latest->type,
                              .activityClass = latest->activityClass,
                              .finishTime = latest->finishTime,
                              .showAd = latest->showAd,
                              .costHeart = latest->costHeart};
}

void ServerActivityBase::OnInit(const ServerActivityData &listed)
{
    ReportOldPeriods(listed.id);
    // Must be set before TakeListed, whose ActivityExist would otherwise be false and treat an
    // unsettled period as settled.
    ServerInit = true;
    // The saved period joins the queue first, so that TakeListed can tell whether the listed one
    // continues or replaces it.
    if(Record local = Head() ? nullptr : ReadLocal())
        activityQuene.push_back(std::move(local));

    TakeListed(listed);
    // The server still lists a period that is finished here, so its record is sent again.
    if(const ActivityData *known = FindQueued(listed.id); known && known->finished)
        SaveToServer();

    // A failed merge must not keep the events and the end check below from starting.
    try
    {
        MergeOldData();
    }
    catch(...)
    {
        Log::Exception("ServerActivity MergeOldData", std::current_exception());
    }
    SubscribeEvents();
    endCheck = WatchEnd();
}

bool ServerActivityBase::IsInCalendar() const { return Manager().Current(GetActivityType()) != nullptr; }

// Needs a period in the queue. The new record is written before the old key is deleted, so the
// progress is never without a save.
void ServerActivityBase::KeepOldSave(const PlayerSetting<std::string> &oldKey)
{
    Head()->opening = true;
    Head()->Clamp();
    SaveToLocal();
    GameEntry::PlayerSettingComponent().DeleteSetting(oldKey);
}

void ServerActivityBase::ReportOldPeriods(const std::string &currentId)
{
    // Asks the server to finish each stored period that is neither the current one nor listed any
    // more, and forgets its copy.
    std::erase_if(serverSavedDatas, [&](const auto &entry) {
        const bool isOld = entry.first != currentId && !Manager().IsListed(entry.first);
        if(isOld)
            Manager().RequestFinishActivityData(entry.second);
        return isOld;
    });
}

// Another id is another period: it never inherits the progress of the one before. Where two periods overlap, the second starts when
// the first is no longer listed.
void ServerActivityBase::TakeListed(const ServerActivityData &listed)
{
    // Covers a repeated listing of the same id as well as an overlap: while A is listed, B is not
    // queued.
    if(std::any_of(activityQuene.begin(), activityQuene.end(), [](const Record &period) { return Manager().IsListed(period->id); }))
        return;

    const bool isUnsettled = ActivityExist() && Head()->WasOpened();
    // The player still has to finish the front period, so the new one waits behind it. A period
    // that was waiting before is dropped: A and B become A and C.
    if(isUnsettled && !FinishesAutomatically())
        activityQuene.resize(1);
    else
    {
        if(isUnsettled) // also one that ran out while the game was closed: it may still owe a prize
            EndPeriod();
        // Comes after EndPeriod, so that the kept record shows what was settled there and a later
        // return does not start from the state before.
        KeepPastPeriod();
        activityQuene.clear();
        ClientInit = false;
    }

    // Progress known from an earlier run of this id is taken up again; only an unknown id starts
    // with a new record.
    Record period = ReadCopy(listed.id);
    if(!period)
        period = NewRecord();
    period->OnServerInfo(listed);
    activityQuene.push_back(std::move(period));
}

void ServerActivityBase::KeepPastPeriod() const
{
    if(Head() && Head()->WasOpened())
        PastPeriods::Keep(SaveKey(), Head()->id, WriteRecord(*Head()));
}

// A period ends only when its time is up. One that is listed with time left was ended by a wrong date, or has been made longer since.
void ServerActivityBase::ResumeIfEndedEarly()
{
    ActivityData *const period = Head();
    const bool isOver = period && (period->ended || period->finished);
    // More than an hour must be left; with exactly one hour the period stays over.
    if(!isOver || !Manager().IsListed(period->id) || period->finishTime - TimeComponent::Ts() <= TimeComponent::hour)
        return;
    // A period left waiting would put this one out of date again at once.
    activityQuene.resize(1);
    period->opening = true;
    period->ended = period->finished = false;
    OnResumeActivity();
    SaveToLocal();
}

ActivityData *ServerActivityBase::FindQueued(const std::string &id) const
{
    // The queue keeps ownership, so the pointer is good only while the period stays in it.
    for(const Record &period : activityQuene)
        if(period->id == id)
            return period.get();
    return nullptr;
}

void ServerActivityBase::OnClientInit()
{
    if(ActivityClosed)
        return;
    if(Record local = Head() ? nullptr : ReadLocal(); local && !local->finished && CheckAssetReady())
        activityQuene.push_back(std::move(local));
    if(activityQuene.size() > 1)
        activityQuene.resize(1); // the period that waited is no longer listed either
    // A period that the player never saw is dropped, as there is nothing to settle.
    if(Head() && !Head()->WasOpened())
        activityQuene.clear();
    // Stays set while an unfinished period is left over, which makes further calls return at once.
    // ManualFinish or a new listing clears it.
    ActivityClosed = Head() && !Head()->finished;
}

// ---- playing ----

void ServerActivityBase::SubscribeEvents()
{
    GameEntry::Event().Subscribe(*this, &ServerActivityBase::HandleLevelComplete);
    // A finished download may be what CheckAssetReady was waiting for.
    GameEntry::Event().Subscribe<HotfixSingleResCompleteEventArg>(*this, &ServerActivityBase::OnActivityUpdate);
}

void ServerActivityBase::HandleLevelComplete(const LevelCompleteEventArg &win)
{
    // The win is passed on before the update, so the win that starts a period does not count in
    // it.
    if(ActivityExist() && ClientInit && ActivityCanOpen())
        OnLevelComplete(win.gameWinData);
    OnActivityUpdate();
}

void ServerActivityBase::OnActivityUpdate()
{
    ResumeIfEndedEarly();
    if(!ActivityExist())
        return;
    if(ClientInit)
        return OnUpdateActivity();
    if(!ActivityCanInit())
        return;

    // Set before the hooks run, because ActivityCanShow and ActivityCanOpen are false without it.
    ClientInit = true;
    if(Head()->WasOpened())
        OnUpdateActivity();
    else
    {
        OnOpenActivity();
        SaveToLocal();
    }
    UpdateUIInfo();
}

// ---- ending ----

Task<> ServerActivityBase::WatchEnd()
{
    for(;;)
    {
        co_await RealSeconds(1);
        // Caught inside the loop, so that one failing check does not stop the later ones.
        try
        {
            CheckEnd();
        }
        catch(...)
        {
            Log::Exception("ServerActivity end check", std::current_exception());
        }
    }
}

void ServerActivityBase::CheckEnd()
{
    // ActivityOutOfDate is true only if there is a front period, so Head() can be used after it.
    // The `ended` flag keeps the check from ending a period every second.
    if(!ActivityOutOfDate() || Head()->ended || !ClientInit)
        return;
    EndPeriod();
    if(activityQuene.size() == 1)
        Manager().RequestActivityOpen(); // the next period may have begun already
}

void ServerActivityBase::EndPeriod()
{
    // `ended` is set first and AutoFinish runs before the hook, so OnEndActivity already sees
    // whether the period is finished.
    Head()->ended = true;
    AutoFinish();
    OnEndActivity();
    SaveToLocal();
    UpdateUIInfo();
}

void ServerActivityBase::AutoFinish()
{
    // ActivityExist is false once a period is finished, so a second call changes nothing.
    if(!ActivityExist() || !FinishesAutomatically())
        return;
    Head()->opening = false;
    Head()->finished = true;
    SaveToLocal();
}

void ServerActivityBase::ManualFinish()
{
    if(!Head())
        return;
    Head()->finished = true;
    ActivityClosed = false;
    // The waiting period moves to the front, and with ClientInit cleared the update below can open
    // it at once. A period without a successor stays in the queue as finished.
    if(activityQuene.size() > 1)
    {
        KeepPastPeriod();
        activityQuene.erase(activityQuene.begin());
        ClientInit = false;
    }
    OnActivityUpdate();
    SaveToServer();
}

// ---- saving ----

ServerActivityBase::Record ServerActivityBase::ReadLocal() const
{
    const std::string json = ReadText(SaveKey());
    if(json.empty())
        return nullptr;
    try
    {
        Record record = NewRecord();
        // Fields that do not fit leave the rest usable. The whole text is put aside, because the
        // next save overwrites it.
        for(const std::string &misfit : ReadRecord(json, *record))
            KeepUnreadable(SaveKey(), json, misfit);
        record->Clamp();
        return record;
    }
    catch(const std::runtime_error &error)
    {
        Log::Warning("ServerActivity Parse Json Error {0}", error.what());
        KeepUnreadable(SaveKey(), json, error.what());
        return nullptr;
    }
}

// What this device knows of a period that is not the running one, or what the server does.
ServerActivityBase::Record ServerActivityBase::ReadCopy(const std::string &id) const
{
    // The record kept on this device goes before the server's copy, which is used only if there is
    // none.
    std::string json = PastPeriods::Find(SaveKey(), id);
    if(const auto copy = serverSavedDatas.find(id); json.empty() && copy != serverSavedDatas.end())
        json = copy->second.data;
    if(json.empty())
        return nullptr;
    try
    {
        Record record = NewRecord();
        ReadRecord(json, *record);
        record->Clamp();
        return record;
    }
    catch(const std::runtime_error &error)
    {
        Log::Warning("ServerActivity Parse Json Error {0}", error.what());
        return nullptr;
    }
}

void ServerActivityBase::SaveToLocal() const
{
    // Only the front period is written; a waiting one has no local save until it moves up.
    if(Head())
        SaveText(SaveKey(), WriteRecord(*Head()));
}

void ServerActivityBase::SaveToServer()
{
    SaveToLocal();
    // Uploads that follow too soon are skipped, not postponed: after one at 100, a call at 103
    // saves only on the device.
    if(!Head() || !HasPassed(uploadInterval, RequestedTime, TimeComponent::Ts()))
        return;
    RequestedTime = TimeComponent::Ts();
    // The newest period is uploaded, which is the waiting one if there are two.
    const ActivityData &latest = *activityQuene.back();
    Manager().RequestUploadActivityData(latest, WriteRecord(latest));
}
