/*
 * Replaces whatever the place holds with one cell for each reward type, scaled to fit its height
 * and share of the width.
 */
#include "ui/screens/RewardStrip.h"
#include "data/RewardType.h"
#include "ui/GuiGameStage/UI_RewardItemCom.h"
#include "ui/screens/RewardCell.h"

void ShowRewardStrip(gui::Component &place, const RewardSetInfo &rewards)
{
    const RewardCounts counts = GetRewardTypeCnt(rewards);
    // With a width of 400 and three rewards the centres lie at 100, 200 and 300. Cells may be up
    // to 110 wide and so overlap slightly.
    const float step = place.Width() / float(counts.size() + 1);
    const float size = std::min(place.Height() - 10, step * 1.1f);
    place.RemoveChildren();
    float middle = step;
    for(const auto &[type, count] : counts)
    {
        auto &cell = static_cast<GuiGameStage::UI_RewardItemCom &>(place.AddNew(GuiGameStage::UI_RewardItemCom::CreateInstance()));
        ShowReward(cell, type, count);
        cell.SetScale(size / cell.Width());
        cell.SetPosition({middle - size / 2, (place.Height() - size) / 2});
        middle += step;
    }
}
