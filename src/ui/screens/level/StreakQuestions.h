#pragma once
#include <functional>

enum class UISortingOrder;

// What the player hears before a level is left that belongs to a row of wins. Nothing is lost until a window of these calls back.
struct StreakLeaveUIData
{
    int StreakLeavelType = 0; // what would end: 1 the climb of the tower, 2 the row that counts for the ranks, 3 both
    std::function<void()> LeaveCallback, PlayOnCallback, GiveUpCallback;
};
struct StreakClimbFailedUIPramData
{
    enum class From
    {
        PauseUICom_UIView_Quit = 0,
        PauseUICom_UIView_Restart = 1,
        LevelFailedUIWin_UIView = 2
    } E_StreakClimbFailedUI = From::PauseUICom_UIView_Quit;
    std::function<void()> LeaveCallback, RestartCallback, FinalQuitCallback;
};

// True: the player is being asked, and the window that wanted to know hides meanwhile. False: nothing is at stake.
bool AskAboutStreaks(UISortingOrder window, StreakLeaveUIData leave, const StreakClimbFailedUIPramData &climb);
