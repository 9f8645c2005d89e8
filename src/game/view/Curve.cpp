/*
 * Computes eased fractions. UseCurve treats the special curves first and then derives the rest
 * from a table of ease-in functions, using the position of a curve in the enumeration. The order
 * of the table and of the enumeration must therefore agree.
 */
#include "game/view/Curve.h"
#include <cmath>
#include <numbers>

static constexpr float pi = std::numbers::pi_v<float>;

static float EaseOutBounce(float x)
{
    const auto arc = [x](float top, float floor) { return 7.5625f * (x - top / 2.75f) * (x - top / 2.75f) + floor; };
    return x < 1 / 2.75f ? arc(0, 0) : x < 2 / 2.75f ? arc(1.5f, 0.75f) : x < 2.5f / 2.75f ? arc(2.25f, 0.9375f) : arc(2.625f, 0.984375f);
}

static float EaseInOutElastic(float x)
{
    // The formula misses 0 and 1 slightly at the ends, so these are returned exactly.
    if(x == 0 || x == 1)
        return x;
    const float swing = std::sin((20 * x - 11.125f) * 2 * pi / 4.5f) / 2;
    return x < 0.5f ? -std::exp2(20 * x - 10) * swing : std::exp2(10 - 20 * x) * swing + 1;
}

// The ease-in member of each family, in the order of the enumeration. The other two members are its reflections.
static constexpr float (*easeIn[])(float) = {
    [](float x) { return 1 - std::cos(pi * x / 2); },
    [](float x) { return x * x; },
    [](float x) { return x * x * x; },
    [](float x) { return x * x * x * x; },
    [](float x) { return x * x * x * x * x; },
    [](float x) { return x == 0 ? 0 : std::exp2(10 * x - 10); },
    [](float x) { return 1 - std::sqrt(1 - x * x); },
    [](float x) { return x * x * (2.70158f * x - 1.70158f); },
    [](float x) { return x == 0 || x == 1 ? x : -std::exp2(10 * x - 10) * std::sin((10 * x - 10.75f) * 2 * pi / 3); },
    [](float x) { return 1 - EaseOutBounce(1 - x); },
};

float UseCurve(Curve curve, float x)
{
    if(curve == Curve::Linear)
        return x;
    if(curve <= Curve::smooth || curve > Curve::Linear)
        return x * x * (3 - 2 * x);
    if(curve == Curve::easeInOutElastic)
        return EaseInOutElastic(x);
    // The subtraction skips smooth. easeOutQuad is 5 and gives index 4: family 4 / 3 = 1, member 4
    // % 3 = 1, which is out.
    const int index = int(curve == Curve::easeInOutBack ? Curve::easeOutBack : curve) - 1;
    const auto in = easeIn[index / 3];
    if(index % 3 == 0)
        return in(x);
    if(index % 3 == 1)
        return 1 - in(1 - x);
    // Two half-sized copies meet at 0.5. For easeInOutQuad, 0.25 gives 0.125 and 0.75 gives 0.875.
    return x < 0.5f ? in(2 * x) / 2 : 1 - in(2 - 2 * x) / 2;
}
