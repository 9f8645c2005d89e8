#pragma once
#include "data/player/RewardType.h"
#include "engine/base/Task.h"
#include "engine/gui/Object.h"
#include <vector>

inline bool IsCardPack(RewardType type) { return type >= RewardType::commonCard && type <= RewardType::legendaryCard; }

// A kind of card pack and the picture that showed it. The pack flies from that picture, which is hidden while the draw window shows.
struct CardTypeAndReward
{
    RewardType type = RewardType::commonCard;
    Weak<gui::Object> ui = {}; // without one, the pack appears in the middle of the screen
};

// The data that CardDrewUI_UIView opens with.
struct CardDraw
{
    CardTypeAndReward pack;
    std::vector<int> cardIds; // a negative id is a duplicate
    bool isCollect = false;   // the pack was bought with debris, so new debris flies to the album's bar
};

// Shows the oldest pending draw of this kind and ends when the window has closed, or at once when there is none. The player has to tap,
// so the caller must not hold an input lock.
Task<> OpenCardDrewUI(CardTypeAndReward pack, bool isCollect = false);
Task<> OpenCardDrewUI(RewardType pack);
