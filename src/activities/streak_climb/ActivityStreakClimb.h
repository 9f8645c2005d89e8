#pragma once
#include "activities/core/Roles.h"
#include "activities/streak_climb/ActivityStreak.h"
#include "data/tables/Activity_StreakClimbInfo.h"
#include "frame/ResBundleEnum.h"

namespace PlayerSettingEnum
{
inline constexpr Text ActivityStreakClimb = Record("ActivityStreakClimb");
}

struct Activity_StreakClimbMInfo;

// The streak tower. Its season decides the look and which floors carry a chest; chest floors are the checkpoints.
class ActivityStreakClimb final : public ActivityStreak, public StreakTowerRole
{
public:
    ActivityType GetActivityType() const override { return ActivityType::ActivityStreakClimb; }
    void SaveToLocal() const override { SaveJson(SaveKey(), *this); }
    std::vector<ResBundleEnum> NeedAssetList() const override { return {ResBundleEnum::GuiActivityStreakClimb}; }
    ActivityFace Face() const override { return {.endTime = ActivityEndTime, .count = IconShowingProgress, .theme = GetSkinType()}; }
    ButtonProgress TakeButtonProgress() override;
    bool SelectOpenUI() override;

    void UpdateActivityInfo() override;
    int GetCheckPointLevel() const override;
    bool CheckNeedReturnToMenu() const override;
    void PopWindow() override; // the tower, or its preview while it is locked
    bool IsUIPoping() const override;

    int GetSkinType() const;
    std::string GetSubTitleText() const; // these two are text keys
    std::string GetDescText() const;
    const Activity_StreakClimbInfo *GetStreakClimbInfoByLevel(int level) const; // null for a floor without a chest
    std::vector<Activity_StreakClimbInfo> GetActivityInfoWithRewardNeedRecieve() const;
    bool OpenChestReward(const Activity_StreakClimbInfo &chest); // false if it has been taken already

    bool NeedReturnToMainMenu() const override { return CheckNeedReturnToMenu(); }
    std::optional<StreakClimbFloor> GetReachedFloor() const override;
    bool LosesClimbOnLeaving() const override { return ActivityCanShow() && HasGuide && ActivityStartTime > 0 && CurrentProgress >= 2; }
    bool FallsFromTower() const override { return ActivityCanOpen() && HasGuide && CurrentProgress != GetCheckPointLevel(); }
    int GetClimbLevel() const override { return GetCurrentProgress(); }
    void FailPopWindow() override;
    void StopTowerPoping() override { SetUIPoping(false); }

private:
    const PlayerSetting<std::string> &SaveKey() const override { return PlayerSettingEnum::ActivityStreakClimb; }
    void ReadRecord() override { ReadJson(SaveKey(), *this); }
    void PayOwed() override;
    const Activity_StreakClimbMInfo *Season() const; // null if there is none

    std::map<int, Activity_StreakClimbInfo> levelActivityInfoDic; // by floor
};
