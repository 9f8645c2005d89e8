#pragma once
#include "engine/app/Input.h"
#include <memory>
#include <string>
#include <vector>

struct Picture;

// The game's window with its OpenGL ES 3 context, which is current from then on. Without a display it draws off screen. If something
// required is missing, it throws an exception with a sentence for the player.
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

    // Shows a message and waits for its button. Needs no window, and does nothing without a display.
    static void ShowError(const std::string &title, const std::string &text);

    int Width() const; // pixels
    int Height() const;
    bool OffScreen() const; // wanted, or there is no display
    bool FullScreen() const;
    void SetFullScreen(bool value);

    static std::string SystemLanguage(); // the player's preferred one, such as "de"; "": unknown

    struct Hardware
    {
        int refreshRate = 0; // 0: unknown
        float dpi = 0;
        std::string renderer, vendor, api;
    };
    Hardware Describe() const;

    void Begin();         // starts a frame, which covers the whole window
    Picture Read() const; // what was drawn since Begin
    void Show();          // shows the frame and waits for the display; off screen it waits as long as a display would
    void Wait();          // as long as Show, and keeps showing the last frame
    int Drawn() const;    // the number of frames that differed from the one before them

    std::vector<InputEvent> TakeEvents(double waitSeconds = 0); // waits up to so long for the first one
    void StartText(Rect field);                                 // the input field in pixels; input method windows open beside it
    void StopText();
    std::string Clipboard() const; // of the system; "": there is no text in it
    void SetClipboard(const std::string &text);

private:
    struct System;
    std::unique_ptr<System> system;
};
