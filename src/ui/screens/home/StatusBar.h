#pragma once
#include "engine/base/Weak.h"
#include "ui/GuiGameStage/UI_MainMenu.h"

// Lives and coins at the top of the home screen. A reward is counted here only when its picture has flown in.
class StatusBar : public Trackable
{
public:
    explicit StatusBar(GuiGameStage::UI_MainMenu &screen);

    static void ShowLives(GuiGameStage::UI_MainMenuHPButton &playerHPUI); // on any counter of lives
    void SetHPUIInfo() { ShowLives(playerHPUI); }
    void ReleaseLives(); // those that were held back while a reward flew
    void RefreshGoldCount();

private:
    void OnClickHPUI();

    GuiGameStage::UI_MainMenu &screen;
    GuiGameStage::UI_MainMenuHPButton &playerHPUI;
    GuiGameStage::UI_MainMenuGoldButton &goldUI;
};
