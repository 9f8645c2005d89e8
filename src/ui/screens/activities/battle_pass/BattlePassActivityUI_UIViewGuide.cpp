// The pass screen's guide on the first visit of a season. It ends with the screen, and runs again until it has been seen to its end.
#include "engine/base/Scheduler.h"
#include "engine/gui/Stage.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiActivityBattlePass/UI_BattlePassListItemCom.h"
#include "ui/screens/activities/battle_pass/BattlePassActivityUI_UIView.h"
#include "ui/screens/activities/battle_pass/BattlePassSkin.h"
#include "ui/screens/common/UntilClosed.h"
#include <cmath>

using namespace GuiActivityBattlePass;

Task<> BattlePassActivityUI_UIView::GuideStart()
{
    co_await ShowWholeTrack();
    ui().m_GuideMask.SetVisible(true);
    ui().m_Ef_MaskFadeIn.Play();
    if(const BigBubbleInfo first = GetBubbleInfo(0, PassSide::Free); first.canClaim && first.rewardSetInfo)
        co_await GuideToCell(PassSide::Free, "reward", &guideNeedClaimReward);
    co_await GuideToProgressBar();
    co_await UntilClosed(UISortingOrder::BattlePassTipUI_UIView);
    if(!BattlePass().HasBuyVip())
    {
        co_await GuideToCell(PassSide::Vip, "locked", &guideNeedClickLocked);
        co_await UntilClosed(UISortingOrder::PurchaseBattlePassCom_UIView);
    }
    ui().m_GuideMask.SetVisible(false);
}

// Shows the vault, then glides to the top: it speeds up for half of the way and slows down for the other half.
Task<> BattlePassActivityUI_UIView::ShowWholeTrack()
{
    constexpr float acceleration = 3600; // units per second squared
    const gui::InputLock lock;
    gui::List &list = ui().m_List_BattlePass;
    list.SetOffset(list.Range());
    co_await Seconds(1);

    const float start = list.Offset().y, duration = 2 * std::sqrt(start / acceleration);
    for(float time = 0; time < duration; time += float(Scheduler::Current().FrameTime()))
    {
        const float left = duration - time;
        list.SetOffset({0, time < left ? start - acceleration * time * time / 2 : acceleration * left * left / 2});
        co_await NextFrame();
    }
    list.SetOffset({0, 0});
    co_await Seconds(0.5);
}

// Puts a copy of a first-row cell above the mask, since the real one belongs to the list's pool, and waits until `waiting` is cleared.
Task<> BattlePassActivityUI_UIView::GuideToCell(PassSide side, std::string page, bool *waiting)
{
    auto *row = dynamic_cast<UI_BattlePassListItemCom *>(RowOf(0));
    if(!row)
        co_return;
    const Cell &real = side == PassSide::Free ? row->m_Com_LeftBubble : row->m_Com_RightBubble;
    Cell &copy = ui().m_GuideCell;
    copy.SetPosition(real.ToOther(ui(), Vec2()));
    SetBigBubble(copy, GetBubbleInfo(0, side));
    const bool isRight = side == PassSide::Vip; // a left hand, so that the wrist stays on the screen
    ui().m_GuideHand.SetScale({isRight ? -1.f : 1.f, 1});
    ui().m_GuideHand.SetPosition(copy.Position() + Vec2{copy.Width() * (isRight ? 0.5f : 0.75f), copy.Height() * 0.75f});
    ui().m_Guide.Select(page);
    ui().m_GuideTip.m_Ef_FadeIn.Play();

    *waiting = true;
    // A purchase that arrives meanwhile leaves nothing locked to tap.
    co_await Until([waiting, side] { return !*waiting || (side == PassSide::Vip && BattlePass().HasBuyVip()); });
    ui().m_Guide.Select("off");
}

Task<> BattlePassActivityUI_UIView::GuideToProgressBar()
{
    UI_PB_BattlePass &bar = dataProgressBar();
    bar.SetSortingOrder(1);
    ui().m_GuideHand.SetPosition(bar.Position() + Vec2{bar.Width() / 2, bar.Height() * 0.75f});
    ui().m_Guide.Select("bar");
    ui().m_GuideTip.m_Ef_FadeIn.Play();
    ui().m_GuideMask.OnClick([this] {
        if(guideNeedClickPB)
            OnClickTip();
    });

    guideNeedClickPB = true;
    co_await Until([this] { return !guideNeedClickPB; });
    bar.SetSortingOrder(0);
    ui().m_Guide.Select("off");
}
