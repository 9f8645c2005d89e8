/*
 * Shows how far the displayed month has come and plays the celebration after a win. ShowProgress
 * draws bar, count and boxes from two numbers: InitProgress passes the recorded ones, while
 * InitProgressWithTween first passes the state before the payment and ends on the recorded one.
 * All of it reads currentMonth, so ShowMonth has to set that first.
 */
#include "data/config/ConfigManager.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/base/Text.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/screens/activities/daily/DailyActivityUI_UIView.h"
#include "ui/screens/common/AnimationController.h"
#include "ui/screens/common/UntilClosed.h"
#include "ui/screens/home/RewardBubble.h"
#include "ui/screens/home/chests/OpenedChest.h"
#include <algorithm>

// The calendar's progress bar, its boxes and the celebration of a won day.

static constexpr auto &thresholds = ActivityDailyChallengeNew::boxThresholds;

// Each third fills by its own scale, so equal wins can move the bar by different amounts. With
// thresholds of 5, 10 and 20 at indexes 1 to 3, 15 wins would give (1 + 1 + 0.5) * 100 / 3, about
// 83. The thresholds must rise strictly, or a third would divide by zero.
float DailyActivityUI_UIView::GetProgressUIValue(int wins)
{
    const auto third = [wins](int from, int to) { return std::clamp(float(wins - from) / float(to - from), 0.f, 1.f); };
    return (third(0, thresholds[1]) + third(thresholds[1], thresholds[2]) + third(thresholds[2], thresholds[3])) * 100 / 3;
}

// The index runs from 0 to 3; at() throws for anything else.
GuiActivityDaily::UI_DailyBox &DailyActivityUI_UIView::BoxAt(int index) const
{
    auto &panel = Page().m_DailyProgressCom;
    return *std::array{&panel.m_Box1, &panel.m_Box2, &panel.m_Box3, &panel.m_Box4}.at(index);
}

void DailyActivityUI_UIView::InitProgress()
{
    ShowProgress(Daily().GetThisMonthCompleteCount(currentMonth), Daily().GetThisMonthRewardCount(currentMonth));
}

void DailyActivityUI_UIView::ShowProgress(int wins, int openBoxes)
{
    auto &panel = Page().m_DailyProgressCom;
    panel.m_MonthProgress.SetValue(GetProgressUIValue(wins));
    panel.m_DailyValueText.SetText(ToText(wins));
    for(int box = 0; box < int(thresholds.size()); ++box)
        BoxAt(box).m_state.Select(box < openBoxes ? "open" : "closed");
}

void DailyActivityUI_UIView::OnClickBox(int index)
{
    StopDailyGuideTipAnimation();
    const std::vector<int> rewardIds = Daily().GetThisMonthRewardIdList(currentMonth);
    // Only a box that is still closed shows its reward, and the second test keeps the index inside
    // the month's reward list.
    if(index >= Daily().GetThisMonthRewardCount(currentMonth) && index < int(rewardIds.size()))
        ShowRewardBubble(ui(), BoxAt(index), rewardIds[index]);
}

// ---- the celebration ----

void DailyActivityUI_UIView::Update()
{
    if(ui().m_GoldCounter.OnScreen())
        GameEntry::AnimationController().ShowGoldOn(ui().m_GoldCounter);
}

// Joins the lists without merging them: two boxes with the same reward type leave two entries. No
// boxes give an empty list.
static RewardCounts RewardsOf(const std::vector<ActivityDailyChallengeNew::Box> &boxes)
{
    RewardCounts all;
    for(const ActivityDailyChallengeNew::Box &box : boxes)
        for(const auto &reward : GetRewardTypeCnt(GameEntry::ConfigManager().rewardSetInfoDic[box.rewardId]))
            all.push_back(reward);
    return all;
}

// Everything is paid already. The screen starts from the state before the win and catches up.
Task<> DailyActivityUI_UIView::InitProgressWithTween(Payment payment)
{
    // The payment is taken by value because this coroutine goes on after OnOpen, which owns the
    // original, has returned. The input lock is a local too and holds until the last box has been
    // opened.
    AnimationController &flights = GameEntry::AnimationController();
    AnimationController::GoldInAir dayCoins(flights, payment.coins), boxCoins(flights, RewardsOf(payment.boxes));
    const InputLock lock(*this);
    const int wins = Daily().GetThisMonthCompleteCount(currentMonth);
    // With 7 wins and one box just paid, this shows 6 wins and one open box fewer than recorded.
    ShowProgress(std::max(wins - 1, 0), Daily().GetThisMonthRewardCount(currentMonth) - int(payment.boxes.size()));
    flights.ShowGoldOn(ui().m_GoldCounter);
    ui().m_GoldCounter.SetVisible(true);
    co_await NextFrame();
    co_await UntilClosed(UISortingOrder::ChangeSceneUI_UIView);

    co_await CellOf(payment.day).m_Won.Played();
    dayCoins.LandAllBut(0); // the flight holds them back from here on
    co_await flights.MoveExistedGold(CellOf(payment.day), ui().m_GoldCounter, payment.coins);
    Page().m_DailyProgressCom.m_MonthProgress.TweenValue(GetProgressUIValue(wins), 0.5f);
    // Lasts as long as the bar's tween, so InitProgress sets the final count and boxes once the
    // bar has arrived.
    co_await Seconds(0.5);
    InitProgress();
    co_await Page().m_DailyProgressCom.m_Count.Played();

    boxCoins.LandAllBut(0); // likewise the chest window, which shows several boxes one after the other
    for(const ActivityDailyChallengeNew::Box &box : payment.boxes)
        OpenBox(box);
}

void DailyActivityUI_UIView::OpenBox(ActivityDailyChallengeNew::Box box)
{
    // The box's index is counted on from ChestType::Month, so index 2 gives the type two places
    // after it.
    GameEntry::UIManager().OpenUI(UISortingOrder::OpenChestUI_UIView,
                                  OpenedChest{.rewardId = box.rewardId, .chestType = ChestType::Month + box.index});
}
