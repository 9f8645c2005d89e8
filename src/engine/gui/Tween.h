#pragma once
#include "engine/base/Task.h"
#include "engine/gui/Curve.h"
#include <functional>
#include <memory>

namespace gui
{
class Object;

bool Touches(Property a, Property b); // both concern the same number, as a position and its x do

// A running change of one property of one object. Tweens of different properties run beside each other; a new one of the same
// property takes the place of the old when it begins to move. It ends with its object. What is not kept runs on by itself.
//
//   Tween(coin, Property::Position, {.x = 500, .y = 90}).In(0.55f, Ease::QuadIn).Then([&] { counter.Hop(); });
//   co_await Tween(panel, Property::Alpha, {.x = 0}).In(0.2f).Done();
class Tween
{
public:
    Tween(Object &object, Property property, Value to);           // from where it is when it begins; a scale without y means both
    Tween(float from, float to, std::function<void(float)> step); // any number; ends with the stage only

    Tween &From(Value value);
    Tween &In(float seconds, Ease ease = Ease::QuadOut);
    Tween &After(float delay);
    Tween &Repeat(int times, bool yoyo = false); // times more; -1: for ever
    Tween &Through(std::vector<Vec2> points);    // a smooth curve that touches them
    Tween &Bezier(Vec2 control);                 // towards one point, or between two
    Tween &Bezier(Vec2 first, Vec2 second);
    Tween &OnStep(std::function<void(float)> step); // 0 to 1, eased
    Tween &Then(std::function<void()> done);        // at a natural end only
    Tween &Quietly();                               // not by the will of code: pages do not keep what it sets

    bool Running() const;
    void Stop(bool toEnd = false);
    Task<> Done() const; // ends with it, however it ends

private:
    friend class Object;
    friend void StopTweens(Object &object, bool toEnd);
    static void Drop(Object &object); // it is gone
    struct State;
    std::shared_ptr<State> state;
};

void StopTweens(Object &object, bool toEnd = false);
}
