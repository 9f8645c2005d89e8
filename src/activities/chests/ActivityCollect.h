#pragma once
#include "activities/core/Activity.h"
#include "activities/core/PastPeriods.h"
#include "data/player/RewardType.h"
#include "engine/base/OrderedMap.h"

namespace PlayerSettingEnum
{
inline constexpr Text ActivityCollect = Record("ActivityCollect");
}

struct Activity_CollectInfo;
struct LevelCompleteEventArg;

// The goal of the day: golden goods found in levels fill one chest after the other, until midnight.
class ActivityCollect final : public ActivityProgress, public ITime, private PeriodRecord
{
public:
    std::int64_t ActivityStartTime = 0, ActivityEndTime = 0;
    int TotalGold = 0, TotalReward = 0, CurTotalLevelCompleteCnt = 0; // today
    int OverwriteFlag = 0; // the table's value when the day began; a different one restarts the ladder

    void Load() override;
    ActivityType GetActivityType() const override { return ActivityType::ActivityCollect; }
    void SaveToLocal() const override { SaveJson(PlayerSettingEnum::ActivityCollect, *this); }
    bool ActivityCanShow() const override { return GetCurrentShowingInfo() && Activity::ActivityCanShow(); }
    void AddProgress(int count) override;
    int GetMaxCntByID(int id) const override;
    int GetRewardIDByID(int id) const override;
    int GetNextAvailID(int id) const override;

    const Activity_CollectInfo *GetCurrentShowingInfo() const;
    const Activity_CollectInfo *GetInfoByChestId(int chestId) const; // an id beyond the last one gives the chest being shown
    const OrderedMap<int, Activity_CollectInfo> &AllCollectInfoDic() const;
    static RewardType GetRewardType(const Activity_CollectInfo &chest); // coins if it holds several kinds

    void CheckInfo() override;
    void TimeCountDown() override;

    void ClampValues();
    static void Members(auto &&member)
    {
        Activity::Members(member);
        member("ActivityStartTime", &ActivityCollect::ActivityStartTime);
        member("ActivityEndTime", &ActivityCollect::ActivityEndTime);
        member("TotalGold", &ActivityCollect::TotalGold);
        member("TotalReward", &ActivityCollect::TotalReward);
        member("CurTotalLevelCompleteCnt", &ActivityCollect::CurTotalLevelCompleteCnt);
        member("OverwriteFlag", &ActivityCollect::OverwriteFlag);
    }

private:
    void ToNextLevel() override;
    void InitActivity();
    void OnDataReLoad();
    void PayOwed() override;
    void ReadRecord() override { ReadJson(PlayerSettingEnum::ActivityCollect, *this); }
    void StartPeriod() override;
    void Restart();
    bool IsOver() const;
    void OnLevelComplete(const LevelCompleteEventArg &level);
};
