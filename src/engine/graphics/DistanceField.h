#pragma once
#include "engine/base/Geometry.h"
#include <cstdint>
#include <span>
#include <vector>

// Stores a shape as the distance of every pixel from its edge, so that it can be drawn at any size, fatter, thinner or softer. 128 is the
// edge, larger values are inside. The reach is the distance, in pixels, at which the scale ends.
struct DistanceField
{
    struct Edge // a straight piece of the outline, in pixels of the field
    {
        Vec2 from, to;
    };

    // Coverage: the shape as a picture, 255 where it covers a pixel wholly; the field is larger by the margin on each side.
    DistanceField(std::span<const Edge> edges, const std::uint8_t *coverage, int width, int height, int pitch, int margin, float reach);

    int width, height;
    std::vector<std::uint8_t> pixels;
};
