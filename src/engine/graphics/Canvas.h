#pragma once
#include "engine/base/Geometry.h"
#include <cstdint>
#include <memory>
#include <span>

class Texture;

// Collects flat, coloured, textured triangles and hands them to the graphics card in as few calls as their order allows.
// Colours are premultiplied when they are packed; one blend mode serves all: a colour with less alpha than its brightness adds light.
class Canvas
{
public:
    enum class Shading : std::uint8_t { Picture, Distance, Plain };    // Distance: letters; extra = edge and softness

    struct Vertex
    {
        Vec2 position;              // pixels of the target after the current transform
        Vec2 uv;
        std::uint32_t color;
        std::uint32_t extra = 0;
    };
    struct Transform                // of the object being drawn: columns of a 2 x 3 matrix
    {
        float a = 1, b = 0, c = 0, d = 1, x = 0, y = 0;
        Vec2 operator()(Vec2 p) const { return {a * p.x + c * p.y + x, b * p.x + d * p.y + y}; }
        Transform operator*(const Transform &inner) const;
    };

    Canvas();
    ~Canvas();

    void Begin(int width, int height);          // pixels of the current target
    void End();
    int DrawCalls() const;                      // of the last frame

    // State of the object being drawn; the toolkit sets it before it calls Object::Draw.
    Transform transform;
    Color color;                                // tint and alpha of it and all its parents
    float grey = 0;

    void Quad(const Texture &texture, Rect place, Rect uv, Color tint = {}, Shading shading = Shading::Picture, std::uint32_t extra = 0);
    void Triangles(const Texture *texture, std::span<const Vertex> vertices, std::span<const std::uint16_t> indices, Shading shading);
    void Flush();                               // before something else draws

    void PushClip(Rect place);                  // what lies outside is cut off; a turned rectangle clips by its corners
    void PopClip();
    void BeginMask();                           // what is drawn until UseMask is the mask
    void UseMask(bool reversed);
    void EndMask();

private:
    struct State;
    std::unique_ptr<State> state;
};
