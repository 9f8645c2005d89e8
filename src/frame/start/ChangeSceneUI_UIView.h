#pragma once
#include "frame/start/ChangeSceneUIPram.h"
#include "frame/ui/ScreenOf.h"
#include "ui/GuiChangeScene/UI_ChangeSceneUI.h"

// The curtain between the home screen, levels and instances. It closes, the scene changes behind it, and it opens again.
class ChangeSceneUI_UIView final : public ScreenOf<GuiChangeScene::UI_ChangeSceneUI>
{
public:
    ChangeSceneUI_UIView() { CacheUI = true; }
    void OnOpen(const ChangeSceneUIPram &pram);

private:
    void OnDisable() override { changing = false; }
    std::string SetLook(const ChangeSceneUIPram &pram);

    bool changing = false;
};
