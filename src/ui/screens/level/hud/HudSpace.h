#pragma once
#include "engine/gui/Stage.h"

// Converts a position in pixels from the lower left corner of the screen to HUD units from its upper left corner.
inline Vec2 FromPixel(const gui::Object &hud, Vec2 pixel)
{
    const gui::Stage &stage = gui::Stage::Current();
    return hud.FromStage({pixel.x / stage.PixelsPerUnit(), stage.Size().y - pixel.y / stage.PixelsPerUnit()});
}

// Adds a temporary component to the HUD, centred at this position. The caller removes it.
template <class UI> UI &PutInto(gui::Component &hud, Vec2 place)
{
    gui::Object &piece = hud.AddChild(UI::CreateInstance());
    piece.SetPivot({0.5f, 0.5f}, true);
    piece.SetPosition(place);
    return static_cast<UI &>(piece);
}
