#pragma once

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
