#include "engine/scene/KeptPicture.h"
#include "engine/graphics/KeptFrame.h"
#include "engine/graphics/Texture.h"
#include <algorithm>
#include <epoxy/gl.h>

namespace scene
{
static constexpr int tileSize = 128, samples = 4;
static constexpr int restFrames = 20; // until something counts as at rest

KeptPicture::KeptPicture() = default;
KeptPicture::~KeptPicture() = default;

void KeptPicture::Begin(int width, int height, std::uint64_t newView)
{
    const PixelArea size{0, 0, width, height};
    if(size == screen && newView == view)
        return;
    changes.Forget();
    view = newView;
    if(size == screen)
        return;
    screen = size;
    target = std::make_unique<RenderTarget>(width, height, true, 1, Texture::Format::Window);
    rough.assign(std::size_t((width - 1) / tileSize + 1) * ((height - 1) / tileSize + 1), restFrames);
}

static void Clear(int left, int bottom, int right, int top)
{
    glEnable(GL_SCISSOR_TEST);
    glScissor(left, bottom, right - left, top - bottom);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
}

void KeptPicture::End(KeptFrame &frame, const std::function<void(const PixelArea &area)> &draw)
{
    frame.Note(1, screen); // the picture as a whole, which may be new to the frame
    frame.SetGround(*target);
    const std::vector<PixelArea> changed = changes.Update();
    if(!changed.empty())
    {
        target->Begin();
        for(const PixelArea &area : changed)
        {
            frame.NoteChange(area);
            Clear(area.left, area.bottom, area.right, area.top);
            draw(area);
        }
        glDisable(GL_SCISSOR_TEST);
        target->End();
    }

    int tilesToSmooth = 1; // a frame
    const int columns = (screen.right - 1) / tileSize + 1;
    for(std::size_t i = 0; i < rough.size(); ++i)
    {
        const int left = int(i) % columns * tileSize, bottom = int(i) / columns * tileSize;
        const PixelArea tile = screen.Cut({left, bottom, left + tileSize, bottom + tileSize});
        if(std::ranges::any_of(changed, [&](const PixelArea &area) { return area.Touches(tile); }))
            rough[i] = restFrames;
        else if(rough[i] > 1)
            --rough[i];
        else if(rough[i] == 1 && tilesToSmooth-- > 0)
        {
            rough[i] = 0;
            Smooth(tile, draw);
            frame.NoteChange(tile);
        }
    }
}

void KeptPicture::Smooth(const PixelArea &tile, const std::function<void(const PixelArea &area)> &draw)
{
    const int width = tile.right - tile.left, height = tile.top - tile.bottom;
    if(!smooth)
        smooth = std::make_unique<RenderTarget>(tileSize, tileSize, true, samples);
    smooth->Begin();
    glViewport(-tile.left, -tile.bottom, screen.right, screen.top);
    Clear(0, 0, width, height);
    draw(tile);
    glDisable(GL_SCISSOR_TEST);
    smooth->End();

    target->Begin();
    smooth->CopyArea({0, 0, width, height}, tile.left, tile.bottom);
    target->End();
}
}
