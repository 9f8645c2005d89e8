#pragma once
#include "engine/gui/Data.h"
#include <vector>

namespace gui
{
class Component;
class Object;

// Applies the selected pages of a component to its elements, and connects its toggle buttons with pages.
class Pages
{
public:
    void Build(Component &component, const ComponentData &data);
    void Update(bool atOnce);                  // applies the selected pages; atOnce: without animation
    void Keep(int element, Property property); // called when code sets a property: it becomes the element's own value
    void Press(int element, bool selected);    // selects the page that belongs to a clicked button

private:
    struct Ruled
    {
        int element;
        Property property;
        int rule = -1; // the rule in effect; -1: none, the element has its own value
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
    std::vector<int> groups; // for each rule, its index in "ruled"; -1: visibility, which has no own value
    std::vector<Toggle> toggles;
};
}
