#pragma once
#include "engine/base/Geometry.h"
#include "engine/gui/Keys.h"
#include <string>

// An action of the player, or of the system on the window. There is at most one touch: the first finger, or the left mouse button.
// Positions are in pixels from the upper left corner.
struct InputEvent
{
    enum class Kind
    {
        // Pointer events come first, up to RightUp.
        TouchBegin,
        TouchMove,
        TouchEnd,
        TouchCancel, // cancelled by the system: not a tap
        Hover,       // the mouse moved without its left button, or Control went down or up
        RightDown,   // the right mouse button
        RightUp,
        Wheel,
        KeyDown, // repeated while it is held
        Type,    // finished characters
        Compose, // characters still being composed, which replace the previous ones
        FocusLost,
        FocusGained,
        Resize,
        Close,
    };

    Kind kind = Kind::TouchMove;
    double time = 0; // seconds of a clock that never goes back
    Vec2 position{};
    Vec2 amount{}; // of the wheel, in notches: to the right, down
    int key = Key::Unknown;
    bool shift = false, control = false;
    std::string text{};
    int cursor = 0; // in characters of the composed text
};
