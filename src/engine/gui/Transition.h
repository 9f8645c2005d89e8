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

// A drawn animation of a component's parts. It goes on while the component is hidden and ends with it, without calling back.
class Transition
{
public:
    struct Options
    {
        int times = 1; // -1: for ever
        float delay = 0;
        float from = 0, to = -1; // only this stretch of it, in seconds; -1: to its end
        bool reverse = false;
    };

    Transition(Component &owner, const TransitionData &data);
    ~Transition();

    const std::string &Name() const;
    float Length() const;
    bool Playing() const;

    // From the start, also when it is running. Done is called at a natural end only.
    void Play(Options options, std::function<void()> done = {});
    void Play() { Play(Options()); }
    template <std::invocable Done> void Play(Done done) { Play(Options(), std::move(done)); }
    Task<> Played(Options options); // ends with its natural end or when it is stopped
    Task<> Played() { return Played(Options()); }
    void Stop(bool callDone = false); // jumps to its end pose
    void SetPaused(bool value);
    void SetSpeed(float value);

    // For code that fills in what a drawing cannot know. They stay for later plays.
    void SetHook(std::string_view label, std::function<void()> hook);
    void SetValue(std::string_view label, Value to); // of the tween with this label; one that goes on from there follows
    void SetStart(std::string_view label, Value from);
    float LabelTime(std::string_view label) const; // -1: there is none

    static void SetEffectPlayer(std::function<void(Object &place, const std::string &name)> player);

private:
    friend class Component;
    void PlayByItself();
    void End(); // its component is gone

    struct State;
    std::unique_ptr<State> state;
};
}
