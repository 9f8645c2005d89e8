#include "ui/screens/activities/offers/OfferWindow.h"
#include "activities/offers/Offers.h"
#include "engine/gui/List.h"
#include "ui/GuiGameStage/UI_LimitGift4Item.h"
#include "ui/screens/common/AnimationController.h"
#include "ui/screens/common/RewardCell.h"

int ShowRewardsBesidesCoins(gui::List &list, RewardCounts rewards)
{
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

Task<> FlyRewardsHome(RewardCounts rewards)
{
    co_await GameEntry::AnimationController().FlyRewardEff(std::move(rewards), AnimationController::CardPacks::Open);
    Offers::RefreshScreens();
}
