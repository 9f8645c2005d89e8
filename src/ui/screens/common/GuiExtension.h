#pragma once
#include "data/player/RewardType.h"
#include <string>

struct InPurchaseConfig;

// How rewards and prices look and read on all screens.
namespace GuiExtension
{
// The address of its picture; "", and a line in the log, for what has none: models are shown as they are.
std::string GetRewardItemUrl(RewardType type);

// "x3", or "1h30m" for what lasts; with `ismin` "90min".
std::string GetRewardItemText(RewardType type, int num, bool ismin = false);

// The same for a text that gets the number later, in its place "count"; timeForm is the unit of what lasts.
std::string GetRewardTextString(RewardType type, const std::string &timeForm);

// As the store writes it in the player's money; in dollars while the store has not said.
std::string GetPriceFormat(const InPurchaseConfig &purchaseConfig);
}
