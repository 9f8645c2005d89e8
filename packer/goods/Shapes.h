#pragma once
#include "engine/scene/Data.h"
#include "packer/Json.h"

// Turns the parts of a good or a board into triangles. Lengths are grid units, as written: x to the right, y up, the front towards +z.
struct Solid
{
    struct Point
    {
        Vec3 at, normal;
        float u = 0, v = 0; // place on the label
        Color color;
        float gloss = 0;
        int label = -1;
    };
    std::vector<Point> points;
    std::vector<std::uint32_t> corners; // three for each triangle, seen from outside against the clock
};

// As seen from near by, and with fewer triangles for when it is small on the screen.
class Labels;
std::array<Solid, 2> BuildParts(const Json &parts, const std::string &where, Labels &labels, float turn = 0);
