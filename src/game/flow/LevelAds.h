#pragma once
#include "engine/base/Task.h"
#include "frame/GameTypes.h"
#include <functional>

// The ads before and after a level.
namespace LevelAds
{
// Shows at most one interstitial per level start. `then` is called after it, or immediately if no ad may be shown.
void StartInterstitialAd(GameMode mode, std::function<void()> then);
Task<> InterstitialAd(GameMode mode); // the same, for a coroutine
void OnLevelEntered();

// Unlocks a past day's level with a video. `watched` is called if the player watched it to the end, or if it was ready but could not be
// shown.
void OnOpenDailyWatchVideo(std::function<void()> watched);
}
