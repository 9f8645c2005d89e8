/*
 * Plays a user's touches and keys into an App: each action is queued with Send and handled by the
 * Step that follows, so one action takes at least one frame of simulated time.
 */
#include "engine/app/Hand.h"
#include "engine/app/App.h"
#include "engine/app/Window.h"
#include "engine/graphics/Picture.h"
#include <filesystem>

using Kind = InputEvent::Kind;

void Hand::Wait(double seconds)
{
    // Half a frame of tolerance absorbs rounding: 0.05 seconds gives exactly 3 steps of 1/60.
    for(double passed = 0; passed < seconds - frame / 2; passed += frame)
        app.Step(frame);
}

void Hand::Touch(Kind kind, Vec2 place)
{
    // Events carry pixels, so stage units are converted here.
    app.Send({.kind = kind, .time = app.scheduler.RealNow(), .position = place * app.stage.PixelsPerUnit()});
    app.Step(frame);
}

void Hand::Tap(Vec2 place)
{
    Touch(Kind::TouchBegin, place);
    Wait(0.05);
    Touch(Kind::TouchEnd, place);
}

void Hand::Tap(const gui::Object &object) { Tap(object.Center()); }

void Hand::Drag(Vec2 from, Vec2 to, double seconds)
{
    Touch(Kind::TouchBegin, from);
    for(double passed = 0; passed < seconds; passed += frame)
        Touch(Kind::TouchMove, from + (to - from) * float(passed / seconds));
    Touch(Kind::TouchMove, to);
    Touch(Kind::TouchEnd, to);
}

void Hand::Type(const std::string &text)
{
    app.Send({.kind = Kind::Type, .text = text});
    app.Step(frame);
}

void Hand::Press(int key)
{
    app.Send({.kind = Kind::KeyDown, .key = key});
    app.Step(frame);
}

std::string Hand::TakePicture(const std::string &name)
{
    std::filesystem::create_directories(folder);
    const std::string path = std::filesystem::weakly_canonical(folder + "/" + name + ".png");
    // Read needs a frame begun by Draw and not yet shown.
    app.Draw();
    app.window.Read().SavePng(path);
    return path;
}
