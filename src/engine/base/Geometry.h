/*
 * Small value types for points, rectangles and colours, whose operators work member by member.
 * Equality compares the floats exactly, so results reached by different calculations may differ
 * slightly and compare unequal.
 */
#pragma once
#include <cmath>

// Flat geometry in units of the design, x to the right, y down.
struct Vec2
{
    float x = 0, y = 0;

    Vec2 operator+(Vec2 b) const { return {x + b.x, y + b.y}; }
    Vec2 operator-(Vec2 b) const { return {x - b.x, y - b.y}; }
    Vec2 operator*(Vec2 b) const { return {x * b.x, y * b.y}; }
    Vec2 operator/(Vec2 b) const { return {x / b.x, y / b.y}; }
    Vec2 operator*(float k) const { return {x * k, y * k}; }
    Vec2 operator/(float k) const { return {x / k, y / k}; }
    Vec2 operator-() const { return {-x, -y}; }
    Vec2 &operator+=(Vec2 b) { return *this = *this + b; }
    Vec2 &operator-=(Vec2 b) { return *this = *this - b; }
    bool operator==(const Vec2 &) const = default;
    float Length() const { return std::hypot(x, y); }
};

struct Rect
{
    float x = 0, y = 0, width = 0, height = 0;

    float Right() const { return x + width; }
    float Bottom() const { return y + height; }
    Vec2 Corner() const { return {x, y}; }
    Vec2 Size() const { return {width, height}; }
    Vec2 Center() const { return {x + width / 2, y + height / 2}; }
    // The left and top edges belong to the rectangle, the right and bottom ones do not. With x 0
    // and width 10, 0 is inside and 10 is not, so neighbours never share a point. A rectangle
    // without width or height contains nothing.
    bool Contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x < Right() && p.y < Bottom(); }
    bool operator==(const Rect &) const = default;
};

// Not premultiplied; parts may exceed 1 while colours are computed with.
struct Color
{
    float r = 1, g = 1, b = 1, a = 1;

    Color operator*(const Color &c) const { return {r * c.r, g * c.g, b * c.b, a * c.a}; }
    bool operator==(const Color &) const = default;
    static constexpr Color Hex(unsigned rgb, float alpha = 1)
    {
        // 0xFF8000 gives 1, 128 / 255 or about 0.502, and 0. Bits above the lowest 24 are ignored.
        return {float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, alpha};
    }
};
