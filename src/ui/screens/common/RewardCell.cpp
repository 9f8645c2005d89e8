#include "ui/screens/common/RewardCell.h"
#include "data/config/ConfigManager.h"
#include "data/tables/Activity_CollectInfo.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/base/Text.h"
#include "frame/GameUtils.h"
#include "ui/GuiGameStage/UI_ActivityCollectRewardCom.h"
#include "ui/GuiGameStage/UI_RewardItemCom.h"
#include "ui/screens/common/GuiExtension.h"

static constexpr std::pair<std::string_view, int> looks[] = {
    {"", 0},   {"01", 1},  {"03", 3},  {"04", 4},       {"05", 5},         {"06", 6},      {"08", 8},
    {"09", 9}, {"11", 11}, {"12", 12}, {"Special", 13}, {"SpecialUp", 14}, {"Bundle", 15}, {"BundleUp", 16}};

static bool Lasts(RewardType type)
{
    using enum RewardType;
    return type == InfiniteHpTime || type == AutoClearTime || type == ClockTime || type == DoubleCollectTime;
}

std::string RewardAmountText(RewardType type, int count)
{
    return type == RewardType::GoldCnt ? ToText(count) : GuiExtension::GetRewardItemText(type, count);
}

void SetCntTypeController(gui::Controller &controller, RewardType rewardType) { controller.SelectSilently(Lasts(rewardType)); }

void ShowReward(GuiGameStage::UI_RewardItemCom &cell, RewardType type, int count, std::string_view look)
{
    for(const auto &[ending, page] : looks)
        if(ending == look)
            cell.m_ComType.Select(page);
    cell.m_ItemType.Select(int(type));
    SetCntTypeController(cell.m_CntType, type);
    if(auto *text = cell.Find<gui::Text>(Format("Text_{0}Cnt{1}", Lasts(type) ? "Time" : "Num", look)))
        text->SetText(RewardAmountText(type, count));
}

void SetRewardItem(GuiGameStage::UI_ActivityCollectRewardCom &cell, const Activity_CollectInfo &step)
{
    cell.m_RewardItem.SetUrl(GameUtils::GetItemUrl(ResBundleEnum::GuiGameStage, step.RewardIcon));
    const RewardSetInfo *set = GameEntry::ConfigManager().rewardSetInfoDic->Find(step.RewardSetID);
    const RewardCounts rewards = set ? GetRewardTypeCnt(*set) : RewardCounts();
    const bool one = rewards.size() == 1;
    const auto [type, count] = one ? rewards[0] : std::pair(RewardType::None, 0);
    SetCntTypeController(cell.m_CntType, type);
    cell.m_Banner.SetVisible(one);
    for(gui::Text *text : {&cell.m_Text_RewardNumCnt, &cell.m_Text_RewardTimeCnt})
        text->SetText(one ? RewardAmountText(type, count) : "");
}
