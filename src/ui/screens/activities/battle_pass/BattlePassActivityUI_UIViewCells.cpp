// The pass screen's reward cells: drawing them, their tips, and claiming.
#include "engine/gui/Package.h"
#include "engine/gui/Stage.h"
#include "platform/device/PlatformUtilityManager.h"
#include "ui/GuiActivityBattlePass/UI_BattlePassRewardGetFlyCom.h"
#include "ui/screens/activities/battle_pass/BattlePassActivityUI_UIView.h"
#include "ui/screens/activities/battle_pass/BattlePassSkin.h"
#include "ui/screens/activities/battle_pass/CardRewards.h"
#include "ui/screens/common/GuiExtension.h"
#include "ui/screens/common/RewardCell.h"
#include "ui/screens/home/RewardBubble.h"

using namespace GuiActivityBattlePass;
using GuiGameStage::UI_RewardItemCom;
using TipType = BigBubbleInfo::TipType;

// Levels are measured against TempChestID, the level the screen has animated up to, and not the
// pass's CurrentChestID. A row therefore turns claimable only once AnimateRows has moved
// TempChestID past it.
BigBubbleInfo BattlePassActivityUI_UIView::GetBubbleInfo(int level, PassSide side) const
{
    return BigBubbleInfo(BattlePass(), level, side, TempChestID);
}

// A level's icon is one of the game's pictures or one of the pass's own.
static std::string IconUrl(const std::string &name)
{
    const std::string shared = GuiExtension::GetItemUrl(ResBundleEnum::GuiGameStage, name);
    // The shared package wins when both have the name. The pass's own address is returned
    // unchecked.
    return gui::Packages::FindPicture(shared) ? shared : GuiExtension::GetItemUrl(ResBundleEnum::GuiActivityBattlePass, name);
}

void BattlePassActivityUI_UIView::SetBigBubble(Cell &cell, const BigBubbleInfo &info)
{
    cell.m_type.Select(int(info.leftOrRight));
    cell.m_locked.Select(info.locked);
    cell.m_CanClaim.Select(info.canClaim);
    cell.m_complete.Select(info.completed);
    cell.m_RewardIcon.SetUrl(IconUrl(info.RewardIcon));
    // isSingleReward implies exactly one entry, so index 0 exists; several rewards or none show no
    // amount.
    cell.m_NumText.SetText(info.isSingleReward ? RewardAmountText(info.RewardTypeCntDic[0].first, info.RewardTypeCntDic[0].second) : "");
    // The handler keeps only level and side and builds the info anew at each tap, because a claim
    // or a purchase may have changed the state since the cell was drawn.
    cell.OnClick(
        [this, &cell, level = info.ActivityInfoId, side = info.leftOrRight] { OnClickBlockBtn(cell, GetBubbleInfo(level, side)); });
    cell.TouchBegin().Add(this, [](gui::Touch &) { PlatformUtilityManager::Vibrator(); });
    if(info.leftOrRight == PassSide::Vip)
        PlayHighlight(cell.m_Ef_HighLight);
}

void BattlePassActivityUI_UIView::OnClickBlockBtn(Cell &cell, const BigBubbleInfo &info)
{
    const TipType type = info.GetTipType();
    // OnGetReward takes its info by value, since it goes on waiting after this reference has
    // ended.
    if(type == TipType::Claim)
        return Run(OnGetReward(cell, info));
    // A reached premium cell usually shakes and shows a tip. It leads to the purchase only when
    // the guide waits for this tap or the level has no premium reward set.
    if(type == TipType::NeedsVip && (guideNeedClickLocked || info.isZeroTypeVipReward))
    {
        // Clearing the flag releases GuideToCell.
        guideNeedClickLocked = false;
        return OnActivateBattlePass();
    }
    cell.m_ani_LockShake.Play();
    // ListRewards needs more than one reward, so rewardSetInfo is not null here. The other types
    // use their number as the page of the tip's m_type, so the enum and those pages must keep the
    // same order.
    if(type == TipType::ListRewards)
        ShowRewardBubble(ui(), cell, *info.rewardSetInfo);
    else
        ShowTip(cell, int(type));
}

void BattlePassActivityUI_UIView::OnClickFinalReward(gui::Object &chest, gui::Transition &shake)
{
    if(BattlePass().HasBuyVip())
        return;
    shake.Play();
    ShowTip(chest, ui().m_bubbleTip.m_type.FindPage("vault"));
}

// The tip hangs below its target in the upper part of the list and stands above it in the lower part.
void BattlePassActivityUI_UIView::ShowTip(const gui::Object &target, int page)
{
    if(ui().m_GuideMask.Visible()) // the tip would lie below it
        return;
    auto &tip = ui().m_bubbleTip;
    const gui::List &list = ui().m_List_BattlePass;
    const Vec2 top = target.ToOther(ui(), {target.Width() / 2, 0});
    // With a list at y 300 and 1200 high, a tip of 200 and a target of 150, the limit is 300 +
    // 1200 - 200 - 150 - 450 = 700. A target at 650 gets its tip below, at 650 + 150 - 30 = 770;
    // one at 800 gets it above, at 800 - 200 + 30 = 630.
    const bool above = top.y > list.Y() + list.Height() - tip.Height() - target.Height() - 450;
    tip.m_type.Select(page);
    tip.m_Direction.Select(above ? "above" : "below");
    tip.SetPosition({top.x - tip.Width() / 2, above ? top.y - tip.Height() + 30 : top.y + target.Height() - 30});
    tip.SetVisible(true);
    tip.m_Show.Play();
}

void BattlePassActivityUI_UIView::CloseTipWindown() { ui().m_bubbleTip.SetVisible(false); }

// Fills the fly with as many rewards as it has room for, centred, and returns their cells.
static std::vector<UI_RewardItemCom *> FillFly(UI_BattlePassRewardGetFlyCom &fly, const RewardCounts &rewards)
{
    std::vector<UI_RewardItemCom *> cells = {&fly.m_com2_1, &fly.m_com2_2, &fly.m_com2_3, &fly.m_com2_4, &fly.m_com2_5};
    // The fly has five cells, so a sixth reward and later ones are not drawn in it.
    cells.resize(std::min(cells.size(), rewards.size()));
    // Fewer than three cells keep the spacing of three. In a fly 600 wide, two cells are 200
    // apart, at -100 and +100 from the middle, and five are 120 apart, from -240 to +240.
    const float pitch = fly.Width() / float(std::max<std::size_t>(cells.size(), 3));
    for(std::size_t i = 0; i < cells.size(); ++i)
    {
        UI_RewardItemCom &cell = *cells[i];
        ShowReward(cell, rewards[i].first, rewards[i].second, "04");
        cell.SetX((fly.Width() - cell.Width()) / 2 + (float(i) - float(cells.size() - 1) / 2) * pitch);
        fly.m_Ef.SetHook(Format("play{0}", i + 1), [&cell] {
            cell.SetVisible(true);
            cell.m_Ef_Pop.Play();
        });
    }
    return cells;
}

// Card packs are opened on the home screen. If this screen closes before the fly has ended, the pop-up queue opens them later.
Task<> BattlePassActivityUI_UIView::OnGetReward(Cell &cell, BigBubbleInfo info)
{
    // Comes before any drawing: if the claim is refused, there is no fly and the cell stays as it
    // was.
    if(!BattlePass().SetHasGetReward(info.ActivityInfoId, info.leftOrRight))
        co_return;
    auto &fly = ui().AddNew(UI_BattlePassRewardGetFlyCom::CreateInstance());
    fly.SetPosition(ui().FromStage(cell.Center()) - fly.Size() / 2);
    fly.SetSortingOrder(2);
    const std::vector<CardTypeAndReward> cards = GetCardsDic(info.RewardTypeCntDic, FillFly(fly, info.RewardTypeCntDic));
    // The info is built again because the one passed in still holds the state before the claim.
    SetBigBubble(cell, GetBubbleInfo(info.ActivityInfoId, info.leftOrRight));
    cell.m_Ef_Claim.Play();
    // During the guide, cell is the copy above the mask, so the real row needs this refresh to
    // show the claim.
    ui().m_List_BattlePass.Refresh();

    std::optional<gui::InputLock> lock;
    if(!cards.empty())
        lock.emplace();
    co_await fly.m_Ef.Played();
    if(!cards.empty())
    {
        // Started through GameEntry and not through the screen's own Run, because the screen
        // closes on the next line.
        GameEntry::Run(PlayCardAnimation(cards));
        Close();
        co_return;
    }
    fly.RemoveFromParent();
    // Cleared only after the fly has ended, so the guide moves on to its next step then. The old
    // value keeps the purchase offer from opening in the middle of the guide.
    const bool guided = std::exchange(guideNeedClaimReward, false);
    if(!guided && BattlePass().IsAllFinish() && !BattlePass().HasBuyVip())
        OnActivateBattlePass();
}
