#pragma once
#include <functional>
#include <string>

// Describes one place in the game that offers a reward for a video.
struct RewardedVideo
{
    std::string placement;             // names the place to the ad network and to analytics
    std::string requestPlacement = {}; // replaces `placement` in the readiness check and in "ads_request"
    bool traceRequest = true;          // sends the analytics event "ads_request"
    bool grantIfShowFails = false;     // a video that was ready but could not be shown counts as watched
};

// Shows the video and calls `onEarned` at most once, when the player has earned the reward. Shows a toast if no video is ready or if it
// fails. Does nothing while another ad is showing. The screen may have closed before `onEarned` runs: capture it as a Weak pointer and
// grant the reward in either case.
void PlayRewardedVideo(const RewardedVideo &video, std::function<void()> onEarned);
