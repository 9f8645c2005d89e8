/*
 * Decides when the two no-ads offers may show and pop up, and hands over the bundle's rewards.
 * Both share the rule in NoAdOffer but keep separate records: an interstitial marks the day and
 * makes a pop-up pending, wins then add up, and ResetInfo must follow a pop-up to use up what
 * caused it. An active break-ice gift hides the bundle and takes over the plain offer's pop-ups.
 */
#include "activities/offers/ActivityNoAd.h"
#include "activities/core/ActivityManager.h"
#include "activities/core/Registry.h"
#include "activities/offers/ActivityBreakIce.h"
#include "data/player/Countdown.h"
#include "data/player/LevelData.h"
#include "data/player/PlayerGameData.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/TimeComponent.h"

static const RegisterActivity<ActivityNoAd> plainOffer(LoadOrder::NoAd);
static const RegisterActivity<ActivityNoAdBundle> bundleOffer(LoadOrder::NoAdBundle);

static bool OwnsNoAd() { return GameEntry::DataManager().PlayerGameData.NoAd; }

static bool BreakIceStandsIn()
{
    const auto *breakIce = ActivityBase::Find<ActivityBreakIce>();
    return breakIce && breakIce->IsBreakIceGift() > 0;
}

// ---- the pop-up rule ----

void NoAdOffer::Load()
{
    // A failed read needs no handling here, because CheckInfo saves the record in any case.
    ReadJson(Setting(), *this);
    CheckInfo();
    // The handler is virtual, so for the plain offer this subscription runs
    // ActivityNoAd::OnLevelComplete.
    GameEntry::Event().Subscribe<LevelCompleteEventArg>(*this, &NoAdOffer::OnLevelComplete);
    GameEntry::Event().Subscribe<InterstitialAdHiddenEventArg>(*this, &NoAdOffer::SetTodayFirstWatchADTime);
    if(GetActivityType() == ActivityType::NoAdBundle)
        GameEntry::Event().Subscribe<ReFocusEventArg>(*this, &NoAdOffer::CheckInfo);
}

void NoAdOffer::ClampValues()
{
    ClampTime(TodayFirstWatchADTime);
    ClampCount(TodayCrossLevel);
}

void NoAdOffer::CheckInfo()
{
    if(HasPassed(TimeComponent::day, TodayFirstWatchADTime, TimeComponent::Ts()))
        TodayCrossLevel = 0;
    SaveToLocal();
}

void NoAdOffer::SetTodayFirstWatchADTime()
{
    if(!NotesInterstitials() || !HasPassed(TimeComponent::day, TodayFirstWatchADTime, TimeComponent::Ts()))
        return;
    CanTodayFirstWatchADProp = true;
    TodayCrossLevel = 0;
    // Storing today's midnight instead of the present moment lets the day run out at midnight: an
    // interstitial at 15:00 on Monday stores Monday 00:00, so one on Tuesday morning counts as a
    // new day's first.
    TodayFirstWatchADTime = TimeComponent::GetTimeStampOfNextDay() - TimeComponent::day;
    SaveToLocal();
}

void NoAdOffer::OnLevelComplete()
{
    if(ActivityCanShow())
        TodayCrossLevel = AddUp(TodayCrossLevel, 1);
    CheckInfo(); // wins count only on a day that has had an interstitial
}

bool NoAdOffer::CheckAutoPopByLevelPassCntNCurLevelIndex() const
{
    // From level index 50 on, the run must be twice as long: 12 wins are enough at index 49 if the
    // plain offer is unlocked, but not at index 50.
    if(GameEntry::DataManager().LevelData.levelIndex >= 50)
        return TodayCrossLevel >= 20;
    return GameEntry::ActivityManager().IsLevelUnlocked(ActivityType::NoAd) && TodayCrossLevel >= 10;
}

void NoAdOffer::ResetInfo()
{
    CanTodayFirstWatchADProp = false;
    // The count is cleared only if it was high enough to cause a pop-up by itself. After a pop-up
    // for an interstitial at 6 wins, the 6 stay, and 4 more reach a limit of 10.
    if(CheckAutoPopByLevelPassCntNCurLevelIndex())
        TodayCrossLevel = 0;
    SaveToLocal();
}

// ---- the plain offer ----

bool ActivityNoAd::ActivityCanShow() const { return Activity::ActivityCanShow() && (!OwnsNoAd() || BreakIceStandsIn()); }

// A player who owns "no ads" sees no interstitial, so the day's first win counts as one.
void ActivityNoAd::OnLevelComplete()
{
    // This must come before the base call: it sets the count to 0 on a new day, and the base then
    // counts this win as 1.
    if(OwnsNoAd())
        SetTodayFirstWatchADTime();
    NoAdOffer::OnLevelComplete();
}

bool ActivityNoAd::ShouldPopNoAdWindow() const
{
    const auto *bundle = Find<ActivityNoAdBundle>();
    return ActivityCanShow() && !(bundle && bundle->ActivityCanShow()) && !BreakIceStandsIn() && IsPopDue();
}

bool ActivityNoAd::ShouldPopBreakIceWindow() const
{
    // BreakIceStandsIn is tested first because it proves that Find returns an object to call.
    return ActivityCanShow() && BreakIceStandsIn() && (IsPopDue() || Find<ActivityBreakIce>()->NeedPopBreakIce());
}

// ---- the bundle ----

const InPurchaseConfig *ActivityNoAdBundle::GetInPurchaseConfig()
{
    const auto products = Offers::ProductsOfType(InPurchaseType::noAdBundle);
    return products.empty() ? nullptr : products.front();
}

bool ActivityNoAdBundle::ActivityAvailable() const { return Activity::ActivityCanShow() && !OwnsNoAd(); }
bool ActivityNoAdBundle::ActivityCanShow() const { return ActivityAvailable() && GetInPurchaseConfig() && !BreakIceStandsIn(); }
// Interstitials are noted even while a break-ice gift hides the bundle, so a pop-up can already be
// pending when it returns. Wins are not counted in that time.
bool ActivityNoAdBundle::NotesInterstitials() const { return !OwnsNoAd(); }

bool ActivityNoAdBundle::OnPurchased(const InPurchaseConfig &product)
{
    ShopItem(Offers::CopyRewardSet(product.RewardSetID));
    return true;
}

void ActivityNoAdBundle::ShopItem(const RewardSetInfo &reward)
{
    GameEntry::DataManager().AddProp(reward, "免广告礼包", int(GetActivityType()));
    Offers::Store().ShopNoAdOver.Fire(reward);
    Offers::RefreshScreens();
}
