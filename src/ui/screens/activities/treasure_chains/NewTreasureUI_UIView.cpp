/*
 * Shows a treasure chain as rows under a progress bar with chests. The ChainView handles taps and
 * node animations, and reports each taken node through onNodeTaken. That sends a token flying to
 * the bar and, beside it, moves the bar and then opens the chests that were granted. The
 * activity's unshownBoxes counts chests granted but not yet presented, and both the drawing of the
 * boxes and the opening of them work from it.
 */
#include "activities/treasure_chains/ActivityNewTreasure.h"
#include "engine/base/Text.h"
#include "engine/gui/EffectGuest.h"
#include "engine/gui/Tween.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/SharedNames.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "platform/analytics/AnalysisHelper.h"
#include "ui/GuiActivityEndlessTreasureCommon/UI_TreasureNodeCom.h"
#include "ui/GuiActivityEndlessTreasureNew/UI_NewTreasureUI.h"
#include "ui/screens/activities/treasure_chains/ChainView.h"
#include "ui/screens/common/UntilClosed.h"
#include "ui/screens/home/RewardBubble.h"
#include "ui/screens/home/chests/OpenedChest.h"

using GuiActivityEndlessTreasureNew::UI_NewTreasureBox;

namespace
{
// The chain under a bar with three chests. Each node that is taken sends the theme's token into the bar.
class NewTreasureUI_UIView final : public ScreenOf<GuiActivityEndlessTreasureNew::UI_NewTreasureUI>
{
public:
    void OnOpen();

private:
    void UpdateBySecond() override;
    void OnDisable() override { view->StopAnimation(); }
    void OnInPurchaseSuccess() { view->CatchUp(); }
    // A video may leave UnlockCount unchanged, which CatchUp would take as nothing to do, so the
    // rows are redrawn.
    void OnRefreshRewardAdCount() { view->InitRewardList(); }
    void InitBoxCom();
    void TrGetThemeProp(ChainView::Node &taken);
    Task<> OnUpdateProgress();
    Task<> CheckBoxReward();

    std::optional<ChainView> view;
};
}

static const Screen<NewTreasureUI_UIView> screen(UISortingOrder::NewTreasureUI_UIView);

static constexpr int firstThemeOrnament = 4; // page of a node's Ornament

static ActivityNewTreasure &Chain() { return GameEntry::DataManager().Get<ActivityNewTreasure>(); }

void NewTreasureUI_UIView::OnOpen()
{
    // The comparison gives 0 or 1: period type 2 selects theme 1 and every other type theme 0. The
    // nodes' ornament is then page 4 or 5.
    const int theme = Chain().GetCurrentPeriodThemeType() == 2;
    ui().m_Ctrl_Theme.Select(theme);
    ui().m_CloseBtn.OnClick([this] { Close(); });
    view.emplace(Chain(), ui(), ui().m_RewardList, ChainView::Layout::Rows, firstThemeOrnament + theme);
    view->rewardsFade = true;
    // Set before the first CatchUp, so no node can be animated without its token. The bar's task
    // is started and not awaited, so token and bar move at the same time.
    view->onNodeTaken = [this](ChainView::Node &taken) {
        TrGetThemeProp(taken);
        Run(OnUpdateProgress());
    };
    InitBoxCom();
    UpdateBySecond();
    GameEntry::Event().Subscribe<NewTreasureInPurchaseSuccessEventArg>(*this, &NewTreasureUI_UIView::OnInPurchaseSuccess);
    GameEntry::Event().Subscribe<NewTreasureRewardAdSuccessEventArg>(*this, &NewTreasureUI_UIView::OnRefreshRewardAdCount);
    AnalysisHelper::TraceEventWithData("open_inpur", {{"open_position", OpenPosition::TreasureChain}});
    // Presents chests that were already waiting when the window opened, without a node being
    // taken.
    Run(CheckBoxReward());
}

void NewTreasureUI_UIView::UpdateBySecond()
{
    if(view->IsOutdated())
        return Close();
    ui().m_TimeText.SetTitle(view->TimeLeft());
    view->CatchUp();
}

void NewTreasureUI_UIView::InitBoxCom()
{
    const ActivityNewTreasure &chain = Chain();
    auto &progress = ui().m_ProgressCom;
    progress.m_Txt_Number1.SetText(ToText(chain.UnlockCount));
    progress.m_Prg_Collect.SetValue(float(chain.GetProgressValue(chain.UnlockCount)));
    for(int index = 0; index < ActivityNewTreasure::boxes; ++index)
    {
        UI_NewTreasureBox &box = *progress.Find<UI_NewTreasureBox>(Format("Com_Box{0}", index + 1));
        // A chest that is granted but not yet presented is still drawn closed. With 2 granted and
        // 1 unshown, index 0 is open and index 1 stays closed until CheckBoxReward reaches it.
        const bool isOpen = index < chain.CurrentPeriodBoxRewardCount - chain.unshownBoxes;
        box.m_state.Select(isOpen);
        box.m_Txt_Number.SetText(ToText(chain.CurrentBoxThresholdList.at(std::size_t(index))));
        // An open chest takes no taps, so its contents can be looked up just while it is closed.
        box.SetTouchable(!isOpen);
        box.OnClick([this, &box, set = chain.CurrentBoxRewardIdList.at(std::size_t(index))] { ShowRewardBubble(ui(), box, set); });
    }
}

void NewTreasureUI_UIView::TrGetThemeProp(ChainView::Node &taken)
{
    auto &progress = ui().m_ProgressCom;
    gui::Object &token = ui().m_Img_ThemeProp;
    // Both points are converted to the screen's coordinates, in which the token is placed, because
    // the node and the bar lie in different parents.
    const Vec2 start = ui().FromStage(taken.m_Img_ThemeProp.Center()), end = ui().FromStage(progress.m_Img_ThemeProp.Center());
    const Vec2 rise = {0, 500};
    taken.m_Img_ThemeProp.SetVisible(false);
    token.SetPivot({0.5f, 0.5f}, true);
    token.SetPosition(start);
    token.SetVisible(true);
    gui::Tween(token, gui::Property::Position, {.x = end.x, .y = end.y})
        .In(1, gui::Ease::Linear)
        .Bezier(start - rise, end - rise)
        .Then([&token, &progress] {
            token.SetVisible(false);
            gui::PlayEffect(progress.m_Graph_EffectPivot, "CoinFX");
            progress.m_Tr_ThemePropAdd.Play();
            // The number changes when the token lands, one second after it left. A chest opened in
            // the meantime sets it earlier, through InitBoxCom.
            progress.m_Txt_Number1.SetText(ToText(Chain().UnlockCount));
        });
}

Task<> NewTreasureUI_UIView::OnUpdateProgress()
{
    const float value = float(Chain().GetProgressValue(Chain().UnlockCount));
    gui::Tween(ui().m_ProgressCom.m_Prg_Collect, gui::Property::Value, {.x = value}).In(0.5f);
    // Lets the bar finish its 0.5 s move before a chest window covers it.
    co_await Seconds(0.5);
    co_await CheckBoxReward();
}

// Opens the chests that were granted, one after the other.
Task<> NewTreasureUI_UIView::CheckBoxReward()
{
    static constexpr const char *pictures[] = {"streak_1", "streak_2", "streak_4"};
    while(Chain().unshownBoxes > 0)
    {
        // With 2 granted and 2 unshown this gives box 0, then box 1. The count drops before the
        // task first waits, so a second run of this method, started by another node, does not
        // present the same chest again.
        const std::size_t box = std::size_t(Chain().CurrentPeriodBoxRewardCount - Chain().unshownBoxes--);
        OpenedChest chest;
        chest.rewardId = Chain().CurrentBoxRewardIdList[box];
        chest.chestType = ChestType::Streak;
        chest.picture = pictures[box];
        GameEntry::UIManager().OpenUI(UISortingOrder::OpenChestUI_UIView, chest);
        // Redraws the boxes with the lowered count, so this chest is already open when its window
        // closes.
        InitBoxCom();
        co_await UntilClosed(UISortingOrder::OpenChestUI_UIView);
    }
}
