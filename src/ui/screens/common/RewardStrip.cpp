/*
 * Builds a row of reward cells, followed by cells for what else would be lost, and then spaces
 * them. The losses given by the caller decide whether the prize cells hop in one after another or
 * stand still with a cross.
 */
#include "ui/screens/common/RewardStrip.h"
#include "engine/base/Text.h"
#include "ui/GuiGameStage/UI_LimitGift4Item.h"
#include "ui/screens/common/RewardCell.h"
#include <algorithm>

using GuiGameStage::UI_LimitGift4Item;

static constexpr float leastGap = 10;
static constexpr float firstHop = 0.4f, betweenHops = 0.12f; // seconds: when its window has come to rest

void SpreadCells(gui::Component &strip)
{
    // There is one gap more than cells: three cells in a width of 600 are centred at 150, 300 and
    // 450.
    const float pitch = strip.Width() / float(strip.ChildCount() + 1);
    for(int slot = 0; slot < strip.ChildCount(); ++slot)
    {
        gui::Object &cell = strip.ChildAt(slot);
        cell.SetPivot({0.5f, 0.5f}, true);
        // Cells shrink but never grow. At a pitch of 150, a cell 190 wide is scaled to 150 / 200 =
        // 0.75, if its height allows that.
        cell.SetScale(std::min({1.f, pitch / (cell.Width() + leastGap), strip.Height() / cell.Height()}));
        cell.SetPosition({pitch * float(slot + 1), strip.Height() / 2});
    }
}

std::unique_ptr<gui::Component> GetDisposableLevelRewardUI(const RewardSetInfo &rewardSetInfo, Vec2 size, const StripLosses &losses)
{
    auto strip = std::make_unique<gui::Component>();
    strip->SetSize(size);
    for(const auto &[type, count] : GetRewardTypeCnt(rewardSetInfo))
    {
        gui::Transition::Options inTurn;
        // The count before adding is the cell's index, so the hops start after 0.4, 0.52 and 0.64
        // seconds.
        inTurn.delay = firstHop + betweenHops * float(strip->ChildCount());
        auto &cell = strip->AddNew(UI_LimitGift4Item::CreateInstance());
        cell.m_ItemType.Select(int(type));
        cell.m_NumText.SetText(RewardAmountText(type, count));
        cell.m_FontColor.Select(losses.fontColor);
        cell.m_showCross.Select(losses.showCross ? "yes" : "no");
        if(!losses.showCross)
            cell.m_Hop.Play(inTurn);
    }
    // The lost heart is a flag that converts to 0 or 1, so it shows as "x1" or not at all.
    const std::pair<const char *, int> gathered[] = {
        {"HpCnt", losses.loseHeart}, {"GoldSkin", losses.collectGoldCount}, {"Star", losses.starCount}};
    for(const auto &[kind, count] : gathered)
        if(count > 0)
        {
            auto &cell = strip->AddNew(UI_LimitGift4Item::CreateInstance());
            cell.m_ItemType.Select(kind);
            cell.m_NumText.SetText(Format("x{0}", count));
            cell.m_showCross.Select("minus");
        }
    // This has to follow the last added cell, because the spacing depends on their number.
    SpreadCells(*strip);
    return strip;
}

void ShowRewardStrip(gui::Component &place, const RewardSetInfo &rewards, const StripLosses &losses)
{
    place.RemoveChildren();
    place.AddChild(GetDisposableLevelRewardUI(rewards, place.Size(), losses));
}
