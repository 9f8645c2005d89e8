#pragma once
#include "engine/gui/Data.h"
#include "packer/ui/Source.h"

// A translation, rotation and scale as written in SVG.
struct Matrix
{
    float a = 1, b = 0, c = 0, d = 1, x = 0, y = 0;
    Vec2 operator()(Vec2 p) const { return {a * p.x + c * p.y + x, b * p.x + d * p.y + y}; }
    Matrix operator*(const Matrix &inner) const;
    bool OnlyMoves() const { return a == 1 && b == 0 && c == 0 && d == 1; }
    Vec2 Translation() const { return {x, y}; }
    float Scale() const;                         // the larger one
    void Apply(gui::ElementData &element) const; // as position, scale and rotation
    static Matrix Of(const Node &node);
};
