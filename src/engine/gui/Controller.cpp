/*
 * Keeps the number of the selected page and has the owner's page rules applied when it changes.
 * Selection by name leads to selection by number, which leads to the silent one, so the elements
 * are updated before Changed is fired.
 */
#include "engine/gui/Controller.h"
#include "engine/gui/Inside.h"
#include <stdexcept>

namespace gui
{
Controller::Controller(Component &owner, const ControllerData &data)
    : owner(owner), name(data.name), pages(data.pages), selected(data.selected)
{
}

const std::string &Controller::PageName() const
{
    static const std::string none;
    return selected < 0 ? none : pages[std::size_t(selected)];
}

int Controller::FindPage(std::string_view page) const
{
    const auto place = std::find(pages.begin(), pages.end(), page);
    return place == pages.end() ? -1 : int(place - pages.begin());
}

void Controller::Select(int page)
{
    const int before = selected;
    SelectSilently(page);
    if(selected != before)
        changed.Fire();
}

void Controller::Select(std::string_view page)
{
    const int place = FindPage(page);
    if(place < 0)
        throw std::invalid_argument(owner.Url() + ": the controller \"" + name + "\" has no page \"" + std::string(page) + "\"");
    Select(place);
}

void Controller::SelectSilently(int page, bool atOnce)
{
    // With three pages, 7 becomes 2 and -5 becomes -1; without pages the result is -1.
    const int place = std::clamp(page, -1, PageCount() - 1);
    if(place == selected)
        return;
    selected = place;
    // Off the screen there is nothing to animate, so the values are set at once.
    owner.inside->pages.Update(atOnce || !owner.OnScreen());
}
}
