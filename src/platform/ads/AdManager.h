#pragma once
#include <functional>
#include <string>

// Shows ads and mutes the music meanwhile. Screens offer videos through PlayRewardedVideo, which adds the toast and the analytics.
class AdManager
{
public:
    static bool IsRewardedAdReady(const std::string &placement); // tells analytics when none is loaded
    // Calls `callback` if the video was watched to its end, `onFailed` if it was ready but could not be shown, and neither if skipped.
    static void ShowRewardedAd(std::function<void()> callback, const std::string &placement, std::function<void()> onFailed = {});
    static void ShowInterstitialAd(std::function<void()> callback, const std::string &placement,
                                   const std::string &eventName = ""); // called back always

    static bool IsShowing(); // one covers the game now

    static void ShowBannerAd(const std::string &eventName); // not to somebody who paid for no ads
    static void HideBannerAd();

    // Called after each interstitial, before its callback. Activities listen through InterstitialListener.
    static inline std::function<void()> OnInterstitialAdHidden;
};
