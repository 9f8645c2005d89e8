/*
 * Holds what all UI objects share: place, appearance, ownership by a parent, touch handlers and
 * drawing. Most setters store a value and call Changed, which lets the pages of the describing
 * component keep it. Paint puts the object's Transform onto that of the canvas and calls Draw,
 * while StageTransform follows the parents to convert coordinates. Detach hands the object to its
 * caller, and RemoveFromParent also disposes of it. Apply and Get reach the same fields through a
 * Property, for code that works with generic values.
 */
#include "engine/gui/Object.h"
#include "engine/gui/Inside.h"
#include "engine/gui/Stage.h"
#include "engine/gui/Tween.h"
#include <cmath>
#include <numbers>
#include <utility>

namespace gui
{
Object::Object(const ElementData *data)
{
    if(!data)
        return;
    // Set directly, since SetSize would call Resized, and a virtual call in a constructor does not
    // reach derived classes.
    size = data->size;
    Place(*data);
}

Object::~Object()
{
    Tween::Drop(*this);
    // The component that described this object keeps a plain pointer to it, which must not outlive
    // it.
    if(described)
        described->inside->elements[element] = nullptr;
}

// Writes the fields without their setters, so Changed and UpdateShown do not run. The size is left
// alone, and the current shift stays part of the position.
void Object::Place(const ElementData &data)
{
    name = data.name;
    position = data.position + shift;
    scale = data.scale;
    pivot = data.pivot;
    rotation = data.rotation;
    alpha = data.alpha;
    color = data.color;
    visible = data.visible;
    touchable = data.touchable;
    grey = data.grey;
    additive = data.additive;
    tie = data.tie;
    textKey = data.key;
}

// ---- parents ----

Stage *Object::GetStage() const
{
    // Only the root knows the stage, so this climbs to the top. The result is null if the root is
    // no component or is on no stage.
    const Object *top = this;
    while(top->parent)
        top = top->parent;
    const auto *root = dynamic_cast<const Component *>(top);
    return root ? root->inside->stage : nullptr;
}

std::unique_ptr<Object> Object::Detach()
{
    if(!parent)
        return nullptr;
    auto &brothers = parent->inside->children;
    const auto place = std::find_if(brothers.begin(), brothers.end(), [this](const auto &child) { return child.get() == this; });
    // Ownership is taken out before the entry is erased, or erasing would destroy this object.
    std::unique_ptr<Object> self = std::move(*place);
    brothers.erase(place);
    parent->inside->order.clear();
    // Must be cleared before UpdateShown, which would otherwise still go by the old parent. A
    // caller that drops the returned pointer destroys the object.
    parent = nullptr;
    UpdateShown();
    return self;
}

void Object::RemoveFromParent()
{
    std::unique_ptr<Object> self = Detach();
    if(!self)
        return;
    Dispose();
    Stage::Bury(std::move(self));
}

void Object::Dispose()
{
    // The flag is set first, so a second call, even one made from Disposing, does nothing.
    if(std::exchange(disposed, true))
        return;
    Forget();
    Tween::Drop(*this);
    Disposing();
    if(handlers)
        handlers->Clear();
}

// Recomputes whether the object is on the screen. If that has changed, its children are updated too.
void Object::UpdateShown()
{
    // Relies on the parent's stored state, so a parent must be updated before its children.
    const bool now = visible && onPage && (parent ? parent->shown : GetStage() != nullptr);
    if(now == shown)
        return;
    // Stored before ShownChanged, because children read it from their parent.
    shown = now;
    ShownChanged();
    if(handlers && !handlers->shown.Empty())
        Stage::NoteShown(*this);
}

// ---- position and appearance ----

void Object::SetPosition(Vec2 value)
{
    position = value;
    Changed(Property::Position);
}

void Object::SetSize(Vec2 value)
{
    if(value == size)
        return;
    const Vec2 before = std::exchange(size, value);
    // Both calls see the new size; the old one is passed on to Resized.
    Changed(Property::Size);
    Resized(before);
}

void Object::SetScale(Vec2 value)
{
    scale = value;
    Changed(Property::Scale);
}

// Position is the top left corner of an object without an anchor, and the pivot's place with one.
// For a size of 100 x 40 and a pivot of (0.5, 0.5), turning the anchor on moves position from (10,
// 10) to (60, 30), and turning it off subtracts the old pivot again. Without an anchor before and
// after, a new pivot leaves position alone.
void Object::SetPivot(Vec2 value, bool asAnchor)
{
    if(anchored != asAnchor)
        position += size * (asAnchor ? value : -pivot); // keeps its place on the screen
    else if(anchored)
        position += size * (value - pivot);
    pivot = value;
    anchored = asAnchor;
}

void Object::SetRotation(float degrees)
{
    rotation = degrees;
    Changed(Property::Rotation);
}

void Object::SetAlpha(float value)
{
    alpha = value;
    Changed(Property::Alpha);
}

void Object::SetTint(Color value)
{
    color = value;
    Changed(Property::Color);
}

void Object::SetVisible(bool value)
{
    if(visible == value)
        return;
    visible = value;
    UpdateShown();
}

void Object::SetTouchable(bool value)
{
    touchable = value;
    Changed(Property::Touchable);
}

void Object::SetGrey(bool value)
{
    if(grey == value)
        return;
    grey = value;
    Changed(Property::Grey);
    StateChanged();
}

void Object::SetEnabled(bool value)
{
    SetTouchable(value);
    SetGrey(!value);
}

void Object::SetBlur(float radius) { blur = radius; }

void Object::SetSortingOrder(int order)
{
    sortingOrder = order;
    if(parent)
        parent->inside->order.clear();
}

void Object::Resized(Vec2) {}

// Adapts place and size when the surroundings grow from before to now. From 200 to 300, End moves
// the object by 100, Middle by 50, and Stretch makes it 100 longer.
void Object::FollowTies(Vec2 before, Vec2 now)
{
    Vec2 place = position, extent = size;
    const auto follow = [](Tie how, float &at, float &length, float from, float to) {
        if(how == Tie::End)
            at += to - from;
        else if(how == Tie::Middle)
            at += (to - from) / 2;
        else if(how == Tie::Stretch)
            length += to - from;
        else if(how != Tie::Start && from > 0)
        {
            // The middle keeps its proportion. For an object at 40 with length 20 and a change
            // from 200 to 300, the middle goes from 50 to 75. ScaleWhole also makes the length 30,
            // so it begins at 60; otherwise it stays 20 and begins at 65.
            const float middle = (at + length / 2) * to / from;
            length *= how == Tie::ScaleWhole ? to / from : 1;
            at = middle - length / 2;
        }
    };
    follow(tie.horizontal, place.x, extent.x, before.x, now.x);
    follow(tie.vertical, place.y, extent.y, before.y, now.y);
    // Bypasses SetPosition, so this move is not reported through Changed.
    position = place;
    SetSize(extent);
}

// ---- coordinates ----

Canvas::Transform Object::Transform() const
{
    // The pivot is the fixed point of scaling and rotation, and at is where it lies in the parent.
    // Size 100 x 40, pivot (0.5, 0.5), scale 2 and position (10, 10) without an anchor give at
    // (60, 30), so the corner lands at (-40, -10).
    const Vec2 grip = size * pivot;
    Vec2 at = position + offset;
    if(!anchored)
        at += grip;
    Canvas::Transform result;
    if(rotation == 0)
        result = {scale.x, 0, 0, scale.y, at.x - scale.x * grip.x, at.y - scale.y * grip.y};
    else
    {
        const float angle = rotation * std::numbers::pi_v<float> / 180, c = std::cos(angle), s = std::sin(angle);
        result = {c * scale.x, s * scale.x, -s * scale.y, c * scale.y};
        // Where the turned and scaled pivot would land without a translation; the difference to at
        // is the translation needed.
        const Vec2 moved = result(grip);
        result.x = at.x - moved.x;
        result.y = at.y - moved.y;
    }
    return result;
}

Canvas::Transform Object::StageTransform() const
{
    Canvas::Transform result = Transform();
    // From the inside outwards: each parent's transform is applied after those below it.
    for(const Object *above = parent; above; above = above->parent)
        result = above->Transform() * result;
    return result;
}

Vec2 Object::ToStage(Vec2 local) const { return StageTransform()(local); }
Vec2 Object::FromStage(Vec2 place) const { return StageTransform().Inverse()(place); }

// ---- drawing ----

void Object::Draw(Canvas &) {}

void Object::Paint(Canvas &canvas)
{
    if(!visible || !onPage || alpha <= 0)
        return;
    // Saved here and put back at the end, so that objects drawn later do not inherit this one's
    // state.
    const Canvas::Transform transform = canvas.transform;
    const Color above = canvas.color;
    const float washed = canvas.grey, glow = canvas.glow;
    canvas.transform = transform * Transform();
    // Shrinks around the middle: a width of 100 with sunk 0.9 moves the left edge in by 5.
    if(sunk != 1) // affects only the drawing, so a pressed button keeps its touch area
        canvas.transform = canvas.transform * Canvas::Transform{sunk, 0, 0, sunk, size.x / 2 * (1 - sunk), size.y / 2 * (1 - sunk)};
    canvas.color = above * color;
    canvas.color.a *= alpha;
    // Grey and glow are only switched on here, so parts take them over from the objects around
    // them.
    if(grey)
        canvas.grey = 1;
    if(additive)
        canvas.glow = 1;
    // Parts that overlap would show through each other if each were faded alone, so they are drawn
    // to a layer as one picture. The blur radius is scaled along with the object.
    const bool layer = blur > 0 || (alpha < 1 && HasParts());
    if(layer)
        canvas.BeginLayer(blur * canvas.transform.Scale());
    Draw(canvas);
    if(layer)
        canvas.EndLayer();
    canvas.transform = transform;
    canvas.color = above;
    canvas.grey = washed;
    canvas.glow = glow;
}

// ---- input ----

bool Object::Hit(Vec2 local) const { return Rect{0, 0, size.x, size.y}.Contains(local) && (!passive || (handlers && handlers->Touches())); }

// Handlers are created on first use, so other methods must allow for a null pointer.
Object::Handlers &Object::Events()
{
    if(!handlers)
        handlers = std::make_unique<Handlers>();
    return *handlers;
}

void Object::OnClick(std::function<void()> handler)
{
    // An empty function takes the else branch instead and removes the handler, without creating
    // handlers just for that.
    if(handler)
        Events().click.Set([handler = std::move(handler)](Touch &) { handler(); });
    else if(handlers)
        handlers->click.Clear();
}

void Object::Tapped(Touch &touch)
{
    if(handlers)
        handlers->click.Fire(touch);
}

void Object::Touched(Touch::Phase phase, Touch &touch)
{
    if(handlers)
        (phase == Touch::Phase::Begin ? handlers->begin : phase == Touch::Phase::Move ? handlers->move : handlers->end).Fire(touch);
}

void Object::Click()
{
    Touch touch{Center()};
    Stage::Tap(*this, touch);
}

void Object::TakeFocus()
{
    if(Stage *stage = GetStage())
        stage->SetFocus(this);
}

// ---- generic properties ----

void Object::Changed(Property property)
{
    // Nothing is kept while an animation applies its values, or a state in between would be taken
    // for the page's own.
    if(ruled && described && !Animating::depth)
        described->inside->pages.Keep(element, property);
}

// Properties with a single number use x, even Y and Height. The result is false for a property not
// handled here.
bool Object::Apply(const Value &v)
{
    switch(v.property)
    {
    case Property::Position:
        SetPosition({v.x, v.y});
        break;
    case Property::X:
        SetX(v.x);
        break;
    case Property::Y:
        SetY(v.x);
        break;
    case Property::Size:
        SetSize({v.x, v.y});
        break;
    case Property::Width:
        SetWidth(v.x);
        break;
    case Property::Height:
        SetHeight(v.x);
        break;
    case Property::Offset:
        offset = {v.x, v.y};
        break;
    case Property::Shift:
        // Position already contains the old shift, so that is taken out first: position 110 with
        // shift 10 becomes 130 for shift 30. The field shift may only change afterwards.
        SetPosition(position + Vec2{v.x, v.y} - shift);
        shift = {v.x, v.y};
        Changed(Property::Shift);
        break;
    case Property::Scale:
        SetScale({v.x, v.y});
        break;
    case Property::ScaleX:
        SetScale({v.x, scale.y});
        break;
    case Property::ScaleY:
        SetScale({scale.x, v.x});
        break;
    case Property::Rotation:
        SetRotation(v.x);
        break;
    case Property::Alpha:
        SetAlpha(v.x);
        break;
    case Property::Color:
        SetTint({v.x, v.y, v.z, v.w});
        break;
    case Property::Visible:
        SetVisible(v.x != 0);
        break;
    case Property::Touchable:
        SetTouchable(v.x != 0);
        break;
    case Property::Grey:
        SetGrey(v.x != 0);
        break;
    default:
        return false;
    }
    return true;
}

// The counterpart of Apply, with the same use of x, y, z and w. Members that a property does not
// need keep their values, and an unknown property leaves v unchanged.
bool Object::Get(Value &v) const
{
    const auto pair = [&](Vec2 value) {
        v.x = value.x;
        v.y = value.y;
    };
    switch(v.property)
    {
    case Property::Position:
        pair(position);
        break;
    case Property::X:
        v.x = position.x;
        break;
    case Property::Y:
        v.x = position.y;
        break;
    case Property::Size:
        pair(size);
        break;
    case Property::Width:
        v.x = size.x;
        break;
    case Property::Height:
        v.x = size.y;
        break;
    case Property::Offset:
        pair(offset);
        break;
    case Property::Shift:
        pair(shift);
        break;
    case Property::Scale:
        pair(scale);
        break;
    case Property::ScaleX:
        v.x = scale.x;
        break;
    case Property::ScaleY:
        v.x = scale.y;
        break;
    case Property::Rotation:
        v.x = rotation;
        break;
    case Property::Alpha:
        v.x = alpha;
        break;
    case Property::Color:
        pair({color.r, color.g});
        v.z = color.b;
        v.w = color.a;
        break;
    case Property::Visible:
        v.x = visible;
        break;
    case Property::Touchable:
        v.x = touchable;
        break;
    case Property::Grey:
        v.x = grey;
        break;
    default:
        return false;
    }
    return true;
}
}
