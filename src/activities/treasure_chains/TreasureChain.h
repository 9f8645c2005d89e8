#pragma once
#include "activities/core/Activity.h"
#include "activities/core/PastPeriods.h"
#include "activities/core/Roles.h"
#include "frame/ResBundleEnum.h"
#include <map>

// One link of a chain.
struct TreasureNode
{
    enum class Unlock
    {
        Free = 1,
        Purchase = 2,
        Videos = 3
    };

    int number = 0; // from 1
    Unlock unlock = Unlock::Free;
    int rewardSetId = 0;
    int data = 0; // the product to buy, or the number of videos
};

// A dated stretch with one look and one chain.
struct TreasurePeriodInfo
{
    int PeriodId = 0;
    std::int64_t StartTime = 0, EndTime = 0;
    int ThemeType = 1;

    static void Members(auto &&member)
    {
        member("PeriodId", &TreasurePeriodInfo::PeriodId);
        member("StartTime", &TreasurePeriodInfo::StartTime);
        member("EndTime", &TreasurePeriodInfo::EndTime);
        member("ThemeType", &TreasurePeriodInfo::ThemeType);
    }
};

// An endless chain of rewards that are taken strictly in order, some free and some at a price. Each period starts a new chain, from one of
// nine tables chosen by what the player has spent.
class TreasureChain : public Activity, public Seller, private PeriodRecord
{
public:
    static constexpr int roundSize = 10, tables = 9;

    std::int64_t LastStartTime = 0;
    int CurrentPeriodIndex = 0;
    int UnlockCount = 0;                             // nodes taken
    std::map<int, TreasurePeriodInfo> PeriodInfoDic; // all dated periods
    int AutoPopUpCount = 0;
    int CurrentRewardType = 0; // the chain's table, from 1; 0 before the first chain

    std::vector<ResBundleEnum> NeedAssetList() const override { return {ResBundleEnum::GuiActivityEndlessTreasureCommon}; }
    bool ActivityCanShow() const override { return Activity::ActivityCanShow() && GetRewardId(UnlockCount + 1); }
    bool OnPurchased(const InPurchaseConfig &good) override; // false unless it is the next node's product

    void CheckInitActivity(); // starts a new chain if a new period has begun
    int GetCurrentPeriodThemeType() const;
    std::vector<TreasureNode> GetCurrentRoundRewardList() const; // the next ten; empty without a table
    virtual int VideosWatched() const { return 0; }              // towards the next node
    // Takes the next node and returns true if it is free or paid off. Otherwise starts its purchase or video.
    bool GetRewardNow();
    virtual void RefreshRewardAdCount() const = 0;

    void ClampValues();
    static void Members(auto &&member)
    {
        Activity::Members(member);
        member("LastStartTime", &TreasureChain::LastStartTime);
        member("CurrentPeriodIndex", &TreasureChain::CurrentPeriodIndex);
        member("UnlockCount", &TreasureChain::UnlockCount);
        member("PeriodInfoDic", &TreasureChain::PeriodInfoDic);
        member("AutoPopUpCount", &TreasureChain::AutoPopUpCount);
        member("CurrentRewardType", &TreasureChain::CurrentRewardType);
    }

protected:
    explicit TreasureChain(const char *grantReason) : grantReason(grantReason) {}
    void SubscribeEvents();

    virtual const PlayerSetting<std::string> &SaveKey() const = 0;
    virtual std::vector<TreasurePeriodInfo> InitPeriodInfo() const = 0;
    virtual int GetRewardType() = 0;                                       // chooses the table of a new chain
    virtual std::optional<TreasureNode> GetRewardId(int number) const = 0; // from the chain's table
    virtual void OnChainMoved(bool isNew) = 0;                             // it started, or a node was taken; saved afterwards
    virtual void ShopItem() = 0;                                           // the next node was bought
    virtual void WatchVideo() {}
    void UpdateUnlockCount(); // grants the next node

    static TreasurePeriodInfo MakePeriod(int id, const std::vector<int> &timeRange, int themeType);
    static bool IsInLayer(const std::vector<int> &inPurchaseRange, const std::vector<int> &installationTime);

    // The row of node `number` in the chain's table, which repeats endlessly.
    template <class Table> auto RowOf(const Table *const (&all)[tables], int number) const
    {
        const auto *rows = CurrentRewardType >= 1 ? &all[CurrentRewardType - 1]->OrEmpty() : nullptr;
        return rows && rows->Size() > 0 ? rows->Find((number - 1) % int(rows->Size()) + 1) : nullptr;
    }

private:
    void StartPeriod() override { InitActivity(); }
    void InitActivity();
    void OnOpenActivity(const struct OpenActivityEventArg &opened);

    const char *grantReason;
};
