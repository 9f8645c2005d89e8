#pragma once
#include "data/player/RewardType.h"
#include "frame/ResBundleEnum.h"
#include <string>

struct InPurchaseConfig;
namespace GuiGameStage
{
class UI_RewardItemCom;
}

// Icons and texts of rewards and prices, the same on every screen.
namespace GuiExtension
{
// The URL of the reward's icon. Logs and returns "" for a type without one, such as a good.
std::string GetRewardItemUrl(RewardType type);

// Reserved: nothing in the game calls this. Sets only the icon of a reward cell; ShowReward also sets the amount.
void SetIcon(GuiGameStage::UI_RewardItemCom &uI_Reward, RewardType type);

// "x3" for counted rewards and "1h30m" for timed ones, or "90min" with `ismin`.
std::string GetRewardItemText(RewardType type, int num, bool ismin = false);

// The URL of an item in a bundle's UI package. An item that the package lacks is looked up in the other packages.
std::string GetItemUrl(ResBundleEnum bundle, std::string_view name);

// Reserved: nothing in the game calls this. GetRewardItemText as a template with the variable "count"; `timeForm` is the unit of timed
// rewards.
std::string GetRewardTextString(RewardType type, const std::string &timeForm);
}

// The part of GameUtils that needs the store, which frame/ cannot include.
namespace GameUtils
{
// The store's price in the player's currency, or the table's price in dollars until the store has answered.
std::string GetPriceFormat(const InPurchaseConfig &purchaseConfig);
}
