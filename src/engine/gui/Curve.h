#pragma once
#include "engine/base/Geometry.h"
#include "engine/gui/Data.h"
#include <vector>

namespace gui
{
float Eased(Ease ease, float t); // for t from 0 to 1; some curves overshoot

// A smooth curve through the points, with equal time between them. At each point it is parallel to the line between its neighbours.
Vec2 OnCurve(const std::vector<Vec2> &points, float t);
// A Bezier curve with one or two control points.
Vec2 OnBezier(Vec2 from, const std::vector<Vec2> &controls, Vec2 to, float t);
}
