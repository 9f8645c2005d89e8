/*
 * Collects what a frame would draw and draws it at the end if something differs from the last
 * frame. Begin makes the frame current, drawing code adds notes and parts, and End or Compare
 * finishes it. With a software driver End draws into a picture, and CopyToWindow then brings over
 * the rows that the window's buffers may lack.
 */
#include "engine/graphics/KeptFrame.h"
#include "engine/base/Log.h"
#include "engine/graphics/Quality.h"
#include "engine/graphics/Texture.h"
#include <algorithm>
#include <epoxy/gl.h>
#include <utility>

static constexpr int windowBuffers = 4; // at most; they take turns
static KeptFrame *current = nullptr;

KeptFrame::KeptFrame() : drawsAreas(Quality::SoftwareDriver()) {}

KeptFrame::~KeptFrame()
{
    if(current == this)
        current = nullptr;
}

// While a RenderTarget is open there is no current frame, so drawing goes straight into that
// target.
KeptFrame *KeptFrame::Current() { return RenderTarget::AnyOpen() ? nullptr : current; }

void KeptFrame::Cover()
{
    ground = nullptr;
    parts.clear();
    changed.clear();
    changes.Restart();
}

// Selects a framebuffer without a picture, so that nobody draws to the window before End. It stays selected, because a change takes time.
static void CloseWindow()
{
    static const unsigned closed = [] {
        unsigned made = 0;
        glGenFramebuffers(1, &made);
        return made;
    }();
    glBindFramebuffer(GL_FRAMEBUFFER, closed);
}

void KeptFrame::Begin(int width, int height)
{
    current = this;
    // These areas, also those from ShowAllNext, must outlast Cover, which clears the list.
    std::vector<PixelArea> unseen = std::move(changed); // of an earlier frame that has not ended
    Cover();
    changed = std::move(unseen);
    if(screen != PixelArea{0, 0, width, height})
        changed = {screen = {0, 0, width, height}};
    CloseWindow();
}

bool KeptFrame::Finish()
{
    if(std::exchange(current, nullptr) != this)
        return false;
    // The framebuffer bound by CloseWindow is incomplete, so drawing to it raises this error.
    if(glGetError() == GL_INVALID_FRAMEBUFFER_OPERATION)
        Log::Error("OpenGL calls have tried to draw to the window directly. KeptFrame.h tells how a frame is drawn");
    return true;
}

bool KeptFrame::Compare()
{
    if(!Finish())
        return false;
    const bool differs = !changes.Update().empty() || !changed.empty();
    Cover();
    return differs;
}

bool KeptFrame::End()
{
    if(!Finish())
        return false;
    std::vector<PixelArea> areas = changes.Update();
    // Areas from NoteChange are drawn even if the notes are equal.
    for(const PixelArea &area : changed)
        Join(areas, area);
    if(!areas.empty() && drawsAreas)
        DrawToPicture(areas);
    else if(!areas.empty())
    {
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        glViewport(0, 0, screen.right, screen.top);
        DrawAreas({screen});
    }
    parts.clear();
    changed.clear();
    return !areas.empty();
}

void KeptFrame::DrawToPicture(const std::vector<PixelArea> &areas)
{
    // Replaced when the size changes. ShowAllNext then gives `missing` one entry for each row,
    // which the loop below relies on.
    if(!picture || picture->Result().width != screen.right || picture->Result().height != screen.top)
    {
        picture = std::make_unique<RenderTarget>(screen.right, screen.top, true, 1, Texture::Format::Window);
        ShowAllNext();
    }
    // A changed row is copied in the next four calls of CopyToWindow, once for each buffer that
    // may still show the old one.
    for(const PixelArea &area : areas)
        for(int y = area.bottom; y < std::min(area.top, screen.top); ++y)
            missing[std::size_t(y)] = windowBuffers;
    picture->Begin();
    DrawAreas(areas);
    picture->End();
}

void KeptFrame::DrawAreas(const std::vector<PixelArea> &areas)
{
    const auto limitTo = [](const PixelArea &area) {
        glEnable(GL_SCISSOR_TEST);
        glScissor(area.left, area.bottom, area.right - area.left, area.top - area.bottom);
    };
    glClearColor(0, 0, 0, 1);
    glClearStencil(0);
    for(const PixelArea &area : areas) // first of all, because a software driver finishes all drawing before it copies
    {
        limitTo(area);
        if(ground)
            ground->CopyArea(area, area.left, area.bottom, true);
        else
            glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
    }
    for(const PixelArea &area : areas)
        for(const auto &draw : parts)
        {
            // Set again for each part, because the one before may have changed the scissor.
            limitTo(area);
            draw(area);
        }
    glDisable(GL_SCISSOR_TEST);
}

// Needs the picture, which the first End that draws areas creates.
void KeptFrame::CopyToWindow()
{
    std::vector<int> rows;
    for(int y = 0; int &buffers : missing)
    {
        if(buffers > 0)
        {
            rows.push_back(y);
            --buffers;
        }
        ++y;
    }
    picture->CopyToWindow(rows);
}

void KeptFrame::ShowAllNext()
{
    // Without a picture the whole screen counts as changed, and the next Begin keeps that.
    if(drawsAreas)
        missing.assign(std::size_t(screen.top), windowBuffers);
    else
        changed = {screen};
}
