/*
 * Keeps the player's lives, which are lost and won through level events and recover with time.
 * Changes to them are calculated on one number, the seconds until all lives are back:
 * SecondsToFull derives it from hp and timeRecover, and SetSecondsToFull splits it up again.
 * Recover must run before lives are spent or added, so that elapsed time is credited first.
 * Changed then saves, reports and schedules the notification.
 */
#include "data/player/PlayerHpData.h"
#include "data/player/Countdown.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/TimeComponent.h"
#include "platform/analytics/AnalysisHelper.h"
#include "platform/device/NotificationManager.h"

static constexpr int HpRecoverTime = GameConfig::HpRecoverTime;
static constexpr int largestHpMax = 999; // far above what a season pass grants: only a damaged save reaches it

void PlayerHpData::Init()
{
    // Both end times lie at the present, so a new player starts with nothing to wait for and no
    // unlimited lives.
    hpFullTime = NoInfiniteTime = TimeComponent::Ts();
    SaveData();
}

void PlayerHpData::SubscribeEvents()
{
    EventComponent &events = GameEntry::Event();
    events.Subscribe(*this, &PlayerHpData::OnLevelStart);
    events.Subscribe<LevelCompleteEventArg>(*this, &PlayerHpData::OnLevelComplete);
    events.Subscribe<DailyLevelCompleteEventArg>(*this, &PlayerHpData::OnLevelComplete);
    events.Subscribe(*this, &PlayerHpData::OnDungeonLevelComplete);
    events.Subscribe<ReFocusEventArg>(*this, &PlayerHpData::CheckInfo);
}

void PlayerHpData::OnLevelStart(const LevelStartEventArg &level)
{
    if(level.CostHp)
        CostHp();
}

void PlayerHpData::OnDungeonLevelComplete(const DungeonLevelCompleteEventArg &level)
{
    if(level.AddHp)
        AddHp();
}

void PlayerHpData::SaveData() const { SaveJson(PlayerSettingEnum::PlayerHpData, *this); }

void PlayerHpData::ClampValues()
{
    // The maximum is clamped first because it is the upper limit for hp in the next line.
    ClampTo(hpMax, GameConfig::HpMax, largestHpMax);
    ClampTo(hp, 0, hpMax);
    ClampTo(timeRecover, 0, HpRecoverTime);
    ClampTime(infiniteHpTime, hpFullTime, NoInfiniteTime, MissedInfiniteTime, VipHpEndTimestamp);
}

void PlayerHpData::SyncToLocal(const std::string &serverString)
{
    if(serverString.empty())
        return;
    // CheckInfo compares only with the hp just loaded, so the value from before the load is kept
    // for the final report.
    const int before = hp;
    Json::Read(serverString, *this);
    CheckInfo();
    Changed(before);
}

// ---- missing lives ----
// Lives recover by the game clock. Correcting it to an earlier time does not prolong the wait.

std::int64_t PlayerHpData::SecondsToFull() const
{
    // All missing lives but one need a full period, and the next one needs timeRecover. If a
    // period were 1800 seconds, two missing lives with 100 seconds on the timer would give 1900.
    const int missing = hpMax - hp;
    return missing > 0 ? std::int64_t(missing - 1) * HpRecoverTime + std::clamp(timeRecover, 1, HpRecoverTime) : 0;
}

void PlayerHpData::SetSecondsToFull(std::int64_t seconds)
{
    // Rounds up, since a life that has partly recovered is still missing: 1900 seconds at 1800
    // each are two lives, with 100 left for the next. The seconds must not exceed hpMax full
    // periods, or hp would become negative.
    const int missing = int((seconds + HpRecoverTime - 1) / HpRecoverTime);
    hp = hpMax - missing;
    timeRecover = missing ? int(seconds - std::int64_t(missing - 1) * HpRecoverTime) : 0;
    hpFullTime = TimeComponent::Ts() + seconds;
}

void PlayerHpData::Recover()
{
    hpMax = std::clamp(hpMax, 1, largestHpMax);
    hp = std::clamp(hp, 0, hpMax);
    // The wait is taken from the clock but capped by the stored one, and a full time in the past
    // counts as 0, which fills the lives.
    if(hp < hpMax)
        SetSecondsToFull(std::clamp<std::int64_t>(hpFullTime - TimeComponent::Ts(), 0, SecondsToFull()));
}

void PlayerHpData::CostHp()
{
    Recover();
    if(IsInfiniteHP() || hp < 1)
        return;
    const int before = hp;
    // Adding a whole period leaves the running timer alone: 1900 becomes 3700, three lives missing
    // and still 100 seconds to the next.
    SetSecondsToFull(SecondsToFull() + HpRecoverTime);
    Changed(before);
}

void PlayerHpData::AddHp(int hpCnt)
{
    const int before = hp;
    Recover();
    SetSecondsToFull(std::max<std::int64_t>(SecondsToFull() - std::int64_t(std::max(hpCnt, 0)) * HpRecoverTime, 0));
    Changed(before);
}

// ---- times ----

void PlayerHpData::AddInfiniteTime(int seconds)
{
    RefillHpToFull();
    const std::int64_t now = TimeComponent::Ts();
    CountDown(infiniteHpTime, NoInfiniteTime, MissedInfiniteTime, now);
    infiniteHpTime += std::max(seconds, 0);
    NoInfiniteTime = now + infiniteHpTime;
    SaveData();
}

void PlayerHpData::SetNoInfiniteTime()
{
    infiniteHpTime = MissedInfiniteTime = 0;
    SaveData();
}

void PlayerHpData::SetVipHp(int max, std::int64_t end)
{
    VipHpEndTimestamp = end;
    // Must precede the refill, which reads hpMax both as the amount and as the limit.
    hpMax = max;
    RefillHpToFull();
}

// Lives above the usual maximum are lost. Below it, the count-down continues.
void PlayerHpData::CancelVipHp()
{
    const int before = hp;
    hpMax = GameConfig::HpMax;
    hp = std::min(hp, hpMax);
    // hpFullTime was computed for the larger maximum, so it is set anew from the lives now
    // missing.
    SetSecondsToFull(SecondsToFull());
    Changed(before);
}

void PlayerHpData::CheckInfo()
{
    const int before = hp;
    // Noted before the update, so the step that ends a wait is still saved, while calls with
    // nothing running write nothing.
    const bool waiting = hp != hpMax || infiniteHpTime > 0;
    Recover();
    CountDown(infiniteHpTime, NoInfiniteTime, MissedInfiniteTime, TimeComponent::Ts());
    if(hpMax != GameConfig::HpMax && VipHpEndTimestamp < TimeComponent::Ts())
        CancelVipHp();
    if(hp != before)
        Changed(before);
    else if(waiting)
        SaveData();
}

void PlayerHpData::Changed(int hpBefore) const
{
    // Saved even if hp is the same, because the times may have moved.
    SaveData();
    if(hp == hpBefore)
        return;
    AnalysisHelper::ChangeUserProperties(1, "lives_end", hp);
    if(hp < hpMax)
        NotificationManager::AddNotification(NotificationManager::HP_Notification, "Life is full", "Let's play!", hpFullTime);
    else
        NotificationManager::RemoveNotification(NotificationManager::HP_Notification);
}
