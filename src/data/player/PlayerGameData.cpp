/*
 * Changes the player's balances and stores them after a change. Coins and props are taken only
 * after a check against the balance, and Spend puts payment, delivery and the analytics report in
 * that order. Props share one table that ties a PropType to its counter. Each timed buff is a trio
 * of seconds left, end time and CountDown's note, which must be passed on together. TimeCountDown
 * brings the buffs up to date before it tells the listeners.
 */
#include "data/player/PlayerGameData.h"
#include "data/player/Countdown.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/TimeComponent.h"
#include "platform/analytics/AnalysisHelper.h"
#include "platform/device/PlatformUtilityManager.h"
#include <array>

namespace
{
// A prop's count, and what analytics call it.
struct Prop
{
    PropType type;
    // A pointer to the member lets GetProp, AddProp and CostProp work on whichever counter the row
    // names.
    int PlayerGameData::*count;
    // Both are null for a prop that is not reported; AddProp and CostProp test property before
    // they use either.
    const char *property, *key;
};

constexpr Prop props[] = {
    {PropType::Tip, &PlayerGameData::TipCnt, "hint", "prop0"},
    {PropType::Revert, &PlayerGameData::RevertCnt, "withdraw", "prop1"},
    {PropType::Refresh, &PlayerGameData::RefreshCnt, "mess", "prop2"},
    {PropType::PreMagnet, &PlayerGameData::AutoClearCnt, "magnet", "prop3"},
    {PropType::AddOneTile, &PlayerGameData::AddOneTileCnt, "onemore1", "prop4"},
    {PropType::PreAddOneTile, &PlayerGameData::PreAddOneTileCnt, "onemore", "prop5"},
    {PropType::StopTime, &PlayerGameData::StopTimeCnt, nullptr, nullptr},
};

// The search result is dereferenced directly, so a type must have a row in props before it is
// passed to any prop method.
const Prop &Of(PropType type)
{
    return *std::find_if(std::begin(props), std::end(props), [=](const Prop &prop) { return prop.type == type; });
}
}

void PlayerGameData::SubscribeEvents() { GameEntry::Event().Subscribe<ReFocusEventArg>(*this, &PlayerGameData::CheckInfo); }
void PlayerGameData::SaveToLocal() const { SaveJson(PlayerSettingEnum::PlayerGameData, *this); }

void PlayerGameData::ClampValues()
{
    ClampCount(GoldCnt, GoldCostTimes, TipCnt, RevertCnt, RefreshCnt, StopTimeCnt, AddOneTileCnt, AutoClearCnt, PreAddOneTileCnt, ClockCnt);
    ClampTime(AutoClearTime, ClockTime, DoubleBuffTime, NoAutoClearTime, NoClockTime, NoDoubleBuffTime, MissedAutoClearTime,
              MissedClockTime, MissedDoubleBuffTime);
}

// ---- coins ----

void PlayerGameData::AddGold(int addCnt)
{
    GoldCnt = AddUp(GoldCnt, addCnt);
    SaveToLocal();
    AnalysisHelper::ChangeUserProperties(1, "coin", GoldCnt);
}

bool PlayerGameData::CostGold(int costCnt)
{
    // Without the test for a negative cost, the subtraction below would add coins.
    if(costCnt < 0 || GoldCnt < costCnt)
        return false;
    GoldCnt -= costCnt;
    // Counts successful payments, not coins, and feeds the milestones in TraceSpending. A cost of
    // 0 counts as well.
    ++GoldCostTimes;
    SaveToLocal();
    AnalysisHelper::ChangeUserProperties(1, "coin", GoldCnt);
    TraceSpending();
    return true;
}

bool PlayerGameData::Spend(int coins, const std::string &reason, const std::function<void()> &deliver)
{
    if(!CostGold(coins))
        return false;
    // Runs only once the coins are gone. GoldCnt is read for the report afterwards, so coins
    // handed over here are included in amount_after.
    if(deliver)
        deliver();
    AnalysisHelper::TraceEventWithData("coin_consume", {{"change_reason", reason}, {"change_amount", coins}, {"amount_after", GoldCnt}});
    return true;
}

void PlayerGameData::TraceSpending() const
{
    // Each milestone has its own stored flag, so it is reported once per saved game. If
    // GoldCostTimes is 6 and neither of the first two flags is set, both of their events are sent
    // in this call.
    static constexpr struct
    {
        int times;
        const PlayerSetting<bool> &told;
        const char *event;
    } milestones[] = {
        {3, PlayerSettingEnum::isconsume_75per, "consume_75per"},
        {6, PlayerSettingEnum::isconsume_50per, "consume_50per"},
        {10, PlayerSettingEnum::isconsume_25per, "consume_25per"},
    };
    auto &settings = GameEntry::PlayerSettingComponent();
    for(const auto &[times, told, event] : milestones)
        if(GoldCostTimes >= times && !settings.ReadSetting(told))
        {
            // The flag is stored before the events go out, so later payments skip this milestone.
            settings.SaveSetting(told, true);
            AnalysisHelper::TraceEvent(event, AnalysisPlatform::AF, DevicePlatform::Android);
            AnalysisHelper::TraceEvent(event, AnalysisPlatform::FB, DevicePlatform::Android);
        }
}

// ---- props ----

int PlayerGameData::GetProp(PropType prop) const { return this->*Of(prop).count; }

void PlayerGameData::AddProp(PropType type, int addCnt)
{
    const Prop &prop = Of(type);
    this->*prop.count = AddUp(this->*prop.count, addCnt);
    SaveToLocal();
    // The count is already saved at this point; only the reporting is skipped.
    if(!prop.property)
        return;
    AnalysisHelper::ChangeUserProperties(1, prop.property, this->*prop.count);
    AnalysisHelper::TraceEventWithData("prop_get", {{"prop", prop.key}, {"change_amount", addCnt}});
}

bool PlayerGameData::CostProp(PropType type, int costCnt)
{
    const Prop &prop = Of(type);
    if(costCnt < 0 || this->*prop.count < costCnt)
        return false;
    this->*prop.count -= costCnt;
    SaveToLocal();
    if(prop.property)
        AnalysisHelper::ChangeUserProperties(1, prop.property, this->*prop.count);
    return true;
}

void PlayerGameData::AddClockCnt(int addCnt)
{
    ClockCnt = AddUp(ClockCnt, addCnt);
    SaveToLocal();
}

int PlayerGameData::GetPropCnt() const { return AutoClearCnt + PreAddOneTileCnt + RevertCnt + RefreshCnt + TipCnt + AddOneTileCnt; }

// ---- time ----

void PlayerGameData::AddTime(std::int64_t &left, std::int64_t &end, std::int64_t &missed, int seconds)
{
    // One timestamp serves both steps, so the seconds left and the end time agree. The count-down
    // has to come first, because the new seconds are added to what is left now: with 40 left,
    // adding 60 gives 100 and an end at now + 100. A negative amount adds nothing.
    const std::int64_t now = TimeComponent::Ts();
    CountDown(left, end, missed, now);
    left += std::max(seconds, 0);
    end = now + left;
    SaveToLocal();
}

void PlayerGameData::AddAutoClearTime(int seconds) { AddTime(AutoClearTime, NoAutoClearTime, MissedAutoClearTime, seconds); }
void PlayerGameData::AddClockTime(int seconds) { AddTime(ClockTime, NoClockTime, MissedClockTime, seconds); }
void PlayerGameData::AddDoubleBuffTime(int seconds) { AddTime(DoubleBuffTime, NoDoubleBuffTime, MissedDoubleBuffTime, seconds); }

// The end timestamp keeps its old value; AddTime computes a new one when the buff is next granted.
void PlayerGameData::EndTime(std::int64_t &left, std::int64_t &missed)
{
    left = missed = 0;
    SaveToLocal();
}

void PlayerGameData::SetNoAutoClearTime() { EndTime(AutoClearTime, MissedAutoClearTime); }
void PlayerGameData::SetNoClockTime() { EndTime(ClockTime, MissedClockTime); }
void PlayerGameData::SetNoDoubleBuffTime() { EndTime(DoubleBuffTime, MissedDoubleBuffTime); }

void PlayerGameData::CheckInfo()
{
    // The values are compared after the count-down, so a call that changes none of the three
    // remaining times writes nothing.
    const std::array before = {AutoClearTime, ClockTime, DoubleBuffTime};
    const std::int64_t now = TimeComponent::Ts();
    CountDown(AutoClearTime, NoAutoClearTime, MissedAutoClearTime, now);
    CountDown(ClockTime, NoClockTime, MissedClockTime, now);
    CountDown(DoubleBuffTime, NoDoubleBuffTime, MissedDoubleBuffTime, now);
    if(before != std::array{AutoClearTime, ClockTime, DoubleBuffTime})
        SaveToLocal();
}

void PlayerGameData::TimeCountDown()
{
    // The event comes second so that its listeners read the remaining times of this tick.
    CheckInfo();
    GameEntry::Event().Fire(UpdateGainCountdownEventArg{});
}

// ---- no ads ----

void PlayerGameData::SetNoAd(bool b)
{
    NoAd = b;
    SaveToLocal();
    // Hands the flag to the platform layer as well, in addition to the record saved above.
    PlatformUtilityManager::NativeSaveOperate("IsNoAd", b);
    GameEntry::Event().Fire(UIInfoUpdatedEventArg{});
}

void PlayerGameData::SetDailyNoAd(bool b)
{
    DailyNoAd = b;
    SaveToLocal();
    GameEntry::Event().Fire(DailyNoAdSuccessEventArg{});
}
