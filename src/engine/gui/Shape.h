#pragma once
#include "engine/graphics/Canvas.h"
#include "engine/gui/Data.h"

namespace gui
{
// Rectangles, with round corners or without, and ellipses. Their edges fade over one pixel, so they are smooth without multisampling.
// Half of a line lies outside.
void DrawShape(Canvas &canvas, const GraphData &shape, Vec2 size);
}
