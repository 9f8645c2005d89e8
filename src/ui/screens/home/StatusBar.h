#pragma once
#include "engine/base/Task.h"
#include "engine/base/Weak.h"
#include "ui/GuiGameStage/UI_MainMenu.h"

// Lives and coins at the top of the home screen. What a reward has brought is the player's already; it shows when its picture has flown
// here.
class StatusBar : public Trackable
{
public:
    explicit StatusBar(GuiGameStage::UI_MainMenu &screen);

    void SetHPUIInfo();
    void RefreshGoldCount();
    Task<> FlyGold(int count, Vec2 from, Vec2 over); // coins that are in the purse already, between places on the stage
    bool GoldFlying() const { return goldFlying; }

private:
    void OnClickHPUI();
    Task<> FlyCoin(Vec2 from, Vec2 over, float after);

    GuiGameStage::UI_MainMenu &screen;
    GuiGameStage::UI_MainMenuHPButton &playerHPUI;
    GuiGameStage::UI_MainMenuGoldButton &goldUI;
    int goldFlying = 0;
    Scope flights;
};
