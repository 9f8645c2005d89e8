/*
 * Sets a reward cell's pages for look, item and kind of amount, then writes the amount into the
 * one text that fits both kind and look.
 */
#include "ui/screens/RewardCell.h"
#include "engine/base/Text.h"
#include "ui/GuiGameStage/UI_RewardItemCom.h"
#include "ui/screens/GuiExtension.h"

static constexpr std::pair<std::string_view, int> looks[] = {
    {"", 0},   {"01", 1},  {"03", 3},  {"04", 4},       {"05", 5},         {"06", 6},      {"08", 8},
    {"09", 9}, {"11", 11}, {"12", 12}, {"Special", 13}, {"SpecialUp", 14}, {"Bundle", 15}, {"BundleUp", 16}};

static bool Lasts(RewardType type)
{
    using enum RewardType;
    return type == InfiniteHpTime || type == AutoClearTime || type == ClockTime || type == DoubleCollectTime;
}

void ShowReward(GuiGameStage::UI_RewardItemCom &cell, RewardType type, int count, std::string_view look)
{
    // A look that isn't in the table leaves the cell's page as it was.
    for(const auto &[ending, page] : looks)
        if(ending == look)
            cell.m_ComType.Select(page);
    cell.m_ItemType.Select(int(type));
    cell.m_CntType.Select(Lasts(type) ? "time" : "count");
    // InfiniteHpTime with "Bundle" looks for "Text_TimeCntBundle", a counted reward for
    // "Text_NumCntBundle". A cell without that text shows no amount.
    if(auto *text = cell.Find<gui::Text>(Format("Text_{0}Cnt{1}", Lasts(type) ? "Time" : "Num", look)))
        text->SetText(type == RewardType::GoldCnt ? ToText(count) : GuiExtension::GetRewardItemText(type, count));
}
