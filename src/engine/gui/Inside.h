#pragma once
#include "engine/gui/Component.h"
#include "engine/gui/Controller.h"
#include "engine/gui/Pages.h"
#include "engine/gui/Transition.h"
#include <algorithm>

namespace gui
{
// For the UI toolkit's own source files only.
struct Component::Inside
{
    Stage *stage = nullptr; // of a root
    std::string url;
    std::shared_ptr<const void> package;
    const ComponentData *data = nullptr;

    std::vector<std::unique_ptr<Object>> children;
    std::vector<Object *> order; // children in drawing order; empty: must be determined again
    std::vector<Object *> elements;
    std::vector<std::unique_ptr<Controller>> controllers;
    std::vector<std::unique_ptr<Transition>> transitions;
    Pages pages;
    Weak<Object> mask;
    bool maskReversed = false, clip = false, opaque = false;
    unsigned long long hiddenAt = 0; // the step of the stage

    const std::vector<Object *> &Order();
};
}
