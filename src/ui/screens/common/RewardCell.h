#pragma once
#include "data/player/RewardType.h"
#include <string>
#include <string_view>

struct Activity_CollectInfo;
namespace gui
{
class Controller;
}
namespace GuiGameStage
{
class UI_ActivityCollectRewardCom;
class UI_RewardItemCom;
}

// What stands beside a reward's picture: "500" coins, "x3" of a helper, "1h" of what lasts.
std::string RewardAmountText(RewardType type, int count);

// Page 1 for what lasts a while, page 0 for what is counted.
void SetCntTypeController(gui::Controller &controller, RewardType rewardType);

// Shows a reward and how much of it. `look` is the ending of the cell's texts that fit the place: "Bundle", "SpecialUp" and so on.
void ShowReward(GuiGameStage::UI_RewardItemCom &cell, RewardType type, int count, std::string_view look = "");

// The prize for a step of the collected goods. One of several kinds is only a picture: they have no common number.
void SetRewardItem(GuiGameStage::UI_ActivityCollectRewardCom &cell, const Activity_CollectInfo &step);
