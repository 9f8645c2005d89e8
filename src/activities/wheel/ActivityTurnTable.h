#pragma once
#include "activities/core/Activity.h"
#include "engine/base/Random.h"

namespace PlayerSettingEnum
{
inline constexpr Text ActivityTurnTable = Record("ActivityTurnTable");
}

struct Activity_TurnTableInfo;

// The wheel's saved record.
struct ActivityTurnTableData
{
    int HistoryTotalTryCnt = 0; // spins ever made
    bool NeedInit = false;      // the record is new; the check after the login initialises it

    static void Members(auto &&member)
    {
        member("HistoryTotalTryCnt", &ActivityTurnTableData::HistoryTotalTryCnt);
        member("NeedInit", &ActivityTurnTableData::NeedInit);
    }
};

// The lucky wheel. The player's first spin is free; every other costs a rewarded video, up to a daily limit.
class ActivityTurnTable final : public Activity
{
public:
    ActivityTurnTableData data;

    ActivityType GetActivityType() const override { return ActivityType::ActivityTurnTable; }
    void Load() override;
    void PostLoginCheck() override { CheckInfo(); }
    void SaveToLocal() const override { SaveJson(PlayerSettingEnum::ActivityTurnTable, data); }
    bool ActivityCanShow() const override;
    ActivityFace Face() const override; // counts the spins left today

    std::vector<const Activity_TurnTableInfo *> TurnTableGroup() const; // the eight slots with a prize; empty if there are more or fewer
    int TryCnt() const;                                                 // spins made today
    int DrawLimitCnt() const;
    bool Complete() const { return TryCnt() >= DrawLimitCnt(); }
    bool IsFree() const { return data.HistoryTotalTryCnt == 0 && TryCnt() == 0; }

    void CostRemainingCnt();                              // counts one spin
    const Activity_TurnTableInfo *GetNewTurnTableAward(); // draws a slot and grants its prize; null when there is no wheel
    const Activity_TurnTableInfo *Spin();                 // both in one step; null, and nothing changes, when no spin is left

private:
    void CheckInfo();
    Random random;
};
