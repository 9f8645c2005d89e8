#pragma once
#include "data/config/GameConfig.h"
#include "data/player/PlayerRecord.h"
#include "engine/base/Weak.h"
#include "frame/GameTypes.h"
#include <cstdint>
#include <functional>
#include <string>

// The player's wallet: coins, props, boosters and timed buffs. Every change is saved at the end of its frame.
class PlayerGameData final : public ITime, public Trackable
{
public:
    int GoldCnt = GameConfig::GoldCnt;
    int GoldCostTimes = 0; // how often coins were spent
    bool NoAd = false, DailyNoAd = false;

    int TipCnt = GameConfig::TipPropCnt, RevertCnt = GameConfig::RevertPropCnt, RefreshCnt = GameConfig::RefreshPropCnt;
    int StopTimeCnt = GameConfig::StopTimePropCnt, AddOneTileCnt = GameConfig::AddOneTilePropCnt;
    int AutoClearCnt = 3, PreAddOneTileCnt = GameConfig::PreAddOneTilePropCnt; // boosters: magnet, one more slot
    int ClockCnt = 3;                                                          // nothing spends them

    // Timed buffs (free magnet, free extra slot, double progress): seconds left, their end timestamps, and what CountDown notes of them.
    std::int64_t AutoClearTime = 0, ClockTime = 0, DoubleBuffTime = 0;
    std::int64_t NoAutoClearTime = 0, NoClockTime = 0, NoDoubleBuffTime = 0;
    std::int64_t MissedAutoClearTime = 0, MissedClockTime = 0, MissedDoubleBuffTime = 0;

    void SubscribeEvents();
    void SaveToLocal() const;

    // Pays for something and reports it to analytics. Returns false, and changes nothing, if the player has too few coins.
    // `deliver` hands over what was bought before the report, which also says what the player owns.
    bool Spend(int coins, const std::string &reason, const std::function<void()> &deliver = {});

    // Negative amounts are ignored and counts never overflow. Spending more than the balance changes nothing and returns false.
    void AddGold(int addCnt);   // reports nothing; DataManager::AddProp does
    bool CostGold(int costCnt); // reports nothing; Spend does
    int GetProp(PropType prop) const;
    void AddProp(PropType prop, int addCnt);
    bool CostProp(PropType prop, int costCnt);
    void AddClockCnt(int addCnt);
    int GetPropCnt() const; // all props and boosters except freeze and clock

    void AddAutoClearTime(int seconds);
    void AddClockTime(int seconds);
    void AddDoubleBuffTime(int seconds);

    // Reserved: end a buff early.
    void SetNoAutoClearTime();
    void SetNoClockTime();
    void SetNoDoubleBuffTime();

    void SetNoAd(bool b);
    void SetDailyNoAd(bool b);

    void CheckInfo() override;
    void TimeCountDown() override;

    void ClampValues();
    static void Members(auto &&member)
    {
        member("GoldCnt", &PlayerGameData::GoldCnt);
        member("GoldCostTimes", &PlayerGameData::GoldCostTimes);
        member("NoAd", &PlayerGameData::NoAd);
        member("DailyNoAd", &PlayerGameData::DailyNoAd);
        member("AutoClearCnt", &PlayerGameData::AutoClearCnt);
        member("AutoClearTime", &PlayerGameData::AutoClearTime);
        member("ClockCnt", &PlayerGameData::ClockCnt);
        member("ClockTime", &PlayerGameData::ClockTime);
        member("PreAddOneTileCnt", &PlayerGameData::PreAddOneTileCnt);
        member("DoubleBuffTime", &PlayerGameData::DoubleBuffTime);
        member("RevertCnt", &PlayerGameData::RevertCnt);
        member("RefreshCnt", &PlayerGameData::RefreshCnt);
        member("TipCnt", &PlayerGameData::TipCnt);
        member("StopTimeCnt", &PlayerGameData::StopTimeCnt);
        member("AddOneTileCnt", &PlayerGameData::AddOneTileCnt);
        member("NoAutoClearTime", &PlayerGameData::NoAutoClearTime);
        member("NoClockTime", &PlayerGameData::NoClockTime);
        member("NoDoubleBuffTime", &PlayerGameData::NoDoubleBuffTime);
        member("MissedAutoClearTime", &PlayerGameData::MissedAutoClearTime);
        member("MissedClockTime", &PlayerGameData::MissedClockTime);
        member("MissedDoubleBuffTime", &PlayerGameData::MissedDoubleBuffTime);
    }

private:
    void AddTime(std::int64_t &left, std::int64_t &end, std::int64_t &missed, int seconds);
    void EndTime(std::int64_t &left, std::int64_t &missed);
    void TraceSpending() const;
};
