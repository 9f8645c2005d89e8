#pragma once
#include "engine/graphics/ChangedAreas.h"
#include <functional>
#include <memory>

class RenderTarget;

// How a frame is drawn:
// 1. While a window covers the game and does not move itself, nothing is drawn (App::IsStill).
// 2. Window::Begin begins a KeptFrame. Until its End, Canvas, Effect and scene::Painter only note what they would draw.
// 3. An opaque rectangle that fills the window drops everything noted before it (Canvas::NoteOpaque).
// 4. End compares the notes with those of the last frame. If they are equal, the window keeps its picture.
// 5. Otherwise a graphics card draws the whole frame. A software driver draws only the areas that have changed, with simpler shaders
//    (Quality::SoftwareDriver), and takes goods and shelves at rest from a picture (scene::KeptPicture).
// New drawing code uses those three classes, or draws into a RenderTarget and shows the result with Canvas::Quad, as scene::Showcase does.
// OpenGL calls that draw to the window directly have no effect, and an error in the log says so.
// If a part of the picture is stale, first try GRAPHICS=card in the environment, which draws the whole frame at least once a second.
class KeptFrame
{
public:
    KeptFrame();
    ~KeptFrame();

    // The frame that takes notes of what is drawn now. Null: draw into the current target.
    static KeptFrame *Current();

    void Begin(int width, int height);
    bool End();                                    // false: the picture has not changed, or the frame has ended before
    bool Compare();                                // ends the frame without drawing it; false: it equals the last one
    bool DrawsAreas() const { return drawsAreas; } // false: with a graphics card, which draws whole frames, and into the window
    const RenderTarget &Picture() const { return *picture; }
    void CopyToWindow(); // the picture's rows that have changed
    void ShowAllNext();  // because the window may have lost its picture
    int Width() const { return screen.right; }
    int Height() const { return screen.top; }

    // A frame consists of parts, from the lowest to the topmost. Each notes what it consists of, so that changes are found, and adds a
    // function that draws an area of it. That function is called with the scissor set, and must not keep anything that may be gone at End.
    void Note(std::uint64_t look, const PixelArea &area) { changes.Add(look, area.Cut(screen)); }
    void NoteChange(const PixelArea &area) { changed.push_back(area.Cut(screen)); }
    void Add(std::function<void(const PixelArea &area)> draw) { parts.push_back(std::move(draw)); }
    void Cover();                                                      // the next part hides all earlier ones
    void SetGround(const RenderTarget &picture) { ground = &picture; } // below all parts, instead of black

private:
    bool Finish();
    void DrawToPicture(const std::vector<PixelArea> &areas);
    void DrawAreas(const std::vector<PixelArea> &areas);

    const bool drawsAreas;
    std::unique_ptr<RenderTarget> picture;
    const RenderTarget *ground = nullptr;
    PixelArea screen;
    ChangedAreas changes;
    std::vector<PixelArea> changed;
    std::vector<int> missing; // by row: how many of the window's buffers may lack it
    std::vector<std::function<void(const PixelArea &area)>> parts;
};
