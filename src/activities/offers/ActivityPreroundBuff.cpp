#include "activities/offers/ActivityPreroundBuff.h"
#include "activities/core/Registry.h"
#include "data/player/Countdown.h"
#include "data/player/RewardAdInfo.h"
#include "frame/TimeComponent.h"

static const RegisterActivity<ActivityPreroundBuff> activity(LoadOrder::PreroundBuff);

static const RewardAdConfigData &Settings() { return GameEntry::DataManager().RewardAdConfigData; }
static std::int64_t Seconds(int minutes) { return std::int64_t(minutes) * TimeComponent::minute; }
static std::int64_t InMinutes(int minutes) { return TimeComponent::Ts() + Seconds(minutes); }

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
    return ActivityCanShow() && SecondsLeft(ClickButtonTime, Seconds(Settings().PreBuffPopCD()), TimeComponent::Ts()) == 0;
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
    const bool isMagnet = buff == Buff::AutoClear;
    const int minutes = isMagnet ? Settings().PreWatchAutoClearTimeCD() : Settings().PreAddOneTileTimeCD();
    return SecondsLeft(isMagnet ? nextWatchAutoClear : nextWatchAddOneTile, Seconds(minutes), TimeComponent::Ts());
}

bool ActivityPreroundBuff::ComesBack(Buff buff) const { return TimeComponent::Ts() + CoolDownLeft(buff) < Activity::Face().endTime; }

void ActivityPreroundBuff::Grant(Buff buff)
{
    const bool isMagnet = buff == Buff::AutoClear;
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
    nextWatchAutoClear = InMinutes(Settings().PreWatchAutoClearTimeCD());
    SaveToLocal();
}

void ActivityPreroundBuff::SetNextWatchAddOneTile()
{
    nextWatchAddOneTile = InMinutes(Settings().PreAddOneTileTimeCD());
    SaveToLocal();
}
