/*
 * Builds a component from its description, keeps its children, and passes size changes,
 * visibility, drawing and disposal on to them. The child list owns the objects and gives the basic
 * drawing order; a second list, sorted by SortingOrder, is made on demand and must be cleared
 * whenever the children change. Names are looked up through holders, and values for controller
 * pages are handled here while the others go to Object. Elements of the description are remembered
 * separately from children, because they may lie deeper or move to another parent.
 */
#include "engine/gui/Component.h"
#include "engine/base/Log.h"
#include "engine/gui/Inside.h"
#include "engine/gui/Package.h"
#include "engine/gui/Picture.h"
#include "engine/gui/Stage.h"

namespace gui
{
Component::Component() : inside(std::make_unique<Inside>()) {}

Component::Component(Parts &parts) : inside(std::make_unique<Inside>())
{
    Inside &in = *inside;
    in.url = parts.url;
    in.package = parts.package;
    in.data = &parts.data;
    in.clip = parts.data.clip;
    in.opaque = parts.data.opaque;
    size = parts.data.size;
    pivot = parts.data.pivot;
    SetName(parts.data.name);

    in.elements = parts.children;
    // Each element learns its description's owner and its index there. This link is independent of
    // the parent and is cut in the destructor.
    for(std::size_t i = 0; i < in.elements.size(); ++i)
    {
        in.elements[i]->described = this;
        in.elements[i]->element = int(i);
    }
    for(auto &root : parts.roots)
        AddChild(std::move(root));
    // The mask is an index into the elements, so they must be filled in by now; -1 means none.
    if(parts.data.mask >= 0)
        SetMask(in.elements[parts.data.mask], parts.data.maskReversed);

    for(const ControllerData &data : parts.data.controllers)
        parts.controllers.push_back(in.controllers.emplace_back(std::make_unique<Controller>(*this, data)).get());
    for(const TransitionData &data : parts.data.transitions)
        parts.transitions.push_back(in.transitions.emplace_back(std::make_unique<Transition>(*this, data)).get());
    // Comes last, when the elements, children, controllers and transitions are in place.
    in.pages.Build(*this, parts.data);
}

Component::~Component()
{
    for(Object *part : inside->elements) // some may have been moved to other parents
        if(part)
            part->described = nullptr;
}

std::unique_ptr<Component> Component::Create(std::string_view url) { return Packages::Create(url); }

// ---- children ----

Object &Component::AddChild(std::unique_ptr<Object> child, int index)
{
    assert(child && !child->parent && !child->disposed);
    auto &children = inside->children;
    // With three children, the indices 0 to 3 are used as they are; -1 and 5 both mean the end.
    const auto place = index < 0 || index > int(children.size()) ? children.end() : children.begin() + index;
    Object &object = **children.insert(place, std::move(child));
    inside->order.clear();
    object.parent = this;
    object.UpdateShown();
    return object;
}

Object &Component::AddChild(Object &child, int index)
{
    // A child that is already here only changes its place in the order, without being detached.
    if(child.parent != this)
        return AddChild(child.Detach(), index);
    SetIndexOf(child, index);
    return child;
}

void Component::Adopt(Object &child, int index)
{
    // Notes where the pivot is on the stage before the move. Afterwards the position is corrected
    // by the difference, measured in this component's coordinates: if the pivot should be at x =
    // 300 but has landed at 250, the child moves by 50.
    const Vec2 grip = child.Size() * child.Pivot(), place = child.ToStage(grip);
    AddChild(child, index);
    child.SetPosition(child.Position() + FromStage(place) - FromStage(child.ToStage(grip)));
}

void Component::RemoveChildren()
{
    while(!inside->children.empty())
        inside->children.back()->RemoveFromParent();
}

int Component::ChildCount() const { return int(inside->children.size()); }
Object &Component::ChildAt(int index) const { return *inside->children.at(std::size_t(index)); }

int Component::IndexOf(const Object &child) const
{
    const auto &children = inside->children;
    const auto place = std::find_if(children.begin(), children.end(), [&](const auto &c) { return c.get() == &child; });
    return place == children.end() ? -1 : int(place - children.begin());
}

void Component::SetIndexOf(Object &child, int index)
{
    auto &children = inside->children;
    const int from = IndexOf(child), last = int(children.size()) - 1;
    assert(from >= 0);
    const int to = index < 0 || index > last ? last : index;
    const auto begin = children.begin();
    // Only the children between the two places shift by one. In A B C D, moving A to 2 gives B C A
    // D, and moving D to 1 gives A D B C.
    if(to > from)
        std::rotate(begin + from, begin + from + 1, begin + to + 1);
    else
        std::rotate(begin + to, begin + from, begin + from + 1);
    inside->order.clear();
}

const std::vector<Object *> &Component::Inside::Order()
{
    if(order.empty())
    {
        for(const auto &child : children)
            order.push_back(child.get());
        // The sort must be stable: children with the same SortingOrder keep their order in the
        // child list, so the later one is painted on top.
        std::stable_sort(order.begin(), order.end(),
                         [](const Object *a, const Object *b) { return a->SortingOrder() < b->SortingOrder(); });
    }
    return order;
}

void Component::Settle(const ElementData &data)
{
    Place(data);
    SetSize(data.size);
    // The element's own key goes first, so that the overrides below can still replace it.
    if(!data.key.empty())
        Apply({.property = Property::Key, .text = data.key});
    // Overrides come in pairs, a target's name and then its value; a last entry without a partner
    // is ignored.
    for(std::size_t i = 0; i + 1 < data.overrides.size(); i += 2)
    {
        Object *const target = data.overrides[i].text.empty() ? this : Find(data.overrides[i].text);
        const Value &value = data.overrides[i + 1];
        // A text such as "Shop" clears the key before it is set, while "Level 12" leaves the key
        // alone.
        if(target && value.property == Property::Text && value.text.find_first_of("0123456789") == value.text.npos)
            target->Apply({.property = Property::Key}); // the same in every language; one with digits is a sample for a translated text
        if(!target || !target->Apply(value))
            Log::Warning("{0}: the description of \"{1}\" sets something that \"{2}\" has not", Url(), Name(), data.overrides[i].text);
    }
}

// ---- by name ----

static std::string_view FirstOf(std::string_view path) { return path.substr(0, path.find('.')); }

// Direct children win over those inside holders, and the first match in child order counts.
// Components with a URL are not searched for a plain name; their insides are reached only by a
// path.
Object *Component::Find(std::string_view path) const
{
    const std::string_view first = FirstOf(path);
    Object *found = nullptr;
    for(const auto &child : inside->children)
        if(child->Name() == first)
        {
            found = child.get();
            break;
        }
    for(std::size_t i = 0; !found && i < inside->children.size(); ++i)
        if(const auto *holder = dynamic_cast<Component *>(inside->children[i].get()); holder && holder->Url().empty())
            found = holder->Find(first);
    // For "LevelCom.Title" the first part has 8 characters, so the search goes on in that child
    // from character 9, with "Title". If it fails there, no other child named "LevelCom" is tried.
    if(!found || first.size() == path.size())
        return found;
    const auto *component = dynamic_cast<Component *>(found);
    return component ? component->Find(path.substr(first.size() + 1)) : nullptr;
}

template <class T> static T *FindNamed(const std::vector<std::unique_ptr<T>> &list, std::string_view name)
{
    const auto place = std::find_if(list.begin(), list.end(), [&](const auto &item) { return item->Name() == name; });
    return place == list.end() ? nullptr : place->get();
}

Controller *Component::FindController(std::string_view name) const { return FindNamed(inside->controllers, name); }
Transition *Component::FindTransition(std::string_view name) const { return FindNamed(inside->transitions, name); }
const std::string &Component::Url() const { return inside->url; }

// ---- properties and state ----

void Component::SetOpaque(bool value) { inside->opaque = value; }
void Component::SetClip(bool value) { inside->clip = value; }

void Component::SetMask(Object *child, bool reversed)
{
    inside->mask = child;
    inside->maskReversed = reversed;
}

bool Component::Apply(const Value &value)
{
    if(value.property != Property::Page)
        return Object::Apply(value);
    Controller *controller = FindController(value.text);
    // The result tells only whether the controller exists. A page number out of range still counts
    // as applied, since Select clamps it.
    if(controller)
        controller->Select(int(value.x));
    return controller;
}

bool Component::Get(Value &value) const
{
    if(value.property != Property::Page)
        return Object::Get(value);
    const Controller *controller = FindController(value.text);
    if(controller)
        value.x = float(controller->Page());
    return controller;
}

void Component::Resized(Vec2 before)
{
    // Children tied to the start on both axes keep their position and size, so they are skipped.
    for(const auto &child : inside->children)
        if(child->tie.horizontal != Tie::Start || child->tie.vertical != Tie::Start)
            child->FollowTies(before, size);
}

bool Component::Hit(Vec2 local) const
{
    // A component that is not opaque still takes touches in its whole rectangle if it has handlers
    // for them.
    return Rect{0, 0, size.x, size.y}.Contains(local) && (inside->opaque || (handlers && handlers->Touches()));
}

bool Component::HasParts() const
{
    // A single child is asked in turn, so a chain of holders around one object counts only if that
    // object has parts.
    return inside->children.size() > 1 || (!inside->children.empty() && inside->children.front()->HasParts());
}

void Component::ShownChanged()
{
    for(const auto &child : inside->children)
        child->UpdateShown();
    // Moving to another parent hides and shows a component within one step. Hidden and shown in
    // step 500, it does not start its transitions again; shown in step 501, it does.
    const unsigned long long now = Stage::Current().Steps();
    if(!shown)
        inside->hiddenAt = now;
    else if(inside->hiddenAt != now) // otherwise it has only been moved
        for(const auto &transition : inside->transitions)
            transition->PlayByItself();
}

void Component::Disposing()
{
    // The transitions end first, while the children they may act on have not been disposed of.
    for(const auto &transition : inside->transitions)
        transition->End();
    for(const auto &child : inside->children)
        child->Dispose();
}

// Uses a plain shape as a mask with smooth edges. Returns false for any other object, which can only mask whole pixels.
static bool PushShape(Canvas &canvas, const Object &mask, bool reversed)
{
    const auto *graph = dynamic_cast<const Graph *>(&mask);
    if(!graph || graph->Shape().shape == Shape::None || graph->GetGuest())
        return false;
    return canvas.PushShape({0, 0, mask.Width(), mask.Height()}, graph->Shape().corner, graph->Shape().shape == Shape::Ellipse, reversed);
}

void Component::Draw(Canvas &canvas)
{
    Object *const mask = inside->mask.Get();
    const bool clipped = inside->clip;
    if(clipped)
        canvas.PushClip({0, 0, size.x, size.y});
    bool shaped = false;
    if(mask)
    {
        const Canvas::Transform before = canvas.transform;
        // The shape is pushed in the mask's own coordinates. The old transform must be back before
        // the children are painted, or they would move with the mask.
        canvas.transform = before * mask->Transform();
        shaped = PushShape(canvas, *mask, inside->maskReversed);
        canvas.transform = before;
    }
    if(mask && !shaped)
    {
        // What is painted between BeginMask and UseMask forms the mask; the children that follow
        // are drawn through it until EndMask.
        canvas.BeginMask(inside->maskReversed);
        mask->Paint(canvas);
        canvas.UseMask();
    }
    // The mask may be a child itself, but it is not painted as a picture here.
    for(Object *child : inside->Order())
        if(child != mask)
            child->Paint(canvas);
    // Undone in reverse order: the mask was set inside the clip, so it ends before it.
    if(shaped)
        canvas.PopShape();
    else if(mask)
        canvas.EndMask();
    if(clipped)
        canvas.PopClip();
}
}
