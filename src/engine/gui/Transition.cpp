/*
 * Plays a component's animations: the tweens and cues of its TransitionData become tracks and
 * moments once, and the pose of the elements then follows from the time alone. Play resets the
 * state and starts a ticker; with each step, Tick moves the time on, Pose applies the values for
 * it, and Tell runs the sounds, effects, hooks and child transitions that were passed. A natural
 * end and Stop both close the play through Finish. Callbacks may stop or replay the transition
 * while Tick is still on the stack, which it notices by the changed `run`.
 */
#include "engine/gui/Transition.h"
#include "engine/base/Log.h"
#include "engine/gui/Button.h"
#include "engine/gui/Curve.h"
#include "engine/gui/Inside.h"
#include "engine/gui/Ticker.h"
#include <cmath>
#include <limits>
#include <utility>

namespace gui
{
// Shared by all transitions. Until SetEffectPlayer has given one, effect cues are skipped.
static std::function<void(Object &, const std::string &)> playEffect;

namespace
{
struct Step // one of the tweens, with the values that code has given it
{
    // Points into the TransitionData, whose tweens must stay in place as long as the transition
    // lives.
    const TweenData *data;
    // Copies, so SetValue and SetStart can change them while the data stays as it is.
    Value from, to;

    float End() const
    {
        // The first run counts besides the repeats: start 1, time 2 and repeat 1 end at 1 + 2 * 2
        // = 5.
        return data->repeat < 0 ? std::numeric_limits<float>::infinity() : data->start + data->time * float(data->repeat + 1);
    }
    float Part(float t) const // 0 to 1, not eased
    {
        // After an odd number of repeats, a yoyo tween is back at its start and rests at 0. This
        // also catches the infinite time that Stop passes: it is >= End() even for a tween without
        // end, so the arithmetic below never sees it.
        if(data->time <= 0 || t >= End())
            return data->yoyo && data->repeat % 2 ? 0 : 1;
        // With start 1, time 2 and repeat 1, t = 3.5 gives at = 1.25 and turn = 1: the part is
        // 0.25, or 0.75 on the way back of a yoyo.
        const float at = std::max(0.f, (t - data->start) / data->time), turn = std::floor(at);
        return data->yoyo && std::fmod(turn, 2.f) == 1 ? 1 - (at - turn) : at - turn;
    }
};

// The changes of one property of one element, sorted by time. The pose depends only on the time, so a transition can be played backwards,
// in part, or be set to its end.
struct Track
{
    // Never empty, because Prepare creates a track together with its first step.
    std::vector<Step> steps;
    int shown = -1; // the step that is applied now, and how far
    float part = -1;
    bool found = false; // the start value of a first step without one has been read
};

struct Moment // at which something happens besides
{
    float at;
    const CueData *cue; // null: the start of a tween with a label
    std::string_view label;
};
}

struct Transition::State
{
    Component &owner;
    const TransitionData &data;
    std::vector<Track> tracks{}; // created on first use
    std::vector<Moment> moments{};
    std::vector<std::pair<std::string, std::function<void()>>> hooks{};
    bool endless = false;

    Options options{};
    std::function<void()> done{};
    Later<bool> ended{};
    Ticker ticker{[this](float seconds) { Tick(seconds); }};
    float time = 0;
    int turns = 0;
    bool paused = false, posed = false;
    unsigned run = 0;                       // changes with every play and stop
    std::vector<Weak<Component>> started{}; // children whose transitions it has started
    std::vector<std::string> startedNames{};

    void Prepare();
    Object *Target(int element) const { return element < 0 ? &owner : owner.inside->elements[std::size_t(element)]; }
    float Last() const { return options.to >= 0 ? std::min(options.to, data.length) : data.length; }
    bool Endless() const { return endless && options.to < 0 && !options.reverse; }
    // From the time since the start to the time in the description. With from = 1 and to = 3, 0.5
    // seconds give 1.5, or 2.5 in reverse.
    float Place(float elapsed) const { return options.reverse ? Last() - elapsed : options.from + elapsed; }
    void Pose(float t);
    void Tick(float seconds);
    void Tell(float after, float upTo);
    void Do(const Moment &moment);
    void Finish(bool callDone);
};

Transition::Transition(Component &owner, const TransitionData &data) : state(new State{owner, data}) {}
Transition::~Transition() { End(); }
const std::string &Transition::Name() const { return state->data.name; }
float Transition::Length() const { return state->data.length; }
bool Transition::Playing() const { return state->ticker.Running(); }
void Transition::SetPaused(bool value) { state->paused = value; }
void Transition::SetEffectPlayer(std::function<void(Object &, const std::string &)> player) { playEffect = std::move(player); }

void Transition::State::Prepare()
{
    // Built once, so what SetValue and SetStart have changed survives later plays.
    if(!tracks.empty() || !moments.empty())
        return;
    for(const TweenData &tween : data.tweens)
    {
        // Steps share a track if they change the same property of the same element. For pages the
        // text must match too, so different pages get tracks of their own.
        const auto same = std::find_if(tracks.begin(), tracks.end(), [&](const Track &track) {
            const TweenData &first = *track.steps[0].data;
            return first.element == tween.element && first.to.property == tween.to.property &&
                   (first.to.property != Property::Page || first.to.text == tween.to.text);
        });
        auto &steps = same == tracks.end() ? tracks.emplace_back().steps : same->steps;
        // Steps with an equal start keep the order of the data, and Pose picks the last of them.
        const auto later = std::find_if(steps.begin(), steps.end(), [&](const Step &step) { return step.data->start > tween.start; });
        steps.insert(later, {&tween, tween.from, tween.to});
        endless = endless || tween.repeat < 0;
        if(!tween.label.empty())
            moments.push_back({tween.start, nullptr, tween.label});
    }
    // Needs the sorted steps, so it waits for the loop above. A first step has no predecessor;
    // Pose reads its start value from the element.
    for(Track &track : tracks)
        for(std::size_t i = 1; i < track.steps.size(); ++i)
            if(track.steps[i].data->fromNow)
                track.steps[i].from = track.steps[i - 1].to;
    for(const CueData &cue : data.cues)
        moments.push_back({cue.at, &cue, cue.name});
    // Stable, so at equal times the labels of tweens come before cues, each in the order of the
    // data.
    std::stable_sort(moments.begin(), moments.end(), [](const Moment &a, const Moment &b) { return a.at < b.at; });
}

// ---- poses ----

void Transition::State::Pose(float t)
{
    const Animating animating;
    for(Track &track : tracks)
    {
        // The last step that has begun rules the track; -1 means that none has.
        int now = int(track.steps.size()) - 1;
        while(now >= 0 && track.steps[std::size_t(now)].data->start > t)
            --now;
        const bool waiting = now < 0; // before its start, the element has the start value
        Step &step = track.steps[std::size_t(std::max(now, 0))];
        Object *const target = Target(step.data->element);
        // A step without length has no start to show, and with fromNow the start is not known yet,
        // so the element is left alone until the step begins.
        if(!target || (waiting && (step.data->time <= 0 || step.data->fromNow)))
            continue;
        // Happens once per play, since Play clears `found`. The copy of `to` gives the value its
        // property before Get fills it.
        if(now <= 0 && step.data->fromNow && !std::exchange(track.found, true))
        {
            step.from = step.to;
            target->Get(step.from);
        }
        const float part = waiting ? 0 : step.Part(t);
        // A step that rests is applied once and then left alone, so it does not keep overwriting
        // what other code sets.
        if(now == track.shown && part == track.part)
            continue;
        track.shown = now;
        track.part = part;

        Value value = step.to;
        if(part < 1)
        {
            const float e = Eased(step.data->ease, part);
            const auto between = [e](float a, float b) { return a + (b - a) * e; };
            const Value &from = step.from;
            // A text cannot be blended: that of the start shows only while e is 0, then that of
            // the target.
            value = {step.to.property,         between(from.x, value.x), between(from.y, value.y),
                     between(from.z, value.z), between(from.w, value.w), e == 0 && !from.text.empty() ? from.text : value.text};
            // The path holds only the points in between. Both ends are added on each call, because
            // SetValue and SetStart may have moved them.
            if(!step.data->path.empty())
            {
                std::vector<Vec2> points = {{from.x, from.y}};
                points.insert(points.end(), step.data->path.begin(), step.data->path.end());
                points.push_back({step.to.x, step.to.y});
                const Vec2 place = OnCurve(points, e);
                value.x = place.x;
                value.y = place.y;
            }
        }
        target->Apply(value);
    }
}

// ---- time ----

void Transition::Play(Options options, std::function<void()> done)
{
    State &s = *state;
    // Nothing starts and `done` is not called; Played handles this case by asking Playing().
    if(s.owner.Disposed())
        return;
    s.Prepare();
    s.ticker.Stop();
    ++s.run;
    // Releases those who wait for the previous play, whose own `done` is dropped without a call.
    // The member is replaced first, so new waiters get the Later of this play.
    std::exchange(s.ended, {}).Set(true);
    s.options = options;
    s.done = std::move(done);
    // Negative during the delay; Tick neither poses nor runs cues before it reaches 0.
    s.time = -options.delay;
    s.turns = 0;
    s.paused = s.posed = false;
    s.started.clear();
    s.startedNames.clear();
    for(Track &track : s.tracks)
    {
        // Differs from every step and from the waiting -1, so Pose cannot take the track for
        // already shown.
        track.shown = -2;
        track.found = false;
    }
    if(s.time >= 0)
        s.Pose(s.Place(0));
    s.ticker.Start();
}

void Transition::PlayByItself()
{
    if(state->data.automatic && !Playing())
        Play({.times = state->data.times});
}

void Transition::State::Tick(float seconds)
{
    if(paused)
        return;
    const unsigned now = run;
    // With an infinite span the loop below is never entered, and `times` has no effect.
    const float span = Endless() ? std::numeric_limits<float>::infinity() : Last() - options.from;
    float before = std::max(time, 0.f);
    time += seconds;
    if(time < 0)
        return;
    if(!posed) // hooks at the very start run in the first step, so they can still be set after Play
    {
        posed = true;
        before = -1;
    }
    // A long step can close several repetitions, each with its cues: with a span of 1, going from
    // 0.8 to 3.3 closes three and leaves 0.3.
    while(time >= span)
    {
        ++turns;
        // An empty span is over even with times = -1, otherwise the loop would not end.
        const bool over = (options.times >= 0 && turns >= options.times) || span <= 0;
        // Posed before Tell, so hooks at the end find the elements in their end pose.
        if(over)
            Pose(Place(std::max(span, 0.f)));
        Tell(before, span);
        // A hook has stopped or restarted the transition, so `time` and `options` no longer belong
        // to this play.
        if(now != run)
            return;
        if(over)
            return Finish(true);
        time -= span;
        before = -1;
    }
    Pose(Place(time));
    Tell(before, time);
}

// Runs the sounds, effects and hooks between two times of the current repetition. With `after` = -1, those at its start are included.
void Transition::State::Tell(float after, float upTo)
{
    const unsigned now = run;
    // In reverse with Last() = 3, a moment at 1 comes after 2 seconds. The lower bound is
    // excluded, so a moment between two steps does not run twice. The check for 0 keeps out
    // moments before `from`, which `after` = -1 would let in.
    const auto passed = [&](const Moment &moment) {
        const float at = options.reverse ? Last() - moment.at : moment.at - options.from;
        return at > after && at <= upTo && at >= 0;
    };
    for(std::size_t i = 0; i < moments.size() && now == run; ++i)
    {
        const Moment &moment = moments[options.reverse ? moments.size() - 1 - i : i];
        if(passed(moment))
            Do(moment);
    }
}

void Transition::State::Do(const Moment &moment)
{
    const CueData::Do what = moment.cue ? moment.cue->what : CueData::Do::Label;
    Object *const target = moment.cue ? Target(moment.cue->element) : nullptr;
    if(what == CueData::Do::Label)
    {
        const auto hook = std::find_if(hooks.begin(), hooks.end(), [&](const auto &h) { return h.first == moment.label; });
        if(hook != hooks.end() && hook->second)
            std::function<void()>(hook->second)(); // copied, because the hook may set another one
    }
    else if(what == CueData::Do::Sound)
        Button::PlaySound(std::string(moment.label));
    else if(what == CueData::Do::Effect && playEffect && target)
        playEffect(*target, std::string(moment.label));
    else if(auto *component = dynamic_cast<Component *>(target); component && what == CueData::Do::Transition)
        if(Transition *transition = component->FindTransition(moment.label))
        {
            transition->Play();
            // Remembered so that Stop can bring the child to its end too.
            started.push_back(component);
            startedNames.emplace_back(moment.label);
        }
}

void Transition::State::Finish(bool callDone)
{
    // Counted before the callback, so a Tick or Tell further up the stack leaves off.
    ++run;
    ticker.Stop();
    // Taken out first, because the callback may call Play, which sets a new `done`.
    const std::function<void()> call = std::exchange(done, {});
    std::exchange(ended, {}).Set(true);
    if(callDone && call)
        call();
}

void Transition::Stop(bool callDone)
{
    State &s = *state;
    if(!Playing())
        return;
    // Only poses: cues between the current time and the end are skipped.
    s.Pose(s.options.reverse ? s.options.from : s.Endless() ? std::numeric_limits<float>::infinity() : s.Last());
    for(std::size_t i = 0; i < s.started.size(); ++i)
        if(s.started[i])
            s.started[i]->FindTransition(s.startedNames[i])->Stop();
    s.Finish(callDone);
}

void Transition::End()
{
    // Nothing calls back from here on, but those who wait for Played are still released.
    state->hooks.clear();
    state->Finish(false);
}

static Task<> Wait(Later<bool> ended) { co_await ended; }

Task<> Transition::Played(Options options)
{
    Play(options);
    Later<bool> ended = state->ended;
    // Play did nothing because the owner is disposed; without this, the wait would not end.
    if(!Playing())
        ended.Set(true);
    return Wait(ended);
}

// ---- labels ----

void Transition::SetHook(std::string_view label, std::function<void()> hook)
{
    // Only a warning: the hook is stored all the same.
    if(LabelTime(label) < 0)
        Log::Warning("{0}: the transition \"{1}\" has no label \"{2}\"", state->owner.Url(), Name(), label);
    auto &hooks = state->hooks;
    const auto known = std::find_if(hooks.begin(), hooks.end(), [&](const auto &h) { return h.first == label; });
    if(known != hooks.end())
        known->second = std::move(hook);
    else
        hooks.emplace_back(label, std::move(hook));
}

float Transition::LabelTime(std::string_view label) const
{
    state->Prepare();
    // Sorted by time, so the earliest wins. Other cues keep their names in `label` too and must be
    // ruled out.
    for(const Moment &moment : state->moments)
        if(moment.label == label && (!moment.cue || moment.cue->what == CueData::Do::Label))
            return moment.at;
    return -1;
}

static bool Same(const Value &a, const Value &b) { return a.x == b.x && a.y == b.y && a.z == b.z && a.w == b.w && a.text == b.text; }

void Transition::SetValue(std::string_view label, Value to)
{
    state->Prepare();
    for(Track &track : state->tracks)
        for(std::size_t i = 0; i < track.steps.size(); ++i)
        {
            Step &step = track.steps[i];
            if(step.data->label != label)
                continue;
            to.property = step.to.property;
            // Compared while step.to still has the old value. With steps from 0 to 10 and 10 to 4,
            // a new value of 25 gives 0 to 25 and 25 to 4.
            if(i + 1 < track.steps.size() && Same(track.steps[i + 1].from, step.to))
                track.steps[i + 1].from = to;
            step.to = to;
            track.part = -1; // it is set again with the next step
        }
}

void Transition::SetStart(std::string_view label, Value from)
{
    state->Prepare();
    for(Track &track : state->tracks)
        for(Step &step : track.steps)
            if(step.data->label == label)
            {
                from.property = step.to.property;
                step.from = from;
                // No real part is negative, so the next Pose applies the track even if its part
                // has not changed.
                track.part = -1;
            }
}
}
