/*
 * Offers the video window as a home popup whenever the record's CanAutoPopUp agrees, and traces
 * the ad area just before the window is queued.
 */
#include "activities/video_coins/ActivityWatchAds.h"
#include "data/player/AdData.h"
#include "frame/SharedNames.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/screens/home/PopupQueue.h"

static bool IsDue(ActivityWatchAds &videos) { return videos.CanAutoPopUp(); }

static Task<> Show(PopupQueue &queue, ActivityWatchAds &)
{
    GameEntry::DataManager().AdData.TraceAdAdactivity(false, AdArea::WatchAds);
    return queue.ShowWindow(UISortingOrder::WatchAdsWin_UIView);
}

static const RegisterPopup step(PopupOrder::WatchAds, IsDue, Show);
