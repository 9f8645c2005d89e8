/*
 * Turns the card packs among some rewards into a row of opening screens, hiding each pack's cell
 * just before its own screen opens.
 */
#include "ui/screens/activities/battle_pass/CardRewards.h"
#include "ui/GuiGameStage/UI_RewardItemCom.h"

using GuiGameStage::UI_RewardItemCom;

std::vector<CardTypeAndReward> GetCardsDic(const RewardCounts &rewards, const std::vector<UI_RewardItemCom *> &cells)
{
    std::vector<CardTypeAndReward> packs;
    for(std::size_t i = 0; i < rewards.size(); ++i)
    {
        if(!IsCardPack(rewards[i].first))
            continue;
        packs.push_back({rewards[i].first, {}});
        // A pack without a cell is still returned and opened; PlayCardAnimation checks `ui` for
        // that case.
        if(i < cells.size())
        {
            cells[i]->m_Ef_UpNDown.Stop();
            packs.back().ui = cells[i]->m_icon;
        }
    }
    return packs;
}

static void HidePack(gui::Object &icon)
{
    icon.SetVisible(false);
    // Under another kind of parent, just the icon is hidden.
    if(auto *cell = dynamic_cast<UI_RewardItemCom *>(icon.Parent()))
        cell->m_CntType.Select("card");
}

Task<> PlayCardAnimation(std::vector<CardTypeAndReward> packs)
{
    for(const CardTypeAndReward &pack : packs)
    {
        if(pack.ui)
            HidePack(*pack.ui);
        co_await OpenCardDrewUI(pack);
    }
}
