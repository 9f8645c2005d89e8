#pragma once
#include "engine/gui/Object.h"

// The hand of all guides (UI_GuideHandAniCom). Its finger touches its position.
namespace GuideHand
{
inline constexpr float length = 290;

// Turns the hand that points at x, clockwise in degrees. Near the right edge it is a left hand, so that the wrist stays visible. Returns 1
// for a right hand and -1 for a left one.
inline float Turn(gui::Object &hand, float x, float rightEdge, float rotation)
{
    const float side = x + length > rightEdge ? -1 : 1;
    hand.SetScale({side, 1});
    hand.SetRotation(rotation * side);
    return side;
}
}
