#pragma once
#include "data/RewardType.h"
#include <string_view>

namespace GuiGameStage
{
class UI_RewardItemCom;
}

// Shows a reward and how much of it. `look` is the ending of the cell's texts that fit the place: "Bundle", "SpecialUp" and so on.
void ShowReward(GuiGameStage::UI_RewardItemCom &cell, RewardType type, int count, std::string_view look = "");
