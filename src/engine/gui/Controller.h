#pragma once
#include "engine/base/Event.h"
#include <string>
#include <string_view>
#include <vector>

namespace gui
{
class Component;
struct ControllerData;

// The pages of a component: one is selected, and what the description says of it holds.
class Controller
{
public:
    Controller(Component &owner, const ControllerData &data);

    const std::string &Name() const { return name; }
    int Page() const { return selected; } // -1: none
    const std::string &PageName() const;
    int PageCount() const { return int(pages.size()); }
    int FindPage(std::string_view page) const; // -1: it has none such
    bool HasPage(std::string_view page) const { return FindPage(page) >= 0; }

    void Select(int page);                              // -1: none of them; a number outside is the nearest one
    void Select(std::string_view page);                 // an unknown name is an std::invalid_argument
    void SelectSilently(int page, bool atOnce = false); // Changed is not told; at once: nothing moves to its new place, it is there
    Event<> &Changed() { return changed; }

private:
    Component &owner;
    std::string name;
    std::vector<std::string> pages;
    int selected = 0;
    Event<> changed;
};
}
