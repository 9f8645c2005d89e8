#pragma once
#include "activities/offers/Offers.h"

namespace PlayerSettingEnum
{
inline constexpr Text ActivityPreroundBuff = Record("ActivityPreroundBuff");
}

// Offers two timed boosters for a video each: the magnet and the extra slot. Each has its own cool-down.
class ActivityPreroundBuff final : public Activity
{
public:
    enum class Buff
    {
        AutoClear,
        AddOneTile
    };

    std::int64_t nextWatchAutoClear = 0, nextWatchAddOneTile = 0; // when their cool-downs end
    std::int64_t ClickButtonTime = 0;                             // when the window may open by itself again

    ActivityType GetActivityType() const override { return ActivityType::ActivityPreroundBuff; }
    void Load() override;
    void SaveToLocal() const override { SaveJson(PlayerSettingEnum::ActivityPreroundBuff, *this); }
    bool ActivityCanShow() const override;
    bool SelectOpenUI() override;

    bool CanAutoPopUp() const;
    void SetClickButtonTime(); // records that the window has opened

    static int Minutes(Buff buff);              // how long it lasts
    std::int64_t CoolDownLeft(Buff buff) const; // in seconds; 0 if it is available
    bool ComesBack(Buff buff) const;            // its cool-down ends before the activity does
    void Grant(Buff buff);                      // grants it and starts its cool-down

    void ClampValues() { ClampTime(nextWatchAutoClear, nextWatchAddOneTile, ClickButtonTime); }
    static void Members(auto &&member)
    {
        Activity::Members(member);
        member("nextWatchAutoClear", &ActivityPreroundBuff::nextWatchAutoClear);
        member("nextWatchAddOneTile", &ActivityPreroundBuff::nextWatchAddOneTile);
        member("ClickButtonTime", &ActivityPreroundBuff::ClickButtonTime);
    }

private:
    void SetNextWatchAutoClear();
    void SetNextWatchAddOneTile();
};
