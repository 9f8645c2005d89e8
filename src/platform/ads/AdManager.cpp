/*
 * Runs the ads as coroutines and tells the caller how they ended. One Showing object lives as long
 * as an ad is up: it mutes the music and sets the flag that keeps a second ad from starting. The
 * public methods check whether an ad can be shown and then start PlayRewarded or PlayInterstitial.
 * The rules about level and pause are not checked here, so callers ask AdHelper first.
 */
#include "platform/ads/AdManager.h"
#include "data/player/DataManager.h"
#include "data/player/PlayerGameData.h"
#include "engine/base/Log.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/SoundComponent.h"
#include "platform/analytics/AnalysisHelper.h"
#include "platform/device/CrossPlatformManager.h"

namespace
{
// Exists while an ad covers the game.
class Showing
{
public:
    Showing()
    {
        current = true;
        GameEntry::SoundComponent().MuteMusic(true);
    }
    ~Showing()
    {
        EndSilence();
        current = false;
    }
    // A copy would clear the flag and restore the music while the ad is still up.
    Showing(const Showing &) = delete;
    void EndSilence()
    {
        // The exchange makes a second call harmless: the music is unmuted once, by whoever comes
        // first, a callback path or the destructor.
        if(std::exchange(silent, false))
            GameEntry::SoundComponent().MuteMusic(false);
    }
    static inline bool current = false;

private:
    bool silent = true;
};
}

// An exception in a screen's callback is logged here, so that it does not end the coroutine that
// called it. An empty callback is skipped.
static void CallBack(const std::function<void()> &callback)
{
    try
    {
        if(callback)
            callback();
    }
    catch(...)
    {
        Log::Exception("after an ad", std::current_exception());
    }
}

static void TraceFailure(const std::string &reason, const std::string &placement)
{
    AnalysisHelper::TraceEventWithData("fail_ads_show", {{"ad_type", "ads_reward"}, {"reason", reason}, {"ad_positon", placement}});
}

bool AdManager::IsShowing() { return Showing::current; }

// The two refusals differ: an ad that is not loaded is reported as "not_ready", while one refused
// because another is showing leaves no trace.
bool AdManager::IsRewardedAdReady(const std::string &placement)
{
    if(!CrossPlatformManager::Helper().IsRewardedLoaded())
    {
        TraceFailure("not_ready", placement);
        return false;
    }
    return !Showing::current;
}

// The callback and the texts are taken by value, because the coroutine goes on after its caller
// has returned and references could dangle.
static Task<> PlayRewarded(std::function<void()> callback, std::string placement, std::function<void()> onFailed)
{
    Showing showing;
    bool paid = false;
    // Runs while the helper is still showing the ad, so IsShowing() is still true inside the
    // callback. The music returns first. `paid` keeps a second report from paying twice, and below
    // it keeps onFailed from running after a reward. The lambda refers to locals of this
    // coroutine, so the helper must not call it after its task has ended.
    const auto earned = [&] {
        showing.EndSilence();
        if(!std::exchange(paid, true))
            CallBack(callback);
    };
    const std::string failure = co_await CrossPlatformManager::Helper().ShowRewarded(placement, earned);
    if(failure.empty())
        co_return;
    TraceFailure(failure, placement);
    showing.EndSilence();
    if(!paid)
        CallBack(onFailed);
}

void AdManager::ShowRewardedAd(std::function<void()> callback, const std::string &placement, std::function<void()> onFailed)
{
    if(IsRewardedAdReady(placement))
        GameEntry::Run(PlayRewarded(std::move(callback), placement, std::move(onFailed)));
}

void AdManager::OnInterstitialAdHidden() { GameEntry::Event().FireNow(InterstitialAdHiddenEventArg{}); }

static Task<> PlayInterstitial(std::function<void()> callback, std::string placement)
{
    {
        // The block ends before the event and the callback, so both find the music restored and
        // may start another ad.
        const Showing showing;
        co_await CrossPlatformManager::Helper().ShowInterstitial(placement);
    }
    AdManager::OnInterstitialAdHidden();
    CallBack(callback);
}

void AdManager::ShowInterstitialAd(std::function<void()> callback, const std::string &placement, const std::string &)
{
    // With nothing to show, the callback runs at once, inside this call, and
    // InterstitialAdHiddenEventArg is not fired.
    if(Showing::current || !CrossPlatformManager::Helper().IsInterstitialLoaded())
        return CallBack(callback);
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::HasShowInterstitialAd, true);
    GameEntry::Run(PlayInterstitial(std::move(callback), placement));
}

void AdManager::ShowBannerAd(const std::string &)
{
    if(GameEntry::DataManager().PlayerGameData.NoAd)
        return;
    CrossPlatformManager::Helper().ShowBanner(true);
    Log::Debug("显示Banner");
}

void AdManager::HideBannerAd()
{
    // Does not look at NoAd, so a banner that was up before the purchase can still be taken down.
    CrossPlatformManager::Helper().ShowBanner(false);
    Log::Debug("隐藏Banner");
}
