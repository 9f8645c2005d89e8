#pragma once
#include "activities/offers/Offers.h"

namespace PlayerSettingEnum
{
inline constexpr Text ActivityNewPlayerBundle = Record("ActivityNewPlayerBundle");
}

struct LevelCompleteEventArg;

// A bundle that is offered once: from the win that reaches its unlock level until it is bought or its time runs out.
class ActivityNewPlayerBundle final : public Activity, public Seller, public ITime
{
public:
    // Why its window opens.
    enum class PopReason
    {
        NoPop = 0,
        OpenGamePop = 1,
        OutOfCoinPop = 2,
        UserClick = 3,
        Defeat = 4
    };

    std::int64_t ActivityStartTime = 0, ActivityEndTime = 0;
    std::int64_t CloseTime = 0; // When it was bought or ran out.
    bool activityAvailable = false;
    std::int64_t lastCoinPopTime = 0; // When the window last opened, for any reason.
    std::int64_t openInterval = 1800; // Seconds after that before a lost level opens it again.

    // ---- Activity ----

    ActivityType GetActivityType() const override { return ActivityType::NewPlayerBundle; }
    void Load() override;
    void SaveToLocal() const override { SaveJson(PlayerSettingEnum::ActivityNewPlayerBundle, *this); }
    bool ActivityCanShow() const override;
    ActivityFace Face() const override { return {.endTime = ActivityEndTime}; }
    void CheckInfo() override; // Ends the offer when its time is up.

    static const InPurchaseConfig *GetCurNewPlayerBundleInfo(); // Null if the table has no such product.
    static bool IsNewPlayerBundleCanShow();                     // False during a festival.
    void ActivityStart();
    void StopActivity(bool timeUp);

    // ---- pop-ups ----

    PopReason CanPopWindow() const;
    bool GetHasPopToday() const;
    void PopWindow(); // Records that the window has opened.
    void DefeatPop(bool value) { defeatPop = value; }

    // ---- selling ----

    std::optional<InPurchaseType> GetPurchaseType() const override { return InPurchaseType::newPlayerBundle; }
    bool OnPurchased(const InPurchaseConfig &product) override;
    std::optional<LevelOffer> GetLevelOffer() const override;
    std::optional<LevelOffer> GetShopOffer() const override { return GetLevelOffer(); }
    std::optional<UISortingOrder> GetOfferScreen() const override;

    void ClampValues() { ClampTime(ActivityStartTime, ActivityEndTime, CloseTime, lastCoinPopTime, openInterval); }
    static void Members(auto &&member)
    {
        Activity::Members(member);
        member("ActivityStartTime", &ActivityNewPlayerBundle::ActivityStartTime);
        member("ActivityEndTime", &ActivityNewPlayerBundle::ActivityEndTime);
        member("activityAvailable", &ActivityNewPlayerBundle::activityAvailable);
        member("lastCoinPopTime", &ActivityNewPlayerBundle::lastCoinPopTime);
        member("openInterval", &ActivityNewPlayerBundle::openInterval);
        member("CloseTime", &ActivityNewPlayerBundle::CloseTime);
    }

private:
    void OnLevelComplete(const LevelCompleteEventArg &win);
    void OnLevelGiveUpEventArg();
    void ShopItem(const RewardSetInfo &reward);

    bool defeatPop = false; // A lost level asks for a pop-up.
};
