#pragma once
#include "data/config/GameConfig.h"
#include "data/player/PlayerRecord.h"
#include "engine/base/Weak.h"
#include "frame/GameTypes.h"
#include <cstdint>

// The player's wallet: coins, props, boosters, and boosters that cost nothing for a while. Every change is saved with the frame it happens
// in.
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

    // Seconds left of: magnets for nothing, slots for nothing, twice the progress. Each ends at the second below it.
    std::int64_t AutoClearTime = 0, ClockTime = 0, DoubleBuffTime = 0;
    std::int64_t NoAutoClearTime = 0, NoClockTime = 0, NoDoubleBuffTime = 0;

    void SubscribeEvents();
    void SaveToLocal() const;

    // Amounts are never negative, and no count leaves its range. Spending more than there is changes nothing and gives false.
    void AddGold(int addCnt);
    bool CostGold(int costCnt);
    int GetProp(PropType prop) const;
    void AddProp(PropType prop, int addCnt);
    bool CostProp(PropType prop, int costCnt);
    void AddClockCnt(int addCnt);
    int GetPropCnt() const; // all that help in a level, but for frozen time

    void AddAutoClearTime(int seconds);
    void AddClockTime(int seconds);
    void AddDoubleBuffTime(int seconds);

    void SetNoAd(bool b);
    void SetDailyNoAd(bool b);

    void CheckInfo() override;
    void TimeCountDown() override;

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
    }

private:
    void AddTime(std::int64_t &left, std::int64_t &end, int seconds);
    void TraceSpending() const;
};
