/*
 * Runs one task per UTC day, in which won levels count towards a target that pays coins. The next
 * UTC midnight, kept in LatestActiveEndTime, identifies the day: ActivityCanShow compares it
 * through CheckDay and changes the task when it differs. Level events raise or reset the progress,
 * ClaimReward pays once, and PayOwed settles a reached task of another day. The record is saved
 * locally after changes, and a reduced copy of it is exchanged with the server as JSON.
 */
#include "activities/weekday/ActivityDayOfWeek.h"
#include "activities/core/ReadRecord.h"
#include "activities/core/Registry.h"
#include "data/config/ConfigManager.h"
#include "data/player/Countdown.h"
#include "data/tables/DayOfWeekInfo.h"
#include "engine/base/Log.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/RefreshCounters.h"
#include "frame/TimeComponent.h"
#include "net/NetManager.h"
#include "net/UserInfo.h"

static const RegisterActivity<ActivityDayOfWeek> activity(LoadOrder::DayOfWeek);

// Null if the table lacks the day or has no target for its task.
static const DayOfWeekInfo *RowOf(int weekday)
{
    // The first row found for the weekday decides. A row of type 0 means a day without a task and
    // needs no target.
    for(const auto &[id, row] : *GameEntry::ConfigManager().dayOfWeekInfoDic)
        if(row.dayOfWeekEnum == weekday)
            return row.type == 0 || row.LevelNum > 0 ? &row : nullptr;
    return nullptr;
}

void ActivityDayOfWeek::Load()
{
    for(int weekday = 0; weekday < 7; ++weekday)
        if(!RowOf(weekday))
            Log::Error("DayOfWeekInfo: the row of weekday {0} is missing or incomplete", weekday);
    // Without a readable record the current values are written, so that a record exists from here
    // on.
    if(!ReadJsonOrWarn("ActivityDayOfWeek", PlayerSettingEnum::ActivityDayOfWeek, *this))
        SaveToLocal();
    GameEntry::Event().Subscribe<LevelCompleteEventArg>(*this, &ActivityDayOfWeek::OnLevelComplete);
    GameEntry::Event().Subscribe(*this, &ActivityDayOfWeek::OnLevelGiveUp);
    GameEntry::Event().Subscribe<ActivityCrossDayEventArg>(*this, &ActivityDayOfWeek::PayOwed);
    GameEntry::NetManager().User().Saved.Add(
        "ActivityDayOfWeekString", [this] { return DataToString(); }, [this](const std::string &text) { SyncToLocal(text); });
}

void ActivityDayOfWeek::ClampValues()
{
    // RealProgress is clamped before UIProgress because it is the upper bound of the latter. A
    // target of 0 would count as reached with 0 wins, so such a task is marked finished and cannot
    // be claimed.
    ClampTime(LatestActiveEndTime);
    ClampCount(RealProgress, ShowAddProgress, TargetNum, RewardCoinNum, autoPopUpCount);
    ClampTo(UIProgress, 0, RealProgress);
    LatestActiveIsFinish |= TargetNum == 0;
}

// ---- the day's task ----

bool ActivityDayOfWeek::ActivityCanShow() const
{
    if(!Activity::ActivityCanShow())
        return false;
    const_cast<ActivityDayOfWeek *>(this)->CheckDay(); // lazily, so that no caller sees yesterday's task
    return !LatestActiveIsFinish;
}

void ActivityDayOfWeek::CheckDay()
{
    const std::int64_t midnight = TimeComponent::GetUnixTimeStampOfNextDay();
    if(LatestActiveEndTime == midnight)
        return;
    // StartPeriod reads LatestActiveEndTime as the end of the previous task, so the new midnight
    // is stored only after this call.
    ChangePeriod(PlayerSettingEnum::ActivityDayOfWeek, LatestActiveEndTime, midnight, midnight);
    LatestActiveEndTime = midnight;
    SaveToLocal();
}

// The player reached the target of another day but has not been home since.
void ActivityDayOfWeek::PayOwed()
{
    // Today's task is left for its window to pay. The target test skips a blank record, whose 0
    // wins would satisfy a target of 0. ClaimReward stands last because it changes the record.
    if(LatestActiveEndTime != TimeComponent::GetUnixTimeStampOfNextDay() && TargetNum > 0 && ClaimReward())
        RefreshCounters();
}

void ActivityDayOfWeek::StartPeriod()
{
    // A new record has the end time 0, so it too gets a task here.
    if(LatestActiveEndTime <= TimeComponent::Ts()) // a task that was chosen while the clock was ahead goes on as today's
        InitLastestActive();
}

void ActivityDayOfWeek::InitLastestActive()
{
    const DayOfWeekInfo *row = RowOf(TimeComponent::UTCNow().dayOfWeek);
    // A missing row and a row of type 0 are both replaced by a default row, so no stray target or
    // coins are taken from the table.
    const DayOfWeekInfo task = row && row->type != 0 ? *row : DayOfWeekInfo();
    LatestActiveIsFinish = task.type == 0;
    DayOfWeekType = task.type;
    TargetNum = task.LevelNum;
    RewardCoinNum = task.CoinNum;
    RealProgress = UIProgress = autoPopUpCount = 0;
}

// ---- progress ----

void ActivityDayOfWeek::UpdatePlayerProgress(int wins)
{
    // This call may first switch to a new day's task, so a win after midnight counts for the new
    // task. After payment it returns false and wins no longer count.
    if(!ActivityCanShow())
        return;
    RealProgress = AddUp(RealProgress, wins);
    // The division rounds down: 100 coins for 3 wins show 33 a win, 99 in all, while ClaimReward
    // still grants the full 100.
    ShowAddProgress = AddUp(ShowAddProgress, CoinsPerWin());
    SaveToLocal();
}

void ActivityDayOfWeek::OnLevelGiveUp(const LevelGiveUpEventArg &event)
{
    if(event.GameMode == GameMode::normal)
        ResetPlayerProgress();
}

void ActivityDayOfWeek::ResetPlayerProgress()
{
    // With a target of 3, giving up after 2 wins in a row returns the count to 0; after 3 the
    // coins are due and the count stays. Totals, type 1, are not reset.
    if(LatestActiveIsFinish || !NeedsWinsInARow() || CheckFinish())
        return;
    RealProgress = UIProgress = ShowAddProgress = 0;
    SaveToLocal();
}

bool ActivityDayOfWeek::ClaimReward()
{
    if(LatestActiveIsFinish || !CheckFinish())
        return false;
    // The task is marked paid and saved before the coins are granted, so a repeated call finds it
    // finished and returns false.
    SetFinish();
    GameEntry::DataManager().AddProp({{RewardType::GoldCnt, RewardCoinNum}}, "周中日活动");
    return true;
}

// The paid task has no button any more, so nothing is left to jump into the next task's.
void ActivityDayOfWeek::SetFinish()
{
    // The flag must be set before ResetShowProgress, since that call does the saving.
    LatestActiveIsFinish = true;
    ResetShowProgress();
}

// ---- what the screens have shown ----

ActivityFace ActivityDayOfWeek::Face() const
{
    return {.endTime = LatestActiveEndTime, .count = RealProgress, .limit = TargetNum, .theme = NeedsWinsInARow() ? 1 : 0};
}

ButtonProgress ActivityDayOfWeek::TakeButtonProgress()
{
    // The gain is read before it is cleared, so the button shows it once. With nothing gained, no
    // save is made.
    const int gained = ShowAddProgress;
    if(gained > 0)
        ResetShowProgress();
    return {.count = gained};
}

void ActivityDayOfWeek::ResetShowProgress()
{
    ShowAddProgress = 0;
    SaveToLocal();
}

void ActivityDayOfWeek::SyncUIPassValue()
{
    UIProgress = RealProgress;
    SaveToLocal();
}

bool ActivityDayOfWeek::AutoPopUp()
{
    // ActivityCanShow comes first because a change of day sets autoPopUpCount back to 0. With the
    // count at 1, an unreached task stays closed, while a reached one opens again on each call
    // until it is paid.
    if(!ActivityCanShow() || (autoPopUpCount >= 1 && !CheckFinish()))
        return false;
    ++autoPopUpCount;
    SaveToLocal();
    return true;
}

// ---- the server's copy ----

namespace
{
// The member names are the keys of the JSON text. RealProgress travels as LatestProgress, and
// ShowAddProgress is not sent, as it concerns only this device's home button.
struct ActivityDayOfWeekServerData
{
    std::string LatestActiveDateTime = "0001-01-01T00:00:00"; // part of the format, never set
    int LatestActiveDayOfWeek = 0;                            // likewise
    std::int64_t LatestActiveEndTime = 0;
    bool LatestActiveIsFinish = false;
    int LatestProgress = 0, UIProgress = 0, DayOfWeekType = 0, TargetNum = 0, RewardCoinNum = 0, autoPopUpCount = 0;

    static void Members(auto &&member)
    {
        using Copy = ActivityDayOfWeekServerData;
        member("LatestActiveDateTime", &Copy::LatestActiveDateTime);
        member("LatestActiveDayOfWeek", &Copy::LatestActiveDayOfWeek);
        member("LatestActiveEndTime", &Copy::LatestActiveEndTime);
        member("LatestActiveIsFinish", &Copy::LatestActiveIsFinish);
        member("LatestProgress", &Copy::LatestProgress);
        member("UIProgress", &Copy::UIProgress);
        member("DayOfWeekType", &Copy::DayOfWeekType);
        member("TargetNum", &Copy::TargetNum);
        member("RewardCoinNum", &Copy::RewardCoinNum);
        member("autoPopUpCount", &Copy::autoPopUpCount);
    }
};
}

// Serves both directions: DataToString writes it, and SyncToLocal uses it as the base to read
// into.
static ActivityDayOfWeekServerData CopyOf(const ActivityDayOfWeek &task)
{
    return {.LatestActiveEndTime = task.LatestActiveEndTime,
            .LatestActiveIsFinish = task.LatestActiveIsFinish,
            .LatestProgress = task.RealProgress,
            .UIProgress = task.UIProgress,
            .DayOfWeekType = task.DayOfWeekType,
            .TargetNum = task.TargetNum,
            .RewardCoinNum = task.RewardCoinNum,
            .autoPopUpCount = task.autoPopUpCount};
}

std::string ActivityDayOfWeek::DataToString() const { return Json::Write(CopyOf(*this)); }

void ActivityDayOfWeek::SyncToLocal(const std::string &text)
{
    // An empty text leaves the local record untouched.
    if(text.empty())
        return;
    ActivityDayOfWeekServerData copy = CopyOf(*this); // what the text lacks stays
    Json::Read(text, copy);
    LatestActiveEndTime = copy.LatestActiveEndTime;
    LatestActiveIsFinish = copy.LatestActiveIsFinish;
    RealProgress = copy.LatestProgress;
    UIProgress = copy.UIProgress;
    DayOfWeekType = copy.DayOfWeekType;
    TargetNum = copy.TargetNum;
    RewardCoinNum = copy.RewardCoinNum;
    autoPopUpCount = copy.autoPopUpCount;
    // The text may hold values that do not fit together, so they are clamped before saving: 5
    // shown wins with a LatestProgress of 3 become 3.
    ClampValues();
    SaveToLocal();
}
