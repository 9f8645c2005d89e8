/*
 * Draws the seven daily gifts and hands out today's. OnOpen copies the reward list and today's
 * index from the activity, marks each day and wires the button. A tap starts OnReceive, which
 * grants the gift first, then ticks off the item and finally sends the rewards flying while the
 * window fades. The flight uses the counts copied in OnOpen, so it does not depend on what the
 * activity reports after the grant.
 */
#include "activities/sign_in/ActivitySignIn.h"
#include "data/player/DataManager.h"
#include "engine/base/Text.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiGameStage/UI_SignInItem.h"
#include "ui/GuiGameStage/UI_SignInPropItem.h"
#include "ui/GuiGameStage/UI_SignInUI.h"
#include "ui/screens/common/AnimationController.h"
#include "ui/screens/common/GuiExtension.h"
#include "ui/screens/common/RewardCell.h"

using GuiGameStage::UI_SignInItem, GuiGameStage::UI_SignInPropItem;

namespace
{
// Shows the gifts of seven days and lets the player take today's. If it is closed without a tap, today's gift remains available.
class SignInUI_UIView final : public ScreenOf<GuiGameStage::UI_SignInUI>
{
public:
    void OnOpen();

private:
    void OnLanguage() override;
    // Valid for days 0 to 5 only; the seventh day is a separate component of another type, hence
    // the branches on 6.
    UI_SignInItem &Item(int day) const { return static_cast<UI_SignInItem &>(*ui().m_SignInCom.m_SignInItemList.RowAt(day)); }
    Task<> OnReceive();
    Task<> TickOffToday();

    int today = 0; // 6: the last day, which has a wider item
    RewardCounts rewardTypeCntDic;
};
}

static const Screen<SignInUI_UIView> screen(UISortingOrder::SignInUI_UIView);

static ActivitySignIn &SignIn() { return GameEntry::DataManager().Get<ActivitySignIn>(); }

static void Show(UI_SignInPropItem &cell, const std::pair<RewardType, int> &reward)
{
    cell.m_ItemType.Select(int(reward.first));
    cell.m_PropIconLoader.SetUrl(GuiExtension::GetRewardItemUrl(reward.first));
    cell.m_NumText.SetText(RewardAmountText(reward.first, reward.second));
}

void SignInUI_UIView::OnOpen()
{
    std::vector<RewardCounts> days = SignIn().GetRewardList();
    // Pads a shorter list with empty days, so that the fixed indices up to 6 below exist.
    days.resize(7);
    today = SignIn().CurrentProgress;
    // Indexed without a check: CurrentProgress must lie between 0 and 6.
    rewardTypeCntDic = days[std::size_t(today)];

    auto &window = ui().m_SignInCom;
    // Generic because the last day's item has its own type. With today = 2, days 0 and 1 are
    // "collected", day 2 is "open" and "today", and later days are "open" and "other".
    const auto mark = [this](auto &item, int day) {
        item.m_state.Select(day < today ? "collected" : "open");
        item.m_day.Select(day == today ? "today" : "other");
    };
    // Each of these days has a single cell, so a second reward would overwrite the first.
    for(int day = 0; day < 6; ++day)
    {
        mark(Item(day), day);
        for(const auto &reward : days[std::size_t(day)])
            Show(Item(day).m_SignInPropItem, reward);
    }
    mark(window.m_SignInLongItem, 6);
    // The callback owns a copy of the last day, since `days` ends with this method.
    window.m_SignInLongItem.m_PropList.Show<UI_SignInPropItem>(
        int(days[6].size()), [last = days[6]](int index, UI_SignInPropItem &cell) { Show(cell, last[std::size_t(index)]); });
    window.m_ReceiveBtn.SetEnabled(SignIn().CanPopWindow());
    window.m_ReceiveBtn.OnClick([this] { Run(OnReceive()); });
}

void SignInUI_UIView::OnLanguage()
{
    for(int day = 0; day < 6; ++day)
        Item(day).m_DayText.SetText(GetLang(Format("Day {0}", day + 1)));
    ui().m_SignInCom.m_SignInLongItem.m_DayText.SetText(GetLang("Day 7"));
}

// Grants the gift immediately; the rest is animation. The pop-up queue waits for this window and therefore also for the flight.
Task<> SignInUI_UIView::OnReceive()
{
    const InputLock lock(*this);
    AnimationController &sky = GameEntry::AnimationController();
    // Must be read before the grant. If the counter reads 500 here and 600 afterwards, the
    // difference of 100 goes to the guard below, which lives until today's item has been ticked
    // off.
    const int before = sky.ShownGold();
    SignIn().ReceiveSignReward();
    {
        const AnimationController::GoldInAir notYetShown(sky, sky.ShownGold() - before);
        co_await TickOffToday();
    }
    ui().m_CloseTr.Play(); // together with the flight, which dims the screen: the home page would flash up in between
    co_await sky.HomeUIFlyItems(rewardTypeCntDic);
    // The closing transition has already been played above, so no second one is wanted.
    CloseNoAni();
}

Task<> SignInUI_UIView::TickOffToday()
{
    if(today < 6)
    {
        UI_SignInItem &signInItem = Item(today);
        co_await signInItem.m_SignInPropItem.m_Ef_Scale.Played();
        signInItem.m_state.Select("collected");
        co_await signInItem.m_Ef_Complete.Played();
        co_return;
    }
    auto &signInLongItem = ui().m_SignInCom.m_SignInLongItem;
    float seconds = 0;
    // All cells hop at once and are waited for together, for the length of the last one. An empty
    // list leaves the wait at 0 seconds.
    for(int i = 0; i < signInLongItem.m_PropList.Count(); ++i)
    {
        gui::Transition &hop = static_cast<UI_SignInPropItem &>(*signInLongItem.m_PropList.RowAt(i)).m_Ef_Scale;
        hop.Play();
        seconds = hop.Length();
    }
    co_await Seconds(seconds);
    signInLongItem.m_state.Select("collected");
    co_await signInLongItem.m_Ef_Complete.Played();
}
