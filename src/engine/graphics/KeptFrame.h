#pragma once
#include "engine/graphics/ChangedAreas.h"
#include <functional>
#include <memory>

class RenderTarget;

// The picture of a window that the processor draws. Between Begin and End, whatever is drawn to the window is only noted here. End then
// draws the areas that differ from the last frame.
class KeptFrame
{
public:
    KeptFrame();
    ~KeptFrame();

    // The frame that takes notes of what is drawn now. Null: draw into the current target.
    static KeptFrame *Current();

    void Begin(int width, int height);
    bool End();     // false: the picture has not changed, or the frame has ended before
    bool Compare(); // ends the frame without drawing it; false: it equals the last one
    const RenderTarget &Picture() const { return *picture; }
    void CopyToWindow(); // only the rows that have changed
    void CopyAllNext();  // because the window may have lost its picture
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
    std::unique_ptr<RenderTarget> picture;
    const RenderTarget *ground = nullptr;
    PixelArea screen;
    ChangedAreas changes;
    std::vector<PixelArea> changed;
    std::vector<int> missing; // by row: how many of the window's buffers may lack it
    std::vector<std::function<void(const PixelArea &area)>> parts;
};
