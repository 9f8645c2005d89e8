/*
 * Builds a distance field in two passes: each edge lowers the squared distances of the pixels
 * within its reach, then the coverage picture decides the sign and the result becomes a byte.
 * Edges are in field pixels, margin included, while the coverage starts inside the margin.
 */
#include "engine/graphics/DistanceField.h"
#include <algorithm>

DistanceField::DistanceField(std::span<const Edge> edges, const std::uint8_t *coverage, int w, int h, int pitch, int margin, float reach)
    : width(w + 2 * margin), height(h + 2 * margin), pixels(std::size_t(width) * height)
{
    std::vector<float> nearest(pixels.size(), reach * reach); // squared
    for(const auto &[from, to] : edges)
    {
        const Vec2 way = to - from;
        // An edge of length 0 counts as a point: perLength 0 keeps along at 0.
        const float length2 = way.x * way.x + way.y * way.y, perLength = length2 > 0 ? 1 / length2 : 0;
        const int left = std::max(0, int(std::min(from.x, to.x) - reach)), right = std::min(width, int(std::max(from.x, to.x) + reach) + 1);
        const int top = std::max(0, int(std::min(from.y, to.y) - reach)),
                  bottom = std::min(height, int(std::max(from.y, to.y) + reach) + 1);
        for(int y = top; y < bottom; ++y)
        {
            float *const row = &nearest[std::size_t(y) * width];
            const float dy = float(y) + 0.5f - from.y;
            for(int x = left; x < right; ++x)
            {
                const float dx = float(x) + 0.5f - from.x;
                const float along = std::clamp((dx * way.x + dy * way.y) * perLength, 0.f, 1.f);
                const float offX = dx - along * way.x, offY = dy - along * way.y;
                row[x] = std::min(row[x], offX * offX + offY * offY);
            }
        }
    }
    for(int y = 0; y < height; ++y)
        for(int x = 0; x < width; ++x)
        {
            const int cx = x - margin, cy = y - margin;
            const bool inside = cx >= 0 && cy >= 0 && cx < w && cy < h && coverage[cy * pitch + cx] >= 128;
            const std::size_t at = std::size_t(y) * width + x;
            // With a reach of 4, a distance of 2 gives 191 inside and 64 outside; the cap at the
            // reach keeps values within 1 to 255.
            pixels[at] = std::uint8_t(128 + 127 * (inside ? 1 : -1) * std::sqrt(nearest[at]) / reach);
        }
}
