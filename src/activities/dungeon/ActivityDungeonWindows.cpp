/*
 * Opens and closes the dungeon's windows according to the state that ActivityDungeon keeps. The
 * home button leads to the map if the level requirement is met and to the preview otherwise. At
 * the end of a period, the farewell and the survey are each either opened or settled without a
 * window.
 */
#include "activities/dungeon/ActivityDungeon.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include <algorithm>

// Which of the dungeon's windows opens when.

using enum UISortingOrder;

bool ActivityDungeon::SelectOpenUI()
{
    OpenUI();
    return true;
}

void ActivityDungeon::OpenUI()
{
    if(IsDungeonLevelUnlock())
        OpenDungeonUI(DungeonUIOpenFrom::DungeonClickPop);
    else
        OpenDungeonPopUI();
}

void ActivityDungeon::OpenDungeonUI(DungeonUIOpenFrom dungeonUIOpenFrom)
{
    GameEntry::UIManager().OpenUI(DungeonUI_UIView, dungeonUIOpenFrom);
}
bool ActivityDungeon::OpenPlayPopUI(int index) { return GameEntry::UIManager().OpenUI(DungeonPlayPopUI_UIView, index); }
void ActivityDungeon::OpenDungeonPopUI() { GameEntry::UIManager().OpenUI(DungeonPopUI_UIView); }

// A player who only saw the locked preview gets no farewell.
void ActivityDungeon::OpenDungeonPopUIFinishTip()
{
    // The farewell flag is set here only when the window is skipped. Otherwise it stays unset
    // until SetSayGoodByeOver is called.
    if(Data().opening && IsDungeonLevelUnlock() && IsInFarewellTime())
        OpenDungeonPopUI();
    else
        SetSayGoodByeOver();
}

void ActivityDungeon::PopFeedbackUI()
{
    if(IsNeedPopFeedbackUI())
    {
        // Set and saved before the window opens, so another call does not open the survey again.
        Data().isAfterFiveLevelPopFeedbackUI = true;
        SaveToServer();
        GameEntry::UIManager().OpenUI(DungeonFeedbackUI_UIView);
    }
    else if(IsDungeonTimeOver())
        CloseAllDungeonUI();
}

bool ActivityDungeon::IsDungeonUiOpened()
{
    static constexpr UISortingOrder windows[] = {DungeonPopUI_UIView, DungeonChangeSceneUI_UIView, DungeonUI_UIView,
                                                 DungeonFeedbackUI_UIView, DungeonTanksUI_UIView};
    return std::ranges::any_of(windows, [](UISortingOrder window) { return GameEntry::UIManager().GetShowingUI(window) != nullptr; });
}

static void CloseWindows(std::initializer_list<UISortingOrder> windows)
{
    for(const UISortingOrder window : windows)
        if(BaseUIView *view = GameEntry::UIManager().GetShowingUI(window))
            view->Close();
}

// The survey is left out here; CloseFeedbackUI closes it together with DungeonUI_UIView.
void ActivityDungeon::CloseAllDungeonUI() { CloseWindows({DungeonPopUI_UIView, DungeonUI_UIView, DungeonTipUI_UIView}); }
void ActivityDungeon::CloseFeedbackUI() { CloseWindows({DungeonUI_UIView, DungeonFeedbackUI_UIView}); }
