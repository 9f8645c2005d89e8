/*
 * Shows the endless treasure as rows or as a trail, and registers both windows and a step in the
 * popup queue. One template serves both layouts: it fills the header and leaves the nodes to a
 * ChainView. Purchases, videos and the tick each second are passed on to that view, which has to
 * exist before any of them arrives. When a new chain has started, the tick closes the window.
 */
#include "activities/treasure_chains/ActivityEndlessTreasure.h"
#include "data/player/AdData.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/SharedNames.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "platform/analytics/AnalysisHelper.h"
#include "ui/GuiActivityEndlessTreasure/UI_EndlessTreasureUI.h"
#include "ui/GuiActivityEndlessTreasure2/UI_EndlessTreasure2UI.h"
#include "ui/screens/activities/treasure_chains/ChainView.h"
#include "ui/screens/home/PopupQueue.h"

namespace
{
// The endless treasure in one of its two layouts.
template <class UI, ChainView::Layout layout> class EndlessTreasureScreen final : public ScreenOf<UI>
{
public:
    void OnOpen()
    {
        auto &ui = this->ui();
        const int festivalType = ActivityEndlessTreasure::GetFestivalType();
        ui.m_Head.m_Ctrl_Festival.Select(festivalType);
        ui.m_Head.m_CloseBtn.OnClick([this] { this->Close(); });
        // In rows the festival type is also the page of the nodes' Ornament, while the trail uses
        // page 0.
        const int ornament = layout == ChainView::Layout::Rows ? festivalType : 0;
        // Must come before UpdateBySecond and the subscriptions, which all use the view.
        view.emplace(GameEntry::DataManager().Get<ActivityEndlessTreasure>(), ui, ui.m_RewardList, layout, ornament);
        UpdateBySecond();

        EventComponent &events = GameEntry::Event();
        events.Subscribe<EndlessTreasureInPurchaseSuccessEventArg>(*this, &EndlessTreasureScreen::OnInPurchaseSuccess);
        events.Subscribe<EndlessTreasureWatchAdSuccessEventArg>(*this, &EndlessTreasureScreen::OnWatchAdSuccess);
        events.Subscribe<EndlessTreasureRewardAdSuccessEventArg>(*this, &EndlessTreasureScreen::OnWatchAdSuccess);
        if(layout == ChainView::Layout::Rows)
            AnalysisHelper::TraceEventWithData("open_inpur", {{"open_position", OpenPosition::TreasureChain}});
    }

private:
    void UpdateBySecond() override
    {
        // Comes first because CatchUp does nothing for an outdated chain, and the old nodes would
        // stay on show.
        if(view->IsOutdated())
            return this->Close();
        this->ui().m_Head.m_TimeText.SetTitle(view->TimeLeft());
        view->CatchUp();
    }
    void OnInPurchaseSuccess() { view->CatchUp(); }
    // A watched video may change just the counter on the button and leave UnlockCount as it was.
    // CatchUp would then see no difference, so the list is redrawn instead.
    void OnWatchAdSuccess() { view->InitRewardList(); }
    // The animation refers to nodes of this window, so it must not run on after them.
    void OnDisable() override { view->StopAnimation(); }

    std::optional<ChainView> view;
};

using EndlessTreasureUI_UIView = EndlessTreasureScreen<GuiActivityEndlessTreasure::UI_EndlessTreasureUI, ChainView::Layout::Rows>;
using EndlessTreasure2UI_UIView = EndlessTreasureScreen<GuiActivityEndlessTreasure2::UI_EndlessTreasure2UI, ChainView::Layout::Trail>;
}

static const Screen<EndlessTreasureUI_UIView> rows(UISortingOrder::EndlessTreasureUI_UIView);
static const Screen<EndlessTreasure2UI_UIView> trail(UISortingOrder::EndlessTreasure2UI_UIView);

static bool IsDue(ActivityEndlessTreasure &chain) { return chain.AutoPopUp(); }

static Task<> Show(PopupQueue &queue, ActivityEndlessTreasure &chain)
{
    // Traced before the window is requested, so the entry does not depend on how long the queue
    // takes.
    GameEntry::DataManager().AdData.TraceAdAdactivity(false, AdArea::EndlessTreasure);
    return queue.ShowWindow(*chain.GetOfferScreen());
}

static const RegisterPopup step(PopupOrder::EndlessTreasure, IsDue, Show);
