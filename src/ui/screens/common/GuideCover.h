#pragma once
#include "engine/base/Weak.h"
#include "engine/gui/Ticker.h"
#include <string>

namespace gui
{
class Component;
class Object;
}
namespace GuiGameStage
{
class UI_GuideCover;
}

// Dims a screen except for one button, at which a hand points while the teddy explains it. Only that button can be tapped. The cover
// follows it when it moves or when the window changes its size. Destroying the cover removes it.
class GuideCover
{
public:
    using FindTarget = std::function<gui::Object *()>; // the button, or the part of it to show; null hides the cover

    GuideCover(gui::Component &screen, FindTarget findTarget, const std::string &tip); // a text key
    ~GuideCover();

private:
    void Follow();
    void Tap();

    Weak<GuiGameStage::UI_GuideCover> ui; // belongs to the screen
    FindTarget findTarget;
    gui::Ticker following{[this](float) { Follow(); }};
};
