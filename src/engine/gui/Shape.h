#pragma once
#include "engine/graphics/Canvas.h"
#include "engine/gui/Data.h"

namespace gui
{
// Draws rectangles, with or without round corners, and ellipses. Their edges fade over one pixel, so they are smooth without multisampling.
// Outlines are centred on the edge.
void DrawShape(Canvas &canvas, const GraphData &shape, Vec2 size);
}
