#pragma once
#include "engine/gui/Component.h"

namespace gui
{
class Ticker;

// The root of the UI: measures the screen, passes touches and keys to the objects, steps tweens and transitions, and draws. The design has
// 1080 x 1920 units and is scaled until it fits. On screens of another shape, the stage is larger than that in one direction.
class Stage
{
public:
    Stage();
    ~Stage();
    static Stage &Current(); // the last one made
    static constexpr Vec2 Design = {1080, 1920};

    Component &Root() { return *root; }
    void SetScreen(int width, int height); // pixels
    Vec2 Size() const { return size; }     // units
    float PixelsPerUnit() const { return scale; }

    void Step(float seconds); // in game time; called after the routines of the frame
    unsigned long long Steps() const;
    bool isLively = false;     // set it in each frame in which something moves fast: App then leaves out no frame when nobody touches
    void Draw(Canvas &canvas); // a whole frame, over the current picture

    // Draws only the topmost window that darkens or hides everything below it, and what is above that. False: there is none.
    bool DrawTopWindow(Canvas &canvas);

    // Input, in pixels from the upper left corner. Returns true if the UI takes the touch, false if it is for the scene behind.
    bool TouchBegin(Vec2 pixel, double time);
    void TouchMove(Vec2 pixel, double time);
    void TouchEnd(Vec2 pixel, double time);
    void TouchCancel();
    void Wheel(Vec2 pixel, Vec2 notches);
    void Type(const std::string &text);                // finished characters
    void Compose(const std::string &text, int cursor); // characters still being put together
    void Key(int key, bool shift, bool control);       // codes as in engine/gui/Keys.h
    bool WantsText() const;                            // true while an input field has the focus

    bool IsTapping() const;                               // true inside the handler of a tap
    Object *ObjectAt(Vec2 place) const;                   // units
    bool Reaches(Vec2 place, const Object &object) const; // a touch there, in units, is for the object or something in it
    Object *Focus() const;
    void SetFocus(Object *object);
    Event<Touch &> &AnyTouch(); // fired before the objects receive the touch; used to hide tips

    // The touch has become a gesture of this object, such as a drag: nothing is clicked, and only this object receives the rest.
    void TakeTouch(Object &taker);

private:
    friend class Object;
    friend class Component;
    friend class Ticker;
    static void Bury(std::unique_ptr<Object> object);
    static void NoteShown(Object &object);
    static void Tap(Object &object, Touch &touch);
    void Tell(Touch::Phase phase, Touch &touch);
    Object *Under(Object &object, Vec2 inParent) const;
    bool Covers(const Object &object) const;
    void TellShown();
    void TidyFocus();

    struct State;
    std::unique_ptr<State> state;
    std::unique_ptr<Component> root;
    Vec2 size = Design;
    float scale = 1;
};

// The UI ignores touches while one exists.
class InputLock
{
public:
    InputLock() { ++held; }
    ~InputLock() { --held; }
    InputLock(const InputLock &) = delete;
    static bool Held() { return held; }

private:
    static inline int held = 0;
};
}
