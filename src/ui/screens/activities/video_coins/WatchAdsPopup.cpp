#include "activities/video_coins/ActivityWatchAds.h"
#include "data/player/AdData.h"
#include "ui/screens/home/PopupQueue.h"

static bool IsDue(ActivityWatchAds &videos) { return videos.CanAutoPopUp(); }

static Task<> Show(PopupQueue &queue, ActivityWatchAds &)
{
    GameEntry::DataManager().AdData.TraceAdAdactivity(false, "广告区看视频得金币");
    return queue.ShowWindow(UISortingOrder::WatchAdsWin_UIView);
}

static const RegisterPopup step(PopupOrder::WatchAds, IsDue, Show);
