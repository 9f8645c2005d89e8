/*
 * Opens an SDL window with an OpenGL ES 3 context, turns SDL events into InputEvents and sets the
 * pace of the frames. A frame runs from Begin through the drawing to Show, which ends the kept
 * frame, swaps buffers only if there is something new, and then waits. Both directions share the
 * state in System: an event about the window's size, taken by TakeEvents, changes the measures and
 * forces the next Show to swap.
 */
#include "engine/app/Window.h"
#include "engine/base/Text.h"
#include "engine/graphics/KeptFrame.h"
#include "engine/graphics/Picture.h"
#include "engine/graphics/Quality.h"
#include "engine/graphics/Texture.h"
#include <SDL2/SDL.h>
#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <epoxy/gl.h>
#include <stdexcept>
#include <thread>
#include <utility>

struct Window::System
{
    SDL_Window *window = nullptr;
    SDL_GLContext context = nullptr;
    // Set by Measure alone, so they change only on opening and while events are taken.
    int width = 0, height = 0; // pixels
    Vec2 density = {1, 1};     // pixels a point
    // `touching` lasts from an accepted TouchBegin to its end, or to the loss of the focus.
    bool offScreen = false, touching = false;
    bool paced = false;                         // the driver has accepted to wait for the display
    std::chrono::steady_clock::time_point next; // the earliest time for the next frame

    std::unique_ptr<KeptFrame> frame;
    std::chrono::steady_clock::time_point drawnAt; // when the frame last changed
    int drawn = 0;
    bool shown = false; // the window shows the frame

    // The kept frame goes first, while the graphics context it was made under still exists.
    ~System()
    {
        frame.reset();
        Close();
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }

    // SDL applies these attributes when a window is created, so another number of samples needs a
    // new window, and the old one is closed first. Returns false if either the window or its
    // context could not be made; what was made stays until the next Close.
    bool Open(const Options &options, int samples)
    {
        Close();
        SDL_GL_SetAttribute(SDL_GL_MULTISAMPLEBUFFERS, samples > 1);
        SDL_GL_SetAttribute(SDL_GL_MULTISAMPLESAMPLES, samples > 1 ? samples : 0);
        const float fit = FitToDisplay(options.height);
        window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, int(fit * float(options.width)),
                                  int(fit * float(options.height)),
                                  SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_HIDDEN);
        // The window is still hidden here; the constructor shows it once the driver has passed its
        // checks.
        context = window ? SDL_GL_CreateContext(window) : nullptr;
        return context;
    }

    void Close()
    {
        // The exchange leaves null behind, so Close may run repeatedly, or after an Open that got
        // only half way. The context goes before its window.
        if(context)
            SDL_GL_DeleteContext(std::exchange(context, nullptr));
        if(window)
            SDL_DestroyWindow(std::exchange(window, nullptr));
    }

    int RefreshRate() const
    {
        SDL_DisplayMode mode;
        // SDL reports a rate of 0 when the display does not tell; 60 is assumed then.
        const bool known = SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(window), &mode) == 0 && mode.refresh_rate > 0;
        return known ? mode.refresh_rate : 60;
    }

    void Measure()
    {
        int points[2] = {1, 1};
        SDL_GL_GetDrawableSize(window, &width, &height);
        SDL_GetWindowSize(window, &points[0], &points[1]);
        // A window of 540 points drawn with 1080 pixels has density 2. The lower bound of 1 avoids
        // a division by zero.
        density = {float(width) / std::max(1, points[0]), float(height) / std::max(1, points[1])};
    }

    float FitToDisplay(int height) const // what a window of that height has to shrink by
    {
        SDL_Rect free;
        // SDL returns nonzero on failure; the wanted size is then kept.
        if(offScreen || SDL_GetDisplayUsableBounds(0, &free))
            return 1;
        // With 1040 usable points, a window of 720 x 1280 gets the factor 956.8 / 1280 = 0.7475
        // and opens as 538 x 956. It is never enlarged, and the width is not checked against the
        // display.
        return std::min(1.f, 0.92f * float(free.h) / float(height)); // leaves room for its title bar
    }

    // Ends the picture and notes whether it changed. Both Read and Show call this; `shown` stays
    // false until Show has swapped, so a change first noticed by Read still reaches the window.
    void EndFrame()
    {
        if(!frame->End())
            return;
        shown = false;
        drawnAt = std::chrono::steady_clock::now();
        ++drawn;
    }

    bool Translate(const SDL_Event &event, InputEvent &input);
};

[[noreturn]] static void Fail(std::string_view what) { throw std::runtime_error(Format("{0}: {1}", what, SDL_GetError())); }

Window::Window(const Options &options) : system(std::make_unique<System>())
{
    // Otherwise SDL would also report a mouse press as a finger and a finger as a mouse, and
    // Translate, which handles both, would see one action twice.
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1"); // otherwise a composed text arrives in pieces of ten letters
    SDL_SetHint(SDL_HINT_VIDEO_HIGHDPI_DISABLED, "0");
    const auto named = [](const char *variable) { return std::getenv(variable) != nullptr; };
    // Without any of these variables there is no display to expect, so SDL draws into memory. The
    // hint has to be set before the video system starts.
    if(options.offScreen || !(named("DISPLAY") || named("WAYLAND_DISPLAY") || named("SDL_VIDEODRIVER")))
    {
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1"); // Ctrl+C ends the program; SDL would wait for it to close a window
    }
    if(SDL_InitSubSystem(SDL_INIT_VIDEO))
        Fail("The game found no display to open its window on");
    // Until this library is loaded, epoxy searches the disk for it with every OpenGL function that is called for the first time.
    SDL_LoadObject("libGL.so.1");
    // The driver is asked instead of the option, since the environment can select this one as
    // well.
    system->offScreen = SDL_GetCurrentVideoDriver() == std::string_view("offscreen");

    // These are requests that SDL reads when it creates a window and context. The driver may grant
    // something else, so the depth, stencil and version are checked below.
    const std::pair<SDL_GLattr, int> wishes[] = {
        {SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES},
        {SDL_GL_CONTEXT_MAJOR_VERSION, 3},
        {SDL_GL_CONTEXT_MINOR_VERSION, 0},
        {SDL_GL_RED_SIZE, 8},
        {SDL_GL_GREEN_SIZE, 8},
        {SDL_GL_BLUE_SIZE, 8},
        {SDL_GL_DEPTH_SIZE, 24},
        {SDL_GL_STENCIL_SIZE, 8},
    };
    for(const auto &[attribute, value] : wishes)
        SDL_GL_SetAttribute(attribute, value);
    // Only a context tells which driver draws, so the window stays hidden until it has the samples that suit that driver.
    bool open = system->Open(options, 1);
    // The second Open replaces the first window. If the driver refuses the wanted samples, a third
    // attempt goes back to one sample.
    if(open && options.samples > 1 && Quality::Samples() > 1)
        open = system->Open(options, options.samples) || system->Open(options, 1);
    if(!open)
        Fail("The game needs a graphics card or driver with OpenGL ES 3");
    int depth = 0, stencil = 0;
    SDL_GL_GetAttribute(SDL_GL_DEPTH_SIZE, &depth);
    SDL_GL_GetAttribute(SDL_GL_STENCIL_SIZE, &stencil);
    // Epoxy gives the version as ten times the major number plus the minor: 30 is 3.0, and a
    // driver with 20 is reported as version 2.
    if(epoxy_gl_version() < 30 || depth < 16 || stencil < 8)
        throw std::runtime_error(
            Format("The game needs OpenGL ES 3 with a depth and a stencil buffer; this graphics driver offers version {0}, "
                   "{1} and {2} bits",
                   epoxy_gl_version() / 10., depth, stencil));
    // Wait chooses its limit by this. Off screen there is no display to wait for.
    system->paced = !system->offScreen && SDL_GL_SetSwapInterval(1) == 0;
    SDL_SetWindowMinimumSize(system->window, 180, 320);
    SDL_ShowWindow(system->window);
    // SDL may start text input by itself on a desktop. StartText checks whether it is active, so
    // it must begin switched off.
    SDL_StopTextInput();
    system->Measure();
    system->frame = std::make_unique<KeptFrame>();
}

// Defined here because the unique_ptr can destroy System only where that type is complete.
Window::~Window() = default;

void Window::ShowError(const std::string &title, const std::string &text)
{
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), text.c_str(), nullptr);
}

int Window::Width() const { return system->width; }
int Window::Height() const { return system->height; }
bool Window::OffScreen() const { return system->offScreen; }

// The desktop variant that SetFullScreen uses includes this flag's bit, so the test recognizes it
// too. That variant keeps the resolution of the desktop.
bool Window::FullScreen() const { return SDL_GetWindowFlags(system->window) & SDL_WINDOW_FULLSCREEN; }
void Window::SetFullScreen(bool value) { SDL_SetWindowFullscreen(system->window, value ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0); }

// Values that cannot be found stay 0 or empty, since `mode` and `dpi` start at zero and
// glGetString may return null.
Window::Hardware Window::Describe() const
{
    const auto text = [](GLenum name) {
        const GLubyte *value = glGetString(name);
        return std::string(value ? reinterpret_cast<const char *>(value) : "");
    };
    const int display = SDL_GetWindowDisplayIndex(system->window);
    SDL_DisplayMode mode{};
    SDL_GetCurrentDisplayMode(display, &mode);
    float dpi = 0;
    SDL_GetDisplayDPI(display, &dpi, nullptr, nullptr);
    return {mode.refresh_rate, dpi, text(GL_RENDERER), text(GL_VENDOR), text(GL_VERSION)};
}

void Window::Begin()
{
    // With a graphics card a whole frame is cheap, so a change that was not noted is shown after a second.
    if(!system->frame->DrawsAreas() && std::chrono::steady_clock::now() - system->drawnAt > std::chrono::seconds(1))
        system->frame->ShowAllNext();
    system->frame->Begin(system->width, system->height);
}

// Call it after Begin and the drawing, before Show: it ends the current frame to get at the
// pixels. The result has its first row at the top.
Picture Window::Read() const
{
    Picture picture;
    if(system->frame->DrawsAreas())
    {
        system->EndFrame();
        picture = system->frame->Picture().Read();
    }
    else
    {
        system->frame->ShowAllNext(); // what the window shows cannot be read
        system->EndFrame();
        picture = Picture(system->width, system->height);
        glPixelStorei(GL_PACK_ALIGNMENT, 1);
        // Row 0 of the picture is read from row height - 1 of OpenGL; reading row by row turns the
        // image upright without a second buffer.
        for(int y = 0; y < picture.height; ++y) // OpenGL counts rows from below
            glReadPixels(0, picture.height - 1 - y, picture.width, 1, GL_RGBA, GL_UNSIGNED_BYTE, picture.At(0, y));
    }
    // Every fourth byte, from index 3 on, is the alpha of an RGBA pixel.
    for(std::size_t i = 3; i < picture.pixels.size(); i += 4)
        picture.pixels[i] = 255; // the window is opaque
    return picture;
}

void Window::Show()
{
    system->EndFrame();
    // Also false after a resize or exposure, where the window needs a swap even if the picture is
    // the same. An unchanged frame skips the swap but still waits below, so the caller's loop does
    // not run faster.
    if(!system->shown)
    {
        if(system->frame->DrawsAreas())
            system->frame->CopyToWindow();
        SDL_GL_SwapWindow(system->window);
    }
    system->shown = true;
    Wait();
}

int Window::Drawn() const { return system->drawn; }

// Also called by App::Run for a frame it leaves out.
void Window::Wait()
{
    // Some drivers accept vertical sync and then ignore it. A limit a little above the display's rate catches those and delays no other.
    const auto frame = std::chrono::microseconds(system->paced ? 950'000 / system->RefreshRate() : 1'000'000 / 60);
    // At 60 Hz a paced frame lasts at least 950000 / 60 = 15833 microseconds, just below the
    // display's 16667, so vertical sync stays in charge. After a late frame the limit restarts
    // from now; otherwise a long pause would be followed by a burst of frames without any wait.
    system->next = std::max(system->next + frame, std::chrono::steady_clock::now());
    std::this_thread::sleep_until(system->next);
}

// ---- input ----

static int ToKey(SDL_Keycode code)
{
    // Keys whose SDL code differs from ours. They come before the general rule at the end, which
    // would turn the ones beyond ASCII into Unknown.
    static const std::pair<SDL_Keycode, int> special[] = {
        {SDLK_KP_ENTER, Key::Enter}, {SDLK_AC_BACK, Key::Escape},    {SDLK_LEFT, Key::Left}, {SDLK_RIGHT, Key::Right},
        {SDLK_UP, Key::Up},          {SDLK_DOWN, Key::Down},         {SDLK_HOME, Key::Home}, {SDLK_END, Key::End},
        {SDLK_PAGEUP, Key::PageUp},  {SDLK_PAGEDOWN, Key::PageDown},
    };
    for(const auto &[theirs, ours] : special)
        if(theirs == code)
            return ours;
    if(code >= SDLK_F1 && code <= SDLK_F12)
        return Key::F1 + (code - SDLK_F1);
    // ASCII codes pass unchanged, so the A key gives 97. Other codes become Unknown, and Translate
    // drops those events.
    return code > 0 && code < 128 ? code : int(Key::Unknown);
}

// Fills `input` and returns true if the event matters to the game. After false, `input` may be
// partly filled and must be discarded. Changes of the window also update System itself.
bool Window::System::Translate(const SDL_Event &event, InputEvent &input)
{
    using Kind = InputEvent::Kind;
    // Keeps touches in order: a begin is refused while one is under way, and a move or end without
    // a begin is refused too. So a release that arrives after the focus was lost has no effect.
    const auto touch = [&](Kind kind, Vec2 pixel) {
        if(kind == Kind::TouchBegin ? touching : !touching)
            return false;
        touching = kind != Kind::TouchEnd;
        input.kind = kind;
        input.position = pixel;
        return true;
    };
    // Follows only the finger that began the touch; `first` is static because it must last from
    // one event to the next. SDL gives finger positions as fractions of the window: 0.5 at a width
    // of 1080 is pixel 540.
    const auto finger = [&](Kind kind) {
        static SDL_FingerID first = 0;
        if(kind == Kind::TouchBegin && !touching)
            first = event.tfinger.fingerId;
        return event.tfinger.fingerId == first && touch(kind, {event.tfinger.x * float(width), event.tfinger.y * float(height)});
    };
    // Mouse positions come in points, unlike those of fingers, and need the density to become
    // pixels.
    const auto mouse = [&](Kind kind, int x, int y) { return touch(kind, Vec2{float(x), float(y)} * density); };
    const auto pointer = [&](Kind kind, int x, int y) {
        input.kind = kind;
        input.position = Vec2{float(x), float(y)} * density;
        return true;
    };

    // SDL counts milliseconds: 2500 becomes 2.5 seconds.
    input.time = event.common.timestamp / 1000.;
    input.control = SDL_GetModState() & (KMOD_CTRL | KMOD_GUI);
    switch(event.type)
    {
    case SDL_MOUSEBUTTONDOWN:
        if(event.button.button == SDL_BUTTON_RIGHT)
            return pointer(Kind::RightDown, event.button.x, event.button.y);
        return event.button.button == SDL_BUTTON_LEFT && mouse(Kind::TouchBegin, event.button.x, event.button.y);
    case SDL_MOUSEMOTION:
        // With the left button down this is a move of the touch. Otherwise `touch` refuses it and
        // it becomes a Hover.
        return mouse(Kind::TouchMove, event.motion.x, event.motion.y) || pointer(Kind::Hover, event.motion.x, event.motion.y);
    case SDL_MOUSEBUTTONUP:
        if(event.button.button == SDL_BUTTON_RIGHT)
            return pointer(Kind::RightUp, event.button.x, event.button.y);
        return event.button.button == SDL_BUTTON_LEFT && mouse(Kind::TouchEnd, event.button.x, event.button.y);
    case SDL_FINGERDOWN:
        return finger(Kind::TouchBegin);
    case SDL_FINGERMOTION:
        return finger(Kind::TouchMove);
    case SDL_FINGERUP:
        return finger(Kind::TouchEnd);
    case SDL_MOUSEWHEEL: {
        int x = 0, y = 0;
        // The position is asked for separately and is in points, like that of other mouse events.
        SDL_GetMouseState(&x, &y);
        input.kind = Kind::Wheel;
        input.position = Vec2{float(x), float(y)} * density;
        // SDL counts upward scrolling as positive, while `amount` counts downward: a notch up
        // gives -1.
        input.amount = {event.wheel.preciseX, -event.wheel.preciseY};
        return true;
    }
    case SDL_KEYUP:
    case SDL_KEYDOWN:
        // Pressing and releasing both end up here, so whoever listens to the pointer learns of the
        // new `control` value without the mouse having moved. Control alone therefore never
        // arrives as a KeyDown.
        if(event.key.keysym.sym == SDLK_LCTRL || event.key.keysym.sym == SDLK_RCTRL)
        {
            int x = 0, y = 0;
            SDL_GetMouseState(&x, &y);
            return pointer(Kind::Hover, x, y);
        }
        input.kind = Kind::KeyDown;
        input.key = ToKey(event.key.keysym.sym);
        input.shift = event.key.keysym.mod & KMOD_SHIFT;
        input.control = event.key.keysym.mod & (KMOD_CTRL | KMOD_GUI);
        // Releases share this case only for the sake of Control; those of other keys are dropped
        // here.
        return event.type == SDL_KEYDOWN && input.key != Key::Unknown;
    case SDL_TEXTINPUT:
        input.kind = Kind::Type;
        input.text = event.text.text;
        return true;
    case SDL_TEXTEDITING:
        input.kind = Kind::Compose;
        input.text = event.edit.text;
        input.cursor = event.edit.start;
        return true;
    case SDL_TEXTEDITING_EXT: {
        // SDL leaves this text to the receiver to free. It is copied into `input` before the
        // pointer releases it.
        const std::unique_ptr<char, decltype(&SDL_free)> text(event.editExt.text, SDL_free);
        input.kind = Kind::Compose;
        input.text = text.get();
        input.cursor = event.editExt.start;
        return true;
    }
    case SDL_QUIT:
        input.kind = Kind::Close;
        return true;
    case SDL_WINDOWEVENT:
        switch(event.window.event)
        {
        case SDL_WINDOWEVENT_FOCUS_LOST:
        // Losing the focus and minimizing may both be reported; App::SetFocus ignores the
        // repetition.
        case SDL_WINDOWEVENT_MINIMIZED:
            touching = false; // the release may never be reported, and the next touch must count
            input.kind = Kind::FocusLost;
            return true;
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            input.kind = Kind::FocusGained;
            return true;
        case SDL_WINDOWEVENT_EXPOSED: // needs a new picture, as after a resize
        case SDL_WINDOWEVENT_SIZE_CHANGED:
            // Measured at once, because App::Run compares the size before and after TakeEvents,
            // and later events in the queue use the new density.
            Measure();
            shown = false;
            frame->ShowAllNext();
            input.kind = Kind::Resize;
            return true;
        }
    }
    return false;
}

std::vector<InputEvent> Window::TakeEvents(double waitSeconds)
{
    std::vector<InputEvent> events;
    // Polling with null only looks whether an event is pending and leaves it in the queue. An
    // event that arrives during the sleep is taken after it, so `waitSeconds` is also the longest
    // delay of a reaction.
    if(waitSeconds > 0 && !SDL_PollEvent(nullptr)) // SDL's own wait polls every millisecond with some video drivers
        std::this_thread::sleep_for(std::chrono::duration<double>(waitSeconds));
    // Empties the whole queue, with a fresh InputEvent for each SDL event so that no field carries
    // over from the one before.
    for(SDL_Event event; SDL_PollEvent(&event);)
        if(InputEvent input; system->Translate(event, input))
            events.push_back(std::move(input));
    return events;
}

// Takes pixels, while SDL wants points. App calls this in each frame while a field has the focus,
// so the place follows a moving field, but the input itself is started only once.
void Window::StartText(Rect field)
{
    const Vec2 corner = field.Corner() / system->density, size = field.Size() / system->density;
    const SDL_Rect place = {int(corner.x), int(corner.y), int(size.x), int(size.y)};
    SDL_SetTextInputRect(&place);
    if(SDL_IsTextInputActive())
        return;
    SDL_StartTextInput();
    // Events can be flushed only once they are in SDL's queue, so they are fetched first.
    SDL_PumpEvents();
    SDL_FlushEvents(SDL_TEXTEDITING, SDL_TEXTINPUT); // what was composed for the last field, which has kept it
}

void Window::StopText() { SDL_StopTextInput(); }

std::string Window::SystemLanguage()
{
    const std::unique_ptr<SDL_Locale, decltype(&SDL_free)> preferred(SDL_GetPreferredLocales(), SDL_free);
    // SDL ends its list with an entry whose language is null, so an empty list also gives "". Only
    // the first language is used, without its country.
    return preferred && preferred->language ? preferred->language : "";
}

std::string Window::Clipboard() const
{
    // SDL allocates the returned text, and the caller has to free it.
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
    return text ? text.get() : "";
}

void Window::SetClipboard(const std::string &text) { SDL_SetClipboardText(text.c_str()); }
