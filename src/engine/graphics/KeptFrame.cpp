#include "engine/graphics/KeptFrame.h"
#include "engine/graphics/Texture.h"
#include <epoxy/gl.h>
#include <utility>

static KeptFrame *current = nullptr;

KeptFrame::KeptFrame() = default;

KeptFrame::~KeptFrame()
{
    if(current == this)
        current = nullptr;
}

KeptFrame *KeptFrame::Current() { return RenderTarget::AnyOpen() ? nullptr : current; }

void KeptFrame::Cover()
{
    ground = nullptr;
    parts.clear();
    changed.clear();
    changes.Restart();
}

void KeptFrame::Begin(int width, int height)
{
    current = this;
    screen = {0, 0, width, height};
    const bool fits = picture && picture->Result().width == width && picture->Result().height == height;
    std::vector<PixelArea> unseen = fits ? std::move(changed) : std::vector{screen}; // of an earlier frame that has not ended
    Cover();
    changed = std::move(unseen);
    if(!fits)
        picture = std::make_unique<RenderTarget>(width, height, true, 1, Texture::Format::Window);
}

bool KeptFrame::End()
{
    if(std::exchange(current, nullptr) != this)
        return false;
    std::vector<PixelArea> areas = changes.Update();
    for(const PixelArea &area : changed)
        Join(areas, area);
    if(!areas.empty())
    {
        picture->Begin();
        const auto limitTo = [](const PixelArea &area) {
            glEnable(GL_SCISSOR_TEST);
            glScissor(area.left, area.bottom, area.right - area.left, area.top - area.bottom);
        };
        glClearColor(0, 0, 0, 1);
        glClearStencil(0);
        for(const PixelArea &area : areas) // first of all, because a software driver finishes all drawing before it copies
        {
            limitTo(area);
            glClear(GL_STENCIL_BUFFER_BIT | (ground ? 0 : GL_COLOR_BUFFER_BIT));
            if(ground)
                ground->CopyArea(area.left, area.bottom, area.right, area.top);
        }
        for(const PixelArea &area : areas)
            for(const auto &draw : parts)
            {
                limitTo(area);
                draw(area);
            }
        glDisable(GL_SCISSOR_TEST);
        picture->End();
    }
    parts.clear();
    changed.clear();
    return !areas.empty();
}
