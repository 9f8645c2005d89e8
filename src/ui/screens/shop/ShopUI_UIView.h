#pragma once
#include "frame/ui/ScreenOf.h"
#include "ui/GuiGameStage/UI_ShopUI.h"
#include <memory>

class ShopUIControl;

// The shop over a level, which waits. Whoever leaves it is back where coins or lives were missing.
class ShopUI_UIView final : public ScreenOf<GuiGameStage::UI_ShopUI>
{
public:
    ShopUI_UIView();
    ~ShopUI_UIView() override;
    void OnOpen();
    void ReturnResurgenceUI();

private:
    void OnEnable() override;
    void OnDisable() override;
    void ShowGold();

    std::unique_ptr<ShopUIControl> control;
};
