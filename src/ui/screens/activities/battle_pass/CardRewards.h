#pragma once
#include "ui/screens/common/CardPacks.h"
#include <vector>

namespace GuiGameStage
{
class UI_RewardItemCom;
}

// Picks the card packs out of `rewards` and pairs each with the icon of the cell at the same index, whose bobbing it stops.
std::vector<CardTypeAndReward> GetCardsDic(const RewardCounts &rewards, const std::vector<GuiGameStage::UI_RewardItemCom *> &cells);

// Opens the packs one after the other and ends when the player has seen them all. Each pack's cell is hidden as it opens. The player has to
// tap, so hold no input lock. Start it with GameEntry::Run if the screen closes meanwhile.
Task<> PlayCardAnimation(std::vector<CardTypeAndReward> packs);
