#pragma once
#include "frame/ui/ScreenOf.h"
#include "ui/GuiGameStage/UI_TipUI.h"

// Short messages over everything, each on a line of its own, that go away by themselves. Floors below the screens open it with the words.
class TipUI_UIView final : public ScreenOf<GuiGameStage::UI_TipUI>
{
public:
    TipUI_UIView() { cacheUI = true; }
    static void Tip(const std::string &content); // in the player's language
    void OnOpen(const std::string &content) { ShowTip(content); }

private:
    void ShowTip(const std::string &content);
    int FreeLine();
};
