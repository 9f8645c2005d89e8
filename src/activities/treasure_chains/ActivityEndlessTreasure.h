#pragma once
#include "activities/treasure_chains/TreasureChain.h"
#include "data/tables/Activity_EndlessTreasureInfo.h"

namespace PlayerSettingEnum
{
inline constexpr Text ActivityEndlessTreasure = Record("ActivityEndlessTreasure");
}

struct EndlessTreasureInPurchaseSuccessEventArg
{
};
struct EndlessTreasureWatchAdSuccessEventArg
{
};

// The chain that also has nodes for videos. It opens by itself once a period, and the server keeps a copy of its progress.
class ActivityEndlessTreasure final : public TreasureChain
{
public:
    std::map<int, Activity_EndlessTreasureInfo> CurrentEndlessTreasureInfoDic; // the next ten rows; saved, never read back
    int CurrentWatchCnt = 0;                                                   // videos watched towards the next node

    ActivityEndlessTreasure() : TreasureChain("无尽的宝藏") {}
    ActivityType GetActivityType() const override { return ActivityType::EndlessTreasure; }
    void Load() override;
    void PostLoginCheck() override { Init(); }
    void Init() { CheckInitActivity(); }
    void SaveToLocal() const override { SaveJson(SaveKey(), *this); }
    ActivityFace Face() const override;
    bool SelectOpenUI() override;
    std::optional<InPurchaseType> GetPurchaseType() const override;
    std::optional<UISortingOrder> GetOfferScreen() const override; // the layout of the period's theme
    int VideosWatched() const override { return CurrentWatchCnt; }
    void RefreshRewardAdCount() const override;

    bool AutoPopUp(); // true once for each chain
    static int GetFestivalType();
    std::string DataToString() const;
    void SyncToLocal(const std::string &text);

    void ClampValues();
    static void Members(auto &&member)
    {
        TreasureChain::Members(member);
        member("CurrentEndlessTreasureInfoDic", &ActivityEndlessTreasure::CurrentEndlessTreasureInfoDic);
        member("CurrentWatchCnt", &ActivityEndlessTreasure::CurrentWatchCnt);
    }

private:
    const PlayerSetting<std::string> &SaveKey() const override { return PlayerSettingEnum::ActivityEndlessTreasure; }
    void ReadRecord() override { ReadJson(SaveKey(), *this); }
    std::vector<TreasurePeriodInfo> InitPeriodInfo() const override;
    int GetRewardType() override;
    const Activity_EndlessTreasureInfo *Row(int number) const;
    std::optional<TreasureNode> GetRewardId(int number) const override;
    void OnChainMoved(bool isNew) override;
    void ShopItem() override;
    void WatchVideo() override;
    void OnWatchVideoCallback();
};
