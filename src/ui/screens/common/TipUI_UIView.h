#pragma once
#include "frame/ui/ScreenOf.h"
#include "ui/GuiGameStage/UI_TipUI.h"

// Toasts: short messages above all screens that disappear by themselves. Lower layers open this screen with the text as its data.
class TipUI_UIView final : public ScreenOf<GuiGameStage::UI_TipUI>
{
public:
    TipUI_UIView() { CacheUI = true; }
    static void Tip(const std::string &content); // `content` is already translated
    void OnOpen(const std::string &content) { ShowTip(content); }

private:
    void ShowTip(const std::string &content);
    int FreeLine();
    void ShowLine(int index);
};
