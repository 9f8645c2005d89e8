#pragma once
#include "activities/offers/Offers.h"

namespace PlayerSettingEnum
{
inline constexpr Text ActivityNoAd = Record("ActivityNoAd");
inline constexpr Text ActivityNoAdBundle = Record("ActivityNoAdBundle");
}

// The pop-up rule that both no-ads offers follow: once after the day's first interstitial, and again after every run of wins on that day.
class NoAdOffer : public Activity
{
public:
    std::int64_t TodayFirstWatchADTime = 0; // the local midnight that began the last day with an interstitial
    int TodayCrossLevel = 0;                // wins on that day since that interstitial or the last pop-up
    bool CanTodayFirstWatchADProp = false;  // the pop-up for that interstitial is pending

    void Load() override;
    void SaveToLocal() const override { SaveJson(Setting(), *this); }

    void SetTodayFirstWatchADTime();
    bool CheckAutoPopByLevelPassCntNCurLevelIndex() const; // true after enough wins
    void ResetInfo();                                      // records a pop-up

    void ClampValues();
    static void Members(auto &&member)
    {
        Activity::Members(member);
        member("TodayFirstWatchADTime", &NoAdOffer::TodayFirstWatchADTime);
        member("TodayCrossLevel", &NoAdOffer::TodayCrossLevel);
        member("CanTodayFirstWatchADProp", &NoAdOffer::CanTodayFirstWatchADProp);
    }

protected:
    virtual const PlayerSetting<std::string> &Setting() const = 0;
    virtual bool NotesInterstitials() const = 0;
    virtual void OnLevelComplete();
    void CheckInfo();
    bool IsPopDue() const { return CanTodayFirstWatchADProp || CheckAutoPopByLevelPassCntNCurLevelIndex(); }
};

// Advertises "no ads", which the store grants. The break-ice offer borrows its button and its pop-ups, also from players who own "no ads".
class ActivityNoAd final : public NoAdOffer
{
public:
    ActivityType GetActivityType() const override { return ActivityType::NoAd; }
    bool ActivityCanShow() const override;
    bool ShouldPopNoAdWindow() const;
    bool ShouldPopBreakIceWindow() const;

private:
    const PlayerSetting<std::string> &Setting() const override { return PlayerSettingEnum::ActivityNoAd; }
    bool NotesInterstitials() const override { return ActivityCanShow(); }
    void OnLevelComplete() override;
};

// Sells "no ads" together with coins. While it shows, it replaces the plain offer.
class ActivityNoAdBundle final : public NoAdOffer, public Seller
{
public:
    ActivityType GetActivityType() const override { return ActivityType::NoAdBundle; }
    bool ActivityCanShow() const override;
    bool ActivityAvailable() const; // the calendar has it open and the player still sees ads
    bool ShouldPopNoAdBundleWindow() const { return ActivityCanShow() && IsPopDue(); }
    static const InPurchaseConfig *GetInPurchaseConfig(); // null if the table has no such product

    std::optional<InPurchaseType> GetPurchaseType() const override { return InPurchaseType::noAdBundle; }
    bool OnPurchased(const InPurchaseConfig &product) override;

private:
    const PlayerSetting<std::string> &Setting() const override { return PlayerSettingEnum::ActivityNoAdBundle; }
    bool NotesInterstitials() const override;
    void ShopItem(const RewardSetInfo &reward);
};
