/*
 * Moves one property of an object, or a plain number, from one value to another over time. The
 * constructor hangs the state into the list of its owner and starts the ticker; the setters then
 * fill in the rest before the first step. Tick waits for the delay, calls Begin once, and has Show
 * apply each value until End unlinks the state. While it runs, the state holds itself through
 * `self`, so the Tween may be dropped, and an empty `self` means that it has ended.
 */
#include "engine/gui/Tween.h"
#include "engine/gui/Stage.h"
#include "engine/gui/Ticker.h"
#include <cmath>

namespace gui
{
// ---- properties ----

static unsigned NumbersOf(Property property)
{
    // One bit for each number that a property changes, so that overlaps can be found with bit
    // operations.
    switch(property)
    {
    case Property::X:
        return 1;
    case Property::Y:
        return 2;
    case Property::Position:
        return 1 | 2;
    case Property::Width:
        return 4;
    case Property::Height:
        return 8;
    case Property::Size:
        return 4 | 8;
    case Property::ScaleX:
        return 16;
    case Property::ScaleY:
        return 32;
    case Property::Scale:
        return 16 | 32;
    default:
        return 64u << int(property);
    }
}

bool Touches(Property a, Property b) { return NumbersOf(a) & NumbersOf(b); }
// Position (3) covers X (1), but X does not cover Position, because 3 & ~1 leaves 2.
static bool Covers(Property whole, Property part) { return !(NumbersOf(part) & ~NumbersOf(whole)); }

// ---- tweens ----

struct Tween::State
{
    std::shared_ptr<State> self; // while it runs
    Object *object = nullptr;    // whose property it changes; null: none
    Object *owner = nullptr;     // with which it ends: the object, or the root of the stage
    State *next = nullptr;       // the owner's next tween
    Value from, to;
    bool fromSet = false, begun = false, yoyo = false, quiet = false, smooth = false;
    Ease ease = Ease::QuadOut;
    float time = 0, length = 0, delay = 0;
    int repeat = 0;
    std::vector<Vec2> path; // points on the curve if smooth, otherwise the control points of a Bezier curve
    std::function<void(float)> step;
    std::function<void()> done;
    Later<bool> ended;
    Ticker ticker{[this](float seconds) { Tick(seconds); }};

    // The object itself holds the head of the list.
    static State *&First(Object &object) { return reinterpret_cast<State *&>(object.tweens); }
    void Join(Object &newOwner);
    void Begin();
    void Tick(float seconds);
    void Show(float t);
    void ShowEnd();
    void End();
};

Tween::Tween(Object &object, Property property, Value to) : state(std::make_shared<State>())
{
    to.property = property;
    // A scale given as one number applies to both directions.
    if(property == Property::Scale && to.y == 0)
        to.y = to.x;
    state->to = std::move(to);
    state->self = state;
    if(object.Disposed())
    {
        // Ended at once: the setters still work on the state, but nothing moves and Done() does
        // not wait.
        state->End();
        return;
    }
    state->object = &object;
    state->Join(object);
}

Tween::Tween(float from, float to, std::function<void(float)> step) : state(std::make_shared<State>())
{
    state->from.x = from;
    state->to.x = to;
    state->fromSet = true;
    state->step = [from, to, step = std::move(step)](float t) { step(t == 1 ? to : from + (to - from) * t); };
    state->self = state;
    // No object is set, so Begin and Show leave properties alone; the root only limits its life.
    state->Join(Stage::Current().Root());
}

void Tween::State::Join(Object &newOwner)
{
    owner = &newOwner;
    next = std::exchange(First(newOwner), this);
    // The order of these starts also decides which tween is older, in Begin and Tick.
    ticker.Start();
}

Tween &Tween::From(Value value)
{
    if(state->to.property == Property::Scale && value.y == 0)
        value.y = value.x;
    state->from = std::move(value);
    state->fromSet = true;
    return *this;
}

Tween &Tween::In(float seconds, Ease ease)
{
    state->length = seconds;
    state->ease = ease;
    return *this;
}

Tween &Tween::After(float delay)
{
    state->delay = delay;
    return *this;
}

Tween &Tween::Repeat(int times, bool yoyo)
{
    // Counts further runs: 2 plays three times, and a negative number never ends.
    state->repeat = times;
    state->yoyo = yoyo;
    return *this;
}

Tween &Tween::Through(std::vector<Vec2> points)
{
    state->path = std::move(points);
    state->smooth = true;
    return *this;
}

Tween &Tween::Bezier(Vec2 control)
{
    state->path = {control};
    state->smooth = false;
    return *this;
}

Tween &Tween::Bezier(Vec2 first, Vec2 second)
{
    state->path = {first, second};
    state->smooth = false;
    return *this;
}

Tween &Tween::OnStep(std::function<void(float)> step)
{
    state->step = std::move(step);
    return *this;
}

Tween &Tween::Then(std::function<void()> done)
{
    state->done = std::move(done);
    return *this;
}

Tween &Tween::Quietly()
{
    state->quiet = true;
    return *this;
}

void Tween::State::Begin()
{
    begun = true;
    if(!object)
        return;
    // Takes over from tweens whose property lies wholly within this one's. Newer ones that still
    // wait are spared, as their turn comes later. `after` is read first, because End unlinks the
    // other.
    for(State *other = First(*object), *after; other; other = after)
    {
        after = other->next;
        if(other != this && other->object && Covers(to.property, other->to.property) && (other->begun || other->ticker.OlderThan(ticker)))
            other->End();
    }
    // Read only now, after the delay, so it starts from where the object is by then.
    if(!fromSet)
    {
        from.property = to.property;
        object->Get(from);
    }
    if(smooth)
    {
        path.insert(path.begin(), {from.x, from.y});
        path.push_back({to.x, to.y});
    }
}

void Tween::State::Tick(float seconds)
{
    // Keeps the state alive until the return, even if a callback ends it.
    const std::shared_ptr<State> alive = self;
    // If a newer tween is due in this step and covers this property, it begins before this one
    // moves. Its Begin reads the value last shown and ends this tween, which the check of `self`
    // below notices.
    for(State *other = object ? First(*object) : nullptr; other && self; other = other->next)
        if(other->object && !other->begun && other->time + seconds >= other->delay && ticker.OlderThan(other->ticker) &&
           Covers(other->to.property, to.property))
        {
            other->Begin(); // starts from the current value of this one
            break;
        }
    if(!self)
        return;
    time += seconds;
    if(time < delay)
        return;
    if(!begun)
        Begin();
    // Without a length, all runs are over in the first step after the delay.
    const float at = length > 0 ? (time - delay) / length : float(repeat) + 1;
    const bool over = repeat >= 0 && at >= float(repeat) + 1;
    // With length 2, repeat 1 and yoyo, 3.5 seconds give at = 1.75 and show 0.25. At 4 seconds
    // floor would give turn 2, a way forwards, so the last turn is kept and 0 is shown.
    const float turn = over ? float(repeat) : std::floor(at);
    const bool back = yoyo && std::fmod(turn, 2.f) == 1;
    const float t = over ? 1 : at - turn;
    Show(back ? 1 - t : t);
    if(!over || !self) // stopped by its own callback
        return;
    // Before `done`, so the callback finds the tween ended and its object free for a new one.
    End();
    if(done)
        done();
}

void Tween::State::Show(float t)
{
    const float e = t == 0 || t == 1 ? t : Eased(ease, t);
    if(object)
    {
        Value now = to;
        if(t != 1) // ends exactly on its target value
        {
            const auto between = [e](float a, float b) { return a + (b - a) * e; };
            now.x = between(from.x, to.x);
            now.y = between(from.y, to.y);
            now.z = between(from.z, to.z);
            now.w = between(from.w, to.w);
            if(!path.empty())
            {
                const Vec2 place = smooth ? OnCurve(path, e) : OnBezier({from.x, from.y}, path, {to.x, to.y}, e);
                now.x = place.x;
                now.y = place.y;
            }
        }
        if(quiet)
        {
            // Lives only for this block, so it is gone when `step` is called.
            const Animating animating;
            object->Apply(now);
        }
        else
            object->Apply(now);
    }
    if(step)
        step(e);
}

void Tween::State::ShowEnd()
{
    // Stopped during its delay, it has no start value or complete path yet.
    if(!begun)
        Begin();
    Show(yoyo && repeat % 2 ? 0 : 1);
}

void Tween::State::End()
{
    ticker.Stop();
    if(owner)
    {
        // Walks the links rather than the states, so the head needs no special case. The state
        // must be in this list.
        State **link = &First(*owner);
        while(*link != this)
            link = &(*link)->next;
        *link = next;
        object = owner = nullptr;
    }
    ended.Set(true);
    self.reset(); // last, because this may destroy the state
}

bool Tween::Running() const { return state->self != nullptr; }

void Tween::Stop(bool toEnd)
{
    const std::shared_ptr<State> alive = state->self;
    if(!alive)
        return;
    // May run a callback that stops the tween, hence the second look at `self`. `done` is not
    // called here.
    if(toEnd)
        alive->ShowEnd();
    if(state->self)
        state->End();
}

// Holds its own copy of the Later, so the task does not need the Tween.
static Task<> Wait(Later<bool> ended) { co_await ended; }
Task<> Tween::Done() const { return Wait(state->ended); }

void Tween::Drop(Object &object)
{
    while(State *first = State::First(object))
        first->End();
}

void StopTweens(Object &object, bool toEnd)
{
    // Starts again from the head each time, because ShowEnd may end other tweens of the list or
    // add new ones through a callback.
    while(Tween::State *first = Tween::State::First(object))
    {
        const auto alive = first->self;
        if(toEnd)
            first->ShowEnd();
        if(first->self)
            first->End();
    }
}
}
