#pragma once
#include "engine/gui/Component.h"
#include "engine/gui/Ticker.h"
#include <string>
#include <string_view>

namespace gui
{
// A component with a title and a picture: its children "title" and "icon", if it has them.
class Label : public Component
{
public:
    explicit Label(Parts &parts);
    void SetTitle(std::string_view text);
    std::string Title() const;
    void SetIcon(std::string_view url);
    bool Apply(const Value &value) override;
    bool Get(Value &value) const override;
};

// Shrinks while it is pressed, and clicks with a sound. Its controller "button", if it has one, has the pages up, down, over, selected and
// disabled. A check or radio button also has a state, which may be bound to a page of its parent. That page changes before Clicked is
// fired.
class Button : public Label
{
public:
    explicit Button(Parts &parts);
    bool Selected() const { return selected; }
    void SetSelected(bool value);
    bool IsRadio() const { return toggle == Toggle::Radio; }
    Event<> &Changed() { return changed; } // the player has changed Selected

    static void SetSoundPlayer(std::function<void(const std::string &name)> player);
    static void PlaySound(const std::string &name);

protected:
    void Tapped(Touch &touch) override;
    void StateChanged() override;
    void Disposing() override;

private:
    friend class Stage;
    void Press(bool down);
    void Sink(float seconds);

    enum class Toggle
    {
        None,
        Check,
        Radio
    } toggle = Toggle::None;
    bool selected = false, down = false;
    float depth = 0, start = 0, time = 0; // 1: pressed
    std::string sound;                    // "-": silent; empty: the default sound
    Event<> changed;
    Ticker sinking;
};

// A progress bar. Its child "bar" is as long as the value. "title", if it has one, keeps the format of its description: "56%", "12/20" or
// "12". Other titles are not changed.
class ProgressBar : public Component
{
public:
    explicit ProgressBar(Parts &parts);
    float Value() const { return value; }
    float Maximum() const { return maximum; }
    void SetValue(float value); // may be outside the limits; only the drawing is clamped
    void SetLimits(float minimum, float maximum);
    void SetMaximum(float maximum) { SetLimits(minimum, maximum); }
    void TweenValue(float value, float seconds, std::function<void()> done = {}); // ends exactly on it
    bool Apply(const gui::Value &value) override;
    bool Get(gui::Value &value) const override;

protected:
    void Resized(Vec2 before) override;

private:
    void Show();
    std::string Words() const;

    enum class Title
    {
        None,
        Percent,
        Value,
        ValueAndMaximum
    } title = Title::None;
    std::string between; // value and maximum
    float value = 0, minimum = 0, maximum = 100;
    float fullLength = 0;
    bool vertical = false;
    Weak<Object> bar;
};
}
