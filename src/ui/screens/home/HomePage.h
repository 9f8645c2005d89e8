#pragma once
#include "ui/GuiGameStage/UI_HomeUI.h"
#include "ui/screens/home/ActivityButtons.h"

// The page in the middle: the player's place, the way into the next level, the goal of the day, and the activities at its sides.
class HomePage
{
public:
    explicit HomePage(GuiGameStage::UI_HomeUI &page);

    void InitHome(); // all of it, as the records are now
    void OnBGChange();
    void OnLanguage();
    void SetTimeInfo();
    void UpdateCollectActivityUI(int chestId); // the goal's pictures
    GuiGameStage::UI_PlayerGoalPB &GoalBar() const { return page.m_Btn_PlayerGoal.m_PB_PlayerGoal; }

    GuiGameStage::UI_HomeUI &page;
    ActivityButtons buttons;

private:
    void InitHomeUIButtons();
};
