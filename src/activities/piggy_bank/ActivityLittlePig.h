#pragma once
#include "activities/core/Activity.h"
#include "activities/core/Roles.h"

namespace PlayerSettingEnum
{
inline constexpr Text ActivityLittlePig = Record("ActivityLittlePig");
}

// The piggy bank. Every won level adds coins to it (CurrentProgress), up to its capacity, and from a threshold on the player can empty it.
// Most players empty it with a purchase. Players to whom RewardADController offers videos instead watch the day's videos, and their
// piggy bank is cleared when the calendar reports a new day. If all videos were watched by then, it pays first.
class ActivityLittlePig final : public Activity, public Seller, public PiggyBankRole
{
public:
    // The window opens by itself up to three times per filling. These record the states in which the player has seen it.
    bool HasPopPigUI = false;
    bool HasPopUIReachedBuyable = false;
    bool HasPopPigFullUI = false;
    bool hasShowFullAni = false;   // the window has celebrated this filling
    bool NeedInit = false;         // the record is new and is reset after the login
    bool HasWatchedVideos = false; // all that this filling costs

    // ---- Activity ----

    ActivityType GetActivityType() const override { return ActivityType::LittlePig; }
    void Load() override;
    void PostLoginCheck() override { CheckInfo(); }
    void SaveToLocal() const override { SaveJson(PlayerSettingEnum::ActivityLittlePig, *this); }
    bool ActivityCanShow() const override;
    bool CanInPurchase() const override { return !IsAdPig(); }
    ActivityFace Face() const override { return {.count = ShowingProgress, .limit = CurrentMax()}; }
    ButtonProgress TakeButtonProgress() override;

    // ---- settings ----

    int CurrentMax() const;       // the capacity
    int EnableShopCnt() const;    // the threshold from which it can be emptied
    int AddAmountPerGame() const; // coins per won level
    bool IsAdPig() const;
    const InPurchaseConfig *GetInPurchaseConfig() const; // null if the table has no piggy bank

    // ---- state ----

    bool CanClaim() const { return CurrentProgress >= EnableShopCnt(); }
    bool IsFull() const { return CurrentProgress >= CurrentMax(); }
    int VideosLeft() const; // videos still to watch today before it can be emptied
    bool CanPopWindow() const;
    bool OnGameFailed() const { return ActivityCanShow() && CanClaim(); } // true if it is worth offering after a lost level

    // ---- changes; each one saves ----

    void AddLittlePigGold();
    void SetPigHasShow();
    void SetHasShowPigFullAni(bool shown);
    void OnVideoWatched();
    void RefreshRewardAdCount() const; // tells the window that the number of watched videos has changed
    void TakeGold();                   // moves the coins into the player's balance

    // ---- roles ----

    std::optional<InPurchaseType> GetPurchaseType() const override;
    bool OnPurchased(const InPurchaseConfig &) override;
    std::optional<LevelOffer> GetLevelOffer() const override;
    int PigProgress() const override { return CurrentProgress; }
    int PiggyBankCoins() const override;

    static void Members(auto &&member)
    {
        Activity::Members(member);
        member("HasPopPigUI", &ActivityLittlePig::HasPopPigUI);
        member("HasPopUIReachedBuyable", &ActivityLittlePig::HasPopUIReachedBuyable);
        member("HasPopPigFullUI", &ActivityLittlePig::HasPopPigFullUI);
        member("hasShowFullAni", &ActivityLittlePig::hasShowFullAni);
        member("NeedInit", &ActivityLittlePig::NeedInit);
        member("HasWatchedVideos", &ActivityLittlePig::HasWatchedVideos);
    }

private:
    void SubscribeEvents();
    void CheckInfo();
    void InitActivity();
    void CheckActivityCrossDay();
    bool IsConfigured() const;
};
