/*
 * Decides whether an ad may be offered at this moment. Interstitials and banners pass through the
 * same gates: the rules of the player's class, the "no ads" purchase and whether the device has
 * one loaded. Interstitials must also wait out a pause, measured from the last OnInterAdPlay.
 * Rewarded videos skip these gates and depend on AdManager alone.
 */
#include "platform/ads/AdHelper.h"
#include "data/player/AdRanges.h"
#include "data/player/AnalysisData.h"
#include "data/player/ClassifyData.h"
#include "data/player/Countdown.h"
#include "data/player/DataManager.h"
#include "data/player/InPurchaseData.h"
#include "data/player/LevelData.h"
#include "data/player/PlayerGameData.h"
#include "data/tables/ADController.h"
#include "engine/base/Text.h"
#include "frame/TimeComponent.h"
#include "platform/ads/AdManager.h"
#include "platform/device/CrossPlatformManager.h"

// Kept in memory only, so it is 0 again after each start of the program.
static std::int64_t lastInterstitial = 0;

static const ADController *Rules() { return GameEntry::DataManager().ClassifyData.GetADControllerInfo(); }

static bool OwnsNoAds() { return GameEntry::DataManager().PlayerGameData.NoAd; }

// All three conditions must hold. Range texts are split at '|', so "0|24" becomes "0" and "24",
// and an empty text becomes an empty list instead of a list with one empty entry. The cast to
// float comes before the division, so an age of half an hour counts as 0.5 and not as 0.
static bool IsOpen(int level, const std::string &registTime, const std::string &inpurCnt)
{
    const auto range = [](const std::string &text) { return text.empty() ? std::vector<std::string>() : Split(text, '|'); };
    const DataManager &data = GameEntry::DataManager();
    const float hours = float(TimeComponent::Ts() - data.AnalysisData.GetCreateTime()) / TimeComponent::hour;
    return data.LevelData.levelIndex >= level && IsRegistTimeOpen(hours, range(registTime)) &&
           IsInpurOpen(data.InPurchaseData.InPurchaseMoneyCnt, range(inpurCnt));
}

bool AdHelper::CanPlayRewardAD(const std::string &placement) { return AdManager::IsRewardedAdReady(placement); }

bool AdHelper::CanPlayInterAD(const std::string &)
{
    // Without a rule table there is no limit by level, age or purchases, and the pause is 0
    // seconds. The remaining checks still apply.
    const ADController *rules = Rules();
    const bool open = !rules || IsOpen(rules->InterAdOpenLevel, rules->InterRegistTime, rules->InterInpurCnt);
    return open && !OwnsNoAds() && HasPassed(GetInterCD(), lastInterstitial, TimeComponent::Ts()) &&
           CrossPlatformManager::Helper().IsInterstitialLoaded();
}

bool AdHelper::CanPlayBannerAD()
{
    const ADController *rules = Rules();
    const bool open = !rules || IsOpen(rules->BannerAdOpenLevel, rules->BannerRegistTime, rules->BannerInpurCnt);
    return open && !OwnsNoAds() && CrossPlatformManager::Helper().IsBannerLoaded();
}

int AdHelper::GetInterCD()
{
    const ADController *rules = Rules();
    return rules ? rules->PlayCD : 0;
}

void AdHelper::OnInterAdPlay() { lastInterstitial = TimeComponent::Ts(); }
