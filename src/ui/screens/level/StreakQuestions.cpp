/*
 * Finds out whether leaving the level would cost a win streak and, if so, replaces the asking
 * window with a question. The question about the cup opens at once, while the one about the tower
 * first lets the window play its closing animation. The window is only hidden, and what happens
 * next is up to the callbacks.
 */
#include "ui/screens/level/StreakQuestions.h"
#include "activities/core/Roles.h"
#include "data/player/DataManager.h"
#include "engine/gui/Component.h"
#include "engine/gui/Stage.h"
#include "engine/gui/Transition.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GameController.h"

// The window keeps the level paused until the question is open.
static Task<> AskAboutTheFall(UISortingOrder window, StreakClimbFailedUIPramData climb)
{
    const gui::InputLock lock;
    UIManager &ui = GameEntry::UIManager();
    const char *name = window == UISortingOrder::PauseUIWin_UIView ? "CloseTr" : "MyClose";
    gui::Transition &closing = *ui.GetShowingUI(window)->GetRootGcom()->FindTransition(name);
    closing.Play();
    co_await Seconds(closing.Length());
    // The window may have gone during the wait, and then there is nothing left to ask about.
    if(!ui.GetShowingUI(window))
        co_return;
    const bool isAsked = ui.OpenUI(UISortingOrder::StreakClimbFailedUI_UIView, climb);
    ui.HideUI(window);
    if(!isAsked)
        ui.ShowUI(window);
}

// The leave type is a set of bits, so the cup is tested with a mask and is found beside other
// kinds too.
static bool RisksCup() { return (int(ActivityManager::GetStreakLeaveType()) & int(StreakLeavelType::StreakRank)) != 0; }

bool RisksStreak()
{
    const bool counts = GameEntry::GameController().GetCurentGameMode() == GameMode::normal;
    return counts && (RisksCup() || ActivityBase::Ask<StreakTowerRole>().FallsFromTower()); // a chest floor of the tower is safe
}

bool AskAboutStreaks(UISortingOrder window, StreakLeaveUIData leave, const StreakClimbFailedUIPramData &climb)
{
    UIManager &ui = GameEntry::UIManager();
    leave.StreakLeavelType = ActivityManager::GetStreakLeaveType();
    if(!RisksStreak() || !ui.GetShowingUI(window))
        return false;
    if(!RisksCup())
    {
        GameEntry::Run(AskAboutTheFall(window, climb));
        // True is returned before the question is visible, as it opens only after the animation.
        return true;
    }
    if(!ui.OpenUI(UISortingOrder::StreakLeaveUI_UIView, leave))
        return false;
    ui.HideUI(window);
    return true;
}
