/*
 * Shows rewards for the offer windows: coins as a picture that grows with the amount, the others
 * as list cells, and granted ones as a flight.
 */
#include "ui/screens/activities/offers/OfferWindow.h"
#include "activities/offers/Offers.h"
#include "engine/gui/List.h"
#include "ui/GuiActivityLimitGift/UI_CoinHeap.h"
#include "ui/GuiGameStage/UI_LimitGift4Item.h"
#include "ui/screens/common/AnimationController.h"
#include "ui/screens/common/RewardCell.h"

void ShowCoins(GuiActivityLimitGift::UI_CoinHeap &heap, int coins)
{
    static constexpr int steps[] = {500, 1000, 2000, 3500, 5600}; // in line with the pictures of the coin packs in the shop
    // Counts the steps that the amount has reached: 499 gives page 0, 500 gives page 1, and 5600
    // or more gives page 5.
    heap.m_Amount.Select(int(std::ranges::upper_bound(steps, coins) - steps));
}

int ShowRewardsBesidesCoins(gui::List &list, RewardCounts rewards)
{
    // The coins are erased from this function's own copy. The renderer takes another copy, so it
    // does not depend on this call's variables.
    const auto coins = std::ranges::find(rewards, RewardType::GoldCnt, &RewardCounts::value_type::first);
    const int amount = coins == rewards.end() ? 0 : coins->second;
    if(coins != rewards.end())
        rewards.erase(coins);
    list.Show<GuiGameStage::UI_LimitGift4Item>(int(rewards.size()), [rewards](int index, GuiGameStage::UI_LimitGift4Item &cell) {
        const auto &[type, count] = rewards[std::size_t(index)];
        cell.m_ItemType.Select(int(type));
        cell.m_NumText.SetText(RewardAmountText(type, count));
    });
    return amount;
}

// Takes the rewards by value, since a coroutine can outlive its caller's variables.
Task<> FlyRewardsHome(RewardCounts rewards)
{
    co_await GameEntry::AnimationController().FlyRewardEff(std::move(rewards), AnimationController::CardPacks::Open);
    Offers::RefreshScreens();
}
