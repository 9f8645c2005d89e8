/*
 * Registers the offers that may open by themselves on the home screen. Each entry ties a place in
 * PopupOrder to a condition and to either a window or a function that returns a task for the
 * queue. The conditions only ask the activity or the player's data whether the offer is due. Where
 * there is a show function, it first records the showing, by a reset, a saved time or a trace, and
 * then hands the window to the queue.
 */
#include "activities/offers/ActivityBreakIce.h"
#include "activities/offers/ActivityFestival.h"
#include "activities/offers/ActivityLimitedGifts.h"
#include "activities/offers/ActivityNewPlayerBundle.h"
#include "activities/offers/ActivityNoAd.h"
#include "activities/offers/ActivityPreroundBuff.h"
#include "activities/offers/ActivitySurprise.h"
#include "data/player/AdData.h"
#include "data/player/RewardAdInfo.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/SharedNames.h"
#include "frame/TimeComponent.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/screens/home/HomePage.h"
#include "ui/screens/home/PopupQueue.h"

static DataManager &Data() { return GameEntry::DataManager(); }

// ---- no ads ----

static bool IsNoAdBundleDue(ActivityNoAdBundle &bundle) { return bundle.ShouldPopNoAdBundleWindow(); }

static Task<> ShowNoAdBundle(PopupQueue &queue, ActivityNoAdBundle &bundle)
{
    // This is an ordinary function and no coroutine, so the reset happens at the call itself,
    // before the window is requested.
    bundle.ResetInfo();
    return queue.ShowWindow(UISortingOrder::NoAdBundleUIWin_UIView);
}

// Two windows share one turn in the queue, so the entry is due if either of them is.
static bool IsNoAdOrBreakIceDue(ActivityNoAd &noAd) { return noAd.ShouldPopNoAdWindow() || noAd.ShouldPopBreakIceWindow(); }

static Task<> ShowNoAdOrBreakIce(PopupQueue &queue, ActivityNoAd &noAd)
{
    // The condition does not tell which of the two windows was due, so this asks again. The
    // personal offer goes first when both are due; if its activity is not found, the plain window
    // is shown.
    ActivityBreakIce *breakIce = noAd.ShouldPopBreakIceWindow() ? ActivityBase::Find<ActivityBreakIce>() : nullptr;
    if(breakIce && breakIce->NeedPopBreakIce())
        breakIce->ResetPopInfo();
    else
        noAd.ResetInfo();
    // Chosen by the pointer found above instead of by a new question, so the resets in between
    // cannot change the choice.
    return queue.ShowWindow(breakIce ? UISortingOrder::BreakIceUI_UIView : UISortingOrder::RemoveAdWin_UIView);
}

static const RegisterPopup noAdBundle(PopupOrder::NoAdBundle, IsNoAdBundleDue, ShowNoAdBundle);
static const RegisterPopup noAdOrBreakIce(PopupOrder::NoAdOrBreakIce, IsNoAdOrBreakIceDue, ShowNoAdOrBreakIce);

// ---- one-off bundles; their windows record that they were shown ----

static bool IsSurpriseDue(ActivitySurprise &surprise) { return surprise.CanPropSurpriseWin(); }

static bool IsNewPlayerBundleDue(ActivityNewPlayerBundle &bundle)
{
    // The reason to pop is asked only of a bundle that can be shown, and which reason it is makes
    // no difference here.
    return bundle.ActivityCanShow() && bundle.CanPopWindow() != ActivityNewPlayerBundle::PopReason::NoPop;
}

static const RegisterPopup surpriseGift(PopupOrder::SurpriseGift, IsSurpriseDue, UISortingOrder::ActivitySurpriseUIWin_View);
static const RegisterPopup newPlayerBundle(PopupOrder::NewPlayerBundle, IsNewPlayerBundleDue, UISortingOrder::NewPlayerBundleUIWin_UIView);

// ---- gifts ----

template <class Offer> static bool AreGiftsDue(Offer &offer) { return offer.CanAutoPopUp(); }

// A player who knows the offer is not interrupted after a win.
template <class Offer> static Task<> ShowGifts(PopupQueue &queue, Offer &offer, const PlayerSetting<std::int64_t> &lastPopUp)
{
    // Leaving here keeps the saved time as it was, so a skipped turn does not count as a pop-up.
    // An offer with a PropUpTime of 0 is shown even after a win.
    if(queue.home.LastGameStateUseByLimitGift && offer.PropUpTime != 0)
        co_return;
    // Saved before the wait, so the time is that of the opening and not of the closing.
    GameEntry::PlayerSettingComponent().SaveSetting(lastPopUp, TimeComponent::Ts());
    co_await queue.ShowWindow(*offer.GetOfferScreen());
}

// Each offer has its own time of the last pop-up. ShowGifts is a coroutine that takes the setting
// by reference, so the argument must outlive the task.
static Task<> ShowLimitedGifts(PopupQueue &queue, ActivityLimitedGifts &gifts)
{
    return ShowGifts(queue, gifts, PlayerSettingEnum::LastLimitGiftPopUpTime);
}

static Task<> ShowFestival(PopupQueue &queue, ActivityFestival &festival)
{
    return ShowGifts(queue, festival, PlayerSettingEnum::LastFestivalPopUpTime);
}

static const RegisterPopup limitedGifts(PopupOrder::LimitedGifts, &AreGiftsDue<ActivityLimitedGifts>, ShowLimitedGifts);
static const RegisterPopup festivalGifts(PopupOrder::Festival, &AreGiftsDue<ActivityFestival>, ShowFestival);

// ---- gifts for videos ----

static bool IsWelfareDue() { return Data().RewardAdInfo.RewardAdCanShow(RewardADType::ADWelfare); }

static Task<> ShowWelfare(PopupQueue &queue)
{
    Data().AdData.TraceAdAdactivity(false, "广告区感恩回馈礼包");
    Data().RewardAdInfo.ShowRewardAdUI(RewardADType::ADWelfare);
    return queue.ShowWindow(UISortingOrder::ADWelfareWin_UIView);
}

static bool AreBoostersDue(ActivityPreroundBuff &buffs) { return buffs.CanAutoPopUp(); }

static Task<> ShowBoosters(PopupQueue &queue, ActivityPreroundBuff &buffs)
{
    Data().AdData.TraceAdAdactivity(false, OfferName::Boosters);
    // Set although nobody clicked, so a showing by the queue leaves its time too.
    buffs.SetClickButtonTime();
    return queue.ShowWindow(UISortingOrder::PreroundBuffWin_UIView);
}

static const RegisterPopup welfare(PopupOrder::AdWelfare, IsWelfareDue, ShowWelfare);
static const RegisterPopup boosters(PopupOrder::PreroundBuff, AreBoostersDue, ShowBoosters);
