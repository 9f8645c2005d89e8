#pragma once
#include "frame/ui/ScreenOf.h"
#include "ui/GuiLoading/UI_LoadingUI.h"

// What is seen while the game starts: how far it is, and the number that support asks for.
class LoadingUI_UIView final : public ScreenOf<GuiLoading::UI_LoadingUI>
{
public:
    void OnOpen();
    void SetProgress(float percent, bool animated);
    void ShowDamage(); // the game cannot go on

private:
    void Update() override;
};
