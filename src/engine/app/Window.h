#pragma once
#include "engine/app/Input.h"
#include <memory>
#include <string>
#include <vector>

struct Picture;

// The window of the game with its OpenGL ES 3 context, which is current from then on. On a machine without a display it draws off
// screen. What is missing for it is an exception with one sentence for the player.
class Window
{
public:
    struct Options
    {
        std::string title;
        int width = 540, height = 960; // points; a high-density screen has more pixels
        bool offScreen = false;        // the same as SDL_VIDEODRIVER=offscreen
        int samples = 4;               // a pixel, where the graphics card can
    };
    explicit Window(const Options &options);
    ~Window();
    Window(const Window &) = delete;
    Window &operator=(const Window &) = delete;

    int Width() const; // pixels
    int Height() const;
    bool OffScreen() const; // wanted, or there is no display
    bool FullScreen() const;
    void SetFullScreen(bool value);

    struct Hardware
    {
        int displayWidth = 0, displayHeight = 0, refreshRate = 0; // 0: unknown
        float dpi = 0;
        std::string renderer, vendor, api;
    };
    Hardware Describe() const;

    void Begin();         // a frame: what is drawn now goes to the whole window
    Picture Read() const; // what was drawn since Begin
    void Show();          // waits for the display, off screen as long as one would take

    std::vector<InputEvent> TakeEvents(double waitSeconds = 0); // for the first one, where there is none yet
    void StartText(Rect field);                                 // pixels; windows that help to compose characters open beside it
    void StopText();
    std::string Clipboard() const; // of the system; "": there is no text in it
    void SetClipboard(const std::string &text);

private:
    struct System;
    std::unique_ptr<System> system;
};
