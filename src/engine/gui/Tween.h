#pragma once
#include "engine/base/Task.h"
#include "engine/gui/Curve.h"
#include <functional>
#include <memory>

namespace gui
{
class Object;

bool Touches(Property a, Property b); // whether both change the same number, such as a position and its x

// A running change of one property of one object. A new tween of the same property replaces the old one when it begins to move. It ends
// with its object. A tween that is not kept in a variable runs to its end.
//
//   Tween(coin, Property::Position, {.x = 500, .y = 90}).In(0.55f, Ease::QuadIn).Then([&] { counter.Hop(); });
//   co_await Tween(panel, Property::Alpha, {.x = 0}).In(0.2f).Done();
class Tween
{
public:
    Tween(Object &object, Property property, Value to);           // from the value at its start; a scale without y sets both axes
    Tween(float from, float to, std::function<void(float)> step); // for any number; has no object, so it ends with the stage

    Tween &From(Value value);
    Tween &In(float seconds, Ease ease = Ease::QuadOut);
    Tween &After(float delay);
    Tween &Repeat(int times, bool yoyo = false); // additional repetitions; -1: for ever
    Tween &Through(std::vector<Vec2> points);    // a smooth curve through these points
    Tween &Bezier(Vec2 control);                 // with one or two control points
    Tween &Bezier(Vec2 first, Vec2 second);
    Tween &OnStep(std::function<void(float)> step); // 0 to 1, eased
    Tween &Then(std::function<void()> done);        // called only if it ends by itself
    Tween &Quietly();                               // as an animation: pages do not keep the values that it sets

    bool Running() const;
    void Stop(bool toEnd = false);
    Task<> Done() const; // ends with the tween, also if that is stopped

private:
    friend class Object;
    friend void StopTweens(Object &object, bool toEnd);
    static void Drop(Object &object); // called when the object is destroyed
    struct State;
    std::shared_ptr<State> state;
};

void StopTweens(Object &object, bool toEnd = false);
}
