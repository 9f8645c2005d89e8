#pragma once
#include "frame/ui/ScreenOf.h"
#include "ui/GuiGameStage/UI_MainMenu.h"

// The home screen, where the player is between levels.
class MainMenu_UIView final : public ScreenOf<GuiGameStage::UI_MainMenu>
{
public:
    void OnOpen();
};
