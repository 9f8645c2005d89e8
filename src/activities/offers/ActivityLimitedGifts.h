#pragma once
#include "activities/offers/Offers.h"
#include "data/config/GameConfig.h"
#include "engine/base/Random.h"

namespace PlayerSettingEnum
{
inline constexpr Text ActivityLimitGifts = Record("ActivityLimitGifts");
}

// A limited gift was bought; GiftIndex is its position in the offer.
struct CloseGetRewardEventArg
{
    int GiftIndex = 0;
};

struct LimitGiftInfo;
struct PurchaseEventArg;

// Offers one timed gift after another, with a pause between them. The rows of LimitGiftInfo form a price ladder: a purchase leads up, a
// gift that runs out leads down. The first gift waits for the new-player bundle to end and is chosen by the player's past spending.
class ActivityLimitedGifts final : public GiftOffer
{
public:
    // What has happened to the current gift, which decides the next one. The numbers are saved.
    enum class LimitedState
    {
        NoGiftYet = 0,
        BoughtOut = 3,
        Unbought = 4,
        BoughtSomethingElse = 5,
        TestStart = 7,
        PartlyBought = 8
    };

    std::int64_t ActivityStartTime = 0, ActivityEndTime = 0;
    std::int64_t ActivityNextTime = 0; // start of the next gift; 0 if none was ever scheduled
    std::int64_t PropUpTime = 0;       // when the window was last shown
    std::vector<InPurchaseConfig> InPurchaseList;
    std::vector<std::int64_t> PurchaseTime; // for each of those products; 0 while it is unbought
    int CurentLimitedGiftId = 0;
    int PerProductId = 0; // the last product of any kind that was bought during this gift
    LimitedState State = LimitedState(GameConfig::InitStateOfLimitGifts);
    bool IsTimeUp = false; // the end of this gift has been announced
    int FestivalId = 0;
    bool InFestival = false;

    // ---- Activity ----

    ActivityType GetActivityType() const override { return ActivityType::LimitedGifts; }
    void Load() override;
    void SaveToLocal() const override { SaveJson(PlayerSettingEnum::ActivityLimitGifts, *this); }
    bool ActivityCanShow() const override { return ActivityInShow(); }
    ActivityFace Face() const override;
    void CheckInfo() override; // starts the next gift if it is due
    void TimeCountDown() override;

    // ---- the ladder ----

    bool ActivityInShow() const;
    bool IsNewLimitGifts() const; // true if the next gift is due
    void NewLimitGifts();
    static int GetNearestId(float price); // the row priced nearest above; 1 if none is within twice the price
    int GetCurentLimitedGiftId() const { return CurentLimitedGiftId; }
    void FillFirstWaitingTime(std::int64_t endTime); // schedules the first gift for after `endTime`
    void FillWaitingTime(std::int64_t endTime);      // the same for the next gift

    // Reserved for a schedule that pauses during festivals. The regular one does not, so nothing in the game calls these.
    bool IsFestivalTime();
    void FestivalEnd(std::int64_t festivalBundleFinalEndTime);
    void UpdateFestivalEndTime(std::int64_t festivalBundleFinalEndTime);

    // ---- selling ----

    std::optional<GiftSale> GetSale() const override;
    bool ContainsId(const InPurchaseConfig &product) const { return GetRewardIndex(product) >= 0; }
    int GetRewardIndex(const InPurchaseConfig &product) const; // its position in the gift; -1 if it has none
    int GetRewardId(int index) const;                          // the reward set at that position
    bool CheckCanBuy(int index) const;
    int GetFailedUIBuyID() const; // the product to offer beside a lost level; -1 for none
    int GetShopUIBuyID() const;   // the product to feature in the shop; -1 for none
    bool CanAutoPopUp() const;
    void SetPropUpTime();

    std::optional<InPurchaseType> GetPurchaseType() const override { return InPurchaseType::limitTimeBundle; }
    bool OnPurchased(const InPurchaseConfig &product) override;
    std::string GetOfferName(const InPurchaseConfig &product) const override;
    std::optional<LevelOffer> GetLevelOffer() const override { return OfferOf(GetFailedUIBuyID()); }
    std::optional<LevelOffer> GetShopOffer() const override { return OfferOf(std::max(GetShopUIBuyID(), 0)); }
    std::vector<int> GetOfferedPurchases() const override;
    std::optional<UISortingOrder> GetOfferScreen() const override;

    void ClampValues();
    static void Members(auto &&member)
    {
        Activity::Members(member);
        member("ActivityStartTime", &ActivityLimitedGifts::ActivityStartTime);
        member("ActivityEndTime", &ActivityLimitedGifts::ActivityEndTime);
        member("ActivityNextTime", &ActivityLimitedGifts::ActivityNextTime);
        member("PropUpTime", &ActivityLimitedGifts::PropUpTime);
        member("InPurchaseList", &ActivityLimitedGifts::InPurchaseList);
        member("PurchaseTime", &ActivityLimitedGifts::PurchaseTime);
        member("CurentLimitedGiftId", &ActivityLimitedGifts::CurentLimitedGiftId);
        member("PerProductId", &ActivityLimitedGifts::PerProductId);
        member("State", &ActivityLimitedGifts::State);
        member("IsTimeUp", &ActivityLimitedGifts::IsTimeUp);
        member("FestivalId", &ActivityLimitedGifts::FestivalId);
        member("InFestival", &ActivityLimitedGifts::InFestival);
    }

private:
    const LimitGiftInfo *CurrentRow() const;
    bool HasBuyAll() const;
    int ChooseNextId();
    bool StartGift(int id, std::int64_t pauseAfter);
    void InitRewardInfo();
    std::optional<LevelOffer> OfferOf(int productId) const;
    void ShopItem(const InPurchaseConfig &product);
    void OnAnyPurchase(const PurchaseEventArg &purchase);
    void UpdateProduct(const InPurchaseConfig &product);

    Random random;
    bool hasLoggedBadRow = false;
};
