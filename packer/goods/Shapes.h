#pragma once
#include "engine/scene/Data.h"
#include "packer/Json.h"

// Converts the parts of a good or shelf into triangles. Lengths are in grid units: x to the right, y up, the front towards +z.
struct Solid
{
    struct Point
    {
        Vec3 at, normal;
        float u = 0, v = 0; // texture coordinates
        Color color{};
        float gloss = 0;
        int label = -1;
    };
    std::vector<Point> points;
    std::vector<std::uint32_t> corners; // three for each triangle, counter-clockwise seen from outside
};

// Returns a detailed version, and one with fewer triangles for small sizes on the screen.
class Labels;
std::array<Solid, 2> BuildParts(const Json &parts, const std::string &where, Labels &labels, float turn = 0);
