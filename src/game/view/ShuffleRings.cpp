/*
 * Spreads a requested number of points over concentric rings around a shifted board centre,
 * filling each ring before the next wider one.
 */
#include "game/view/ShuffleRings.h"
#include "frame/EffectConfig.h"
#include <algorithm>
#include <cmath>
#include <numbers>

std::vector<Vec3> FindCirclePoints(std::size_t count, Vec2 mapSize)
{
    using namespace EffectConfig;
    constexpr float pi = std::numbers::pi_v<float>;
    const Vec3 centre(mapSize.x / 2 + RemapGoodsOffsetX.Value(), mapSize.y / 2 + RemapGoodsOffsetY.Value(), -4);
    std::vector<Vec3> points;
    for(int ring = 0; points.size() < count; ++ring)
    {
        // The size wraps while the radius keeps growing: with a maximum of 3, rings 0 to 5 get
        // sizes 0, 1, 2, 0, 1, 2.
        const int size = ring % std::max(1, RemapMaxCircleCount.Value());
        const int places = std::max(1, int(float(2 * size + 1) * pi * RemapPerAreaCount.Value()));
        const float radius = float(ring + 1) * RemapRadiusInterval.Value();
        for(int i = 0; i < places && points.size() < count; ++i)
        {
            const float angle = 2 * pi * float(i) / float(places);
            points.push_back(centre + radius * Vec3(std::cos(angle), std::sin(angle), 0));
        }
    }
    return points;
}
