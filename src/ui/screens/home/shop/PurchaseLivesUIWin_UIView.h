#pragma once
#include "frame/ui/ScreenOf.h"
#include "ui/GuiGameStage/UI_PurchaseLivesUIWin.h"

// Lives are missing: the player waits for the next one, takes what friends gave, or pays for all of them.
class PurchaseLivesUIWin_UIView final : public ScreenOf<GuiGameStage::UI_PurchaseLivesUIWin>
{
public:
    void OnOpen();

private:
    void Update() override;
    void InitFreeBtn();
    static void CloseUIS(); // the maps of activities, which would cover where the player is led
    void OnClickRefillBtn();
    void OnClickFreeLivesBtn();
    void OnClickCancelBtn();
};
