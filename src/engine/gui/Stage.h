#pragma once
#include "engine/gui/Component.h"

namespace gui
{
class Ticker;

// The root of all that is shown: measures the screen, tells touches and keys to the objects, steps tweens and transitions, draws.
// The design is 1080 x 1920 units; the smaller of both scales holds, and the stage is as much larger on the other side.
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

    void Step(float seconds); // game time: routines first, then this
    unsigned long long Steps() const;
    void Draw(Canvas &canvas); // a whole frame of it, over what is on the screen already

    // Input, in pixels from the upper left corner. True: the touch belongs to the UI, not to the scene behind it.
    bool TouchBegin(Vec2 pixel, double time);
    void TouchMove(Vec2 pixel, double time);
    void TouchEnd(Vec2 pixel, double time);
    void TouchCancel();
    void Wheel(Vec2 pixel, Vec2 notches);
    void Type(const std::string &text);                // finished characters
    void Compose(const std::string &text, int cursor); // characters still being put together
    void Key(int key, bool shift, bool control);       // codes as in engine/app/Input.h
    bool WantsText() const;                            // an input has the focus

    Object *ObjectAt(Vec2 place) const; // units
    Object *Focus() const;
    void SetFocus(Object *object);
    Event<Touch &> &AnyTouch(); // before any object hears of it: tips hide on it

    // The touch has become a gesture of this object: nothing is tapped, and nobody else hears how it goes on.
    void TakeTouch(Object &taker);
    bool Touching() const; // a finger is down

private:
    friend class Object;
    friend class Component;
    friend class Ticker;
    static void Bury(std::unique_ptr<Object> object);
    static void NoteShown(Object &object);
    static void Tap(Object &object, Touch &touch);
    void Tell(Touch::Phase phase, Touch &touch);
    Object *Under(Object &object, Vec2 inParent) const;
    void TellShown();
    void TidyFocus();

    struct State;
    std::unique_ptr<State> state;
    std::unique_ptr<Component> root;
    Vec2 size = Design;
    float scale = 1;
};

// Nothing can be touched while somebody holds one.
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
