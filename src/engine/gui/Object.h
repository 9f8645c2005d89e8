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

// A finger or the mouse, on its way through the objects under it: from the innermost out to the stage, touch begin first to the stage.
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
    void Stop() { stopped = true; } // the parents do not hear of it
};

// Everything that can stand on the screen. Its parent owns it. Places and sizes are units in the parent's space.
// Changing an object never waits and never calls back, unless a function says so.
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
    Stage *GetStage() const;                        // nothing while it is not on one
    bool OnScreen() const { return shown; }         // on the stage, and neither it nor a parent is hidden
    [[nodiscard]] std::unique_ptr<Object> Detach(); // out of its parent, to be added again somewhere
    void RemoveFromParent();                        // and lets it go: it lives until the frame ends, so handlers that run now are safe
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
    bool Visible() const { return visible; } // as code has set it; a page or a parent may hide it nevertheless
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
    void SetPivot(Vec2 value, bool asAnchor = false); // as an anchor the position is that of the pivot, else of the upper left corner
    void SetRotation(float degrees);
    void SetAlpha(float value);
    void SetTint(Color value);
    void SetVisible(bool value);
    void SetTouchable(bool value);
    void SetGrey(bool value);
    void SetEnabled(bool value);     // touchable and not grey
    void SetBlur(float radius);      // units; 0: none
    void SetAdditive(bool value);    // adds light to what is behind it
    void SetSortingOrder(int order); // above 0: over all brothers with a smaller one, whatever their order
    int SortingOrder() const { return sortingOrder; }

    Vec2 ToStage(Vec2 local) const;
    Vec2 FromStage(Vec2 place) const;
    Vec2 ToOther(const Object &other, Vec2 local) const { return other.FromStage(ToStage(local)); }
    Vec2 Center() const { return ToStage(size / 2); } // on the stage

    // Handlers. OnClick replaces the one before; add more through the events.
    void OnClick(std::function<void()> handler);
    void Click(); // as if tapped, also while it is not touchable
    Event<Touch &> &Clicked() { return Events().click; }
    Event<Touch &> &TouchBegin() { return Events().begin; }
    Event<Touch &> &TouchMove() { return Events().move; }
    Event<Touch &> &TouchEnd() { return Events().end; }
    Event<> &FocusIn() { return Events().focusIn; }   // tapped
    Event<> &FocusOut() { return Events().focusOut; } // tapped elsewhere, or hidden
    Event<> &Shown() { return Events().shown; }       // came onto the screen: told with the next step
    Event<> &Hidden() { return Events().hidden; }     // left it
    void TakeFocus();
    void SetDraggable(bool value, Rect within = {}); // within: units of the stage; empty: anywhere

    std::any data;       // free for whoever uses the object
    std::string textKey; // what its translation is found by

    // Sets any property by its number, as pages, transitions and tweens do. False: this kind of object has none such.
    virtual bool Apply(const Value &value);
    virtual bool Get(Value &value) const; // the current one of value.property

protected:
    friend class Component;
    friend class Stage;
    friend class Pages;
    friend class Button;
    friend class Tween;
    virtual void Draw(Canvas &canvas); // itself, in its own space
    virtual void Resized(Vec2 before);
    virtual bool Hit(Vec2 local) const;                     // what takes a touch there is this object, not what lies behind it
    virtual void ShownChanged() {}                          // OnScreen has another value
    virtual bool HasParts() const { return false; }         // that lie on each other, and would show through when it fades
    virtual void StateChanged() {}                          // Grey has another value
    virtual void Disposing() {}                             // it was let go: nothing of it may call back from now on
    virtual void Tapped(Touch &touch);                      // tells those who listen for a click
    virtual void Touched(Touch::Phase phase, Touch &touch); // and for the touch itself
    void Changed(Property property);                        // setters call it: pages keep what code has set
    void Paint(Canvas &canvas);                             // draws it where it stands in its parent, with all that is in it

    // Input that has nothing to do with a tap
    virtual bool Wheel(Vec2) { return false; } // notches over it or something in it; true: it has used them
    virtual bool WantsText() const { return false; }
    virtual void Type(const std::string &) {} // these while it has the focus
    virtual void Compose(const std::string &, int) {}
    virtual void Key(int, bool, bool) {}

    bool passive = false; // pictures and words: touches go through them until somebody listens

private:
    struct Handlers
    {
        Event<Touch &> click, begin, move, end;
        Event<> focusIn, focusOut, shown, hidden;
        bool wasShown = false;
        void Clear()
        {
            for(Event<Touch &> *event : {&click, &begin, &move, &end})
                event->Clear();
            for(Event<> *event : {&focusIn, &focusOut, &shown, &hidden})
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
    Component *described = nullptr; // whose description names it, as this element
    int element = -1;
    Vec2 position, offset, shift, size, scale = {1, 1}, pivot = {0.5f, 0.5f};
    float rotation = 0, alpha = 1, blur = 0, sunk = 1;
    Color color;
    int sortingOrder = 0;
    bool anchored = false, visible = true, onPage = true, touchable = true, grey = false, additive = false, disposed = false, shown = false;
    bool ruled = false; // some page sets something of it
    TieData tie;
    std::unique_ptr<Handlers> handlers;
    std::unique_ptr<Rect> drag; // where it may be dragged
    void *tweens = nullptr;     // the first of its running ones
};

// While one lives, what is set comes from an animation or a page: pages do not keep it.
struct Animating
{
    Animating() { ++depth; }
    ~Animating() { --depth; }
    Animating(const Animating &) = delete;
    static inline int depth = 0;
};
}
