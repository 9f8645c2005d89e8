#pragma once
#include "data/config/GameConfig.h"
#include "data/player/PlayerRecord.h"
#include "engine/base/Weak.h"
#include <cstdint>

struct LevelStartEventArg;
struct DungeonLevelCompleteEventArg;

// The player's lives. Starting a level costs one and winning refunds it. Missing lives recover one at a time, also while the game is
// closed.
class PlayerHpData final : public ITime, public Trackable
{
public:
    int hpMax = GameConfig::HpMax; // more with the season pass
    int hp = GameConfig::HpMax;
    std::int64_t infiniteHpTime = 0;     // seconds of unlimited lives left
    int timeRecover = 0;                 // seconds until the next life; 0 when full
    std::int64_t hpFullTime = 0;         // timestamp at which lives are full
    std::int64_t NoInfiniteTime = 0;     // timestamp at which unlimited lives end
    std::int64_t MissedInfiniteTime = 0; // see CountDown
    std::int64_t VipHpEndTimestamp = 0;  // timestamp at which the season pass ends

    // The home screen refreshes its lives only while this is true. It is cleared until a reward's flight has arrived.
    bool UpdateHp = false;

    void Init(); // for a new player
    void SubscribeEvents();
    void SaveData() const;
    std::string DataToString() const { return Json::Write(*this); }
    void SyncToLocal(const std::string &serverString);

    bool IsInfiniteHP() const { return infiniteHpTime > 0; }
    void CostHp();
    void AddHp(int hpCnt = 1); // up to hpMax
    void RefillHpToFull() { AddHp(hpMax); }
    void AddInfiniteTime(int seconds); // also refills the lives
    void SetNoInfiniteTime();          // reserved: ends the unlimited lives now
    void SetVipHp(int max, std::int64_t end);
    void CancelVipHp();

    void CheckInfo() override;

    void ClampValues();
    static void Members(auto &&member)
    {
        member("hpMax", &PlayerHpData::hpMax);
        member("hp", &PlayerHpData::hp);
        member("infiniteHpTime", &PlayerHpData::infiniteHpTime);
        member("timeRecover", &PlayerHpData::timeRecover);
        member("hpFullTime", &PlayerHpData::hpFullTime);
        member("NoInfiniteTime", &PlayerHpData::NoInfiniteTime);
        member("MissedInfiniteTime", &PlayerHpData::MissedInfiniteTime);
        member("VipHpEndTimestamp", &PlayerHpData::VipHpEndTimestamp);
    }

private:
    void OnLevelStart(const LevelStartEventArg &level);
    void OnLevelComplete() { AddHp(); }
    void OnDungeonLevelComplete(const DungeonLevelCompleteEventArg &level);

    std::int64_t SecondsToFull() const; // seconds until lives are full, according to hp and timeRecover
    void SetSecondsToFull(std::int64_t seconds);
    void Recover();
    void Changed(int hpBefore) const;
};
