#pragma once
#include "engine/base/Event.h"

// The keyboard that a phone shows on its screen. A desktop has none, so nothing is reported there.
struct TouchKeyboard
{
    enum class Status
    {
        Visible,
        Done, // closed with its own key
        Canceled,
        LostFocus
    };
    static inline Event<Status> Reported;
};
