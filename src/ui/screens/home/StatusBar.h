#pragma once
#include "engine/base/Weak.h"
#include "ui/GuiGameStage/UI_MainMenu.h"

// Lives and coins at the top of the home screen. Rewards are added to the displayed values when their icons arrive.
class StatusBar : public Trackable
{
public:
    explicit StatusBar(GuiGameStage::UI_MainMenu &screen);

    static void ShowLives(GuiGameStage::UI_MainMenuHPButton &playerHPUI); // for any counter of lives
    void SetHPUIInfo() { ShowLives(playerHPUI); }
    void ReleaseLives(); // adds lives that were held back during a flight
    void RefreshGoldCount();

private:
    void OnClickHPUI();

    GuiGameStage::UI_MainMenuHPButton &playerHPUI;
    GuiGameStage::UI_MainMenuGoldButton &goldUI;
};
