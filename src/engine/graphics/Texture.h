#pragma once
#include "engine/base/Geometry.h"
#include "engine/graphics/ChangedAreas.h"
#include <functional>
#include <memory>
#include <span>
#include <vector>

struct Picture;

// A picture on the graphics card. With layers it holds several of the same size.
class Texture
{
public:
    enum class Format
    {
        Color,  // four channels, premultiplied
        Single, // one channel
        Window  // four channels in the order of a window's, so that it can be copied there without conversion
    };
    struct Options
    {
        Format format = Format::Color;
        bool mipmaps = false, repeat = false;
        int layers = 0; // 0: a plain one
    };

    Texture(int width, int height, Options options);
    Texture(int width, int height) : Texture(width, height, Options()) {}
    explicit Texture(const Picture &picture, bool mipmaps = true);

    // Takes the levels that Picture::WithSmaller makes. The first `skipped` are not uploaded; width and height stay those of the largest.
    explicit Texture(const std::vector<Picture> &sizes, int skipped = 0);

    // A deferred texture costs nothing until a canvas first shows it. Then `paint` runs once and fills it.
    Texture(int width, int height, Options options, std::function<void(Texture &)> paint);
    void Complete() const; // paints a deferred texture now

    ~Texture();
    Texture(const Texture &) = delete;
    Texture &operator=(const Texture &) = delete;

    void Update(int x, int y, int width, int height, const void *pixels, int layer = 0);
    void UpdateMipmaps();

    // Fills all levels of one layer. The picture has the texture's size. The smaller levels are made on the processor: to generate them, a
    // software driver would first compile shaders for a tenth of a second.
    void UpdateWithMipmaps(Picture picture, int layer = 0);
    void Bind(int unit) const;

    const int width, height;
    const Options options;
    unsigned Id() const { return id; }
    unsigned long long Content() const { return content; } // differs from that of every other texture, and changes with its pixels
    bool Opaque() const { return opaque; }                 // known to have no transparent pixel
    static bool Possible();                                // there is a graphics context

private:
    void Make(int storedWidth, int storedHeight, int levels);
    void UpdateLevels(std::span<const Picture> levels, int layer);
    friend class RenderTarget;
    unsigned id = 0, target = 0;
    unsigned long long content = 0;
    bool opaque = false;
    mutable std::function<void(Texture &)> paint;
};

// A texture that is drawn instead of loaded, with a depth buffer and optional multisampling.
class RenderTarget
{
public:
    RenderTarget(int width, int height, bool depth, int samples = 1, Texture::Format format = Texture::Format::Color);
    ~RenderTarget();
    RenderTarget(const RenderTarget &) = delete;

    void Begin();          // directs all drawing here until End, which restores the previous target
    void End();            // the texture can be used now
    static bool AnyOpen(); // drawing goes into a texture, not to the window
    const Texture &Result() const { return *texture; }
    Picture Read() const;
    void CopyToWindow(const std::vector<int> &rows) const; // of the same size
    // To this place of the current target, which has one sample a pixel. With depth, both need a depth buffer.
    void CopyArea(const PixelArea &area, int left, int bottom, bool withDepth) const;
    void CopyTo(Texture &picture) const; // of the same size; top row first, like a loaded picture

private:
    std::unique_ptr<Texture> texture;
    unsigned frame = 0, sampled = 0, colorBuffer = 0, depthBuffer = 0;
    int before = 0, viewport[4] = {};
};
