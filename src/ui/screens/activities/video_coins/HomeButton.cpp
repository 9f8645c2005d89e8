/*
 * Registers the home button for the video coins, with its ad area and time text. Its tick function
 * writes the count against the limit, so a count of 2 with limit 5 reads 2/5.
 */
#include "engine/base/Text.h"
#include "frame/SharedNames.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiGameStage/UI_HomeUIActivityButton.h"
#include "ui/screens/home/ActivityLook.h"

static void ShowVideos(ActivityLook::Button &button, const ActivityFace &face)
{
    button.m_Text_Progress.SetText(Format("{0}/{1}", face.count, face.limit));
}

static const RegisterLook look({.type = ActivityType::ActivityWatchAds,
                                .screen = UISortingOrder::WatchAdsWin_UIView,
                                .adPosition = AdArea::WatchAds,
                                .time = "Text_InWatchAds",
                                .tick = ShowVideos});
