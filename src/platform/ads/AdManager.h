#pragma once
#include <functional>
#include <string>

// Shows ads and mutes the music meanwhile. Screens offer videos through PlayRewardedVideo, which adds the toast and the analytics.
class AdManager
{
public:
    static bool IsRewardedAdReady(const std::string &placement); // reports to analytics if none is loaded
    // Calls `callback` if the video was watched to its end, `onFailed` if it was ready but could not be shown, and neither if skipped.
    static void ShowRewardedAd(std::function<void()> callback, const std::string &placement, std::function<void()> onFailed = {});
    static void ShowInterstitialAd(std::function<void()> callback, const std::string &placement,
                                   const std::string &eventName = ""); // always calls back

    static bool IsShowing(); // an ad covers the game

    static void ShowBannerAd(const std::string &eventName); // does nothing for players who bought "no ads"
    static void HideBannerAd();

    static void OnInterstitialAdHidden(); // called after each interstitial, before its callback; fires InterstitialAdHiddenEventArg
};
