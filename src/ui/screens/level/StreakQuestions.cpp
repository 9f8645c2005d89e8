#include "ui/screens/level/StreakQuestions.h"
#include "data/player/DataManager.h"
#include "data/ports/ActivityAnswers.h"
#include "frame/ui/UIManager.h"
#include "game/flow/GameController.h"

bool AskAboutStreaks(UISortingOrder window, StreakLeaveUIData leave, const StreakClimbFailedUIPramData &climb)
{
    const ActivityAnswers &activities = *GameEntry::DataManager().activities;
    UIManager &ui = GameEntry::UIManager();
    leave.StreakLeavelType = activities.GetStreakLeaveType();
    if(GameEntry::GameController().GetCurentGameMode() != GameMode::normal)
        return false;
    const BaseUIView *question = nullptr;
    if(leave.StreakLeavelType != StreakLeavelType::None)
        question = ui.OpenUI(UISortingOrder::StreakLeaveUI_UIView, leave);
    else if(activities.FallsFromTower())
        question = ui.OpenUI(UISortingOrder::StreakClimbFailedUI_UIView, climb);
    if(question)
        ui.HideUI(window);
    return question;
}
