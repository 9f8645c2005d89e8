#pragma once
#include "activities/core/Activity.h"
#include "activities/core/PastPeriods.h"
#include "frame/ResBundleEnum.h"

namespace PlayerSettingEnum
{
inline constexpr Text ActivityDayOfWeek = Record("ActivityDayOfWeek");
}

struct LevelGiveUpEventArg;

// The weekday task: on the weekdays that DayOfWeekInfo names, winning a number of main levels before midnight UTC earns coins. The task's
// window pays them; if it has not opened by midnight, they are paid then.
class ActivityDayOfWeek final : public Activity, private PeriodRecord
{
public:
    std::int64_t LatestActiveEndTime = 0;
    bool LatestActiveIsFinish = false; // today has no task, or it is paid
    int RealProgress = 0;              // wins
    int UIProgress = 0;                // wins that the window has shown
    int ShowAddProgress = 0;           // the coins' worth of the wins that the home button has not shown yet
    int DayOfWeekType = 0;             // 0: no task, 1: wins in total, any other: wins in a row
    int TargetNum = 0;
    int RewardCoinNum = 0;
    int autoPopUpCount = 0;

    // ---- Activity ----

    ActivityType GetActivityType() const override { return ActivityType::DayOfWeek; }
    std::vector<ResBundleEnum> NeedAssetList() const override { return {ResBundleEnum::GuiActivityDayOfWeek}; }
    void Load() override;
    void SaveToLocal() const override { SaveJson(PlayerSettingEnum::ActivityDayOfWeek, *this); }
    bool ActivityCanShow() const override; // the first call of a day chooses that day's task
    void PostLoginCheck() override { PayOwed(); }
    ActivityFace Face() const override;
    ButtonProgress TakeButtonProgress() override;

    // ---- the task; each change saves ----

    bool NeedsWinsInARow() const { return DayOfWeekType != 1; }
    bool CheckFinish() const { return RealProgress >= TargetNum; }
    int CoinsPerWin() const { return TargetNum > 0 ? RewardCoinNum / TargetNum : 0; } // what jumps into the home button after a win
    void UpdatePlayerProgress(int wins);
    void ResetPlayerProgress(); // of wins in a row; a reached target stays
    void SyncUIPassValue();
    void ResetShowProgress();
    bool AutoPopUp();   // True once per task, and whenever its coins are waiting. Counts the pop-up.
    bool ClaimReward(); // Finishes the task and grants its coins in one step. False if it is not reached or already paid.

    // ---- the server's copy ----

    std::string DataToString() const;
    void SyncToLocal(const std::string &text);

    void ClampValues();
    static void Members(auto &&member)
    {
        member("LatestActiveEndTime", &ActivityDayOfWeek::LatestActiveEndTime);
        member("LatestActiveIsFinish", &ActivityDayOfWeek::LatestActiveIsFinish);
        member("RealProgress", &ActivityDayOfWeek::RealProgress);
        member("UIProgress", &ActivityDayOfWeek::UIProgress);
        member("ShowAddProgress", &ActivityDayOfWeek::ShowAddProgress);
        member("DayOfWeekType", &ActivityDayOfWeek::DayOfWeekType);
        member("TargetNum", &ActivityDayOfWeek::TargetNum);
        member("RewardCoinNum", &ActivityDayOfWeek::RewardCoinNum);
        member("autoPopUpCount", &ActivityDayOfWeek::autoPopUpCount);
    }

private:
    void CheckDay();
    void PayOwed() override;
    void ReadRecord() override { ReadJson(PlayerSettingEnum::ActivityDayOfWeek, *this); }
    void StartPeriod() override;
    void InitLastestActive();
    void SetFinish();
    void OnLevelComplete() { UpdatePlayerProgress(1); }
    void OnLevelGiveUp(const LevelGiveUpEventArg &event);
};
