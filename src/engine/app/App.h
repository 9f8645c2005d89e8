#pragma once
#include "engine/app/Input.h"
#include "engine/assets/Preferences.h"
#include "engine/base/Event.h"
#include "engine/base/Scheduler.h"
#include "engine/base/WallClock.h"
#include "engine/graphics/Canvas.h"
#include "engine/graphics/KeptFrame.h"
#include "engine/gui/Stage.h"
#include <functional>

class Window;

// Runs the frames of one game: input, routines, UI, saving, then the picture. It does not know the game, which runs its routines here and
// subscribes to the events.
class App
{
public:
    App(Window &window, const std::string &preferences, const WallClock &clock); // a file; "" keeps them in memory
    ~App();
    App(const App &) = delete;

    Window &window;
    const WallClock &clock;
    Preferences preferences;
    Scheduler scheduler;
    gui::Stage stage;
    Scope routines; // those that outlive every screen

    Event<const InputEvent &> input;   // what the UI has not taken: touches of the scene, and keys while no input field has the focus
    Event<const InputEvent &> pointer; // every touch and mouse event but the wheel, before the UI gets it
    Event<bool> focusChanged;          // false: the window has lost the focus, and the game is paused until the next true
    Event<float> stepped;              // game seconds; after the routines, before the UI
    Event<> drawScene;                 // behind the UI

    void Run(); // until the window is closed, at the pace of the display
    void Close() { closed = true; }
    bool IsClosed() const { return closed; }
    std::function<bool()> mayClose; // asked when the user closes the window; without it, that always works

    // By hand, for tests and scripts: as many frames as the machine can, each as long as told.
    void Step(double seconds);
    void Draw();
    bool dry = false;            // everything but the graphics card's work: for measuring
    void Send(InputEvent event); // queued for the next frame

private:
    void TakeInput();
    void Handle(const InputEvent &event);
    void SetFocus(bool value);
    void FollowTextInput();
    bool IsStill();

    Canvas canvas;
    KeptFrame topWindow; // only compared, never drawn
    double drawnAt = 0;
    std::vector<InputEvent> waiting;
    bool closed = false, focus = true, sceneTouched = false;
    const gui::Object *typedIn = nullptr; // the field that receives text; only compared
};
