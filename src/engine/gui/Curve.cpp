/*
 * Turns the progress of an animation into an eased amount or a point on a path. The eases are
 * built from a few "in" curves, which are mirrored for the "out" and "in-out" forms; elastic and
 * bounce have formulas of their own. All functions depend only on their arguments.
 */
#include "engine/gui/Curve.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace gui
{
// ---- eases ----

static float BounceOut(float t)
{
    constexpr float k = 7.5625f, d = 2.75f;
    if(t < 1 / d)
        return k * t * t;
    // Picks one of the three later arcs. As k is d squared, neighbouring arcs meet at 1. For t =
    // 0.5 the shifted t is about -0.045, which gives 0.016 + 0.75 = 0.766.
    const float shift = t < 2 / d ? 1.5f : t < 2.5f / d ? 2.25f : 2.625f, rest = t < 2 / d ? 0.75f : t < 2.5f / d ? 0.9375f : 0.984375f;
    t -= shift / d;
    return k * t * t + rest;
}

float Eased(Ease ease, float t)
{
    constexpr float pi = std::numbers::pi_v<float>, back = 1.70158f;
    const auto in = [](Ease kind, float x) {
        switch(kind)
        {
        case Ease::QuadIn:
            return x * x;
        case Ease::CubicIn:
            return x * x * x;
        case Ease::QuartIn:
            return x * x * x * x;
        case Ease::SineIn:
            return 1 - std::cos(x * pi / 2);
        case Ease::BackIn:
            return x * x * ((back + 1) * x - back);
        default:
            return x;
        }
    };
    // Runs the curve backwards from the end: QuadOut at 0.25 is 1 - 0.75 * 0.75 = 0.4375.
    const auto out = [&](Ease kind, float x) { return 1 - in(kind, 1 - x); };
    const auto inOut = [&](Ease kind, float x) { return x < 0.5f ? in(kind, 2 * x) / 2 : 1 - in(kind, 2 - 2 * x) / 2; };

    // Makes both ends exact, which the elastic formula misses slightly at 1. It also lets Hold
    // jump to 1 at the end.
    if(t <= 0 || t >= 1)
        return t < 0.5f ? 0 : 1;
    switch(ease)
    {
    case Ease::Linear:
        return t;
    case Ease::QuadOut:
        return out(Ease::QuadIn, t);
    case Ease::QuadInOut:
        return inOut(Ease::QuadIn, t);
    case Ease::CubicOut:
        return out(Ease::CubicIn, t);
    case Ease::CubicInOut:
        return inOut(Ease::CubicIn, t);
    case Ease::QuartOut:
        return out(Ease::QuartIn, t);
    case Ease::QuartInOut:
        return inOut(Ease::QuartIn, t);
    case Ease::SineOut:
        return out(Ease::SineIn, t);
    case Ease::SineInOut:
        return inOut(Ease::SineIn, t);
    case Ease::BackOut:
        return out(Ease::BackIn, t);
    case Ease::BackInOut: {
        // Two half-size curves overshoot less, so this form has a larger factor than the lambda's.
        constexpr float more = back * 1.525f;
        const float x = t < 0.5f ? 2 * t : 2 - 2 * t, half = x * x * ((more + 1) * x - more) / 2;
        return t < 0.5f ? half : 1 - half;
    }
    case Ease::ElasticOut:
        return std::pow(2.f, -10 * t) * std::sin((t - 0.075f) * 2 * pi / 0.3f) + 1;
    case Ease::BounceOut:
        return BounceOut(t);
    case Ease::Hold:
        return 0;
    default:
        return in(ease, t);
    }
}

// ---- paths ----

Vec2 OnCurve(const std::vector<Vec2> &points, float t)
{
    const int last = int(points.size()) - 1;
    const float at = t * float(last);
    // Needs at least two points. With five points, t = 0.6 gives 2.4: segment 2, u = 0.4. The
    // clamp keeps t = 1 in the last segment, with u = 1.
    const int i = std::clamp(int(std::floor(at)), 0, last - 1);
    const float u = at - float(i);
    const auto point = [&](int k) {
        // The ends lack a neighbour, so one is mirrored: before 10 and 30 comes -10.
        return k < 0 ? points[0] * 2 - points[1] : k > last ? points[last] * 2 - points[last - 1] : points[std::size_t(k)];
    };
    const Vec2 a = point(i - 1), b = point(i), c = point(i + 1), d = point(i + 2);
    return (b * 2 + (c - a) * u + (a * 2 - b * 5 + c * 4 - d) * (u * u) + (b * 3 - a - c * 3 + d) * (u * u * u)) / 2;
}

Vec2 OnBezier(Vec2 from, const std::vector<Vec2> &controls, Vec2 to, float t)
{
    const float r = 1 - t;
    // Any other number of controls is treated as two, so the list must not be empty.
    if(controls.size() == 1)
        return from * (r * r) + controls[0] * (2 * r * t) + to * (t * t);
    return from * (r * r * r) + controls[0] * (3 * r * r * t) + controls[1] * (3 * r * t * t) + to * (t * t * t);
}
}
