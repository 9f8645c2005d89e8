#pragma once
#include <string>

// Whether an ad may be shown now: rules by the player's campaign, level, age and purchases.
class AdHelper
{
public:
    static bool CanPlayRewardAD(const std::string &placement);
    static bool CanPlayInterAD(const std::string &placement);
    static bool CanPlayBannerAD();
    static int GetInterCD();     // seconds between two interstitials
    static void OnInterAdPlay(); // called when an interstitial is requested
};
