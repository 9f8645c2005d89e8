#include "engine/base/Text.h"
#include "packer/ui/ComponentReader.h"
#include <algorithm>
#include <charconv>

using gui::ElementData;
using gui::Kind;
using gui::Property;
using gui::Value;

// Reads what changes an element: pages of a controller, overrides of an instance, tweens.

int ComponentReader::ControllerIndex(const Node &node, const Component &owner, const std::string &name) const
{
    std::string names;
    for(std::size_t i = 0; i < owner.data.controllers.size(); ++i)
    {
        if(owner.data.controllers[i].name == name)
            return int(i);
        names += (names.empty() ? "" : ", ") + owner.data.controllers[i].name;
    }
    node.Fail(Format("{0} has no controller \"{1}\"; there is {2}", owner.Url(), name, names.empty() ? "none" : names));
}

std::vector<std::int32_t> ComponentReader::ReadPages(const Node &node, const gui::ControllerData &controller,
                                                     const std::string &names) const
{
    std::vector<std::int32_t> pages;
    for(const std::string &name : Split(names, ','))
    {
        const auto at = std::find(controller.pages.begin(), controller.pages.end(), name);
        int page = int(at - controller.pages.begin());
        if(at == controller.pages.end())
        {
            const auto [end, error] = std::from_chars(name.data(), name.data() + name.size(), page);
            if(error != std::errc() || end != name.data() + name.size() || page < 0 || page >= int(controller.pages.size()))
            {
                std::string known;
                for(const std::string &word : controller.pages)
                    known += (known.empty() ? "" : ", ") + word;
                node.Fail(Format("controller {0} has no page \"{1}\"; there is {2}", controller.name, name, known));
            }
        }
        pages.push_back(page);
    }
    return pages;
}

Value ComponentReader::ReadPageOf(const Node &node, const std::string &word, const Component *type) const
{
    const std::size_t cut = word.find('=');
    if(!type || cut == std::string::npos)
        node.Fail(Format("\"{0}\": expected \"Controller=page\" of a component", word));
    const gui::ControllerData &controller = type->data.controllers[ControllerIndex(node, *type, word.substr(0, cut))];
    return {Property::Page, float(ReadPages(node, controller, word.substr(cut + 1)).front()), 0, 0, 0, controller.name};
}

int ComponentReader::Target(const Node &node) const
{
    const std::string name = node.Text("on");
    const int element = component.Find(name);
    if(element < 0 && !name.empty())
        node.Fail(Format("{0} has no child \"{1}\"; there is {2}", component.Url(), name, component.Names()));
    return element;
}

static Value Tinted(Property property, Color color) { return {property, color.r, color.g, color.b, color.a}; }

std::vector<Value> ComponentReader::ReadChanges(const Node &node, const Component &owner, int element)
{
    static const ElementData self;
    const ElementData &data = element < 0 ? self : owner.data.elements[element];
    const Component *type = element < 0 ? &owner : owner.extras[element].type;
    std::vector<Value> values;

    // The position is written like that of the element itself, and stored relative to it
    Vec2 move = {node.Number("dx", 0), node.Number("dy", 0)};
    const Vec2 written = element < 0 ? Vec2() : owner.extras[element].written;
    const Matrix matrix = Matrix::Of(node);
    if(node.Has("transform"))
        move += Vec2{matrix.x, matrix.y} - written;
    if(node.Has("x"))
        move.x += node.Number("x", 0) - written.x;
    if(node.Has("y"))
        move.y += node.Number("y", 0) - written.y;
    if(move != Vec2())
        values.push_back({Property::Shift, move.x, move.y});
    if(!matrix.OnlyMoves())
        node.Fail("only translate is understood here; use scale=\"\" and rotate=\"\"");

    if(node.Has("data-size"))
    {
        const Vec2 size = node.Pair("data-size", {});
        values.push_back({Property::Size, size.x, size.y});
    }
    else if(node.Has("w") || node.Has("h") || node.Has("data-w"))
    {
        const float w = node.Number("w", node.Number("data-w", data.size.x));
        const bool sliced = data.source.empty() || data.corner != 1 || node.Has("h");
        const float h = node.Number("h", sliced || data.size.x == 0 ? data.size.y : data.size.y * w / data.size.x);
        values.push_back({Property::Size, w, h});
    }
    if(node.Has("scale"))
    {
        const Vec2 scale = node.Pair("scale", {});
        values.push_back({Property::Scale, scale.x, scale.y});
    }
    if(node.Has("rotate") || node.Has("rot"))
        values.push_back({Property::Rotation, node.Number("rotate", node.Number("rot", 0))});
    if(node.Has("alpha") || node.Has("opacity"))
        values.push_back({Property::Alpha, node.Number("alpha", node.Number("opacity", 1))});
    if(node.Has("visible") || node.Has("display"))
        values.push_back({Property::Visible, node.Text("display") == "none" ? 0 : node.Number("visible", 1)});
    if(node.Has("touch") || node.Has("data-touch"))
        values.push_back({Property::Touchable, node.Text("data-touch") == "none" ? 0 : node.Number("touch", 1)});
    if(node.Has("grey") || node.Has("data-grey"))
        values.push_back({Property::Grey, node.Has("data-grey") ? 1 : node.Number("grey", 1)});
    if(node.Has("value"))
        values.push_back({Property::Value, node.Number("value", 0)});
    if(node.Has("frame"))
        values.push_back({Property::Frame, node.Number("frame", 0)});
    for(const char *name : {"page", "data-at"})
        for(const std::string &word : node.Words(name))
            values.push_back(ReadPageOf(node, word, type));

    if(node.Has("n"))
    {
        if(data.kind != Kind::Image && data.kind != Kind::Loader && data.kind != Kind::Label && data.kind != Kind::Button)
            node.Fail("n: this shows no picture");
        const std::string name = node.Text("n");
        const Drawing *drawing = drawings.Find(name);
        const float width = node.Number("w", data.size.x);
        const float scale = drawing && !drawing->Sliced() && width > 0 ? width / drawing->size.x : 1;
        values.push_back({Property::Picture, 0, 0, 0, 0, name.empty() ? "" : reader.Need(component.package, node, name, scale)});
    }
    const bool text = !data.texts.empty();
    if(text && (node.Has("class") || node.Has("fill") || node.Has("style")))
    {
        const gui::TextData style = ReadStyle(node, data.texts[0]);
        if(style.color != data.texts[0].color)
            values.push_back(Tinted(Property::Color, style.color));
        if(style.outline != data.texts[0].outline)
            values.push_back(Tinted(Property::Outline, style.outline));
    }
    else if(node.Has("fill"))
        values.push_back(Tinted(Property::Color, node.Paint("fill", {})));
    if(node.Has("font-size"))
        values.push_back({Property::FontSize, node.Number("font-size", 0)});
    const std::string words = node.Has("text") ? node.Text("text") : node.Tag() == "text" ? node.Words() : node.Own();
    if(!words.empty() || node.Has("text"))
    {
        if(!text && data.kind != Kind::Label && data.kind != Kind::Button)
            node.Fail(Format("\"{0}\": this shows no text", words));
        const std::string key = KeyOf(node, words);
        values.push_back({key.empty() ? Property::Text : Property::Key, 0, 0, 0, 0, key.empty() ? words : key});
    }
    return values;
}

static constexpr const char *changes = "x y dx dy w h scale rotate alpha visible touch grey value frame page n class fill font-size text";

void ComponentReader::ReadOverrides(const Node &node, const Component &type, const std::string &path, std::vector<Value> &overrides)
{
    for(const Node &child : node.Children())
    {
        child.Allow(std::string(changes) +
                    " id opacity rot display transform style text-anchor k data-w data-h data-size data-at data-key data-touch data-grey");
        if(!child.Has("id"))
        {
            if(child.Tag() != "g")
                child.Fail(Format("an instance changes the children of its component by their id; {0} has {1}", type.Url(), type.Names()));
            ReadOverrides(child, type, path, overrides);
            continue;
        }
        const std::string name = child.Text("id");
        const int element = type.Find(name);
        if(element < 0)
            child.Fail(Format("{0} has no child \"{1}\"; there is {2}", type.Url(), name, type.Names()));
        for(const Value &value : ReadChanges(child, type, element))
        {
            overrides.push_back({Property::Position, 0, 0, 0, 0, path + name});
            overrides.push_back(value);
        }
        if(child.Tag() != "text" && !child.Children().empty())
        {
            const Component *inner = type.extras[element].type;
            ReadOverrides(child, inner ? *inner : type, inner ? path + name + "." : path, overrides);
        }
    }
}

// ---- pages ----

static const gui::Ease *FindEase(std::string_view name)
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
    for(const auto &[word, ease] : eases)
        if(word == name)
            return &ease;
    return nullptr;
}

static gui::Ease ReadEase(const Node &node)
{
    const gui::Ease *ease = FindEase(node.Text("ease", "quad-out"));
    if(!ease)
        node.Fail(Format(
            "ease=\"{0}\": expected linear, hold, or quad, cubic, quart, sine, back with -in, -out or -in-out, elastic-out, bounce-out",
            node.Text("ease")));
    return *ease;
}

void ComponentReader::ReadPage(const Node &node)
{
    node.Allow("is");
    const std::string is = node.Text("is");
    const std::size_t cut = is.find('=');
    if(cut == std::string::npos || is.find(' ') != std::string::npos)
        node.Fail("expected <page is=\"Controller=page,page\">");
    const int controller = ControllerIndex(node, component, is.substr(0, cut));
    const std::vector<std::int32_t> pages = ReadPages(node, component.data.controllers[controller], is.substr(cut + 1));
    for(const Node &child : node.Children())
    {
        if(child.Tag() != "set")
            child.Fail("expected <set on=\"child\" .../>");
        child.Allow(std::string(changes) + " on time ease data-key");
        const int element = Target(child);
        for(const Value &value : ReadChanges(child, component, element))
            component.data.rules.push_back({controller, pages, element, value, child.Number("time", 0), ReadEase(child)});
    }
}

// ---- transitions ----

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
    transition.automatic = node.Has("auto");
    transition.times = node.Text("times") == "forever" ? -1 : int(node.Number("times", 1));
    for(const Node &child : node.Children())
    {
        using Do = gui::CueData::Do;
        if(child.Tag() == "tween")
        {
            ReadTween(child, transition);
            continue;
        }
        gui::CueData cue;
        if(child.Tag() == "label")
            cue.what = Do::Label, child.Allow("at name");
        else if(child.Tag() == "play")
            cue.what = Do::Transition, child.Allow("at on transition");
        else if(child.Tag() == "sound")
            cue.what = Do::Sound, child.Allow("at name");
        else if(child.Tag() == "effect")
            cue.what = Do::Effect, child.Allow("at on name");
        else
            child.Fail("expected tween, label, play, sound or effect");
        cue.at = child.Number("at", 0);
        cue.element = Target(child);
        cue.name = child.Text(cue.what == Do::Transition ? "transition" : "name");
        if(cue.name.empty())
            child.Fail("expected a name");
        if(cue.what == Do::Transition)
        {
            const Component *type = cue.element < 0 ? nullptr : component.extras[cue.element].type;
            const auto &list = type ? type->data.transitions : component.data.transitions;
            if(cue.element >= 0 && std::none_of(list.begin(), list.end(), [&](const auto &other) { return other.name == cue.name; }))
                child.Fail(Format("\"{0}\" has no such transition", child.Text("on")));
        }
        transition.length = std::max(transition.length, cue.at);
        transition.cues.push_back(std::move(cue));
    }
    component.data.transitions.push_back(std::move(transition));
}

// scale="0.6 1" goes from the first value to the second, "1" from the current value, "0 1.2 1" through all three. If there are as many
// labels as values, the first value is a step of its own.
void ComponentReader::ReadTween(const Node &node, gui::TransitionData &transition)
{
    node.Allow("on at time ease label repeat yoyo path x y dx dy w h scale scale-x scale-y rotate alpha fill line visible touch grey "
               "font-size value frame n text page");
    const int element = Target(node);
    const ElementData self, &data = element < 0 ? self : component.data.elements[element];
    const Vec2 shift = element < 0 ? Vec2() : data.position - component.extras[element].written; // converts written positions
    std::vector<std::vector<Value>> tracks;

    const auto pair = [&](const char *x, const char *y, Property both, Property onlyX, Property onlyY, Vec2 plus, bool alwaysBoth) {
        const std::vector<float> xs = node.Numbers(x), ys = node.Numbers(y);
        if(xs.empty() && ys.empty())
            return;
        if(!xs.empty() && !ys.empty() && xs.size() != ys.size())
            node.Fail(Format("{0} and {1} need equally many values", x, y));
        std::vector<Value> &track = tracks.emplace_back();
        for(std::size_t i = 0; i < std::max(xs.size(), ys.size()); ++i)
        {
            const float vx = xs.empty() ? 0 : xs[i] + plus.x, vy = ys.empty() ? 0 : ys[i] + plus.y;
            if(alwaysBoth || (!xs.empty() && !ys.empty()))
                track.push_back({both, vx, vy});
            else
                track.push_back({xs.empty() ? onlyY : onlyX, xs.empty() ? vy : vx});
        }
    };
    pair("x", "y", Property::Position, Property::X, Property::Y, shift, false);
    pair("dx", "dy", Property::Offset, Property::Offset, Property::Offset, {}, true);
    pair("w", "h", Property::Size, Property::Width, Property::Height, {}, false);
    pair("scale-x", "scale-y", Property::Scale, Property::ScaleX, Property::ScaleY, {}, false);
    static constexpr std::pair<const char *, Property> plain[] = {
        {"scale", Property::Scale},        {"rotate", Property::Rotation}, {"alpha", Property::Alpha},
        {"visible", Property::Visible},    {"touch", Property::Touchable}, {"grey", Property::Grey},
        {"font-size", Property::FontSize}, {"value", Property::Value},     {"frame", Property::Frame},
    };
    for(const auto &[name, property] : plain)
        if(node.Has(name))
        {
            std::vector<Value> &track = tracks.emplace_back();
            for(const float number : node.Numbers(name))
                track.push_back({property, number, property == Property::Scale ? number : 0});
        }
    for(const auto &[name, property] : {std::pair{"fill", Property::Color}, std::pair{"line", Property::Outline}})
        if(node.Has(name))
        {
            std::vector<Value> &track = tracks.emplace_back();
            for(const Color color : node.Paints(name))
                track.push_back(Tinted(property, color));
        }
    if(node.Has("n"))
        for(const std::string &name : node.Words("n"))
            (tracks.empty() || tracks.back()[0].property != Property::Picture ? tracks.emplace_back() : tracks.back())
                .push_back({Property::Picture, 0, 0, 0, 0, reader.Need(component.package, node, name, 1)});
    if(node.Has("text"))
        tracks.push_back({{Property::Text, 0, 0, 0, 0, node.Text("text")}});
    if(node.Has("page"))
        tracks.push_back({ReadPageOf(node, node.Text("page"), element < 0 ? &component : component.extras[element].type)});
    if(tracks.empty() || tracks[0].empty())
        node.Fail("this changes nothing: expected such as scale=\"0.6 1\", alpha=\"0 1\", dy=\"-300 0\"");

    const gui::Ease ease = ReadEase(node);
    const std::vector<std::string> labels = node.Words("label");
    std::vector<float> times = node.Numbers("time");
    const std::vector<float> path = node.Numbers("path");
    for(const std::vector<Value> &track : tracks)
    {
        const bool stepwise = labels.size() == track.size() && track.size() > 1;
        const std::size_t stretches = track.size() == 1 ? 1 : track.size() - 1;
        if(times.size() > 1 && times.size() != stretches)
            node.Fail(Format("time: expected one time, or {0}", stretches));
        if(!labels.empty() && !stepwise && labels.size() != stretches)
            node.Fail(Format("label: expected {0} or {1} names", stretches, track.size()));
        float at = node.Number("at", 0);
        const auto add = [&](gui::TweenData tween, float time, const std::string &label) {
            tween.element = element;
            tween.start = at;
            tween.time = time;
            tween.ease = ease;
            tween.label = label;
            tween.repeat = node.Text("repeat") == "forever" ? -1 : int(node.Number("repeat", 0));
            tween.yoyo = node.Has("yoyo");
            for(std::size_t i = 0; i + 1 < path.size(); i += 2)
                tween.path.push_back(Vec2{path[i], path[i + 1]} + (tween.to.property == Property::Position ? shift : Vec2()));
            at += time;
            transition.length = std::max(transition.length, tween.start + time * float(std::max(0, tween.repeat) + 1));
            transition.tweens.push_back(std::move(tween));
        };
        if(stepwise)
            add({.from = track[0], .to = track[0], .fromNow = true}, 0, labels[0]);
        for(std::size_t i = 0; i < stretches; ++i)
        {
            const float time = times.empty() ? 0 : times[times.size() > 1 ? i : 0];
            const std::string label = labels.empty() ? "" : labels[i + stepwise];
            if(track.size() == 1)
                add({.from = track[0], .to = track[0], .fromNow = true}, time, label);
            else
                add({.from = track[i], .to = track[i + 1], .fromNow = stepwise}, time, label);
        }
    }
}
