#include "engine/app/App.h"
#include "engine/app/Window.h"
#include "engine/audio/Audio.h"
#include "engine/base/Memory.h"
#include "engine/graphics/Quality.h"
#include "engine/gui/Text.h"
#include <algorithm>
#include <chrono>

static constexpr double longestFrame = 0.1; // after a longer interruption the game continues without catching up
static constexpr double idleWait = 0.1;     // seconds to wait for an event while the game stands still
static constexpr double settleTime = 0.5;   // seconds after losing the focus
static constexpr double restAfter = 10;     // seconds without input; by then, the decoration of windows and celebrations has come to rest

static void FitToWindow(gui::Stage &stage, const Window &window)
{
    stage.SetScreen(window.Width(), window.Height());
    Quality::SetPixelsPerUnit(stage.PixelsPerUnit());
}

App::App(Window &window, const std::string &preferences, const WallClock &clock) : window(window), clock(clock), preferences(preferences)
{
    Memory::ReturnFreed();
    FitToWindow(stage, window);
    gui::TextInput::SetClipboard(
        {[&window] { return window.Clipboard(); }, [&window](const std::string &text) { window.SetClipboard(text); }});
}

App::~App()
{
    gui::TextInput::SetClipboard({});
    Quality::SetPixelsPerUnit(1);
    routines.Cancel();
    preferences.Save();
    if(typedIn)
        window.StopText();
}

// Without the focus the game stands still. The window may remain visible, so what has just begun to appear gets the time to do so.
// While nobody touches, every second frame is left out if only clocks, glints and slow goods still move.
void App::Run()
{
    using Clock = std::chrono::steady_clock;
    auto before = Clock::now(), touched = before;
    double left = 0; // until the game stands still
    while(!closed)
    {
        if(focus)
            left = settleTime;
        const bool isLively = std::exchange(stage.isLively, false);
        if(left > 0 && !isLively && before - touched > std::chrono::duration<double>(restAfter))
            window.Wait();
        const int width = window.Width(), height = window.Height();
        for(InputEvent &event : window.TakeEvents(left > 0 ? 0 : idleWait))
        {
            touched = Clock::now();
            Send(std::move(event));
        }
        const bool uncovered = std::ranges::count(waiting, InputEvent::Kind::Resize, &InputEvent::kind) > 0;
        const bool resized = window.Width() != width || window.Height() != height;
        const bool closing = std::ranges::count(waiting, InputEvent::Kind::Close, &InputEvent::kind) > 0;
        if(resized || closing)
            left = settleTime; // for the new layout, or the question that may appear
        const bool moves = left > 0;
        const auto now = Clock::now();
        const double seconds = std::min(std::chrono::duration<double>(now - before).count(), longestFrame);
        before = now;
        left -= seconds;
        if(moves)
            Step(seconds);
        else
            TakeInput();
        if(!moves && !uncovered)
            continue;
        if(!uncovered && IsStill())
        {
            window.Wait();
            continue;
        }
        Draw();
        window.Show();
        drawnAt = scheduler.RealNow();
    }
}

// While a window darkens everything below it and does not move itself, the frame is drawn only once a second, for the clocks down there.
bool App::IsStill()
{
    constexpr double longest = 1;
    topWindow.Begin(window.Width(), window.Height());
    const bool covers = stage.DrawTopWindow(canvas);
    return !topWindow.Compare() && covers && scheduler.RealNow() - drawnAt < longest;
}

void App::Step(double seconds)
{
    scheduler.MakeCurrent();
    TakeInput();
    scheduler.Step(seconds);
    const float gameSeconds = float(scheduler.FrameTime());
    stepped.Fire(gameSeconds);
    stage.Step(gameSeconds);
    FollowTextInput();
    preferences.Save();
}

void App::Draw()
{
    canvas.dry = dry;
    window.Begin();
    drawScene.Fire();
    stage.Draw(canvas);
}

void App::Send(InputEvent event) { waiting.push_back(std::move(event)); }

void App::TakeInput()
{
    std::vector<InputEvent> events;
    events.swap(waiting);
    for(const InputEvent &event : events)
        Handle(event);
}

void App::Handle(const InputEvent &event)
{
    using Kind = InputEvent::Kind;
    if(event.kind <= Kind::RightUp)
        pointer.Fire(event);
    switch(event.kind)
    {
    case Kind::Hover:
    case Kind::RightDown:
    case Kind::RightUp:
        return;
    case Kind::TouchBegin:
        sceneTouched = !stage.TouchBegin(event.position, event.time);
        break;
    case Kind::TouchMove:
        stage.TouchMove(event.position, event.time);
        break;
    case Kind::TouchEnd:
        stage.TouchEnd(event.position, event.time);
        break;
    case Kind::TouchCancel:
        stage.TouchCancel();
        break;
    case Kind::Wheel:
        return stage.Wheel(event.position, event.amount);
    case Kind::KeyDown:
        if(stage.WantsText())
            return stage.Key(event.key, event.shift, event.control);
        return input.Fire(event);
    case Kind::Type:
        return stage.Type(event.text);
    case Kind::Compose:
        return stage.Compose(event.text, event.cursor);
    case Kind::FocusLost:
        return SetFocus(false);
    case Kind::FocusGained:
        return SetFocus(true);
    case Kind::Resize:
        return FitToWindow(stage, window);
    case Kind::Close:
        if(!mayClose || mayClose())
            Close();
        return;
    }
    if(!sceneTouched)
        return;
    sceneTouched = event.kind == Kind::TouchBegin || event.kind == Kind::TouchMove;
    input.Fire(event);
}

void App::SetFocus(bool value)
{
    if(std::exchange(focus, value) == value)
        return;
    if(!focus)
        Handle({.kind = InputEvent::Kind::TouchCancel});
    AudioSource::PauseAll(!focus);
    focusChanged.Fire(focus);
    preferences.Save();
}

void App::FollowTextInput()
{
    const gui::Object *const field = stage.WantsText() ? stage.Focus() : nullptr;
    const bool leaves = typedIn && field != typedIn;
    if(leaves) // also ends what the player was composing; another field gets its text from the next frame on
        window.StopText();
    else if(field)
    {
        const Vec2 corner = field->ToStage({}) * stage.PixelsPerUnit(),
                   size = field->ToStage(field->Size()) * stage.PixelsPerUnit() - corner;
        window.StartText({corner.x, corner.y, size.x, size.y});
    }
    typedIn = leaves ? nullptr : field;
}
