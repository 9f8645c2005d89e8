/*
 * Gives labels, buttons and progress bars their behaviour by way of child objects found by name. A
 * label hands text and icon properties on to its children "title" and "icon". A button adds a
 * sound, a selection, a look chosen from the pages of its controller "button", and a short sinking
 * movement when pressed. A progress bar turns its value into the length of "bar" and the words of
 * "title"; Show brings both up to date after a change of value, limits or size.
 */
#include "engine/gui/Button.h"
#include "engine/base/Text.h"
#include "engine/gui/Curve.h"
#include "engine/gui/Inside.h"
#include "engine/gui/Tween.h"
#include <cmath>

namespace gui
{
// Shared by all buttons. Until a player is set, PlaySound does nothing.
static std::function<void(const std::string &)> playSound;

// ---- labels ----

Label::Label(Parts &parts) : Component(parts) {}
void Label::SetTitle(std::string_view text) { Apply({.property = Property::Text, .text = std::string(text)}); }
void Label::SetIcon(std::string_view url) { Apply({.property = Property::Picture, .text = std::string(url)}); }

std::string Label::Title() const
{
    Value value{.property = Property::Text};
    Get(value);
    return value.text;
}

// Null means that no child is responsible and Component handles the property itself.
static const char *PartFor(Property property)
{
    const bool words = property == Property::Text || property == Property::Key || property == Property::FontSize;
    return words ? "title" : property == Property::Picture ? "icon" : nullptr;
}

bool Label::Apply(const Value &value)
{
    const char *const part = PartFor(value.property);
    if(!part)
        return Component::Apply(value);
    // Kept even when there is no title to receive it.
    if(value.property == Property::Key)
        textKey = value.text;
    Object *const child = Find(part);
    return child && child->Apply(value);
}

bool Label::Get(Value &value) const
{
    const char *const part = PartFor(value.property);
    if(!part)
        return Component::Get(value);
    const Object *const child = Find(part);
    return child && child->Get(value);
}

// ---- buttons ----

Button::Button(Parts &parts) : Label(parts), sound(parts.data.sound), sinking([this](float seconds) { Sink(seconds); })
{
    toggle = parts.data.toggle == "check" ? Toggle::Check : parts.data.toggle == "radio" ? Toggle::Radio : Toggle::None;
}

void Button::SetSoundPlayer(std::function<void(const std::string &)> player) { playSound = std::move(player); }

void Button::PlaySound(const std::string &name)
{
    // The name "-" stands for silence.
    if(playSound && name != "-")
        playSound(name);
}

void Button::SetSelected(bool value)
{
    selected = value;
    StateChanged();
}

// Selects the first of these pages that the button's controller has.
void Button::StateChanged()
{
    Controller *const look = FindController("button");
    if(!look)
        return;
    // The first page that exists wins, and empty names stand for states that do not apply. A
    // selected button without a "selected" page therefore looks pressed, and a grey one without
    // "disabled" looks like any other.
    for(const char *page : {Grey() ? "disabled" : "", selected ? "selected" : "", down || selected ? "down" : "", "up"})
        if(*page && look->HasPage(page))
            return look->Select(page);
}

void Button::Tapped(Touch &touch)
{
    PlaySound(sound);
    const bool before = selected;
    if(toggle != Toggle::None)
    {
        // A tap flips a check button but only ever selects a radio button.
        SetSelected(toggle == Toggle::Radio || !selected);
        if(described)
            described->inside->pages.Press(element, selected);
    }
    // Tapping a radio button that is already selected does not count as a change.
    if(selected != before)
        changed.Fire();
    Label::Tapped(touch);
}

void Button::Press(bool value)
{
    if(value == down)
        return;
    down = value;
    // The movement starts from the present depth, so a release halfway down turns back without a
    // jump.
    start = depth;
    time = 0;
    sinking.Start();
    StateChanged();
}

void Button::Sink(float seconds)
{
    // Time runs from 0 to 1, in 0.08 seconds on the way down and 0.18 on the way up. Fully
    // pressed, depth is 1 and sunk is 0.94.
    time += seconds / (down ? 0.08f : 0.18f);
    const float aim = down ? 1.f : 0.f;
    depth = start + (aim - start) * Eased(down ? Ease::QuadOut : Ease::BackOut, time);
    sunk = 1 - 0.06f * depth;
    if(time >= 1)
        sinking.Stop();
}

void Button::Disposing()
{
    // The callback holds a pointer to this button, so it must not run on after disposal.
    sinking.Stop();
    changed.Clear();
    Label::Disposing();
}

// ---- progress bars ----

ProgressBar::ProgressBar(Parts &parts)
    : Component(parts), value(parts.data.value), minimum(parts.data.minimum), maximum(parts.data.maximum), vertical(parts.data.vertical),
      bar(Find("bar"))
{
    // The bar's length at this moment counts as full, so it has to be laid out at full length.
    if(bar)
        fullLength = vertical ? bar->Height() : bar->Width();

    gui::Value sample{.property = Property::Text};
    if(const Object *words = Find("title"); words && words->Get(sample))
    {
        static constexpr const char *digits = "0123456789";
        const std::string &text = sample.text;
        // The text already in the title is a sample of the wanted form. "50%" or no text gives a
        // percentage, "7" the bare value, and "3/10" value and maximum with "/" between them.
        // Other texts choose no form here.
        const std::size_t other = std::min(text.find_first_not_of(digits), text.size()), second = text.find_first_of(digits, other);
        if(text.empty() || text.substr(other) == "%")
            title = Title::Percent;
        else if(other == text.size())
            title = Title::Value;
        else if(other > 0 && second != text.npos && text.find_first_not_of(digits, second) == text.npos)
        {
            title = Title::ValueAndMaximum;
            between = text.substr(other, second - other);
        }
    }
    Show();
}

void ProgressBar::SetValue(float fresh)
{
    // Stored without clamping. Only the bar and the percentage are limited, so a title with the
    // bare value can exceed the maximum.
    value = fresh;
    Show();
}

void ProgressBar::SetLimits(float from, float to)
{
    minimum = from;
    maximum = to;
    Show();
}

void ProgressBar::TweenValue(float aim, float seconds, std::function<void()> done)
{
    Tween(*this, Property::Value, {.x = aim}).In(seconds, Ease::Linear).Then(std::move(done));
}

void ProgressBar::Resized(Vec2 before)
{
    // The full length grows by as much as the whole component, which keeps the margins: from 200
    // to 260 wide, a full length of 180 becomes 240.
    const float growth = vertical ? Height() - before.y : Width() - before.x;
    Component::Resized(before);
    fullLength += growth;
    Show();
}

void ProgressBar::Show()
{
    // Limits that are equal or reversed give an empty bar instead of a division by zero.
    const float part = maximum > minimum ? std::clamp((value - minimum) / (maximum - minimum), 0.f, 1.f) : 0;
    if(bar)
    {
        const float thickness = vertical ? bar->Width() : bar->Height(), least = std::min(thickness, fullLength); // room for its round ends
        // With a full length of 200 and a thickness of 20, 5% would be 10 long but is drawn 20
        // long. At 0 the bar is hidden instead.
        const float length = std::max(fullLength * part, least);
        bar->SetVisible(part > 0);
        if(vertical) // fills from the bottom
        {
            // Taken before the height changes, so that the lower edge stays where it is.
            const float bottom = bar->Y() + bar->Height();
            bar->SetHeight(length);
            bar->SetY(bottom - bar->Height());
        }
        else
            bar->SetWidth(length);
    }
    if(title != Title::None)
        if(Object *words = Find("title"))
            words->Apply({.property = Property::Text, .text = Words()});
}

std::string ProgressBar::Words() const
{
    // Rounds down, so 99.9 percent does not yet show as 100. The small addition catches fractions
    // lost in float arithmetic: 2.9999 shows as 3.
    const auto whole = [](float number) { return ToText((long long)std::floor(number + 0.001f)); };
    if(title == Title::Value)
        return whole(value);
    if(title == Title::ValueAndMaximum)
        return whole(value) + between + whole(maximum);
    const float part = maximum > minimum ? std::clamp((value - minimum) / (maximum - minimum), 0.f, 1.f) : 0;
    return whole(part * 100) + "%";
}

// Offers the value as a property, the one TweenValue names.
bool ProgressBar::Apply(const gui::Value &v)
{
    if(v.property != Property::Value)
        return Component::Apply(v);
    SetValue(v.x);
    return true;
}

bool ProgressBar::Get(gui::Value &v) const
{
    if(v.property != Property::Value)
        return Component::Get(v);
    v.x = value;
    return true;
}
}
