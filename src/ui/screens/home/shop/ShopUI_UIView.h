#pragma once
#include "engine/gui/Stage.h"
#include "frame/ui/ScreenOf.h"
#include "ui/GuiGameStage/UI_ShopUI.h"
#include "ui/screens/home/shop/ShopUIControl.h"
#include <optional>

// The shop window over a paused level. Closing it returns to the window where coins or lives were missing.
class ShopUI_UIView final : public ScreenOf<GuiGameStage::UI_ShopUI>
{
public:
    void OnOpen();
    void ReturnResurgenceUI();

private:
    void OnEnable() override;
    void OnShow() override;
    void OnDisable() override;
    void ShowGold();

    std::optional<ShopUIControl> control;
    std::optional<gui::InputLock> leaving; // blocks taps on the screen below until the window has disappeared
};
