#pragma once
#include "engine/gui/Data.h"
#include <vector>

namespace gui
{
class Button;
class Component;
class Object;

// What the selected pages of a component say of its elements, and which of its buttons stand for pages.
class Pages
{
public:
    void Build(Component &component, const ComponentData &data);
    void Update(bool atOnce);                  // the selected pages hold from now on
    void Keep(int element, Property property); // code has set it: that is its own value now
    void Press(int element, bool selected);    // a button was clicked: its page follows

private:
    struct Ruled
    {
        int element;
        Property property;
        int rule = -1; // that holds now; -1: none, it has its own value
        Value own;
    };
    struct Toggle
    {
        int element, controller, page;
    };
    Object *Target(int element) const;
    void UpdateVisible();

    Component *component = nullptr;
    const ComponentData *data = nullptr;
    std::vector<Ruled> ruled;
    std::vector<int> groups; // of each rule: its place in "ruled"; -1: visibility, which has no own value
    std::vector<Toggle> toggles;
};
}
