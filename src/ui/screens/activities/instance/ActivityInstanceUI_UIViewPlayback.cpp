#include "engine/gui/Tween.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/screens/activities/instance/ActivityInstanceUI_UIView.h"

using enum UISortingOrder;

static constexpr int surveyLevel = 3;
static constexpr float scrollSeconds = 2;

static bool Shows(UISortingOrder screen) { return GameEntry::UIManager().GetShowingUI(screen); }

// Each step is recorded as it starts, so a playback that is cut short goes on from there next time.
Task<> ActivityInstanceUI_UIView::AniEnumerator()
{
    untouchable.emplace();
    co_await Until([] { return !Shows(ChangeSceneUI_UIView); });
    if(!Fair().HasGuide())
        co_await ShowWindow(ActInsTipUI_UIView);
    co_await Seconds(0.1);

    for(int level = 1; level <= Fair().LevelPassed() || level <= Fair().CurrentShowingLevel(); ++level)
        co_await Reveal(level);
    if(Fair().CurrentShowingLevel() < Fair().CurrentLevel())
    {
        Fair().SyncShowingInfo();
        Task<> scroll = ScrollToLevelTween(Fair().CurrentLevel());
        co_await Seconds(0.1); // the clouds part while the map moves
        co_await Reveal(Fair().CurrentLevel());
        co_await scroll;
    }

    if(!Fair().HasGuide())
        co_await BringInButtons();
    if(Fair().LevelPassed() == surveyLevel && !Fair().Data().HasAutoPopFeedBackWindow)
    {
        co_await ShowWindow(ActInsFeedbackWin_UIView);
        co_await UntilClosed(ActInsThanksWin_UIView);
    }
    if(Fair().IsAllPassed() && !Fair().Data().HasAutoPopEndWindow)
        co_await ShowWindow(ActInsEndWin_UIView);
    untouchable.reset();
}

// Plays what is still due for the level: its clouds and, once it is passed, its decorations and its chest.
Task<> ActivityInstanceUI_UIView::Reveal(int level)
{
    if(!Fair().GetUIState(level).CloudOpened)
    {
        Fair().SetCloudOpened(level);
        co_await PlayCloudOpenAni(ui().m_GList_Cloud, RowOf(level));
    }
    if(level > Fair().LevelPassed())
        co_return;
    if(!Fair().GetUIState(level).DecoShowed)
    {
        co_await Seconds(0.5);
        Fair().SetDecoShowed(level);
        co_await PlayDecoAni(ui().m_GList_Main, RowOf(level));
        co_await Seconds(0.2);
    }
    if(const std::optional<InstanceChest> chest = Fair().SendReward(level))
    {
        GameEntry::UIManager().OpenUI(OpenChestUI_UIView, ToOpenedChest(*chest));
        co_await UntilClosed(OpenChestUI_UIView);
        co_await Seconds(0.5);
    }
}

// At an even speed.
Task<> ActivityInstanceUI_UIView::ScrollToLevelTween(int level)
{
    gui::List &list = ui().m_GList_Cloud;
    const float from = list.Offset().y, to = GetPosYByLevel(level);
    const auto scroll = [&list, from, to](float part) { list.SetOffset({0, from + (to - from) * part}); };
    return gui::Tween(list, gui::Property::Alpha, {.x = 1}).In(scrollSeconds, gui::Ease::Linear).OnStep(scroll).Done();
}

Task<> ActivityInstanceUI_UIView::BringInButtons()
{
    ui().m_ShowBtns.Select("yes");
    co_await ui().m_Ef_Btns.Played();
    if(Fair().IsAllPassed()) // the guide would point at a disabled button
        co_return;
    ShowGuide(true);
    co_await ui().m_Ef_GuideFadeIn.Played();
}

Task<> ActivityInstanceUI_UIView::ShowWindow(UISortingOrder window)
{
    GameEntry::UIManager().OpenUI(window);
    return UntilClosed(window);
}

// Waits with input enabled.
Task<> ActivityInstanceUI_UIView::UntilClosed(UISortingOrder window)
{
    untouchable.reset();
    co_await Until([window] { return !Shows(window); });
    untouchable.emplace();
}
