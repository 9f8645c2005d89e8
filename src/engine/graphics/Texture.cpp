/*
 * Makes textures on the graphics card, fills them and lets drawing go into them. Make reserves the
 * storage and sets wrapping and filters; pixels then arrive through Update or UpdateLevels. A
 * deferred texture gets its storage only in Complete, just before its paint function runs. A
 * RenderTarget owns a texture and directs drawing to it between Begin and End; End merges the
 * samples, if there are several, and restores the earlier framebuffer and viewport. Read and the
 * copying methods then take the picture from that texture.
 */
#include "engine/graphics/Texture.h"
#include "engine/graphics/Picture.h"
#include "engine/graphics/Quality.h"
#include <SDL2/SDL_video.h>
#include <algorithm>
#include <cassert>
#include <cmath>
#include <epoxy/gl.h>
#include <limits>
#include <utility>

// Make, Update, UpdateLevels and RenderTarget::End each take the next number. The first is 1, so 0
// marks a deferred texture that has not been made.
static unsigned long long contents = 0; // of all textures so far
// Begin calls still without their End; a count, because targets can be nested.
static int openTargets = 0;

// The full chain down to 1 x 1, as long as the one from Picture::WithSmaller: 300 x 200 gives 1 +
// 8 = 9 levels.
static int Levels(int width, int height, bool mipmaps) { return mipmaps ? 1 + int(std::log2(std::max(width, height))) : 1; }

Texture::Texture(int width, int height, Options options)
    : width(width), height(height), options(options), target(options.layers ? GL_TEXTURE_2D_ARRAY : GL_TEXTURE_2D)
{
    Make(width, height, Levels(width, height, options.mipmaps));
}

// Makes no OpenGL call, so the id stays 0 until Complete.
Texture::Texture(int width, int height, Options options, std::function<void(Texture &)> paint)
    : width(width), height(height), options(options), target(GL_TEXTURE_2D), paint(std::move(paint))
{
}

void Texture::Complete() const
{
    if(!paint)
        return;
    auto &self = const_cast<Texture &>(*this); // logically const: callers cannot tell when it is painted
    self.Make(width, height, Levels(width, height, options.mipmaps));
    // The function is taken out before it runs, so a call of Complete from inside it returns at
    // once and it cannot run twice. Whatever it captured is released afterwards.
    std::exchange(paint, {})(self);
}

// Width and height of the storage may be smaller than the members of that name, when the largest
// levels are skipped. Leaves the texture bound to unit 0.
void Texture::Make(int storedWidth, int storedHeight, int levels)
{
    content = ++contents;
    const GLenum storage = options.format == Format::Single ? GL_R8 : GL_RGBA8;
    glGenTextures(1, &id);
    Bind(0);
    if(options.layers)
        glTexStorage3D(target, levels, storage, storedWidth, storedHeight, options.layers);
    else if(options.format == Format::Window && epoxy_has_gl_extension("GL_EXT_texture_format_BGRA8888"))
        glTexImage2D(target, 0, GL_BGRA_EXT, storedWidth, storedHeight, 0, GL_BGRA_EXT, GL_UNSIGNED_BYTE, nullptr);
    else
        glTexStorage2D(target, levels, storage, storedWidth, storedHeight);
    const int wrap = options.repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(target, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(target, GL_TEXTURE_WRAP_T, wrap);
    glTexParameteri(target, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    // In a level, where layers are used, mixing two sizes takes a software driver a twentieth of a frame.
    const int smaller = options.layers && Quality::SoftwareDriver() ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR_MIPMAP_LINEAR;
    // Without mipmaps the filter must not ask for other levels: a texture from glTexImage2D that
    // has only level 0 would count as incomplete.
    glTexParameteri(target, GL_TEXTURE_MIN_FILTER, options.mipmaps ? smaller : GL_LINEAR);
}

// Here the driver makes the smaller levels. The pixels are not searched for transparency, so
// Opaque stays false.
Texture::Texture(const Picture &picture, bool mipmaps) : Texture(picture.width, picture.height, Options{.mipmaps = mipmaps})
{
    Update(0, 0, width, height, picture.pixels.data());
    UpdateMipmaps();
}

static bool IsOpaque(const Picture &picture)
{
    for(std::size_t i = 3; i < picture.pixels.size(); i += 4)
        if(picture.pixels[i] != 255)
            return false;
    return true;
}

// An empty list throws in at(), before anything is made on the card.
Texture::Texture(const std::vector<Picture> &sizes, int skipped)
    : width(sizes.at(0).width), height(sizes[0].height), options{.mipmaps = int(sizes.size()) > skipped + 1}, target(GL_TEXTURE_2D)
{
    // At least the last size is kept, however many are to be skipped. With sizes from 512 down and
    // one skipped, level 0 is 256 pixels wide while the width member stays 512.
    const auto levels = std::span(sizes).subspan(std::min(std::size_t(skipped), sizes.size() - 1));
    // Judged by the largest level that is uploaded, not by the skipped ones.
    opaque = IsOpaque(levels[0]);
    Make(levels[0].width, levels[0].height, int(levels.size()));
    UpdateLevels(levels, 0);
}

bool Texture::Possible() { return SDL_GL_GetCurrentContext(); }

Texture::~Texture()
{
    if(Possible()) // otherwise the context has already freed it
        glDeleteTextures(1, &id);
}

void Texture::Update(int x, int y, int w, int h, const void *pixels, int layer)
{
    content = ++contents;
    const GLenum channels = options.format == Format::Color ? GL_RGBA : GL_RED;
    Bind(0);
    // Rows are passed without padding. With the default alignment of 4, a one-channel row of 5
    // pixels would be read as 8 bytes and the picture would come out slanted.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    if(options.layers)
        glTexSubImage3D(target, 0, x, y, layer, w, h, 1, channels, GL_UNSIGNED_BYTE, pixels);
    else
        glTexSubImage2D(target, 0, x, y, w, h, channels, GL_UNSIGNED_BYTE, pixels);
}

void Texture::UpdateMipmaps()
{
    if(!options.mipmaps)
        return;
    Bind(0);
    glGenerateMipmap(target);
}

void Texture::UpdateWithMipmaps(Picture picture, int layer)
{
    Bind(0);
    UpdateLevels(Picture::WithSmaller(std::move(picture), std::numeric_limits<int>::max()), layer);
}

void Texture::UpdateLevels(std::span<const Picture> levels, int layer)
{
    // The sizes must be those Make reserved, in the same order, since each goes to the level of
    // its index.
    content = ++contents;
    for(int level = 0; const Picture &size : levels)
    {
        if(options.layers)
            glTexSubImage3D(target, level, 0, 0, layer, size.width, size.height, 1, GL_RGBA, GL_UNSIGNED_BYTE, size.pixels.data());
        else
            glTexSubImage2D(target, level, 0, 0, size.width, size.height, GL_RGBA, GL_UNSIGNED_BYTE, size.pixels.data());
        ++level;
    }
}

void Texture::Bind(int unit) const
{
    // The unit stays active, so texture calls that follow act on this texture.
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(target, id);
}

RenderTarget::RenderTarget(int width, int height, bool depth, int samples, Texture::Format format)
    : texture(std::make_unique<Texture>(width, height, Texture::Options{.format = format}))
{
    // Remembered so that a target can be made while another one is being drawn.
    int drawn = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &drawn);
    glGenFramebuffers(1, &frame);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture->Id(), 0);
    // With several samples there are two framebuffers: drawing goes to this one, and End merges it
    // into the first, which holds the texture.
    if(samples > 1)
    {
        glGenFramebuffers(1, &sampled);
        glBindFramebuffer(GL_FRAMEBUFFER, sampled);
        glGenRenderbuffers(1, &colorBuffer);
        glBindRenderbuffer(GL_RENDERBUFFER, colorBuffer);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_RGBA8, width, height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, colorBuffer);
    }
    if(depth) // with a stencil buffer, so that masks work
    {
        glGenRenderbuffers(1, &depthBuffer);
        glBindRenderbuffer(GL_RENDERBUFFER, depthBuffer);
        // Goes to the framebuffer bound last, the one that is drawn into. Its sample count must
        // equal that of the colour buffer; 0 means ordinary storage.
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples > 1 ? samples : 0, GL_DEPTH24_STENCIL8, width, height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, depthBuffer);
    }
    assert(glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE);
    glBindFramebuffer(GL_FRAMEBUFFER, drawn);
}

RenderTarget::~RenderTarget()
{
    // Names that are still 0 were never made, and OpenGL ignores them.
    glDeleteFramebuffers(1, &frame);
    glDeleteFramebuffers(1, &sampled);
    glDeleteRenderbuffers(1, &colorBuffer);
    glDeleteRenderbuffers(1, &depthBuffer);
}

bool RenderTarget::AnyOpen() { return openTargets > 0; }

void RenderTarget::Begin()
{
    ++openTargets;
    // Each target keeps what it replaced, so nested targets must end in reverse order. A second
    // Begin on the same one before its End would overwrite this.
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &before);
    glGetIntegerv(GL_VIEWPORT, viewport);
    glBindFramebuffer(GL_FRAMEBUFFER, sampled ? sampled : frame);
    glViewport(0, 0, texture->width, texture->height);
}

void RenderTarget::End()
{
    if(sampled)
    {
        // Merges the samples into the texture. Only colour is copied; depth stays behind.
        glBindFramebuffer(GL_READ_FRAMEBUFFER, sampled);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, frame);
        glBlitFramebuffer(0, 0, texture->width, texture->height, 0, 0, texture->width, texture->height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    }
    --openTargets;
    texture->content = ++contents;
    glBindFramebuffer(GL_FRAMEBUFFER, before);
    glViewport(viewport[0], viewport[1], viewport[2], viewport[3]);
}

// Rows are counted from below. Each blit has its source edges swapped, but a row one pixel high
// looks the same upside down, so row y arrives unchanged at row y.
void RenderTarget::CopyToWindow(const std::vector<int> &rows) const
{
    // Blits are cut off by the scissor test. It stays disabled afterwards, and the window stays
    // bound.
    glDisable(GL_SCISSOR_TEST);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
    // A software driver stores a window upside down. Row by row, it copies memory; a whole picture would go through a shader.
    for(const int y : rows)
        glBlitFramebuffer(0, y + 1, texture->width, y, 0, y, texture->width, y + 1, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

void RenderTarget::CopyArea(const PixelArea &area, int left, int bottom, bool withDepth) const
{
    int drawn = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &drawn);
    // Only the source is changed, so the blit lands in the current target, at the area's own size.
    // This framebuffer has a depth buffer only when the target was made with one sample a pixel.
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
    glBlitFramebuffer(area.left, area.bottom, area.right, area.top, left, bottom, left + area.right - area.left,
                      bottom + area.top - area.bottom, GL_COLOR_BUFFER_BIT | (withDepth ? GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT : 0),
                      GL_NEAREST);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, drawn);
}

void RenderTarget::CopyTo(Texture &picture) const
{
    int drawn = 0;
    unsigned copy = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &drawn);
    // A blit can write to a texture only through a framebuffer, so one is made for this copy. The
    // picture must already have its storage.
    glGenFramebuffers(1, &copy);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, copy);
    glFramebufferTexture2D(GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, picture.Id(), 0);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
    // Bottom and top of the destination are swapped, which turns the rows over. This fills level
    // 0; the smaller levels follow below.
    glBlitFramebuffer(0, 0, texture->width, texture->height, 0, picture.height, picture.width, 0, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    glBindFramebuffer(GL_FRAMEBUFFER, drawn);
    glDeleteFramebuffers(1, &copy);
    picture.UpdateMipmaps();
}

Picture RenderTarget::Read() const
{
    int drawn = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &drawn);
    // With several samples, this holds the picture as of the last End.
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    Picture picture(texture->width, texture->height);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, picture.width, picture.height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
    // Swaps rows from the outside in: of four, 0 with 3 and 1 with 2. The middle row of an odd
    // height stays.
    for(int y = 0; y < picture.height / 2; ++y) // OpenGL counts rows from below
        std::swap_ranges(picture.At(0, y), picture.At(0, y + 1), picture.At(0, picture.height - 1 - y));
    glBindFramebuffer(GL_FRAMEBUFFER, drawn);
    return picture;
}
