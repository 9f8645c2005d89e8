#pragma once
#include "activities/offers/Offers.h"
#include "data/tables/BreakIceInfo.h"
#include "frame/ResBundleEnum.h"
#include <deque>

namespace PlayerSettingEnum
{
inline constexpr Text ActivityBreakIce = Record("ActivityBreakIce");
}

// A break-ice gift was bought; GiftIndex is the product.
struct BreakIceCloseGetRewardEventArg
{
    int GiftIndex = 0;
};

// A personal offer, chosen from BreakIceInfo by the age of the account, the days since the last purchase, the total paid and whether the
// player owns "no ads". It has no button of its own: while it runs, it takes the place of the no-ads offer.
class ActivityBreakIce final : public GiftOffer
{
public:
    std::int64_t ActivityEndTime = 0; // then a row is chosen again
    int lifedata = -1;                // the account's age in days, wrapped into the table's loop
    int activityId = 0;
    BreakIceInfo breakIceInfo; // A copy of the chosen row. Its RewardSetID lists products, not reward sets.
    std::deque<bool> buyInfos; // for each of those products: bought in this period

    // Three setbacks ask for a pop-up, each at most once a day.
    std::int64_t LastNoGoldTime = 0, LastFailTime = 0, LastPurchaseFailTime = 0;
    bool InGameNoGoldPop = false, FailPop = false, PurchaseFailPop = false;

    // ---- Activity ----

    ActivityType GetActivityType() const override { return ActivityType::ActivityBreakIce; }
    std::vector<ResBundleEnum> NeedAssetList() const override { return {ResBundleEnum::GuiActivityLimitGift}; }
    void Load() override;
    void SaveToLocal() const override { SaveJson(PlayerSettingEnum::ActivityBreakIce, *this); }
    ActivityFace Face() const override { return {.endTime = ActivityEndTime, .ready = IsBreakIceGift() > 0}; }
    void CheckInfo() override; // chooses a row if the period has ended
    void TimeCountDown() override;

    // ---- state ----

    int IsBreakIceGift() const;    // the look if something is on sale, 0 if nothing is, -1 while the activity is closed
    bool ActivityRealShow() const; // true while it stands in for the no-ads offer
    int GetSkinType() const { return breakIceInfo.buttonType; }
    int GetRewardCount() const { return int(breakIceInfo.RewardSetID.size()); }
    bool IsBuyAll() const;
    bool CheckCanBuy(int index) const { return !buyInfos.at(std::size_t(index)); }
    bool CanBuyAll() const;
    int GetShopUIBuyID() const; // the product to feature in the shop; -1 for none
    bool NeedPopBreakIce() const { return InGameNoGoldPop || FailPop || PurchaseFailPop; }
    void ResetPopInfo();

    // ---- selling ----

    std::optional<GiftSale> GetSale() const override;
    std::optional<InPurchaseType> GetPurchaseType() const override { return InPurchaseType::BreakIce; }
    bool OnPurchased(const InPurchaseConfig &product) override;
    std::string GetOfferName(const InPurchaseConfig &product) const override;
    std::optional<LevelOffer> GetShopOffer() const override;

    void ClampValues();
    static void Members(auto &&member)
    {
        Activity::Members(member);
        member("ActivityEndTime", &ActivityBreakIce::ActivityEndTime);
        member("lifedata", &ActivityBreakIce::lifedata);
        member("activityId", &ActivityBreakIce::activityId);
        member("buyInfos", &ActivityBreakIce::buyInfos);
        member("breakIceInfo", &ActivityBreakIce::breakIceInfo);
        member("LastNoGoldTime", &ActivityBreakIce::LastNoGoldTime);
        member("InGameNoGoldPop", &ActivityBreakIce::InGameNoGoldPop);
        member("LastFailTime", &ActivityBreakIce::LastFailTime);
        member("FailPop", &ActivityBreakIce::FailPop);
        member("LastPurchaseFailTime", &ActivityBreakIce::LastPurchaseFailTime);
        member("PurchaseFailPop", &ActivityBreakIce::PurchaseFailPop);
    }

    // Reserved: nothing in the game calls these.
    void SetInGameNoGoldPop(bool value) { SetPop(InGameNoGoldPop, value); }
    void SetFailPop(bool value) { SetPop(FailPop, value); }
    void SetPurchaseFailPop(bool value) { SetPop(PurchaseFailPop, value); }

private:
    void SubscribeEvents();
    void InitData();
    std::int64_t Length() const; // of the running offer, in seconds
    bool IsOver() const;
    bool IsLifeInterval(const BreakIceInfo &row) const { return row.dataLife == lifedata; }
    static bool IsDiscontinuedInterval(const BreakIceInfo &row);
    static bool IsTotalPayInterval(const BreakIceInfo &row);
    std::string TitleKey() const;
    void ShopItem(const InPurchaseConfig &product);

    void InGameNoGoldEvent() { RequestPopup(LastNoGoldTime, InGameNoGoldPop); }
    void OnLevelFailed() { RequestPopup(LastFailTime, FailPop); }
    void OnPurchaseFailed() { RequestPopup(LastPurchaseFailTime, PurchaseFailPop); }
    void RequestPopup(std::int64_t &lastTime, bool &requested);
    void SetPop(bool &requested, bool value);

    bool ownedNoAd = false; // at the previous tick
};
