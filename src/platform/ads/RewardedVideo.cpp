/*
 * Turns a screen's offer of a video into checks, an analytics event and the call to AdManager. It
 * wraps the reward callback so that the gold counters are refreshed afterwards, and picks what
 * happens when a ready video fails to show.
 */
#include "platform/ads/RewardedVideo.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/LanguageDataComponent.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "platform/ads/AdHelper.h"
#include "platform/ads/AdManager.h"
#include "platform/analytics/AnalysisHelper.h"

static void ShowNoVideoToast()
{
    GameEntry::UIManager().OpenUI(UISortingOrder::TipUI_UIView, GameEntry::LanguageData().GetLocalization("广告正在加载提示"));
}

void PlayRewardedVideo(const RewardedVideo &video, std::function<void()> onEarned)
{
    // Tested before the readiness check, which would also refuse and so bring up the toast over a
    // running ad.
    if(AdManager::IsShowing())
        return;
    const std::string &requested = video.requestPlacement.empty() ? video.placement : video.requestPlacement;
    if(!AdHelper::CanPlayRewardAD(requested))
        return ShowNoVideoToast();
    if(video.traceRequest)
        AnalysisHelper::TraceEventWithData("ads_request", {{"ad_type", "ads_reward"}, {"ad_positon", requested}});
    // The wrapper calls `earned` without a test, so callers must pass a real function.
    onEarned = [earned = std::move(onEarned)] {
        earned();
        GameEntry::Event().Fire(GoldUpdateEventArg{}); // no flight updates the counters if the window has closed
    };
    // Copies the wrapped onEarned, so this line must stay before the move below. If the show fails
    // with "show_failed", the copy grants the reward; with grantIfShowFails off, the toast appears
    // instead.
    std::function<void()> onFailed = video.grantIfShowFails ? onEarned : std::function<void()>(ShowNoVideoToast);
    AdManager::ShowRewardedAd(std::move(onEarned), video.placement, std::move(onFailed));
}
