#pragma once
#include <memory>

class RenderTarget;
class Shader;
class Texture;

// Makes blurred copies of a picture, at a quarter of its size.
class Blur
{
public:
    Blur();
    ~Blur();
    const Texture &Apply(const Texture &picture, float radius); // pixels of the picture; good until the next call

private:
    void Pass(const Texture &from, RenderTarget &to, float stepX, float stepY, float width);

    std::unique_ptr<Shader> shader;
    std::unique_ptr<RenderTarget> first, second;
    unsigned array = 0;
};
