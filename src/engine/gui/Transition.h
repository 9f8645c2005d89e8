#pragma once
#include "engine/base/Task.h"
#include "engine/gui/Data.h"
#include <concepts>
#include <functional>
#include <memory>

namespace gui
{
class Component;
class Object;

// An animation of a component's elements, drawn in its description. It continues while the component is hidden and ends with it, without
// calling back.
class Transition
{
public:
    struct Options
    {
        int times = 1; // -1: for ever
        float delay = 0;
        float from = 0, to = -1; // plays only this part, in seconds; -1: to the end
        bool reverse = false;
    };

    Transition(Component &owner, const TransitionData &data);
    ~Transition();

    const std::string &Name() const;
    float Length() const;
    bool Playing() const;

    // Starts from the beginning, also if it is running. `done` is called only when it ends by itself.
    void Play(Options options, std::function<void()> done = {});
    void Play() { Play(Options()); }
    template <std::invocable Done> void Play(Done done) { Play(Options(), std::move(done)); }
    Task<> Played(Options options); // ends when it has ended by itself or was stopped
    Task<> Played() { return Played(Options()); }
    void Stop(bool callDone = false); // jumps to its end pose
    void SetPaused(bool value);

    // For values that are only known while the game runs. They also apply to later plays.
    void SetHook(std::string_view label, std::function<void()> hook);
    void SetValue(std::string_view label, Value to); // of the tween with this label, and of a tween that continues from it
    void SetStart(std::string_view label, Value from);
    float LabelTime(std::string_view label) const; // -1: there is none

    static void SetEffectPlayer(std::function<void(Object &place, const std::string &name)> player);

private:
    friend class Component;
    void PlayByItself();
    void End(); // called when its component is destroyed

    struct State;
    std::unique_ptr<State> state;
};
}
