/*
 * Shows seven days of presents and hands out today's. OnOpen keeps a copy of the gifts, and
 * `collected` serves both as the number of finished days and as the index of today, counted from
 * 0. Days 0 to 5 are rows of a list, while day 6 is a separate long item with its own list of
 * rewards, so the code treats it apart throughout.
 */
#include "ui/screens/popups/SignInUI_UIView.h"
#include "engine/base/Text.h"
#include "ui/GuiGameStage/UI_SignInItem.h"
#include "ui/GuiGameStage/UI_SignInPropItem.h"
#include "ui/screens/GuiExtension.h"

using GuiGameStage::UI_SignInItem, GuiGameStage::UI_SignInPropItem;

static const Screen<SignInUI_UIView> screen(UISortingOrder::SignInUI_UIView);

static void Show(UI_SignInPropItem &cell, const std::pair<RewardType, int> &reward)
{
    // The reward's enum value picks the page, so the pages must keep the order of RewardType.
    cell.m_ItemType.Select(int(reward.first));
    cell.m_PropIconLoader.SetUrl(GuiExtension::GetRewardItemUrl(reward.first));
    cell.m_NumText.SetText(GuiExtension::GetRewardItemText(reward.first, reward.second));
}

void SignInUI_UIView::OnOpen(const SignInGifts &opened)
{
    gifts = opened;
    // Makes the indices 0 to 6 valid: missing days become empty ones.
    gifts.days.resize(7);
    auto &window = ui().m_SignInCom;
    const auto mark = [&](auto &item, int day) {
        // With `collected` = 2, days 0 and 1 are collected, day 2 is today, and the rest are open.
        item.m_state.Select(day < gifts.collected ? "collected" : "open");
        item.m_day.Select(day == gifts.collected ? "today" : "other");
    };
    for(int day = 0; day < 6; ++day)
    {
        auto &item = static_cast<UI_SignInItem &>(*window.m_SignInItemList.RowAt(day));
        mark(item, day);
        for(const auto &reward : gifts.days[std::size_t(day)])
            Show(item.m_SignInPropItem, reward);
    }
    mark(window.m_SignInLongItem, 6);
    const RewardCounts &last = gifts.days[6];
    window.m_SignInLongItem.m_PropList.Show<UI_SignInPropItem>(
        int(last.size()), [&last](int index, UI_SignInPropItem &cell) { ::Show(cell, last[std::size_t(index)]); });
    // The renderer refers to a day inside `gifts`, which the next OnOpen replaces, so it must not
    // outlive this call.
    window.m_SignInLongItem.m_PropList.SetRenderer({});
    window.m_ReceiveBtn.SetEnabled(gifts.collected < 7 && gifts.receive);
    window.m_ReceiveBtn.OnClick([this] { Run(OnReceive()); });
}

void SignInUI_UIView::OnLanguage()
{
    auto &window = ui().m_SignInCom;
    for(int day = 0; day < 6; ++day)
        static_cast<UI_SignInItem &>(*window.m_SignInItemList.RowAt(day)).m_DayText.SetText(GetLang(Format("Day {0}", day + 1)));
    window.m_SignInLongItem.m_DayText.SetText(GetLang("Day 7"));
}

// The present is the player's with the tap; the rest is only a picture.
Task<> SignInUI_UIView::OnReceive()
{
    const InputLock lock(*this);
    // Taking the function out leaves `gifts.receive` empty, so a second run gives nothing.
    const std::function<void()> receive = std::exchange(gifts.receive, {});
    if(!receive)
        co_return;
    receive();
    if(gifts.showFlight)
        SetCloseAction(gifts.showFlight);

    auto &window = ui().m_SignInCom;
    // `collected` is not raised here, so it still points at today's item.
    if(gifts.collected < 6)
    {
        auto &item = static_cast<UI_SignInItem &>(*window.m_SignInItemList.RowAt(gifts.collected));
        co_await item.m_SignInPropItem.m_Ef_Scale.Played();
        item.m_state.Select("collected");
        co_await item.m_Ef_Complete.Played();
    }
    else
    {
        auto &item = window.m_SignInLongItem;
        for(int i = 0; i < item.m_PropList.Count(); ++i)
            static_cast<UI_SignInPropItem &>(*item.m_PropList.RowAt(i)).m_Ef_Scale.Play();
        co_await Seconds(0.3);
        item.m_state.Select("collected");
        co_await item.m_Ef_Complete.Played();
    }
    co_await Seconds(0.3);
    Close();
}
