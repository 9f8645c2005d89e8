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
    std::int64_t CloseTime = 0; // when it was bought or ran out
    bool activityAvailable = false;
    std::int64_t lastCoinPopTime = 0; // when the window last opened, for any reason
    std::int64_t openInterval = 1800; // seconds after that before a lost level opens it again

    // ---- Activity ----

    ActivityType GetActivityType() const override { return ActivityType::NewPlayerBundle; }
    void Load() override;
    void SaveToLocal() const override { SaveJson(PlayerSettingEnum::ActivityNewPlayerBundle, *this); }
    bool ActivityCanShow() const override;
    ActivityFace Face() const override { return {.endTime = ActivityEndTime}; }
    void CheckInfo() override; // ends the offer when its time is up

    static const InPurchaseConfig *GetCurNewPlayerBundleInfo(); // null if the table has no such product
    void ActivityStart();
    void StopActivity(bool timeUp);

    // ---- pop-ups ----

    PopReason CanPopWindow() const;
    bool GetHasPopToday() const;
    void PopWindow(); // records that the window has opened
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

    // Reserved: nothing in the game calls this.
    static bool IsNewPlayerBundleCanShow(); // false during a festival

private:
    void OnLevelComplete(const LevelCompleteEventArg &win);
    void OnLevelGiveUpEventArg();
    void ShopItem(const RewardSetInfo &reward);

    bool defeatPop = false; // a lost level asks for a pop-up
};
