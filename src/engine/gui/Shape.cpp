/*
 * Turns the data of a shape into coloured triangles for the canvas. DrawShape lets Outline compute
 * the edge as points with normals, AddRing then copies that edge at several distances, and
 * JoinRings fills the strips between the copies. Fill and line are sent separately, the line last
 * so that it lies on top. The buffers are shared by all calls, so one shape must be finished
 * before the next begins.
 */
#include "engine/gui/Shape.h"
#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

namespace gui
{
namespace
{
struct Point // of an outline
{
    Vec2 place, normal;
};
std::vector<Point> outline;
std::vector<Canvas::Vertex> vertices;
std::vector<std::uint16_t> indices;

// Grows with the root of the radius: 100 pixels give int(10 * 1.2) + 2 = 14 segments. With at most
// 24 for a quarter, four rings have at most 4 * 100 points, which fits the 16-bit indices.
int Segments(float pixels) { return std::clamp(int(std::sqrt(std::max(pixels, 0.f)) * 1.2f) + 2, 3, 24); }

void Outline(const GraphData &shape, Vec2 size, float pixelsPerUnit)
{
    constexpr float quarter = std::numbers::pi_v<float> / 2;
    const Vec2 half = size / 2;
    outline.clear();
    if(shape.shape == Shape::Ellipse)
    {
        const int count = 4 * Segments(std::max(half.x, half.y) * pixelsPerUnit);
        for(int i = 0; i < count; ++i)
        {
            const float angle = 4 * quarter * float(i) / float(count), c = std::cos(angle), s = std::sin(angle);
            // The normal of an ellipse is not the direction from its centre but (c / half.x, s /
            // half.y), here multiplied by both halves to avoid dividing.
            const Vec2 across{c * half.y, s * half.x};
            outline.push_back({half + half * Vec2{c, s}, across / std::max(across.Length(), 1e-6f)});
        }
        return;
    }
    const float radius = std::clamp(shape.corner, 0.f, std::min(half.x, half.y));
    static constexpr Vec2 corners[4] = {{1, 1}, {-1, 1}, {-1, -1}, {1, -1}};
    for(int corner = 0; corner < 4; ++corner)
    {
        const Vec2 center = half + (half - Vec2{radius, radius}) * corners[corner];
        const int count = radius > 0 ? Segments(radius * pixelsPerUnit) : 0;
        // A sharp corner is a single point. Its normal has the length of a diagonal, so that
        // moving it by 2 moves both adjoining edges by 2.
        if(!count)
            outline.push_back({center, corners[corner]});
        else
            for(int i = 0; i <= count; ++i)
            {
                // Both ends of the arc are included, because the straight edges run from the last
                // point of one corner to the first of the next.
                const float angle = quarter * (float(corner) + float(i) / float(count));
                const Vec2 normal{std::cos(angle), std::sin(angle)};
                outline.push_back({center + normal * radius, normal});
            }
    }
}

// Adds the outline, moved outwards by a distance in units plus one in pixels.
void AddRing(float distance, Vec2 pixel, std::uint32_t color)
{
    for(const Point &point : outline)
        vertices.push_back({point.place + point.normal * distance + point.normal * pixel, {}, color});
}

void JoinRings(int first, int second)
{
    const int count = int(outline.size());
    for(int i = 0; i < count; ++i)
    {
        const int next = (i + 1) % count, a = first * count, b = second * count;
        // Two triangles for each piece of the strip; the last piece leads back to point 0. With 4
        // points, rings 0 and 1 and i = 3, they are 3, 7, 4 and 3, 4, 0.
        for(const int index : {a + i, b + i, b + next, a + i, b + next, a + next})
            indices.push_back(std::uint16_t(index));
    }
}
}

void DrawShape(Canvas &canvas, const GraphData &shape, Vec2 size)
{
    if(shape.shape == Shape::None || size.x <= 0 || size.y <= 0 ||
       !canvas.Sees({-shape.lineWidth, -shape.lineWidth, size.x + 2 * shape.lineWidth, size.y + 2 * shape.lineWidth}))
        return;
    const Canvas::Transform &t = canvas.transform;
    const float acrossX = std::hypot(t.a, t.b), acrossY = std::hypot(t.c, t.d);
    if(acrossX <= 0 || acrossY <= 0)
        return;
    // Half a pixel in units, for each axis: 0.25 at two pixels per unit. Rings at -pixel and
    // +pixel are therefore one pixel apart.
    const Vec2 pixel = {0.5f / acrossX, 0.5f / acrossY};
    Outline(shape, size, t.Scale());
    const int count = int(outline.size());

    if(shape.fill.a > 0)
    {
        if(shape.shape == Shape::Rectangle && shape.corner <= 0 && shape.fill.a >= 1)
            canvas.NoteOpaque({0, 0, size.x, size.y});
        vertices.clear();
        indices.clear();
        const std::uint32_t color = Canvas::Pack(shape.fill);
        AddRing(0, -pixel, color);
        AddRing(0, pixel, 0);
        JoinRings(0, 1);
        // A fan from point 0 over the inner ring, which works because the outlines are convex.
        for(int i = 2; i < count; ++i)
            for(const int index : {0, i - 1, i})
                indices.push_back(std::uint16_t(index));
        canvas.Triangles(nullptr, vertices, indices, Canvas::Shading::Plain);
    }
    if(shape.lineWidth > 0 && shape.line.a > 0)
    {
        vertices.clear();
        indices.clear();
        const std::uint32_t color = Canvas::Pack(shape.line);
        const float half = shape.lineWidth / 2;
        // At one pixel per unit, a line of width 4 has its rings at -2.5, -1.5, 1.5 and 2.5: it
        // fades in, is solid in the middle strip and fades out.
        AddRing(-half, -pixel, 0);
        AddRing(-half, pixel, color);
        AddRing(half, -pixel, color);
        AddRing(half, pixel, 0);
        for(const int ring : {0, 1, 2})
            JoinRings(ring, ring + 1);
        canvas.Triangles(nullptr, vertices, indices, Canvas::Shading::Plain);
    }
}
}
