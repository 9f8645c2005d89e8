#pragma once
#include "activities/core/Activity.h"
#include "engine/base/Random.h"

struct Activity_TurnTableInfo;

// The lucky wheel: the first spin ever is free, the others are for videos, so many a day.
class ActivityTurnTable final : public Activity
{
public:
    int HistoryTotalTryCnt = 0; // spins

    ActivityType GetActivityType() const override { return ActivityType::ActivityTurnTable; }
    void Load() override;
    void SaveToLocal() const override { SaveJson(PlayerSettingEnum::ActivityTurnTable, *this); }
    bool ActivityCanShow() const override;
    ActivityFace Face() const override; // the spins that are left

    std::vector<const Activity_TurnTableInfo *> TurnTableGroup() const; // eight fields, or none
    int TryCnt() const;                                                 // today
    int DrawLimitCnt() const;
    bool Complete() const { return TryCnt() >= DrawLimitCnt(); }
    bool IsFree() const { return HistoryTotalTryCnt == 0 && TryCnt() == 0; }
    const Activity_TurnTableInfo *Spin(); // the field that wins: its prize is the player's already. Null: there is no wheel

    static void Members(auto &&member) { member("HistoryTotalTryCnt", &ActivityTurnTable::HistoryTotalTryCnt); }

private:
    Random random;
};
