#pragma once
#include "frame/GameTypes.h"
#include <functional>

// The ads on the way into a level and out of it.
namespace LevelAds
{
// At most one follows the start of a level, at its end or on the way out. `then` runs after it, or at once when none may be shown.
void StartInterstitialAd(GameMode mode, std::function<void()> then);
void OnLevelEntered();

// Opens a daily level whose day has passed. `watched` runs only for who has seen it to its end.
void OnOpenDailyWatchVideo(std::function<void()> watched);
}
