/*
 * Turns controllers, their page lists and the changes that depend on a page into data of the
 * component being read. ReadController fills the component's list of controllers; ReadVisibility
 * and ReadPage look names up in it and append rules that store the controller and its pages as
 * indexes. So a controller has to be read before anything that names it, and its place in the list
 * must not change afterwards. ReadPageOf instead resolves a page of another component, which the
 * caller passes in.
 */
#include "engine/base/Text.h"
#include "packer/ui/ComponentReader.h"
#include <algorithm>
#include <charconv>

using gui::Property;
using gui::Value;

// Controllers and their pages: what they show and change.

static std::string Listed(const std::vector<std::string> &names)
{
    std::string list;
    for(const std::string &name : names)
        list += (list.empty() ? "" : ", ") + name;
    return list.empty() ? "none" : list;
}

// The count of names passed so far is the index of the current controller, and the same list
// serves the message when nothing matches. Fail does not return, so callers get a valid index.
int ControllerIndex(const Node &node, const Component &owner, const std::string &name)
{
    std::vector<std::string> names;
    for(const gui::ControllerData &controller : owner.data.controllers)
    {
        if(controller.name == name)
            return int(names.size());
        names.push_back(controller.name);
    }
    node.Fail(Format("{0} has no controller \"{1}\"; there is {2}", owner.Url(), name, Listed(names)));
}

// A page is written by its name or by its number.
static int PageIndex(const Node &node, const gui::ControllerData &controller, const std::string &name)
{
    // Names go first: with pages "1 0", the word "1" means index 0, not 1.
    const auto at = std::find(controller.pages.begin(), controller.pages.end(), name);
    if(at != controller.pages.end())
        return int(at - controller.pages.begin());
    int page = 0;
    const auto [end, error] = std::from_chars(name.data(), name.data() + name.size(), page);
    // The number must fill the whole word and lie in range: with two pages, "1" passes, while "2",
    // "-1", "1a" and an empty word fail.
    if(error != std::errc() || end != name.data() + name.size() || page < 0 || page >= int(controller.pages.size()))
        node.Fail(Format("controller {0} has no page \"{1}\"; there is {2}", controller.name, name, Listed(controller.pages)));
    return page;
}

std::vector<std::int32_t> ReadPages(const Node &node, const gui::ControllerData &controller, const std::string &names)
{
    std::vector<std::int32_t> pages;
    for(const std::string &name : Split(names, ','))
        pages.push_back(PageIndex(node, controller, name));
    return pages;
}

// For "State=on" the cut is at 5, giving "State" and "on". The result carries the controller's
// name as text, not its index, and the page number as a float in x.
Value ComponentReader::ReadPageOf(const Node &node, const std::string &word, const Component *type) const
{
    const std::size_t cut = word.find('=');
    if(!type || cut == std::string::npos)
        node.Fail(Format("\"{0}\": expected \"Controller=page\" of a component", word));
    const gui::ControllerData &controller = type->data.controllers[ControllerIndex(node, *type, word.substr(0, cut))];
    return {.property = Property::Page, .x = float(PageIndex(node, controller, word.substr(cut + 1))), .text = controller.name};
}

void ComponentReader::ReadController(const Node &node)
{
    node.Allow("name pages selected");
    gui::ControllerData controller{node.Text("name"), node.Words("pages")};
    if(controller.name.empty() || controller.pages.empty())
        node.Fail("expected <controller name=\"State\" pages=\"off on\"/>");
    std::vector<gui::ControllerData> &list = component.data.controllers;
    // Only a "button" controller that already stands first may be declared again. Overwriting it
    // in place keeps index 0 and shifts no other controller.
    if(controller.name == "button" && !list.empty() && list[0].name == "button")
    {
        list[0] = controller;
        return;
    }
    if(std::any_of(list.begin(), list.end(), [&](const auto &other) { return other.name == controller.name; }))
        node.Fail("there is such a controller already");
    // Read before the move below, which takes the pages away. If several are listed, the first
    // counts.
    if(node.Has("selected"))
        controller.selected = ReadPages(node, controller, node.Text("selected")).front();
    list.push_back(std::move(controller));
}

// The complement, in ascending order: with three pages, {1} becomes {0, 2}.
static std::vector<std::int32_t> AllBut(const std::vector<std::int32_t> &pages, const gui::ControllerData &controller)
{
    std::vector<std::int32_t> others;
    for(int page = 0; page < int(controller.pages.size()); ++page)
        if(std::find(pages.begin(), pages.end(), page) == pages.end())
            others.push_back(page);
    return others;
}

// data-page="State=on" shows the element on that page alone, "State!=on" on all others. A single page name hides it until code shows it, as
// display="none" does.
void ComponentReader::ReadVisibility(const Node &node, int element)
{
    gui::ElementData &data = component.data.elements[element];
    if(node.OneOf("display", false, {{"none", true}, {"inline", false}}))
        data.visible = false;
    for(const std::string &word : node.Words("data-page"))
    {
        const std::size_t cut = word.find('=');
        if(cut == std::string::npos)
        {
            data.visible = false;
            continue;
        }
        // In "State!=on" the '=' is at 6 and the '!' at 5; subtracting the bool drops the '!',
        // which leaves "State".
        const bool allBut = cut > 0 && word[cut - 1] == '!';
        const int index = ControllerIndex(node, component, word.substr(0, cut - allBut));
        const gui::ControllerData &controller = component.data.controllers[index];
        const std::vector<std::int32_t> pages = ReadPages(node, controller, word.substr(cut + 1));
        component.data.rules.push_back({index, allBut ? AllBut(pages, controller) : pages, element, {Property::Visible, 1}});
    }
    if(!data.visible && data.name.empty())
        node.Fail("nobody can ever show this: give it an id, or a page of a controller");
}

void ComponentReader::ReadPage(const Node &node)
{
    node.Allow("is");
    const std::string is = node.Text("is");
    const std::size_t cut = is.find('=');
    if(cut == std::string::npos || is.find(' ') != std::string::npos)
        node.Fail("expected <page is=\"Controller=page,page\">");
    // There is no "!=" here: "State!=on" would look for a controller called "State!".
    const int controller = ControllerIndex(node, component, is.substr(0, cut));
    const std::vector<std::int32_t> pages = ReadPages(node, component.data.controllers[controller], is.substr(cut + 1));
    for(const Node &child : node.Children())
    {
        if(child.Tag() != "set")
            child.Fail("expected <set on=\"child\" .../>");
        child.Allow(std::string(changes) + " on time ease data-key");
        const int element = Target(child);
        // One rule for each changed value, so a set element with two changes adds two rules with
        // the same pages, time and ease.
        for(const Value &value : ReadChanges(child, component, element))
            component.data.rules.push_back({controller, pages, element, value, child.Number("time", 0), ReadEase(child)});
    }
}
