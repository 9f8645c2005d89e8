#pragma once
#include "activities/offers/Offers.h"

namespace PlayerSettingEnum
{
inline constexpr Text ActivitySurprise = Record("ActivitySurprise");
}

struct PurchaseFailEventArgs;
struct PurchaseSurRewardEventArg;

// A second chance. If the player starts to buy a product that has a SurRewardSetID and does not finish, the home screen offers the same
// product once more with that larger reward set.
class ActivitySurprise final : public Activity, public Seller
{
public:
    std::int64_t propInterval = 18000;  // seconds from showing a surprise until the next can come, if it was bought
    std::int64_t unPropInterval = 3600; // the same if it was not
    std::int64_t propTime = 0;          // when the window was last shown
    bool isProp = false;                // the window has shown this surprise
    bool tryBuy = false;                // the player has pressed its buy button
    bool isShoping = false;             // that purchase was completed
    int surpriseRewardId = 0;           // the reward set that is waiting; 0 for none
    int inPurchaseConfigId = 0;         // its product
    bool flag = false;                  // saved but unused

    // Products that may have been paid for as a surprise and are not verified yet. They keep their surprise whatever happens meanwhile.
    std::vector<int> awaitedProducts;

    ActivityType GetActivityType() const override { return ActivityType::ActivitySurprise; }
    void Load() override;
    void SaveToLocal() const override { SaveJson(PlayerSettingEnum::ActivitySurprise, *this); }

    bool OnGameFailed() const { return !isBuy && !isShoping && surpriseRewardId > 0; } // true while a surprise is waiting
    bool CanPropSurpriseWin() const { return OnGameFailed() && !isProp; }
    bool HasLapsed() const;
    bool GetCanBuySurpriseReward(int rewardSetId) const { return rewardSetId == surpriseRewardId && isShoping; }
    void SetProp(bool state); // records that the window is shown
    void SetTryBuy();         // call before buying from the window

    int GetSurpriseReward(const InPurchaseConfig &product) override;

    void ClampValues() { ClampTime(propInterval, unPropInterval, propTime); }
    static void Members(auto &&member)
    {
        Activity::Members(member);
        member("propInterval", &ActivitySurprise::propInterval);
        member("unPropInterval", &ActivitySurprise::unPropInterval);
        member("propTime", &ActivitySurprise::propTime);
        member("isProp", &ActivitySurprise::isProp);
        member("isShoping", &ActivitySurprise::isShoping);
        member("tryBuy", &ActivitySurprise::tryBuy);
        member("surpriseRewardId", &ActivitySurprise::surpriseRewardId);
        member("inPurchaseConfigId", &ActivitySurprise::inPurchaseConfigId);
        member("flag", &ActivitySurprise::flag);
        member("awaitedProducts", &ActivitySurprise::awaitedProducts);
    }

private:
    void CheckInfo();
    void OnAttemptPurchase(const PurchaseSurRewardEventArg &purchase);
    void OnPurchaseStarted(const InPurchaseConfig &product);
    void OnPurchaseCompleted(const InPurchaseConfig &product);
    void OnPurchaseFailed(const PurchaseFailEventArgs &failure);
    void MarkGranted();

    bool isBuy = true; // the last purchase was completed, or had no surprise
};
