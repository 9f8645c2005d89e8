#pragma once
#include "activities/core/ActivityManager.h"
#include <functional>

enum class UISortingOrder;

// The questions asked before leaving a level would end a win streak. Nothing is lost until one of the callbacks runs.
struct StreakLeaveUIData
{
    ::StreakLeavelType StreakLeavelType = ::StreakLeavelType::None;
    std::function<void()> LeaveCallback{}, PlayOnCallback{}, GiveUpCallback{};
};
struct StreakClimbFailedUIPramData
{
    enum class From
    {
        PauseUICom_UIView_Quit = 0,
        PauseUICom_UIView_Restart = 1,
        LevelFailedUIWin_UIView = 2
    } E_StreakClimbFailedUI = From::PauseUICom_UIView_Quit;
    std::function<void()> LeaveCallback{}, RestartCallback{}, FinalQuitCallback{};
};

bool RisksStreak(); // leaving the level now would end a streak in the cup, or drop the player in the tower

// Returns true if a question opens; `window` is hidden meanwhile. Returns false if no streak is at stake.
// A fall from the tower gets the question with the offers, unless a streak in the cup is at stake too.
bool AskAboutStreaks(UISortingOrder window, StreakLeaveUIData leave, const StreakClimbFailedUIPramData &climb);
