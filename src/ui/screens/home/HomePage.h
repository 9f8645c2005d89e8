#pragma once
#include "ui/GuiGameStage/UI_HomeUI.h"
#include "ui/screens/home/ActivityButtons.h"
#include "ui/screens/home/HomeGuides.h"

struct BGCollectionInfo;

// The middle page of the home screen: background, play button, the daily goal bar and the two columns of activity buttons.
class HomePage
{
public:
    HomePage(GuiGameStage::UI_MainMenu &screen, GuiGameStage::UI_HomeUI &page);

    void InitHome(); // refreshes everything from the player's data
    void UpdateActivitiesUIByShowingData();
    void OnBGChange();
    static const BGCollectionInfo *FindPlace(int id); // null if its row or picture is missing
    void OnLanguage();
    void SetTimeInfo();
    void OpenActivityUIByType(ActivityType type);
    int GetLevelId() const;       // typed by a developer; 0 means the next level
    void LetPlayRest(bool value); // pales the play button until each call with true was taken back by one with false
    bool IsSelected() const;      // no other page is
    bool IsInFront() const;       // it is selected, and nothing covers it

    void UpdateCollectActivityUI(int chestId); // updates the pictures of the daily goal
    void UpdateCollectCompleteType();
    GuiGameStage::UI_PlayerGoalPB &GoalBar() const { return page.m_Btn_PlayerGoal.m_PB_PlayerGoal; }

    GuiGameStage::UI_HomeUI &page;
    ActivityButtons buttons;
    HomeGuides guides;
    bool LastGameStateUseByLimitGift = false; // the player has returned from a won level

private:
    void MaskAdaptNotchScreen();
    void InitHomeUIButtons();
    void OnGoalBtn();

    GuiGameStage::UI_MainMenu &screen;
    int reasonsToRest = 0; // of the play button
};
