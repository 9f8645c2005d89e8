// The windows of a season's end: the announcement, then the vault's chest, then the rewards that were not claimed.
#include "engine/gui/Stage.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiActivityBattlePass/UI_BattlePassEndUI.h"
#include "ui/GuiActivityBattlePass/UI_BattlePassGainUnclaimedUI.h"
#include "ui/GuiActivityBattlePass/UI_Com_UnclaimedItem.h"
#include "ui/screens/activities/battle_pass/BattlePassSkin.h"
#include "ui/screens/common/AnimationController.h"
#include "ui/screens/common/CardPacks.h"
#include "ui/screens/common/GuiExtension.h"
#include "ui/screens/common/RewardCell.h"
#include "ui/screens/common/UntilClosed.h"
#include "ui/screens/home/chests/OpenedChest.h"

using namespace GuiActivityBattlePass;

// Tells that the season is over. Closing it, in any way, starts the settlement.
class BattlePassEndUI_UIView final : public ScreenOf<UI_BattlePassEndUI>
{
public:
    void OnOpen();

private:
    // Run by GameEntry, and static, because the settlement goes on after this window has closed
    // and must not use its members.
    void OnCloseHandle() override { GameEntry::Run(CloseFuncBeforeClose()); }
    static Task<> CloseFuncBeforeClose();
};

void BattlePassEndUI_UIView::OnOpen()
{
    ui().m_ctrl_skin.Select(BattlePassSkin::Page());
    ui().m_load_Decoration_1.SetUrl(BattlePassSkin::Current().labelUrl);
    ui().m_btn_Close.OnClick([this] { Close(); });
    ui().m_btn_Continue.OnClick([this] { Close(); });
}

Task<> BattlePassEndUI_UIView::CloseFuncBeforeClose()
{
    // Without coins in the vault the chest is skipped and the unclaimed rewards follow at once.
    if(const int coins = BattlePass().GainFinalReward(); coins > 0)
    {
        const OpenedChest vault{.chestType = ChestType::BattlePass, .rewards = {{RewardType::GoldCnt, coins}}};
        GameEntry::UIManager().OpenUI(UISortingOrder::OpenChestUI_UIView, vault);
        co_await UntilClosed(UISortingOrder::OpenChestUI_UIView);
    }
    // Waits for the chest to be closed, so that the two windows do not lie over each other.
    BattlePass().ReadyAndPopGainUnclaimedRewardUI();
}

// Lists the rewards that the settlement has granted. A tap sends them to their counters, and closing it finishes the season.
class BattlePassGainUnclaimedUI_UIView final : public ScreenOf<UI_BattlePassGainUnclaimedUI>
{
public:
    Task<> OnOpen();

private:
    void InitRewardList();
    void OnCloseHandle() override;
    // OnCloseHandle resets coins as well; whichever comes second finds it empty and does nothing.
    void OnDisable() override { coins.reset(); }
    static void OnCloseCallback() { BattlePass().CheckEndPeriod(); }

    RewardCounts rewards;
    std::optional<AnimationController::GoldInAir> coins;
};

Task<> BattlePassGainUnclaimedUI_UIView::OnOpen()
{
    // Held until the opening animation reaches its "Over" label, so that a tap cannot close the
    // window before the rewards have appeared.
    const gui::InputLock lock;
    // Kept in a member because OnCloseHandle pairs row i of the list with rewards[i]; the order
    // must not change in between.
    rewards = BattlePass().GetUnclaimedRewards();
    coins.emplace(GameEntry::AnimationController(), rewards);
    InitRewardList();
    SetCloseAction(OnCloseCallback);
    ui().OnClick([this] { Close(); });
    co_await Seconds(ui().m_Open.LabelTime("Over"));
}

void BattlePassGainUnclaimedUI_UIView::InitRewardList()
{
    gui::List &list = ui().m_list_Reward;
    // Taken before ResizeToFit changes the height. A list at y 400 and 600 high has its middle at
    // 700; shrunk to 300, it moves to 700 - 150 = 550 and stays centred.
    const Vec2 middle = list.Position() + list.Size() / 2;
    list.Show<UI_Com_UnclaimedItem>(int(rewards.size()), [this](int index, UI_Com_UnclaimedItem &item) {
        const auto &[type, count] = rewards[std::size_t(index)];
        item.m_ldr_Icon.SetUrl(GuiExtension::GetRewardItemUrl(type));
        item.m_txt_Count.SetText(RewardAmountText(type, count));
        // Each item starts at scale zero and waits for its pop, one after the other: 0.2 s for the
        // first, 0.28 s for the second, 0.36 s for the third.
        item.SetScale(0);
        item.m_Pop.Play({.delay = 0.2f + 0.08f * float(index)});
    });
    list.ResizeToFit();
    list.SetY(middle.y - list.Height() / 2);
}

// Card packs stay behind: the pop-up queue opens them next.
void BattlePassGainUnclaimedUI_UIView::OnCloseHandle()
{
    AnimationController &flights = GameEntry::AnimationController();
    coins.reset();
    for(std::size_t i = 0; i < rewards.size(); ++i)
    {
        // A reward whose row is null gets no flight. The cast relies on the list being filled with
        // UI_Com_UnclaimedItem alone.
        const auto *item = static_cast<UI_Com_UnclaimedItem *>(ui().m_list_Reward.RowAt(int(i)));
        if(item && !IsCardPack(rewards[i].first))
            GameEntry::Run(flights.FlyRewardToUI(item->m_ldr_Icon.Center(), item->m_ldr_Icon.Width(), rewards[i].first, rewards[i].second));
    }
}

// OpenUI is given only a UISortingOrder value; these objects tie each value to its window class.
static const Screen<BattlePassEndUI_UIView> endScreen(UISortingOrder::BattlePassEndUI_UIView);
static const Screen<BattlePassGainUnclaimedUI_UIView> unclaimedScreen(UISortingOrder::BattlePassGainUnclaimedUI_UIView);
