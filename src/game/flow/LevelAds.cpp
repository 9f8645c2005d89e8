/*
 * Decides whether an interstitial may follow a level and makes sure that the game goes on either
 * way. OnLevelEntered clears the saved mark that StartInterstitialAd checks, which ties the limit
 * to level starts.
 */
#include "game/flow/LevelAds.h"
#include "activities/core/ActivityBase.h"
#include "activities/core/LevelHosts.h"
#include "data/player/AdData.h"
#include "data/player/DataManager.h"
#include "data/player/InPurchaseData.h"
#include "frame/PlayerSettingComponent.h"
#include "platform/ads/AdHelper.h"
#include "platform/ads/AdManager.h"
#include "platform/ads/RewardedVideo.h"
#include "platform/analytics/AnalysisHelper.h"

static bool HasInterstitials(GameMode mode)
{
    if(mode == GameMode::dungeon)
        return ActivityBase::Ask<DungeonHost>().GetSeason().showAD;
    const DataManager &data = GameEntry::DataManager();
    // An instance needs no further check, while the remaining modes need both conditions.
    return mode == GameMode::instance || (data.AdData.ShuShuCanInterAd() && data.InPurchaseData.IsNoAdInter(mode));
}

void LevelAds::StartInterstitialAd(GameMode mode, std::function<void()> then)
{
    // Indexed by the mode, so the order must match GameMode, and a new mode needs an entry here to
    // avoid reading past the end.
    static constexpr const char *placements[] = {"结算", "每日结算", "副本结算", "大副本结算"};
    const std::string placement = placements[int(mode)];
    const bool shown = GameEntry::PlayerSettingComponent().ReadSetting(PlayerSettingEnum::HasShowInterstitialAd);
    if(!shown && AdHelper::CanPlayInterAD(placement) && HasInterstitials(mode))
    {
        AnalysisHelper::TraceEventWithData("ads_request", {{"ad_type", "ads_inter"}, {"ad_positon", placement}});
        AdManager::ShowInterstitialAd(std::move(then), placement);
        AdHelper::OnInterAdPlay();
    }
    else if(then)
        then();
}

Task<> LevelAds::InterstitialAd(GameMode mode)
{
    const Later<bool> seen;
    // If no ad may be shown, this is called before the co_await below is reached, which then finds
    // the result already set.
    StartInterstitialAd(mode, [seen] { seen.Set(true); });
    co_await seen;
}

void LevelAds::OnLevelEntered() { GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::HasShowInterstitialAd, false); }

void LevelAds::OnOpenDailyWatchVideo(std::function<void()> watched)
{
    PlayRewardedVideo({.placement = "开启每日", .grantIfShowFails = true}, std::move(watched));
}
