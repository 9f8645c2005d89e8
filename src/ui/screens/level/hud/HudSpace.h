#pragma once
#include "engine/gui/Stage.h"

// A level counts pixels from the lower left corner of the screen; the HUD counts units from its own upper left one.
inline Vec2 FromPixel(const gui::Object &hud, Vec2 pixel)
{
    const gui::Stage &stage = gui::Stage::Current();
    return hud.FromStage({pixel.x / stage.PixelsPerUnit(), stage.Size().y - pixel.y / stage.PixelsPerUnit()});
}

// Something that lies in the HUD for a moment, with its middle at this place. Who puts it there removes it.
template <class UI> UI &PutInto(gui::Component &hud, Vec2 place)
{
    gui::Object &piece = hud.AddChild(UI::CreateInstance());
    piece.SetPivot({0.5f, 0.5f}, true);
    piece.SetPosition(place);
    return static_cast<UI &>(piece);
}
