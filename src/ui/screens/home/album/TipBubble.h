#pragma once
#include <string>

namespace gui
{
class Component;
class Object;
}
namespace GuiGameStage
{
class UI_TipsFrameCom;
}

// Shows a bubble that points at the target: below it, or above where there is no room. The next touch anywhere hides it.
// The bubble has the children "Ground" and "Tail", the controller "Side" and the transition "Play".
void PointTipAt(gui::Component &bubble, const gui::Object &target);

void ShowTip(GuiGameStage::UI_TipsFrameCom &bubble, const gui::Object &target, const std::string &text);
