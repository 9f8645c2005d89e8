#pragma once
#include "data/player/RewardType.h"
#include <span>
#include <string>
#include <string_view>

namespace GuiGameStage
{
class UI_RewardItemCom;
}

// True for rewards whose amount is a number of minutes.
bool IsTimedReward(RewardType type);

// The order of bundles: coins, props and boosters.
inline constexpr RewardType bundleOrder[] = {RewardType::GoldCnt,        RewardType::RefreshCnt,  RewardType::AutoClearCnt,
                                             RewardType::RevertCnt,      RewardType::ClockCnt,    RewardType::TipCnt,
                                             RewardType::InfiniteHpTime, RewardType::StopTimeCnt, RewardType::AddOneTile};

// Sorts rewards by their place in `order`. Kinds that it lacks come last.
RewardCounts InOrder(RewardCounts rewards, std::span<const RewardType> order);

// The amount shown beside a reward's icon: "500" for coins, "x3" for props, "1h" for timed rewards.
std::string RewardAmountText(RewardType type, int count);

// Shows a reward and its amount. `look` selects the cell's layout by the suffix of its texts: "03", "Bundle", "SpecialUp" and so on.
void ShowReward(GuiGameStage::UI_RewardItemCom &cell, RewardType type, int count, std::string_view look = "");
