#pragma once
#include "frame/ui/ScreenOf.h"
#include "ui/GuiGameStage/UI_PurchaseLivesUIWin.h"

// Opened when lives are missing. The player can wait for the next life, take lives from the bank, or refill all of them for coins.
class PurchaseLivesUIWin_UIView final : public ScreenOf<GuiGameStage::UI_PurchaseLivesUIWin>
{
public:
    void OnOpen();

private:
    void Update() override;
    void InitFreeBtn();
    static void CloseUIS(); // closes the maps of activities, which would cover the next screen
    void OnClickRefillBtn();
    void OnClickFreeLivesBtn();
    void OnClickCancelBtn();
};
