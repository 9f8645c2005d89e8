#pragma once
#include "engine/base/Event.h"
#include "engine/base/Geometry.h"
#include "engine/base/Weak.h"
#include "engine/graphics/Canvas.h"
#include "engine/gui/Data.h"
#include <any>
#include <functional>
#include <memory>
#include <string>

namespace gui
{
class Component;
class Object;
class Stage;

// A touch of a finger or the mouse. Its events go to the innermost object under it first, then to each parent.
struct Touch
{
    enum class Phase
    {
        Begin,
        Move,
        End
    };
    Vec2 position; // units of the stage
    int taps = 1;  // 2: a double click
    double time = 0;
    Object *target = nullptr; // the innermost one that was touched
    bool stopped = false;
    void Stop() { stopped = true; } // does not pass the event on to the parents
};

// Base class of everything in the UI. Its parent owns it. Positions and sizes are in units of the parent's space. Setters never wait and
// never call back unless stated.
class Object : public Trackable
{
public:
    explicit Object(const ElementData *data = nullptr);
    virtual ~Object();
    Object(const Object &) = delete;
    Object &operator=(const Object &) = delete;

    const std::string &Name() const { return name; }
    void SetName(std::string_view value) { name = value; }
    Component *Parent() const { return parent; }
    Stage *GetStage() const;                        // null while it is not on a stage
    bool OnScreen() const { return shown; }         // on the stage, and neither it nor a parent is hidden
    [[nodiscard]] std::unique_ptr<Object> Detach(); // removes it from its parent, so that it can be added elsewhere
    void RemoveFromParent();                        // destroys it at the end of the frame, so that running handlers are safe
    bool Disposed() const { return disposed; }

    Vec2 Position() const { return position; }
    float X() const { return position.x; }
    float Y() const { return position.y; }
    Vec2 Size() const { return size; }
    float Width() const { return size.x; }
    float Height() const { return size.y; }
    Vec2 Scale() const { return scale; }
    Vec2 Pivot() const { return pivot; }
    float Rotation() const { return rotation; }
    float Alpha() const { return alpha; }
    Color Tint() const { return color; }
    bool Visible() const { return visible; } // as set by code; a page or a parent may hide it nevertheless
    bool Touchable() const { return touchable; }
    bool Grey() const { return grey; }

    void SetPosition(Vec2 value);
    void SetX(float x) { SetPosition({x, position.y}); }
    void SetY(float y) { SetPosition({position.x, y}); }
    void SetSize(Vec2 value);
    void SetWidth(float width) { SetSize({width, size.y}); }
    void SetHeight(float height) { SetSize({size.x, height}); }
    void SetScale(Vec2 value);
    void SetScale(float value) { SetScale({value, value}); }
    void SetPivot(Vec2 value, bool asAnchor = false); // asAnchor: the position is that of the pivot instead of the upper left corner
    void SetRotation(float degrees);
    void SetAlpha(float value);
    void SetTint(Color value);
    void SetVisible(bool value);
    void SetTouchable(bool value);
    void SetGrey(bool value);
    void SetEnabled(bool value);     // touchable and not grey
    void SetBlur(float radius);      // units; 0: none
    void SetSortingOrder(int order); // above 0: drawn over all siblings with a lower one, whatever their order
    int SortingOrder() const { return sortingOrder; }

    Vec2 ToStage(Vec2 local) const;
    Vec2 FromStage(Vec2 place) const;
    Vec2 ToOther(const Object &other, Vec2 local) const { return other.FromStage(ToStage(local)); }
    Vec2 Center() const { return ToStage(size / 2); } // on the stage

    // Handlers. OnClick replaces the previous one; the events can have several.
    void OnClick(std::function<void()> handler);
    void Click(); // as if tapped, also while it is not touchable
    Event<Touch &> &Clicked() { return Events().click; }
    Event<Touch &> &TouchBegin() { return Events().begin; }
    Event<Touch &> &TouchMove() { return Events().move; }
    Event<Touch &> &TouchEnd() { return Events().end; }
    Event<> &FocusOut() { return Events().focusOut; } // tapped elsewhere, or hidden
    Event<> &Shown() { return Events().shown; }       // fired in the step after it appeared on the screen
    void TakeFocus();

    std::any data;       // for the code that uses the object
    std::string textKey; // the key of its translated text

    // Sets any property, as pages, transitions and tweens do. Returns false if this kind of object does not have it.
    virtual bool Apply(const Value &value);
    virtual bool Get(Value &value) const; // reads the current value of value.property

protected:
    friend class Component;
    friend class Stage;
    friend class Pages;
    friend class Button;
    friend class Tween;
    virtual void Draw(Canvas &canvas); // draws the object in its own space
    virtual void Resized(Vec2 before);
    virtual bool Hit(Vec2 local) const;                     // whether this object takes a touch at this place
    virtual void ShownChanged() {}                          // called when OnScreen has changed
    virtual bool HasParts() const { return false; }         // has overlapping parts, which would show through each other when it fades
    virtual void StateChanged() {}                          // called when Grey has changed
    virtual void Disposing() {}                             // called before it is destroyed: from now on it must not call back
    virtual void Tapped(Touch &touch);                      // fires Clicked
    virtual void Touched(Touch::Phase phase, Touch &touch); // fires the touch events
    void Changed(Property property);                        // called by setters, so that pages keep the values set by code
    void Paint(Canvas &canvas);                             // draws the object and its children at its place in the parent

    // Other input
    virtual bool Wheel(Vec2) { return false; } // called with notches over it or a child; returns true if it has used them
    virtual bool WantsText() const { return false; }
    virtual void Type(const std::string &) {} // text typed while it has the focus
    virtual void Compose(const std::string &, int) {}
    virtual void Key(int, bool, bool) {}

    bool passive = false; // pictures and texts: touches pass through until a handler is added

private:
    struct Handlers
    {
        Event<Touch &> click, begin, move, end;
        Event<> focusOut, shown;
        bool wasShown = false;
        void Clear()
        {
            for(Event<Touch &> *event : {&click, &begin, &move, &end})
                event->Clear();
            for(Event<> *event : {&focusOut, &shown})
                event->Clear();
        }
        bool Touches() const { return !click.Empty() || !begin.Empty() || !move.Empty() || !end.Empty(); }
    };
    Handlers &Events();
    void Place(const ElementData &data);
    Canvas::Transform Transform() const; // to the parent's space
    Canvas::Transform StageTransform() const;
    void Dispose();
    void UpdateShown();
    void FollowTies(Vec2 parentBefore, Vec2 parentNow);

    std::string name;
    Component *parent = nullptr;
    Component *described = nullptr; // the component whose description contains it, as this element
    int element = -1;
    Vec2 position, offset, shift, size, scale = {1, 1}, pivot = {0.5f, 0.5f};
    float rotation = 0, alpha = 1, blur = 0, sunk = 1;
    Color color;
    int sortingOrder = 0;
    bool anchored = false, visible = true, onPage = true, touchable = true, grey = false, additive = false, disposed = false, shown = false;
    bool ruled = false; // a page sets one of its properties
    TieData tie;
    std::unique_ptr<Handlers> handlers;
    void *tweens = nullptr; // the first of its running tweens
};

// While one exists, values are set by an animation or a page, so pages do not keep them.
struct Animating
{
    Animating() { ++depth; }
    ~Animating() { --depth; }
    Animating(const Animating &) = delete;
    static inline int depth = 0;
};
}
