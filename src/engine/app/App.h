#pragma once
#include "engine/app/Input.h"
#include "engine/assets/Preferences.h"
#include "engine/base/Event.h"
#include "engine/base/Scheduler.h"
#include "engine/base/WallClock.h"
#include "engine/graphics/Canvas.h"
#include "engine/gui/Stage.h"

class Window;

// One running game and its frames: input, routines, UI, saving, and then the picture. Knows nothing of what is played: the game runs
// its routines here and listens to the events.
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

    Event<const InputEvent &> input;   // what the UI left over: touches of the scene, keys while nobody types
    Event<const InputEvent &> pointer; // every touch and mouse event but the wheel, before the UI gets it
    Event<bool> focusChanged;          // false: the player is elsewhere, and the game stands still until the next true
    Event<float> stepped;              // game seconds; after the routines, before the UI
    Event<> drawScene;                 // behind the UI

    void Run(); // until the window is closed, at the pace of the display
    void Close() { closed = true; }

    // By hand, for tests and scripts: as many frames as the machine can, each as long as told.
    void Step(double seconds);
    void Draw();
    bool dry = false;            // everything but the graphics card's work: for measuring
    void Send(InputEvent event); // the player's next deed: taken up by the next frame

private:
    void TakeInput();
    void Handle(const InputEvent &event);
    void SetFocus(bool value);
    void FollowTextInput();

    Canvas canvas;
    std::vector<InputEvent> waiting;
    bool closed = false, focus = true, sceneTouched = false, typing = false;
};
