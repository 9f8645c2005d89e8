/*
 * Hands out two timed buffs, each with its own pause before it can be had again, and limits how
 * often the window opens by itself. Every pause is saved as the time it ends, and SecondsLeft
 * turns that into the time remaining using the pause length from the current settings.
 */
#include "activities/offers/ActivityPreroundBuff.h"
#include "activities/core/Registry.h"
#include "data/player/RewardAdInfo.h"
#include "frame/TimeComponent.h"

static const RegisterActivity<ActivityPreroundBuff> activity(LoadOrder::PreroundBuff);

static const RewardAdConfigData &Settings() { return GameEntry::DataManager().RewardAdConfigData; }
static std::int64_t InMinutes(int minutes) { return TimeComponent::Ts() + std::int64_t(minutes) * TimeComponent::minute; }

// Of a pause that lasts so many minutes. More than that is left only if the clock was ahead when the pause began: then it is over.
static std::int64_t SecondsLeft(std::int64_t end, int minutes)
{
    // With a pause of 30 minutes at time 10000, the latest believable end is 11800: an end of
    // 11500 leaves 1500 seconds, while 9000 and 20000 both leave 0. Shortening a pause in the
    // settings can therefore end a running one at once.
    return end > InMinutes(minutes) ? 0 : std::max<std::int64_t>(end - TimeComponent::Ts(), 0);
}

void ActivityPreroundBuff::Load()
{
    if(!ReadJson(PlayerSettingEnum::ActivityPreroundBuff, *this))
        SaveToLocal();
}

bool ActivityPreroundBuff::ActivityCanShow() const
{
    return Activity::ActivityCanShow() && GameEntry::DataManager().RewardAdInfo.RewardAdCanShow(RewardADType::MagicBuff);
}

bool ActivityPreroundBuff::SelectOpenUI()
{
    SetClickButtonTime();
    return false;
}

bool ActivityPreroundBuff::CanAutoPopUp() const
{
    return ActivityCanShow() && SecondsLeft(ClickButtonTime, Settings().PreBuffPopCD()) == 0;
}

void ActivityPreroundBuff::SetClickButtonTime()
{
    ClickButtonTime = InMinutes(Settings().PreBuffPopCD());
    SaveToLocal();
}

int ActivityPreroundBuff::Minutes(Buff buff)
{
    return buff == Buff::AutoClear ? Settings().PreAutoClearTime() : Settings().PreAddOneTileTime();
}

std::int64_t ActivityPreroundBuff::CoolDownLeft(Buff buff) const
{
    return buff == Buff::AutoClear ? SecondsLeft(nextWatchAutoClear, Settings().PreWatchAutoClearTimeCD())
                                   : SecondsLeft(nextWatchAddOneTile, Settings().PreAddOneTileTimeCD());
}

// The comparison is strict: at time 1000 with 600 seconds left, an activity that ends at 1600
// gives false. Naming the base class skips any override of Face.
bool ActivityPreroundBuff::ComesBack(Buff buff) const { return TimeComponent::Ts() + CoolDownLeft(buff) < Activity::Face().endTime; }

void ActivityPreroundBuff::Grant(Buff buff)
{
    const bool isMagnet = buff == Buff::AutoClear;
    // The pause is not checked here, so a call during it grants the buff again and restarts the
    // pause. It is stored before the screens refresh, so they can read the new value.
    if(isMagnet)
        SetNextWatchAutoClear();
    else
        SetNextWatchAddOneTile();
    GameEntry::DataManager().AddProp(RewardCounts{{isMagnet ? RewardType::AutoClearTime : RewardType::ClockTime, Minutes(buff)}},
                                     "魔法增幅");
    Offers::RefreshScreens();
}

void ActivityPreroundBuff::SetNextWatchAutoClear()
{
    // CoolDownLeft must read the same setting; with a shorter one there, it would take this new
    // pause for a clock error and report 0.
    nextWatchAutoClear = InMinutes(Settings().PreWatchAutoClearTimeCD());
    SaveToLocal();
}

void ActivityPreroundBuff::SetNextWatchAddOneTile()
{
    nextWatchAddOneTile = InMinutes(Settings().PreAddOneTileTimeCD());
    SaveToLocal();
}
