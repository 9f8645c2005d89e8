/*
 * Reads the transitions of a component: tweens, which change properties over time, and cues, which
 * happen at one moment. ReadTransition hands each child to ReadTween or ReadCue. A tween element
 * first becomes tracks, one list of values per changed property, and AddTweens then cuts each
 * track into stretches between neighbouring values. Both paths raise the length of the transition
 * to the latest end they see. The transition joins the component only after all its children are
 * read.
 */
#include "engine/base/Text.h"
#include "packer/ui/ComponentReader.h"
#include <algorithm>

using gui::Property;
using gui::Value;

gui::Ease ReadEase(const Node &node)
{
    static constexpr std::pair<std::string_view, gui::Ease> eases[] = {
        {"linear", gui::Ease::Linear},
        {"quad-in", gui::Ease::QuadIn},
        {"quad-out", gui::Ease::QuadOut},
        {"quad-in-out", gui::Ease::QuadInOut},
        {"cubic-in", gui::Ease::CubicIn},
        {"cubic-out", gui::Ease::CubicOut},
        {"cubic-in-out", gui::Ease::CubicInOut},
        {"quart-in", gui::Ease::QuartIn},
        {"quart-out", gui::Ease::QuartOut},
        {"quart-in-out", gui::Ease::QuartInOut},
        {"sine-in", gui::Ease::SineIn},
        {"sine-out", gui::Ease::SineOut},
        {"sine-in-out", gui::Ease::SineInOut},
        {"back-in", gui::Ease::BackIn},
        {"back-out", gui::Ease::BackOut},
        {"back-in-out", gui::Ease::BackInOut},
        {"elastic-out", gui::Ease::ElasticOut},
        {"bounce-out", gui::Ease::BounceOut},
        {"hold", gui::Ease::Hold},
    };
    // Without the attribute the ease is quad-out. An unknown word ends in Fail, which does not
    // return, so no value is needed after it.
    const std::string name = node.Text("ease", "quad-out");
    for(const auto &[word, ease] : eases)
        if(word == name)
            return ease;
    node.Fail(Format(
        "ease=\"{0}\": expected linear, hold, or quad, cubic, quart, sine, back with -in, -out or -in-out, elastic-out, bounce-out", name));
}

void ComponentReader::ReadTransition(const Node &node)
{
    node.Allow("name auto times");
    gui::TransitionData transition;
    transition.name = node.Text("name");
    if(transition.name.empty())
        node.Fail("expected a name");
    for(const gui::TransitionData &other : component.data.transitions)
        if(other.name == transition.name)
            node.Fail("there is such a transition already");
    // Presence alone counts, whatever value is written.
    transition.automatic = node.Has("auto");
    // "forever" is tested first because Number would reject the word; it is stored as -1.
    transition.times = node.Text("times") == "forever" ? -1 : int(node.Number("times", 1));
    for(const Node &child : node.Children())
        if(child.Tag() == "tween")
            ReadTween(child, transition);
        else
        {
            transition.cues.push_back(ReadCue(child));
            // A cue takes no time, so its moment is its end.
            transition.length = std::max(transition.length, transition.cues.back().at);
        }
    component.data.transitions.push_back(std::move(transition));
}

gui::CueData ComponentReader::ReadCue(const Node &node) const
{
    using Do = gui::CueData::Do;
    struct Kind
    {
        std::string_view tag;
        Do what;
        const char *attributes;
    };
    // Each row ties a tag to its action and to the attributes allowed on it. A new kind of cue
    // needs a row here and a place in the message below.
    static constexpr Kind kinds[] = {
        {"label", Do::Label, "at name"},
        {"play", Do::Transition, "at on transition"},
        {"sound", Do::Sound, "at name"},
        {"effect", Do::Effect, "at on name"},
    };
    const Kind *kind = std::find_if(std::begin(kinds), std::end(kinds), [&](const Kind &one) { return one.tag == node.Tag(); });
    if(kind == std::end(kinds))
        node.Fail("expected tween, label, play, sound or effect");
    node.Allow(kind->attributes);
    // The name comes from a different attribute for "play", where it is the transition to start.
    gui::CueData cue{node.Number("at", 0), kind->what, Target(node), node.Text(kind->what == Do::Transition ? "transition" : "name")};
    if(cue.name.empty())
        node.Fail("expected a name");
    if(cue.what == Do::Sound)
        reader.NeedSound(node, cue.name);
    if(cue.what == Do::Effect)
        reader.NeedEffect(node, cue.name);
    if(cue.what == Do::Transition && cue.element >= 0) // one of the component itself may be defined later
    {
        // An element that is itself a component is searched for its own transitions. Any other
        // element is checked against those of this component read so far.
        const Component *type = component.extras[cue.element].type;
        const auto &list = type ? type->data.transitions : component.data.transitions;
        if(std::none_of(list.begin(), list.end(), [&](const auto &other) { return other.name == cue.name; }))
            node.Fail(Format("\"{0}\" has no such transition", node.Text("on")));
    }
    return cue;
}

// ---- tweens ----

using Track = std::vector<Value>; // the successive values of one property

// Two attributes that change one property together: x="100 200" y="50 80". One of them alone leaves the other coordinate as it is.
struct PairAttribute
{
    const char *x, *y;
    Property both, onlyX, onlyY;
};
// Where onlyX or onlyY equals `both`, there is no property for a single coordinate. For dx and dy
// the missing one then becomes 0. "scale" names the same attribute twice and so gives equal
// factors for both axes.
static constexpr PairAttribute pairAttributes[] = {
    {"x", "y", Property::Position, Property::X, Property::Y},
    {"dx", "dy", Property::Offset, Property::Offset, Property::Offset},
    {"w", "h", Property::Size, Property::Width, Property::Height},
    {"scale-x", "scale-y", Property::Scale, Property::ScaleX, Property::ScaleY},
    {"scale", "scale", Property::Scale, Property::Scale, Property::Scale},
};

static Track ReadPairs(const Node &node, const PairAttribute &pair, Vec2 shift)
{
    const std::vector<float> xs = node.Numbers(pair.x), ys = node.Numbers(pair.y);
    // Differing counts matter only if both lists have values; one empty list means that only the
    // other coordinate changes.
    if(!xs.empty() && !ys.empty() && xs.size() != ys.size())
        node.Fail(Format("{0} and {1} need equally many values", pair.x, pair.y));
    Track track;
    for(std::size_t i = 0; i < std::max(xs.size(), ys.size()); ++i)
    {
        // The shift goes only to coordinates that are written. With a shift of 10, x="100 200"
        // alone gives X 110 and then X 210.
        const float x = xs.empty() ? 0 : xs[i] + shift.x, y = ys.empty() ? 0 : ys[i] + shift.y;
        if(ys.empty() && pair.onlyX != pair.both)
            track.push_back({pair.onlyX, x});
        else if(xs.empty() && pair.onlyY != pair.both)
            track.push_back({pair.onlyY, y});
        else
            track.push_back({pair.both, x, y});
    }
    return track;
}

// `shift` converts written positions to stored ones.
std::vector<Track> ComponentReader::ReadTracks(const Node &node, int element, Vec2 shift)
{
    std::vector<Track> tracks;
    // Every pair present makes a track of its own. Only positions are shifted, since offsets,
    // sizes and factors do not depend on where the element was placed.
    for(const PairAttribute &pair : pairAttributes)
        if(node.Has(pair.x) || node.Has(pair.y))
            tracks.push_back(ReadPairs(node, pair, pair.both == Property::Position ? shift : Vec2()));
    // An attribute that is present but empty leaves an empty track behind, by which ReadTween
    // notices the mistake.
    const auto add = [&](const char *name, Property property) {
        if(!node.Has(name))
            return;
        Track &track = tracks.emplace_back();
        for(const float number : node.Numbers(name))
            track.push_back({property, number});
    };
    for(const NumberAttribute &attribute : numberAttributes)
        add(attribute.name, attribute.property);
    add("font-size", Property::FontSize);
    for(const auto &[name, property] : {std::pair{"fill", Property::Color}, std::pair{"line", Property::Outline}})
        if(node.Has(name))
        {
            Track &track = tracks.emplace_back();
            for(const Color color : node.Paints(name))
                track.push_back(Tinted(property, color));
        }
    if(node.Has("n"))
    {
        Track &track = tracks.emplace_back();
        for(const std::string &name : node.Words("n"))
            track.push_back({.property = Property::Picture, .text = reader.Need(component.package, node, name, 1)});
    }
    // The text is one value with its blanks, not a list of words, so this track always has a
    // single entry.
    if(node.Has("text"))
        tracks.push_back({{.property = Property::Text, .text = node.Text("text")}});
    // The page is looked up in the component itself or, for an element in it, in that element's
    // type.
    if(node.Has("page"))
        tracks.push_back({ReadPageOf(node, node.Text("page"), element < 0 ? &component : component.extras[element].type)});
    return tracks;
}

// scale="0.6 1" goes from the first value to the second, "1" from the current value, "0 1.2 1" through all three. If there are as many
// labels as values, the first value is a step of its own.
static void AddTweens(const Node &node, const Track &track, gui::TweenData tween, gui::TransitionData &transition)
{
    const std::vector<std::string> labels = node.Words("label");
    const std::vector<float> times = node.Numbers("time");
    // A single value never counts as stepwise, since its one label already belongs to its one
    // stretch.
    const bool stepwise = labels.size() == track.size() && track.size() > 1;
    // Expects at least one value; with none the subtraction would wrap around. ReadTween rejects
    // empty tracks before it calls this. Three values make two stretches.
    const std::size_t stretches = track.size() == 1 ? 1 : track.size() - 1;
    // The check runs for each track of the element, so a list of times must suit all of them:
    // scale="0 1.2 1" and alpha="0 1" cannot share time="0.2 0.1".
    if(times.size() > 1 && times.size() != stretches)
        node.Fail(Format("time: expected one time, or {0}", stretches));
    if(!labels.empty() && !stepwise && labels.size() != stretches)
        node.Fail(Format("label: expected {0} or {1} names", stretches, track.size()));

    // Set for a single value, which has no written start, and for stepwise tracks, whose stretches
    // each begin at the current state.
    tween.fromNow = stepwise || track.size() == 1;
    const auto add = [&](const Value &from, const Value &to, float time, const std::string &label) {
        tween.from = from;
        tween.to = to;
        tween.time = time;
        tween.label = label;
        transition.tweens.push_back(tween);
        // Repeats come on top of the first run: start 1, time 0.5 and repeat 2 end at 2.5. An
        // endless repeat is -1 and counts as one run, so the length stays finite.
        transition.length = std::max(transition.length, tween.start + time * float(std::max(0, tween.repeat) + 1));
        // `tween` is this function's own copy, so the start can move on here without delaying the
        // other tracks of the element.
        tween.start += time;
    };
    // The first value gets a tween of no duration, which gives the first label something to stand
    // on.
    if(stepwise)
        add(track[0], track[0], 0, labels[0]);
    // One time applies to each stretch and is not divided among them. With at="1", scale="0 1.2 1"
    // and time="0.2 0.1" the stretches start at 1 and 1.2, and the last ends at 1.3. In stepwise
    // tracks the labels move on by one, as the first is already used.
    for(std::size_t i = 0; i < stretches; ++i)
        add(track[i], track.size() == 1 ? track[i] : track[i + 1], times.empty() ? 0 : times[times.size() > 1 ? i : 0],
            labels.empty() ? "" : labels[i + stepwise]);
}

void ComponentReader::ReadTween(const Node &node, gui::TransitionData &transition)
{
    node.Allow("on at time ease label repeat yoyo path x y dx dy w h scale scale-x scale-y rotate alpha fill line visible touch grey "
               "font-size value frame n text page");
    const int element = Target(node);
    // The difference between the stored and the written position of the element, so that a tween
    // can use the same coordinates as the drawing. The component itself has none.
    const Vec2 shift = element < 0 ? Vec2() : component.data.elements[element].position - component.extras[element].written;
    const std::vector<Track> tracks = ReadTracks(node, element, shift);
    // This must stand before AddTweens, which needs a first value in each track.
    if(tracks.empty() || std::any_of(tracks.begin(), tracks.end(), [](const Track &track) { return track.empty(); }))
        node.Fail("this changes nothing: expected such as scale=\"0.6 1\", alpha=\"0 1\", dy=\"-300 0\"");

    gui::TweenData tween{.element = element, .start = node.Number("at", 0), .ease = ReadEase(node)};
    tween.repeat = node.Text("repeat") == "forever" ? -1 : int(node.Number("repeat", 0));
    tween.yoyo = node.Has("yoyo");
    const std::vector<float> path = node.Numbers("path");
    for(const Track &track : tracks)
    {
        // The tween is shared by all tracks, so the points of the previous one have to go. They
        // are shifted only for positions and stay as written for any other property.
        tween.path.clear();
        for(std::size_t i = 0; i + 1 < path.size(); i += 2)
            tween.path.push_back(Vec2{path[i], path[i + 1]} + (track[0].property == Property::Position ? shift : Vec2()));
        AddTweens(node, track, tween, transition);
    }
}
