#pragma once
#include "data/config/GameConfig.h"
#include "data/player/PlayerRecord.h"
#include "engine/base/Weak.h"
#include <cstdint>

struct LevelStartEventArg;
struct DungeonLevelCompleteEventArg;

// The player's lives. One is taken when a level starts and comes back when it is won; missing ones come back one after the other, also
// while the game is closed.
class PlayerHpData final : public ITime, public Trackable
{
public:
    int hpMax = GameConfig::HpMax; // more with the season pass
    int hp = GameConfig::HpMax;
    std::int64_t infiniteHpTime = 0;    // seconds left in which levels take none
    int timeRecover = 0;                // seconds until the next one comes back, 0 when none is missing
    std::int64_t hpFullTime = 0;        // the second at which none will be missing
    std::int64_t NoInfiniteTime = 0;    // the second at which infiniteHpTime ends
    std::int64_t VipHpEndTimestamp = 0; // the second at which the season pass ends

    // The home screen shows new lives only while this is true: what a reward brings is shown when it has flown there.
    bool UpdateHp = false;

    void SubscribeEvents();
    void SaveData() const;
    std::string DataToString() const { return Json::Write(*this); }
    void SyncToLocal(const std::string &serverString);

    bool IsInfiniteHP() const { return infiniteHpTime > 0; }
    void CostHp();
    void AddHp(int hpCnt = 1); // up to hpMax
    void RefillHpToFull() { AddHp(hpMax); }
    void AddInfiniteTime(int seconds); // and fills the lives up
    void SetVipHp(int max, std::int64_t end);
    void CancelVipHp();

    void CheckInfo() override;

    static void Members(auto &&member)
    {
        member("hpMax", &PlayerHpData::hpMax);
        member("hp", &PlayerHpData::hp);
        member("infiniteHpTime", &PlayerHpData::infiniteHpTime);
        member("timeRecover", &PlayerHpData::timeRecover);
        member("hpFullTime", &PlayerHpData::hpFullTime);
        member("NoInfiniteTime", &PlayerHpData::NoInfiniteTime);
        member("VipHpEndTimestamp", &PlayerHpData::VipHpEndTimestamp);
    }

private:
    void OnLevelStart(const LevelStartEventArg &level);
    void OnLevelComplete() { AddHp(); }
    void OnDungeonLevelComplete(const DungeonLevelCompleteEventArg &level);

    std::int64_t Rest() const; // seconds until none is missing, by what is known of the lives
    void SetRest(std::int64_t rest);
    void Recover();
    void Changed(int hpBefore) const;
};
