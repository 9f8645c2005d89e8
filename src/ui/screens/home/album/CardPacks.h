#pragma once
#include "data/player/RewardType.h"
#include "engine/base/Task.h"

inline bool IsCardPack(RewardType type) { return type >= RewardType::commonCard && type <= RewardType::legendaryCard; }

// Shows what was in the oldest pack of this kind that nobody has shown yet, and ends when the player has seen it; at once when there is
// none. The player has to tap: whoever waits for it holds no lock on the input.
Task<> OpenCardDrewUI(RewardType pack);
