#pragma once
#include "engine/base/Event.h"
#include <string>
#include <string_view>
#include <vector>

namespace gui
{
class Component;
struct ControllerData;

// A state of a component. One of its pages is selected, and the description sets properties of elements for each page.
class Controller
{
public:
    Controller(Component &owner, const ControllerData &data);

    const std::string &Name() const { return name; }
    int Page() const { return selected; } // -1: none
    const std::string &PageName() const;
    int PageCount() const { return int(pages.size()); }
    int FindPage(std::string_view page) const; // -1 if there is none of that name
    bool HasPage(std::string_view page) const { return FindPage(page) >= 0; }

    void Select(int page);                              // -1: none; other values are clamped
    void Select(std::string_view page);                 // throws std::invalid_argument for an unknown name
    void SelectSilently(int page, bool atOnce = false); // does not fire Changed; atOnce: without animation
    Event<> &Changed() { return changed; }

private:
    Component &owner;
    std::string name;
    std::vector<std::string> pages;
    int selected = 0;
    Event<> changed;
};
}
