#pragma once
#include "engine/base/Geometry.h"
#include "engine/gui/Data.h"
#include <vector>

namespace gui
{
float Eased(Ease ease, float t); // 0 to 1; some leave that range on the way

// Through the points, evenly timed from one to the next; at each the curve is parallel to the line between its neighbours.
Vec2 OnCurve(const std::vector<Vec2> &points, float t);
// Towards one or two points.
Vec2 OnBezier(Vec2 from, const std::vector<Vec2> &controls, Vec2 to, float t);
}
