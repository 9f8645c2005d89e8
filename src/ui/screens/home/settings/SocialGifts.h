#pragma once
#include "data/tables/RewardSetInfo.h"
#include <string>

// The one-time rewards for logging in at the social network and for liking the game's page.
namespace SocialGifts
{
RewardSetInfo ForLogin();
RewardSetInfo ForLike();
std::string TimeForLike(); // the duration of the unlimited lives for a like, formatted for display
}
