#pragma once
#include <functional>
#include <string>

// Shows ads. A rewarded one pays when the player has seen it to its end, and not otherwise; the game is silent meanwhile.
class AdManager
{
public:
    static bool IsRewardedAdReady(const std::string &placement); // tells analytics when none is loaded
    static void ShowRewardedAd(std::function<void()> callback, const std::string &placement, const std::string &eventName = "");
    static void ShowInterstitialAd(std::function<void()> callback, const std::string &placement,
                                   const std::string &eventName = ""); // called back always

    static bool IsShowing(); // one covers the game now

    static void ShowBannerAd(const std::string &eventName); // not to somebody who paid for no ads
    static void HideBannerAd();

    // Called after each interstitial, before its callback. Activities listen through InterstitialListener.
    static inline std::function<void()> OnInterstitialAdHidden;
};
