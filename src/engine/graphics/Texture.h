#pragma once
#include "engine/base/Geometry.h"
#include <memory>
#include <vector>

struct Picture;

// A picture on the graphics card. With layers it holds several of the same size.
class Texture
{
public:
    enum class Format
    {
        Color,
        Single
    }; // four channels, premultiplied; one channel
    struct Options
    {
        Format format = Format::Color;
        bool mipmaps = false, repeat = false;
        int layers = 0; // 0: a plain one
    };

    Texture(int width, int height, Options options);
    Texture(int width, int height) : Texture(width, height, Options()) {}
    explicit Texture(const Picture &picture, bool mipmaps = true);
    explicit Texture(const std::vector<Picture> &sizes); // as Picture::WithSmaller makes them
    ~Texture();
    Texture(const Texture &) = delete;
    Texture &operator=(const Texture &) = delete;

    void Update(int x, int y, int width, int height, const void *pixels, int layer = 0);
    void UpdateMipmaps();
    void Bind(int unit) const;

    const int width, height;
    const Options options;
    unsigned Id() const { return id; }
    static bool Possible(); // there is a graphics context

private:
    void Make(int levels);
    unsigned id = 0, target = 0;
};

// A picture that is drawn instead of loaded; with a depth buffer, several samples a pixel if asked for.
class RenderTarget
{
public:
    RenderTarget(int width, int height, bool depth, int samples = 1);
    ~RenderTarget();
    RenderTarget(const RenderTarget &) = delete;

    void Begin(); // all drawing goes here until End; what was the target before is it again then
    void End();   // the texture can be used now
    const Texture &Result() const { return *texture; }
    Picture Read() const;

private:
    std::unique_ptr<Texture> texture;
    unsigned frame = 0, sampled = 0, colorBuffer = 0, depthBuffer = 0;
    int before = 0, viewport[4] = {};
};
