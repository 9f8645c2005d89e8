/*
 * Grants the reward set in OnOpen, before anything is shown, so closing the window early loses
 * nothing. The tap only starts CloseChestUI, which sends the ordinary rewards off together, waits
 * for them, and then opens the card packs one by one.
 */
#include "data/player/DataManager.h"
#include "data/tables/RewardSetInfo.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GoodModels.h"
#include "ui/GuiGameStage/UI_FullSCreenRewardUI.h"
#include "ui/GuiGameStage/UI_ReturnPropItem.h"
#include "ui/screens/common/AnimationController.h"
#include "ui/screens/common/CardPacks.h"
#include "ui/screens/common/GuiExtension.h"
#include "ui/screens/common/RewardCell.h"
#include "ui/screens/home/chests/FullSCreenRewardUIPram.h"
#include <optional>

using GuiGameStage::UI_ReturnPropItem;

// Grants a reward set when it opens and shows it. A tap sends the rewards to their counters.
class FullSCreenRewardUI_UIView final : public ScreenOf<GuiGameStage::UI_FullSCreenRewardUI>
{
public:
    void OnOpen(FullSCreenRewardUIPram pram);

private:
    // Reads the key from the stored parameter, so the text can be set again in another language
    // while the window is open.
    void OnLanguage() override { ui().m_TipText.SetText(GetLang(rewardUIParam.TipText)); }
    void OnDisable() override;
    void RewardListItemRenderer(int index, UI_ReturnPropItem &cell) const;
    Task<> CloseChestUI();

    FullSCreenRewardUIPram rewardUIParam;
    RewardCounts CurrentAward;
    // Made with the gold of the granted set. It is dropped when the rewards fly off, or in
    // OnDisable if that never happens.
    std::optional<AnimationController::GoldInAir> notYetShown;
};

static const Screen<FullSCreenRewardUI_UIView> screen(UISortingOrder::FullSCreenRewardUI_UIView);

void FullSCreenRewardUI_UIView::OnOpen(FullSCreenRewardUIPram pram)
{
    // Opening the showing window again with the same reward must not grant it twice. A different
    // reward is granted and replaces the shown one.
    if(IsShowing() && pram.RewardId == rewardUIParam.RewardId) // already granted
        return;
    rewardUIParam = std::move(pram);
    // If the set cannot be granted, the list stays empty instead of showing the previous reward.
    CurrentAward.clear();
    if(const RewardSetInfo *set = GameEntry::DataManager().AddRewardSet(rewardUIParam.RewardId, rewardUIParam.AnalyseText))
    {
        CurrentAward = GetRewardTypeCnt(*set);
        notYetShown.emplace(GameEntry::AnimationController(), set->GoldCnt);
    }

    GoodModels &goods = GameEntry::GoodModels();
    ui().m_Good1.SetTexture(goods.GetPicture("teddy"));
    ui().m_Good2.SetTexture(goods.GetPicture("penguin"));
    ui().m_Good3.SetTexture(goods.GetPicture("duck"));
    ui().m_pageType.Select(int(rewardUIParam.UIType));
    ui().m_RewardList.Show<UI_ReturnPropItem>(int(CurrentAward.size()),
                                              [this](int index, UI_ReturnPropItem &cell) { RewardListItemRenderer(index, cell); });
    ui().OnClick([this] {
        // Removes the handler first, so that a second tap cannot start the closing a second time.
        ui().OnClick({});
        Run(CloseChestUI());
    });
}

void FullSCreenRewardUI_UIView::OnDisable()
{
    notYetShown.reset();
    GameEntry::Event().Fire(TimeUpdateEventArg());
}

void FullSCreenRewardUI_UIView::RewardListItemRenderer(int index, UI_ReturnPropItem &cell) const
{
    const auto &[type, count] = CurrentAward[std::size_t(index)];
    cell.m_PropIconLoader.SetUrl(GuiExtension::GetRewardItemUrl(type));
    cell.m_NumText.SetText(RewardAmountText(type, count));
    cell.SetScale(0);
    // The cells pop up one after another from scale 0: the first after 0.25 s, the fourth after
    // 0.49 s.
    cell.m_Ef_Scale.Play({.delay = 0.25f + 0.08f * float(index)});
}

Task<> FullSCreenRewardUI_UIView::CloseChestUI()
{
    // A copy, because this coroutine runs over many frames and OnOpen may replace CurrentAward
    // meanwhile.
    const RewardCounts rewards = CurrentAward;
    notYetShown.reset();
    std::vector<Task<>> flights;
    // Card packs are left out here, as they open in a window of their own. A reward whose row does
    // not exist has no icon to start from and is skipped.
    for(std::size_t i = 0; i < rewards.size(); ++i)
        if(auto *cell = static_cast<UI_ReturnPropItem *>(ui().m_RewardList.RowAt(int(i))); cell && !IsCardPack(rewards[i].first))
        {
            gui::Object &icon = cell->m_PropIconLoader;
            flights.push_back(
                GameEntry::AnimationController().FlyRewardToUI(icon.Center(), icon.Width() * 1.25f, rewards[i].first, rewards[i].second));
            // Hidden only after its centre and width have been read, so that the icon is not seen
            // twice.
            icon.SetVisible(false);
        }
    co_await ui().m_tranClose.Played();
    for(const Task<> &flight : flights)
        co_await flight;
    // Waits for each pack before the next, so two card windows never compete.
    for(std::size_t i = 0; i < rewards.size(); ++i)
        if(IsCardPack(rewards[i].first))
        {
            const CardTypeAndReward pack{rewards[i].first, ui().m_RewardList.RowAt(int(i))};
            co_await OpenCardDrewUI(pack);
        }
    // The closing transition has already played above.
    CloseNoAni();
}
