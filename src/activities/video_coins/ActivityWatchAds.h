#pragma once
#include "activities/core/Activity.h"

namespace PlayerSettingEnum
{
inline constexpr Text ActivityWatchAds = Record("ActivityWatchAds");
}

// Pays coins for rewarded videos. The first, third and fifth video of a day each pay a larger amount.
class ActivityWatchAds final : public Activity
{
public:
    bool isPop = false; // the window was shown, so the pop-up queue does not open it again

    ActivityType GetActivityType() const override { return ActivityType::ActivityWatchAds; }
    void Load() override;
    void SaveToLocal() const override { SaveJson(PlayerSettingEnum::ActivityWatchAds, *this); }
    bool ActivityCanShow() const override;
    ActivityFace Face() const override;

    bool CanAutoPopUp() const { return !isPop && ActivityCanShow(); }
    void SetPop();
    int watchProgress() const; // videos watched today
    int DailyMax() const;
    bool IsComplete() const { return watchProgress() >= DailyMax(); }
    std::vector<int> CoinCount() const;
    int GetCoinRewardCount() const; // the coins for the video counted last; 0 for an even one
    int AddProgress();              // counts a video, grants its coins and returns their number

    static void Members(auto &&member)
    {
        Activity::Members(member);
        member("isPop", &ActivityWatchAds::isPop);
    }

    // Reserved: nothing in the game calls this.
    std::string GetActivitProgress() const; // "2/5"
};
