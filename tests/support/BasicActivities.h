#pragma once
#include "frame/ActivityType.h"
#include <functional>
#include <set>

// The activities in every test's game. Tests add others by name, so that a new activity does not affect existing tests.
inline const std::set<ActivityType> BasicActivities = {ActivityType::StarChest,         ActivityType::LevelChect,
                                                       ActivityType::ActivityCollect,   ActivityType::SignIn,
                                                       ActivityType::ActivityTurnTable, ActivityType::ActivityWatchAds};

inline std::function<bool(ActivityType)> ActivityFilter(const std::set<ActivityType> &more, bool all = false)
{
    return [more, all](ActivityType type) { return all || BasicActivities.contains(type) || more.contains(type); };
}
