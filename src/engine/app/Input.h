#pragma once
#include "engine/base/Geometry.h"
#include <string>

// Letters and digits are their own code, as on an English keyboard: 'a', '7'.
namespace Key
{
enum Code : int
{
    Unknown = 0,
    Backspace = 8,
    Tab = 9,
    Enter = 13,
    Escape = 27, // also the back button of a phone
    Space = 32,
    Delete = 127,
    Left = 1000,
    Right,
    Up,
    Down,
    Home,
    End,
    PageUp,
    PageDown,
    F1, // and on to F12
    F12 = F1 + 11,
};
}

// Something the player did, or the system did to the window. There is one finger at a time: the first one, or the left mouse button.
// Places are pixels from the upper left corner.
struct InputEvent
{
    enum class Kind
    {
        // Pointer events come first, up to RightUp.
        TouchBegin,
        TouchMove,
        TouchEnd,
        TouchCancel, // the system took the finger away: nothing was tapped
        Hover,       // the mouse moved without its left button, or Control went down or up
        RightDown,   // the right mouse button
        RightUp,
        Wheel,
        KeyDown, // again and again while it is held
        Type,    // finished characters
        Compose, // characters still being put together, which replace those before
        FocusLost,
        FocusGained,
        Resize,
        Close,
    };

    Kind kind = Kind::TouchMove;
    double time = 0; // seconds, of a clock that only runs forward
    Vec2 position;
    Vec2 amount; // of the wheel, in notches: to the right, down
    int key = Key::Unknown;
    bool shift = false, control = false;
    std::string text;
    int cursor = 0; // in characters of the composed text
};
