#pragma once
#include "activities/treasure_chains/TreasureChain.h"
#include "data/tables/Activity_NewTreasureInfo.h"

namespace PlayerSettingEnum
{
inline constexpr Text ActivityNewTreasure = Record("ActivityNewTreasure");
}

struct NewTreasureInPurchaseSuccessEventArg
{
};

// The chain with three chests, which open when enough nodes have been taken. A chest is granted together with the node that reaches it.
class ActivityNewTreasure final : public TreasureChain
{
public:
    static constexpr int boxes = 3;

    int CurrentPeriodBoxRewardCount = 0;                               // chests granted
    std::map<int, Activity_NewTreasureInfo> CurrentNewTreasureInfoDic; // the next ten rows; saved, never read back
    std::vector<int> CurrentBoxThresholdList, CurrentBoxRewardIdList;  // three each

    int unshownBoxes = 0; // the last chests granted, which the screen has yet to open; not saved

    ActivityNewTreasure() : TreasureChain("新宝藏") {}
    ActivityType GetActivityType() const override { return ActivityType::NewTreasure; }
    void Load() override { Init(); }
    void PostLoginCheck() override { CheckInitActivity(); }
    void SaveToLocal() const override { SaveJson(SaveKey(), *this); }
    bool ActivityCanShow() const override { return TreasureChain::ActivityCanShow() && HasBoxes(); }
    ActivityFace Face() const override { return {.endTime = Activity::Face().endTime, .theme = GetCurrentPeriodThemeType() - 1}; }
    std::optional<InPurchaseType> GetPurchaseType() const override;
    void RefreshRewardAdCount() const override;

    int GetProgressValue(int count) const; // of 300; the chests stand at the thirds

    void ClampValues();
    static void Members(auto &&member)
    {
        TreasureChain::Members(member);
        member("CurrentPeriodBoxRewardCount", &ActivityNewTreasure::CurrentPeriodBoxRewardCount);
        member("CurrentNewTreasureInfoDic", &ActivityNewTreasure::CurrentNewTreasureInfoDic);
        member("CurrentBoxThresholdList", &ActivityNewTreasure::CurrentBoxThresholdList);
        member("CurrentBoxRewardIdList", &ActivityNewTreasure::CurrentBoxRewardIdList);
    }

private:
    void Init();
    bool HasBoxes() const { return CurrentBoxThresholdList.size() >= boxes && CurrentBoxRewardIdList.size() >= boxes; }
    const PlayerSetting<std::string> &SaveKey() const override { return PlayerSettingEnum::ActivityNewTreasure; }
    void ReadRecord() override { ReadJson(SaveKey(), *this); }
    std::vector<TreasurePeriodInfo> InitPeriodInfo() const override;
    int GetRewardType() override;
    const Activity_NewTreasureInfo *Row(int number) const;
    std::optional<TreasureNode> GetRewardId(int number) const override;
    void OnChainMoved(bool isNew) override;
    void UpdateCurrentBoxRewardCount();
    void ShopItem() override;
};
