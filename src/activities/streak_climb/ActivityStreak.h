#pragma once
#include "activities/core/Activity.h"
#include "activities/core/PastPeriods.h"
#include "data/player/Countdown.h"
#include <map>

// A ladder of floors, counted from 1: a win lifts the player by one, and giving up drops them to a checkpoint. The run ends with the top
// floor's chest and starts again with the calendar's next period.
class ActivityStreak : public Activity, public ITime, private PeriodRecord
{
public:
    std::int64_t ActivityStartTime = 0, ActivityEndTime = 0;
    int HighestLevel = 1;
    int IconShowingProgress = 1;         // the floor on the home button
    bool LevelFailedAutoPop = false;     // floors were lost, and the window has not shown it yet
    bool HasGuide = false;               // the window has been shown in this run
    std::map<int, bool> RewardStatusDic; // by chest floor; true once taken

    void Load() override;
    bool ActivityCanShow() const override { return Activity::ActivityCanShow() && HasNotGetHighestReward(); }
    void CheckInfo() override; // starts a new run when the last one is over and a period is open
    void InitActivity();

    virtual void UpdateActivityInfo() = 0; // loads the floors of the run's season
    virtual int GetCheckPointLevel() const = 0;
    virtual bool CheckNeedReturnToMenu() const = 0;
    virtual void PopWindow() = 0;
    virtual bool IsUIPoping() const = 0;
    void SetUIPoping(bool value) { isUIPoping = value; }
    bool CanPopWindow() const { return ActivityCanOpen() && (CheckNeedReturnToMenu() || !HasGuide); }

    int GetCurrentProgress() const { return ActivityCanOpen() ? CurrentProgress : -1; }
    int GetMaxLevel() const { return RewardStatusDic.empty() ? 0 : RewardStatusDic.rbegin()->first; }
    bool HasNotGetHighestReward() const { return !RewardStatusDic.empty() && !RewardStatusDic.rbegin()->second; }
    std::vector<int> GetListOfRewardClaimedLevel() const { return ChestFloors(true); }
    std::vector<int> GetListOfRewardNotClaimedLevel() const { return ChestFloors(false); }

    void AddStreakCnt(int addCnt);
    void ResetStreakCnt();
    void SetRewardStatus(int level, bool status); // ignores a floor without a chest
    void SetHasGuide(bool value);
    void SetIconShowingProgress(int iconProgress);

    void ClampValues();
    static void Members(auto &&member)
    {
        Activity::Members(member);
        member("ActivityStartTime", &ActivityStreak::ActivityStartTime);
        member("ActivityEndTime", &ActivityStreak::ActivityEndTime);
        member("IconShowingProgress", &ActivityStreak::IconShowingProgress);
        member("LevelFailedAutoPop", &ActivityStreak::LevelFailedAutoPop);
        member("HasGuide", &ActivityStreak::HasGuide);
        member("RewardStatusDic", &ActivityStreak::RewardStatusDic);
    }

protected:
    virtual const PlayerSetting<std::string> &SaveKey() const = 0;
    void PayOwed() override = 0; // the run has ended before the window could hand out the chests that it reached
    void ReadRecord() override = 0;
    void ClampFloors(int top);

    int infoID = 0, activityID = 0; // the season's row, and the set of floors that it uses
    bool isUIPoping = false;

private:
    void StartPeriod() override;
    void EnterPeriod();
    void OnLevelComplete();
    void OnLevelGiveUpEventArg();
    std::vector<int> ChestFloors(bool taken) const;
};
