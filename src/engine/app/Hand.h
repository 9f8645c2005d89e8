#pragma once
#include "engine/app/Input.h"
#include <string>

class App;
namespace gui
{
class Object;
}

// Simulates a player, frame by frame and as fast as the machine can, through the same path as real touches and keys. Positions are in units
// of the stage. For tests, and for machines without a display.
class Hand
{
public:
    explicit Hand(App &app, const std::string &pictures = "pictures") : app(app), folder(pictures) {}

    void Wait(double seconds);
    void Tap(Vec2 place);
    void Tap(const gui::Object &object);
    void Drag(Vec2 from, Vec2 to, double seconds = 0.3);
    void Type(const std::string &text);
    void Press(int key);
    std::string TakePicture(const std::string &name); // returns the path of the PNG

    static constexpr double frame = 1. / 60;

private:
    void Touch(InputEvent::Kind kind, Vec2 place);

    App &app;
    std::string folder;
};
