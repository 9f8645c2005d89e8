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
    enum class Shading : std::uint8_t
    {
        Picture,
        Distance, // letters: the texture holds distances from their edge; extra = Edge(...)
        Plain
    };

    struct Vertex
    {
        Vec2 position; // units of the object being drawn
        Vec2 uv;
        std::uint32_t color = ~0u; // Pack(...)
        std::uint32_t extra = 0;
    };
    struct Transform // columns of a 2 x 3 matrix
    {
        float a = 1, b = 0, c = 0, d = 1, x = 0, y = 0;
        Vec2 operator()(Vec2 p) const { return {a * p.x + c * p.y + x, b * p.x + d * p.y + y}; }
        Transform operator*(const Transform &inner) const
        {
            return {a * inner.a + c * inner.b, b * inner.a + d * inner.b,     a * inner.c + c * inner.d,
                    b * inner.c + d * inner.d, a * inner.x + c * inner.y + x, b * inner.x + d * inner.y + y};
        }
        Transform Inverse() const;
        bool Upright() const { return b == 0 && c == 0; }
        float Scale() const; // the average scale factor
    };

    static std::uint32_t Pack(Color color);
    static std::uint32_t Edge(float place, float softness = 0); // both 0 to 1: the distance that counts as the edge, and how wide it fades

    Canvas();
    ~Canvas();

    void Begin(int width, int height); // pixels of the current target
    void End();
    int DrawCalls() const; // of the last frame
    Vec2 Size() const;     // pixels
    bool dry = false;      // collects, but draws nothing: for measuring without a graphics card

    // State of the object being drawn; the toolkit sets it before it calls Object::Draw. All that is drawn goes through it.
    Transform transform; // to pixels of the target
    Color color;         // tint and alpha of it and all its parents
    float grey = 0;      // 1: 15 % of the colour and 70 % of the alpha are left
    float glow = 0;      // 1: adds light instead of covering

    void Quad(const Texture &texture, Rect place, Rect uv, Color tint = {}, Shading shading = Shading::Picture, std::uint32_t extra = 0);
    void Triangles(const Texture *texture, std::span<const Vertex> vertices, std::span<const std::uint16_t> indices, Shading shading);
    void NoteOpaque(Rect place); // before an opaque rectangle: what it hides need not be drawn if it covers the screen
    void Flush();                // before something else draws

    void PushClip(Rect place); // hides everything outside; of a turned rectangle, outside its bounding box
    void PopClip();
    bool Sees(Rect place) const; // false: completely outside the visible part

    // Nothing is seen outside a rectangle with round corners, or outside an ellipse; reversed: nothing inside. Its edge is smooth, but
    // there can only be one at a time. False: there is one already; use a mask.
    bool PushShape(Rect place, float corner, bool ellipse, bool reversed);
    void PopShape();

    // Everything drawn between BeginLayer and EndLayer becomes one picture, whose parts do not show through each other when it fades, and
    // which can be blurred. Layers inside another one have no effect.
    void BeginLayer(float blur = 0); // pixels
    void EndLayer();

    // What is drawn between BeginMask and UseMask is the shape through which all up to EndMask is seen; reversed, it is a hole.
    void BeginMask(bool reversed = false);
    void UseMask();
    void EndMask();

private:
    struct State;
    std::unique_ptr<State> state;
};
