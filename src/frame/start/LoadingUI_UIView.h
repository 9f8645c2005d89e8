#pragma once
#include "frame/ui/ScreenOf.h"
#include "ui/GuiLoading/UI_LoadingUI.h"

// The loading screen: a progress bar and the device id for support.
class LoadingUI_UIView final : public ScreenOf<GuiLoading::UI_LoadingUI>
{
public:
    LoadingUI_UIView() { CacheUI = true; }
    void OnOpen();
    void SetProgress(float percent, bool animated);
    void ShowDamage(); // tells the player that game files are damaged

private:
    void Update() override;
};
