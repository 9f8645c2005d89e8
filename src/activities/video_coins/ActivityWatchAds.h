#pragma once
#include "activities/core/Activity.h"

// Coins for videos: the first, the third and the fifth of a day pay, each more than the one before.
class ActivityWatchAds final : public Activity
{
public:
    bool isPop = false; // its window has shown itself once

    ActivityType GetActivityType() const override { return ActivityType::ActivityWatchAds; }
    void Load() override { ReadJson(PlayerSettingEnum::ActivityWatchAds, *this); }
    void SaveToLocal() const override { SaveJson(PlayerSettingEnum::ActivityWatchAds, *this); }
    bool ActivityCanShow() const override;
    ActivityFace Face() const override;

    bool CanAutoPopUp() const { return !isPop && ActivityCanShow(); }
    void SetPop();
    int watchProgress() const; // videos of today
    int DailyMax() const;
    bool IsComplete() const { return watchProgress() >= DailyMax(); }
    std::vector<int> CoinCount() const;
    int AddProgress(); // a video was watched: gives the coins that it brought the player

    static void Members(auto &&member)
    {
        Activity::Members(member);
        member("isPop", &ActivityWatchAds::isPop);
    }
};
