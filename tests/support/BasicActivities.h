#pragma once
#include "frame/ActivityType.h"
#include <functional>
#include <set>

// A test's game has these activities and those that the test names, so that a new activity does not change what other tests see.
inline const std::set<ActivityType> BasicActivities = {ActivityType::StarChest,         ActivityType::LevelChect,
                                                       ActivityType::ActivityCollect,   ActivityType::SignIn,
                                                       ActivityType::ActivityTurnTable, ActivityType::ActivityWatchAds};

inline std::function<bool(ActivityType)> ActivityFilter(const std::set<ActivityType> &more, bool all = false)
{
    return [more, all](ActivityType type) { return all || BasicActivities.contains(type) || more.contains(type); };
}
