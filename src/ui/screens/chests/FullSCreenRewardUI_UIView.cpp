/*
 * Looks up a reward set, adds it to the player's belongings and lists it in cells. The coins are
 * held back from the gold counters by notYetShown until the first tap, which starts CloseChestUI.
 * That releases them, sends a picture of each listed reward from its cell to the counters and
 * closes the window when the flight is over.
 */
#include "data/ConfigManager.h"
#include "data/DataManager.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/base/Text.h"
#include "engine/gui/Stage.h"
#include "frame/ui/ScreenOf.h"
#include "game/GameController.h"
#include "ui/GuiGameStage/UI_FullSCreenRewardUI.h"
#include "ui/GuiGameStage/UI_ReturnPropItem.h"
#include "ui/screens/AnimationController.h"
#include "ui/screens/GuiExtension.h"
#include "ui/screens/chests/FullSCreenRewardUIPram.h"
#include <optional>

// Gives a whole set of rewards when it opens, and shows them; with a tap they fly to their counters.
class FullSCreenRewardUI_UIView final : public ScreenOf<GuiGameStage::UI_FullSCreenRewardUI>
{
public:
    void OnOpen(FullSCreenRewardUIPram pram);

private:
    void OnLanguage() override { ui().m_TipText.SetText(GetLang(rewardUIPram.TipText)); }
    // Also releases the coins if the window goes away without a tap; otherwise the counters would
    // stay too low.
    void OnDisable() override { notYetShown.reset(); }
    Task<> CloseChestUI();

    FullSCreenRewardUIPram rewardUIPram;
    RewardCounts CurrentAward;
    std::optional<AnimationController::GoldInAir> notYetShown;
};

static const Screen<FullSCreenRewardUI_UIView> screen(UISortingOrder::FullSCreenRewardUI_UIView);

void FullSCreenRewardUI_UIView::OnOpen(FullSCreenRewardUIPram pram)
{
    rewardUIPram = std::move(pram);
    CurrentAward.clear();
    // With an unknown id nothing is given and the list stays empty, but a tap still closes the
    // window.
    if(const RewardSetInfo *set = GameEntry::ConfigManager().rewardSetInfoDic->Find(rewardUIPram.RewardId))
    {
        CurrentAward = GetRewardTypeCnt(*set);
        // Comes before AddProp, so that the counters do not jump: with 500 coins and 100 won, they
        // go on showing 600 - 100 = 500.
        notYetShown.emplace(GameEntry::AnimationController(), set->GoldCnt);
        GameEntry::DataManager().AddProp(*set, rewardUIPram.AnalyseText);
    }
    GameController &game = GameEntry::GameController();
    ui().m_Good1.SetTexture(game.GetGoodPicture("teddy"));
    ui().m_Good2.SetTexture(game.GetGoodPicture("penguin"));
    ui().m_Good3.SetTexture(game.GetGoodPicture("duck"));
    ui().m_pageType.Select(int(rewardUIPram.UIType));
    ui().m_RewardList.Show<GuiGameStage::UI_ReturnPropItem>(
        int(CurrentAward.size()), [this](int index, GuiGameStage::UI_ReturnPropItem &cell) {
            const auto &[type, count] = CurrentAward[std::size_t(index)];
            cell.m_PropIconLoader.SetUrl(GuiExtension::GetRewardItemUrl(type));
            cell.m_NumText.SetText(type == RewardType::GoldCnt ? ToText(count) : GuiExtension::GetRewardItemText(type, count));
            cell.m_Ef_Scale.Play();
        });
    ui().OnClick([this] {
        // Takes the handler away, so that a second tap cannot start another flight of the same
        // rewards.
        ui().OnClick({});
        Run(CloseChestUI());
    });
}

Task<> FullSCreenRewardUI_UIView::CloseChestUI()
{
    const gui::InputLock untouchable;
    std::vector<AnimationController::ShownReward> shown;
    for(std::size_t i = 0; i < CurrentAward.size(); ++i)
        if(auto *cell = static_cast<GuiGameStage::UI_ReturnPropItem *>(ui().m_RewardList.RowAt(int(i))))
            shown.push_back({CurrentAward[i].first, CurrentAward[i].second, cell->m_PropIconLoader.Center(), 190});
    ui().m_Ef_Close.Play();
    // The hold must end before the flight: while it lasts, the counters stay low by these coins,
    // even after they have landed.
    notYetShown.reset();
    co_await GameEntry::AnimationController().FlyRewardToUI(std::move(shown));
    Close();
}
