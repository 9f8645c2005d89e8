/*
 * Fills a reward cell by choosing its layout, its icon page and its amount text, and sorts rewards
 * for display. Whether a type is timed decides both the page of the count and which text is
 * written.
 */
#include "ui/screens/common/RewardCell.h"
#include "engine/base/Text.h"
#include "ui/GuiGameStage/UI_RewardItemCom.h"
#include "ui/screens/common/GuiExtension.h"
#include <algorithm>

static constexpr std::pair<std::string_view, int> looks[] = {
    {"", 0},   {"01", 1},  {"03", 3},  {"04", 4},       {"05", 5},         {"06", 6},      {"08", 8},
    {"09", 9}, {"11", 11}, {"12", 12}, {"Special", 13}, {"SpecialUp", 14}, {"Bundle", 15}, {"BundleUp", 16}};

bool IsTimedReward(RewardType type)
{
    using enum RewardType;
    return type == InfiniteHpTime || type == AutoClearTime || type == ClockTime || type == DoubleCollectTime;
}

RewardCounts InOrder(RewardCounts rewards, std::span<const RewardType> order)
{
    // The key is the type's index in the order; a missing type gets the order's length and so
    // comes last. Missing types share that key and keep their relative order.
    std::ranges::stable_sort(rewards, {}, [order](const auto &reward) { return std::ranges::find(order, reward.first) - order.begin(); });
    return rewards;
}

std::string RewardAmountText(RewardType type, int count)
{
    return type == RewardType::GoldCnt ? ToText(count) : GuiExtension::GetRewardItemText(type, count);
}

void ShowReward(GuiGameStage::UI_RewardItemCom &cell, RewardType type, int count, std::string_view look)
{
    for(const auto &[ending, page] : looks)
        if(ending == look)
            cell.m_ComType.Select(page);
    cell.m_ItemType.Select(int(type));
    cell.m_CntType.SelectSilently(IsTimedReward(type));
    // The name joins kind and layout: a timed reward in look "03" goes to "Text_TimeCnt03".
    if(auto *text = cell.Find<gui::Text>(Format("Text_{0}Cnt{1}", IsTimedReward(type) ? "Time" : "Num", look)))
        text->SetText(RewardAmountText(type, count));
}
