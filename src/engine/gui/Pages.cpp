/*
 * Turns the pages selected in a component's controllers into property values of its elements.
 * Build groups the rules that set the same property of the same element and notes the element's
 * own value. Update then finds the rule in effect for each group and applies its value, or the own
 * value if no rule holds. Visibility goes through UpdateVisible instead, as it has no own value to
 * restore. Keep refreshes own values when code sets a property, and Press leads from a button back
 * to a page.
 */
#include "engine/gui/Pages.h"
#include "engine/base/Log.h"
#include "engine/gui/Button.h"
#include "engine/gui/Inside.h"
#include "engine/gui/Tween.h"

namespace gui
{
// Animations never change these properties, so an element's own value can be read at the moment when a page replaces it.
static bool IsContent(Property property)
{
    return property == Property::Picture || property == Property::Text || property == Property::Key || property == Property::FontSize;
}

Object *Pages::Target(int element) const { return element < 0 ? component : component->inside->elements[element]; }

void Pages::Build(Component &owner, const ComponentData &description)
{
    component = &owner;
    data = &description;
    for(const PageRule &rule : data->rules)
    {
        if(rule.value.property == Property::Visible)
        {
            groups.push_back(-1);
            continue;
        }
        // Page rules must also agree in their text, or rules with different texts would share one
        // own value.
        const auto same = std::find_if(ruled.begin(), ruled.end(), [&](const Ruled &r) {
            return r.element == rule.element && r.property == rule.value.property &&
                   (r.property != Property::Page || r.own.text == rule.value.text);
        });
        // If none was found, this is the size of ruled, the index that emplace_back fills below:
        // with 2 groups so far, 2.
        groups.push_back(int(same - ruled.begin()));
        if(same != ruled.end())
            continue;
        Object &target = *Target(rule.element);
        target.ruled = true;
        Ruled &fresh = ruled.emplace_back(Ruled{rule.element, rule.value.property, -1, {rule.value.property}});
        if(fresh.property == Property::Page)
            fresh.own.text = rule.value.text;
        target.Get(fresh.own);
    }
    for(std::size_t i = 0; i < data->elements.size(); ++i)
    {
        const std::string &toggle = data->elements[i].toggle;
        if(toggle.empty())
            continue;
        // "tab=shop" is cut at 3 into the controller "tab" and the page "shop". Without "=" the
        // page stays -1, and the button is logged and left out.
        const std::size_t cut = toggle.find('=');
        const Controller *controller = component->FindController(std::string_view(toggle).substr(0, cut));
        const int page = controller && cut != std::string::npos ? controller->FindPage(std::string_view(toggle).substr(cut + 1)) : -1;
        if(page < 0)
        {
            Log::Error("{0}: there is no page \"{1}\" for the button \"{2}\"", component->Url(), toggle, data->elements[i].name);
            continue;
        }
        const auto &controllers = component->inside->controllers;
        const auto place = std::find_if(controllers.begin(), controllers.end(), [&](const auto &c) { return c.get() == controller; });
        toggles.push_back({int(i), int(place - controllers.begin()), page});
    }
    if(!ruled.empty() || !toggles.empty() || !groups.empty())
        Update(true);
}

void Pages::Update(bool atOnce)
{
    const auto &controllers = component->inside->controllers;
    const auto holds = [&](const PageRule &rule) {
        return std::find(rule.pages.begin(), rule.pages.end(), controllers[rule.controller]->Page()) != rule.pages.end();
    };

    UpdateVisible();
    // Lasts until the end of the method, so that values set here are not taken for ones set by
    // code.
    const Animating animating;
    for(std::size_t g = 0; g < ruled.size(); ++g)
    {
        Ruled &r = ruled[g];
        int now = -1; // the last one wins
        for(std::size_t i = 0; i < groups.size(); ++i)
            if(groups[i] == int(g) && holds(data->rules[i]))
                now = int(i);
        Object *const target = Target(r.element);
        if(now == r.rule || !target)
            continue;
        // Keep skips content, so its own value is read here, just before a rule replaces it.
        if(r.rule < 0 && IsContent(r.property))
            target->Get(r.own);
        // Going back to the own value uses the timing of the rule that ends: if rule 3 ends and
        // none holds, now is -1 and rules[3] gives the time. This has to be read before r.rule is
        // overwritten.
        const PageRule &timing = data->rules[std::size_t(now < 0 ? r.rule : now)];
        const Value &value = now < 0 ? r.own : data->rules[std::size_t(now)].value;
        r.rule = now;
        if(timing.time > 0 && !atOnce)
            Tween(*target, r.property, value).In(timing.time, timing.ease).Quietly();
        else
            target->Apply(value);
    }
    for(const Toggle &toggle : toggles)
        if(auto *button = dynamic_cast<Button *>(Target(toggle.element)))
            button->SetSelected(controllers[toggle.controller]->Page() == toggle.page);
}

// An element listed on some pages of a controller is hidden on its other pages. With several controllers, all must show it.
void Pages::UpdateVisible()
{
    const auto &controllers = component->inside->controllers;
    for(std::size_t first = 0; first < groups.size(); ++first)
    {
        const int element = data->rules[first].element;
        const auto concerns = [&](std::size_t i) { return groups[i] < 0 && data->rules[i].element == element; };
        // Each element is handled once, at its first visibility rule. Rules for other properties
        // count as known and are skipped.
        bool known = !concerns(first);
        for(std::size_t i = 0; i < first && !known; ++i)
            known = concerns(i);
        Object *const target = Target(element);
        if(known || !target)
            continue;

        bool seen = true;
        for(std::size_t c = 0; c < controllers.size(); ++c)
        {
            bool showing = false, shown = false, hidden = false;
            for(std::size_t i = first; i < groups.size(); ++i)
            {
                const PageRule &rule = data->rules[i];
                if(!concerns(i) || rule.controller != int(c))
                    continue;
                const bool now = std::find(rule.pages.begin(), rule.pages.end(), controllers[c]->Page()) != rule.pages.end();
                if(rule.value.x != 0)
                {
                    showing = true;
                    shown = shown || now;
                }
                else
                    hidden = hidden || now;
            }
            // A hiding rule for the current page wins, and if the controller has showing rules,
            // one must match. With showing rules for pages 0 and 2, page 1 hides the element.
            seen = seen && !hidden && (!showing || shown);
        }
        if(target->onPage != seen)
        {
            // Kept apart from the visible flag, so that a page change does not overwrite what code
            // has set.
            target->onPage = seen;
            target->UpdateShown();
        }
    }
}

void Pages::Keep(int element, Property property)
{
    // While a rule is in effect the own value stays as it was, so what code sets meanwhile is not
    // restored when the rule ends.
    for(Ruled &r : ruled)
        if(r.element == element && r.rule < 0 && !IsContent(r.property) && (Touches(r.property, property)))
            if(const Object *target = Target(element))
                target->Get(r.own);
}

void Pages::Press(int element, bool selected)
{
    // Deselecting goes to page 0, or to page 1 if the button's own page is 0: a button for page 2
    // gives 0, one for page 0 gives 1.
    for(const Toggle &toggle : toggles)
        if(toggle.element == element)
            component->inside->controllers[toggle.controller]->Select(selected ? toggle.page : toggle.page ? 0 : 1);
}
}
