#pragma once
#include "data/tables/RewardSetInfo.h"
#include <string>

// What the player gets, once each, for the first login at the social network and for liking the game's page there.
namespace SocialGifts
{
RewardSetInfo ForLogin();
RewardSetInfo ForLike();
std::string TimeForLike(); // its endless lives, as the player reads them
}
