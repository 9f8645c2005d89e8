#pragma once
#include "activities/offers/Offers.h"
#include "frame/ResBundleEnum.h"

namespace PlayerSettingEnum
{
inline constexpr Text ActivityFestival = Record("ActivityFestival");
}

// A festival gift was bought; GiftIndex is the product.
struct FestivalCloseGetRewardEventArg
{
    int GiftIndex = 0;
};

struct FestivalInfo;
struct FestivalInfoDecorator;

// Sells bundles during a festival, in stages with a pause between them. The prices of the first stage follow the player's past spending.
// A later stage is dearer if the player bought something in the stage before, and cheaper if not.
//
//   State     Until                                           Then
//   waiting   a festival of another type opens                the first stage
//   stage     festivalBundleEndTime, or everything is bought  a pause
//   pause     festivalBundleNextTime                          the next stage; waiting after the last one, or if the festival is over
class ActivityFestival final : public GiftOffer
{
public:
    int festivalType = 0;                        // of the festival whose offers the player is in
    int festivalIndex = 0;                       // its row of FestivalInfo
    int festivalStage = 0;                       // counts from 1; 0 before the first stage
    int buyCount = 0;                            // in this stage
    bool isbuy = false;                          // something was bought in the previous stage
    std::int64_t bundlePropTime = 0;             // when the player entered this festival
    std::int64_t festivalBundleNextTime = 0;     // earliest start of the next stage
    std::int64_t festivalBundleEndTime = 0;      // end of this stage
    std::int64_t festivalBundleFinalEndTime = 0; // end of all stages; 0 until it is fixed
    std::int64_t PropUpTime = 0;                 // when the window was last shown
    std::vector<int> festivalRewards;            // the products of all stages so far, in order
    std::vector<int> buyBundles;                 // the products bought in this stage

    // ---- Activity ----

    ActivityType GetActivityType() const override { return ActivityType::ActivityFestival; }
    std::vector<ResBundleEnum> NeedAssetList() const override { return {ResBundleEnum::GuiActivityLimitGift}; }
    void Load() override;
    void SaveToLocal() const override { SaveJson(PlayerSettingEnum::ActivityFestival, *this); }
    bool ActivityCanShow() const override;
    ActivityFace Face() const override;
    void CheckInfo() override; // resets the record when a festival of another type begins
    void TimeCountDown() override;

    // ---- the calendar ----

    static const std::vector<FestivalInfoDecorator> &GetFestivals(); // the rows of FestivalInfo that sell bundles
    static std::int64_t GetEndTimeInTable();                         // of the festival that is open now; -1 if none is
    int GetActivityOpenInfo() const;                                 // the id of the player's festival row; 0 if there never was one
    bool NotFestivalTime() const;

    // ---- stages ----

    bool IsNewFestivalBundle(); // True if a stage is due. Also fixes the final end time.
    void AddFestivalStage();
    int GetFestivalBundleType() const;                       // the look of this stage; 0 without a stage
    int GetFestivalBundleCount() const;                      // its single products; a group has one more, which buys them all
    static bool GetFestivalBundleInfo(int type);             // true if stages of this type sell a group
    std::vector<int> GetFestivalBundleReward(int pre) const; // the products from `pre` stages ago onwards

    // With `isMax`, the first choice that costs at least `price`; without, the last that costs less. Else the closest end of the range.
    int GetClosestReward(float price, bool isMax) const;
    std::vector<int> GetClosestRewardGroup(float price, bool isMax) const;

    // ---- selling ----

    std::optional<GiftSale> GetSale() const override;
    bool CheckCanBuy(int productId) const;
    std::string GetBtnOff() const; // the largest discount of this stage: "60%"
    int GetModel() const;          // the kind of good that purchases of the first stage unlock; 0 for none
    bool CanAutoPopUp() const;
    void SetPropUpTime();
    void SetBuyEnd(bool value) { isBuyEnd = value; }

    std::optional<InPurchaseType> GetPurchaseType() const override { return InPurchaseType::FestivalBundle; }
    bool OnPurchased(const InPurchaseConfig &product) override;
    std::string GetOfferName(const InPurchaseConfig &product) const override;
    std::vector<int> GetOfferedPurchases() const override { return ActivityCanShow() ? festivalRewards : std::vector<int>(); }
    std::optional<UISortingOrder> GetOfferScreen() const override;

    void ClampValues();
    static void Members(auto &&member)
    {
        Activity::Members(member);
        member("festivalType", &ActivityFestival::festivalType);
        member("buyCount", &ActivityFestival::buyCount);
        member("festivalStage", &ActivityFestival::festivalStage);
        member("bundlePropTime", &ActivityFestival::bundlePropTime);
        member("festivalBundleNextTime", &ActivityFestival::festivalBundleNextTime);
        member("festivalBundleEndTime", &ActivityFestival::festivalBundleEndTime);
        member("festivalBundleFinalEndTime", &ActivityFestival::festivalBundleFinalEndTime);
        member("PropUpTime", &ActivityFestival::PropUpTime);
        member("festivalRewards", &ActivityFestival::festivalRewards);
        member("buyBundles", &ActivityFestival::buyBundles);
        member("festivalIndex", &ActivityFestival::festivalIndex);
        member("isbuy", &ActivityFestival::isbuy);
    }

    // Reserved: nothing in the game calls these.
    bool FestivalIsEnd() const;
    void SetActivityEnd(std::int64_t ts);      // ends the offer ten seconds before this time
    bool IsBuyEnd() const { return isBuyEnd; } // true if a purchase has ended the whole offer

private:
    void LeaveFutureFestival();
    const FestivalInfo *ChosenRow() const;
    void SetFinalEndTime(std::int64_t time);
    void SetFestivalRewardsInfo();
    bool IsUnboughtInStage(int productId) const;
    void ShopItem(const InPurchaseConfig &product, bool ofThisStage);
    void UpdateProduct(const InPurchaseConfig &product);

    bool isBuyEnd = false;
    bool wasShowing = false; // at the previous tick
};
