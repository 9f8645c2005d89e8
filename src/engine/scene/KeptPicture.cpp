/*
 * Keeps a picture of the resting meshes across frames and repairs only the areas that change. Each
 * frame runs Begin, then Add for the meshes, then End, which draws the changes and reports them to
 * the KeptFrame. Repaired areas are rough at first; End replaces them with smooth tiles, one per
 * frame, once their surroundings have been quiet.
 */
#include "engine/scene/KeptPicture.h"
#include "engine/graphics/KeptFrame.h"
#include "engine/graphics/Texture.h"
#include <algorithm>
#include <epoxy/gl.h>
#include <utility>

namespace scene
{
static constexpr int tileSize = 128, samples = 4;
static constexpr int restFrames = 20; // until something counts as at rest

KeptPicture::KeptPicture() = default;
KeptPicture::~KeptPicture() = default;

// An equal size and view keep everything. A new view makes the whole picture be drawn again, but
// only a new size replaces the target.
void KeptPicture::Begin(int width, int height, std::uint64_t newView)
{
    const PixelArea size{0, 0, width, height};
    if(size == screen && newView == view)
        return;
    rough.clear();
    fresh = true;
    view = newView;
    if(size == screen)
        return;
    screen = size;
    target = std::make_unique<RenderTarget>(width, height, true, 1, Texture::Format::Window);
}

bool KeptPicture::Add(std::uint64_t look, const PixelArea &area, bool coversMoving)
{
    const auto known = stillBefore.find(look);
    // A look that was missing in the previous frame starts at 1 and is taken in its 20th frame in
    // a row. After a new view it gets 20 at once, and covering something that moves sets it back
    // to 0.
    const int frames = coversMoving ? 0 : fresh ? restFrames : known == stillBefore.end() ? 1 : std::min(known->second + 1, restFrames);
    still[look] = frames;
    if(frames < restFrames)
        busy.push_back(area);
    else
        changes.Add(look, area);
    return frames == restFrames;
}

static void Clear(int left, int bottom, int right, int top)
{
    glEnable(GL_SCISSOR_TEST);
    glScissor(left, bottom, right - left, top - bottom);
    glClearColor(0, 0, 0, 1);
    glClearStencil(0);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

void KeptPicture::End(KeptFrame &frame, const Draws &draw)
{
    // Only looks added in this frame are remembered, so one that skips a frame starts counting
    // again.
    std::swap(still, stillBefore);
    still.clear();
    frame.Note(1, screen); // the picture as a whole, which may be new to the frame
    frame.SetGround(*target);
    std::vector<PixelArea> changed = changes.Update();
    if(std::exchange(fresh, false))
        changed = {screen};
    if(!changed.empty())
    {
        target->Begin();
        for(const PixelArea &area : changed)
        {
            frame.NoteChange(area);
            // Clear leaves the scissor on, which also confines the following draw to this area. It
            // is turned off after the loop.
            Clear(area.left, area.bottom, area.right, area.top);
            draw(area);
        }
        glDisable(GL_SCISSOR_TEST);
        target->End();
    }

    busy.insert(busy.end(), changed.begin(), changed.end());
    // Movement or a repair that touches a tile restarts its wait of 20 frames, so no smoothing is
    // spent on places that are still changing.
    for(Tile &tile : rough)
        if(std::ranges::any_of(busy, [&](const PixelArea &area) { return area.Touches(tile.area); }))
            tile.wait = restFrames;
        else if(tile.wait > 0)
            --tile.wait;
    busy.clear();
    // Added after the countdown, so new tiles keep their full wait.
    for(const PixelArea &area : changed)
        AddRough(area);
    const auto ready = std::ranges::find(rough, 0, &Tile::wait);
    // A fresh screen of 1080 by 1920 has 9 by 15 tiles, so its smoothing is spread over at least
    // 135 frames.
    if(changed.empty() && ready != rough.end()) // one in a frame that has nothing else to draw here
    {
        const PixelArea area = ready->area;
        rough.erase(ready);
        target->Begin();
        Smooth(area, draw);
        target->End();
        frame.NoteChange(area);
    }
}

void KeptPicture::AddRough(const PixelArea &area)
{
    for(int left = area.left; left < area.right; left += tileSize)
        for(int bottom = area.bottom; bottom < area.top; bottom += tileSize)
        {
            const PixelArea tile = area.Cut({left, bottom, left + tileSize, bottom + tileSize});
            // A new tile replaces those inside it and is dropped if another contains it, so equal
            // areas are not smoothed twice.
            std::erase_if(rough, [&](const Tile &other) { return tile.Contains(other.area); });
            if(std::ranges::none_of(rough, [&](const Tile &other) { return other.area.Contains(tile); }))
                rough.push_back({tile, restFrames});
        }
}

void KeptPicture::DrawSmooth(const PixelArea &area, const Draws &draw)
{
    for(int left = area.left; left < area.right; left += tileSize)
        for(int bottom = area.bottom; bottom < area.top; bottom += tileSize)
            Smooth(area.Cut({left, bottom, left + tileSize, bottom + tileSize}), draw);
}

void KeptPicture::Smooth(const PixelArea &tile, const Draws &draw)
{
    const int width = tile.right - tile.left, height = tile.top - tile.bottom;
    if(!smooth)
        smooth = std::make_unique<RenderTarget>(tileSize, tileSize, true, samples);
    smooth->Begin();
    // The viewport keeps the size of the whole screen but is shifted, so the tile's lower left
    // corner lands on pixel 0, 0 of the small target and the camera's projection still fits. Begin
    // must have set the screen before this.
    glViewport(-tile.left, -tile.bottom, screen.right, screen.top);
    Clear(0, 0, width, height);
    draw(tile);
    glDisable(GL_SCISSOR_TEST);
    smooth->End();
    smooth->CopyArea({0, 0, width, height}, tile.left, tile.bottom, false);
}
}
