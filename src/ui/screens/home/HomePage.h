#pragma once
#include "ui/GuiGameStage/UI_HomeUI.h"
#include "ui/screens/home/ActivityButtons.h"
#include "ui/screens/home/HomeGuides.h"

// The page in the middle: the player's place, the way into the next level, the goal of the day, and the activities at its sides.
class HomePage
{
public:
    HomePage(GuiGameStage::UI_MainMenu &screen, GuiGameStage::UI_HomeUI &page);

    void InitHome(); // all of it, as the records are now
    void UpdateActivitiesUIByShowingData();
    void OnBGChange();
    void OnLanguage();
    void SetTimeInfo();
    void OpenActivityUIByType(ActivityType type);
    int GetLevelId() const; // that a developer has typed; 0: the next one

    void UpdateCollectActivityUI(int chestId); // the goal's pictures
    void UpdateCollectCompleteType();
    GuiGameStage::UI_PlayerGoalPB &GoalBar() const { return page.m_Btn_PlayerGoal.m_PB_PlayerGoal; }

    GuiGameStage::UI_HomeUI &page;
    ActivityButtons buttons;
    HomeGuides guides;
    bool LastGameStateUseByLimitGift = false; // the player has come home from a won level

private:
    void MaskAdaptNotchScreen();
    void InitHomeUIButtons();
    void OnGoalBtn();
};
