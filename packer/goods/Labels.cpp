/*
 * Makes the textures of labels, either by painting shapes pixel by pixel or by cutting a drawing
 * into tiles. For Paint, ReadStroke checks each JSON list and joins its colour and numbers to an
 * entry of brushes; the strokes are then laid over one another according to Stroke::Cover. That
 * turns the distance to a shape's edge into a soft border, while fade and grain compute their
 * cover directly. Paint and Draw both hand their pictures to Keep, whose index is the texture
 * number, so the order of the stored pictures must not change.
 */
#include "packer/goods/Labels.h"
#include "engine/scene/Data.h"
#include "packer/Svg.h"
#include <algorithm>
#include <glm/glm.hpp>
#include <glm/gtc/constants.hpp>

using glm::vec2;
static constexpr float pi = glm::pi<float>();

// ---- distances to the edges of shapes, negative inside ----

static float Rectangle(vec2 p, vec2 half, float round)
{
    // Measured from a rectangle that is smaller by round on each side; subtracting round at the
    // end gives that back. With half (3, 2), round 1 and p (5, 0), beyond is (3, -1) and the
    // distance 3 - 1 = 2.
    const vec2 beyond = glm::abs(p) - half + round;
    return glm::length(glm::max(beyond, vec2(0))) + std::min(std::max(beyond.x, beyond.y), 0.f) - round;
}

// One tip points up, and inner is the radius of the notches as a share of the outer radius. The
// star is folded until a single straight edge, from a tip to a notch, has to be measured. The last
// term moves the outline out by 6% of the radius, which rounds the tips.
static float Star(vec2 p, float radius, float points, float inner)
{
    const float step = pi / points;
    float angle = std::atan2(p.x, p.y);
    // With 5 points the tips are 72 degrees apart: 80 degrees is nearest to the tip at 72 and
    // becomes 8.
    angle = std::abs(angle - 2 * step * std::round(angle / (2 * step)));
    const vec2 folded = glm::length(p) * vec2(std::sin(angle), std::cos(angle)), tip(0, radius);
    const vec2 edge = radius * inner * vec2(std::sin(step), std::cos(step)) - tip;
    const vec2 off = folded - tip - edge * glm::clamp(glm::dot(folded - tip, edge) / glm::dot(edge, edge), 0.f, 1.f);
    // At the centre this is -edge.x * radius, which is negative, so the centre counts as inside.
    const bool outside = edge.x * (folded.y - radius) - edge.y * folded.x > 0;
    return glm::length(off) * (outside ? 1.f : -1.f) - radius * 0.06f;
}

static float Heart(vec2 p, float radius) // a rotated square with two circles
{
    p = vec2(std::abs(p.x), p.y + radius * 0.1f);
    // Turned by 45 degrees. The circle sits on the middle of the square's upper right side, and
    // the abs above supplies the left one.
    const vec2 turned = vec2(p.x + p.y, p.y - p.x) * 0.70711f;
    return std::min(Rectangle(turned, vec2(radius / 2), radius * 0.05f), glm::length(turned - vec2(radius / 2, 0)) - radius / 2);
}

static float Leaf(vec2 p, float length, float degrees)
{
    const float a = glm::radians(degrees);
    const vec2 turned(std::abs(p.x * std::cos(a) + p.y * std::sin(a)), p.y * std::cos(a) - p.x * std::sin(a));
    // The overlap of two circles, of which abs leaves one to measure. They meet at sqrt(1.25² -
    // 0.75²) = 1, so length reaches from the middle to a tip; the half width is 1.25 - 0.75 = 0.5
    // of it.
    return glm::length(turned + vec2(length * 0.75f, 0)) - length * 1.25f;
}

static float Spiral(vec2 p, float radius, float pitch, float half)
{
    // A whole number on the middle of the line, which moves out by one pitch per winding. Where
    // atan2 jumps by a full circle, turn jumps by 1, which round takes away, so no seam shows.
    const float turn = glm::length(p) / pitch - std::atan2(p.y, p.x) / (2 * pi);
    return std::max(std::abs(turn - std::round(turn)) * pitch - half, glm::length(p) - radius);
}

static float Noise(vec2 p)
{
    // A value from 0 to 1 that depends only on the grid point, so a texture comes out the same in
    // each run. The multiplications are unsigned and may overflow.
    const auto lot = [](int x, int y) {
        unsigned h = x * 374761393u + y * 668265263u;
        h = (h ^ h >> 13) * 1274126177u;
        return float(h >> 8 & 0xffff) / 65535;
    };
    const vec2 cell = glm::floor(p);
    vec2 f = p - cell;
    // Flattens the blend at the grid points, so that cells join without creases: 0.25 becomes
    // 0.15625.
    f = f * f * (3.f - 2.f * f);
    const int x = int(cell.x), y = int(cell.y);
    return glm::mix(glm::mix(lot(x, y), lot(x + 1, y), f.x), glm::mix(lot(x, y + 1), lot(x + 1, y + 1), f.x), f.y);
}

static float Dots(vec2 p, float pitch, float radius)
{
    vec2 cell = p / pitch;
    // Odd rows are shifted by half a pitch. With a pitch of 2, the dots of row 0 are at x = 1, 3,
    // 5 and those of row 1 at 0, 2, 4.
    if(int(std::floor(cell.y)) & 1)
        cell.x += 0.5f;
    return glm::length((glm::fract(cell) - 0.5f) * pitch) - radius;
}

namespace
{
// A shape keyword of the format, the minimum and maximum number of values after its colour, and the function that draws it.
struct Brush
{
    const char *name;
    std::size_t least, most;
    float (*distance)(vec2 p, const float *n);
};
// Numbers left out are 0: a rect of four has sharp corners, and a disc of three is round. The
// second number of stripes is a share of the pitch, so 2 and 0.25 give stripes 0.5 wide, centred
// on multiples of 2.
constexpr Brush brushes[] = {
    {"band", 2, 2, [](vec2 p, const float *n) { return std::max(n[0] - p.y, p.y - n[1]); }},
    {"wave", 3, 3, [](vec2 p, const float *n) { return p.y - n[0] - n[1] * std::sin(p.x * n[2]); }},
    {"rect", 4, 5, [](vec2 p, const float *n) { return Rectangle(p - vec2(n[0], n[1]), vec2(n[2], n[3]) / 2.f, n[4]); }},
    {"disc", 3, 4, [](vec2 p, const float *n) { return glm::length((p - vec2(n[0], n[1])) / vec2(1, n[3] ? n[3] : 1)) - n[2]; }},
    {"ring", 4, 4, [](vec2 p, const float *n) { return std::abs(glm::length(p - vec2(n[0], n[1])) - n[2]) - n[3]; }},
    {"spiral", 5, 5, [](vec2 p, const float *n) { return Spiral(p - vec2(n[0], n[1]), n[2], n[3], n[4]); }},
    {"star", 5, 5, [](vec2 p, const float *n) { return Star(p - vec2(n[0], n[1]), n[2], n[3], n[4]); }},
    {"heart", 3, 3, [](vec2 p, const float *n) { return Heart(p - vec2(n[0], n[1]), n[2]); }},
    {"leaf", 4, 4, [](vec2 p, const float *n) { return Leaf(p - vec2(n[0], n[1]), n[2], n[3]); }},
    {"stripes", 2, 2, [](vec2 p, const float *n) { return (std::abs(glm::fract(p.x / n[0] + 0.5f) - 0.5f) - n[1] / 2) * n[0]; }},
    {"dots", 2, 2, [](vec2 p, const float *n) { return Dots(p, n[0], n[1]); }},
    {"fade", 2, 2, nullptr},  // y values at which it starts and is complete
    {"grain", 2, 2, nullptr}, // wood grain: horizontal and vertical frequency
};

struct Stroke
{
    const Brush *brush;
    Color color;
    // Must hold at least as many numbers as the largest most in brushes.
    float numbers[6] = {};

    // The share of the pixel that the shape covers: 0.5 on the edge, 1 from half a pixel inside
    // and 0 from half a pixel outside. fade and grain have to return before the last line, since
    // their function is null.
    float Cover(vec2 p, float pixel) const
    {
        const std::string_view name = brush->name;
        // From 2 to 4, a y of 3 gives 0.5. With the numbers swapped, it fades in downwards.
        if(name == "fade")
            return glm::clamp((p.y - numbers[0]) / (numbers[1] - numbers[0]), 0.f, 1.f);
        if(name == "grain")
        {
            // Coarse noise is mixed with noise 2.3 times as fine. The cover is 0 up to a sum of
            // 0.4, 0.5 at 0.55 and 1 from 0.7.
            const vec2 q = p * vec2(numbers[0], numbers[1]);
            return glm::clamp(0.5f - (0.55f - 0.65f * Noise(q) - 0.35f * Noise(q * 2.3f + 7.f)) / 0.3f, 0.f, 1.f);
        }
        return glm::clamp(0.5f - brush->distance(p, numbers) / pixel, 0.f, 1.f);
    }
};
}

static Stroke ReadStroke(const Json &list, const Fields &part)
{
    const auto refuse = [&](const char *why) { part.Refuse("\"paint\" " + list.dump() + why); };
    if(!list.is_array() || list.size() < 2 || !list[0].is_string() || !list[1].is_string())
        refuse(" is no shape with a colour");
    const auto brush = std::find_if(std::begin(brushes), std::end(brushes), [&](const Brush &b) { return list[0] == b.name; });
    if(brush == std::end(brushes))
        refuse(": there is no such shape");
    // The first check has made sure of two elements, so the subtraction cannot wrap round.
    if(list.size() - 2 < brush->least || list.size() - 2 > brush->most)
        refuse(" has too few or too many numbers");
    Stroke stroke{brush, part.ToColour(list[1])};
    for(std::size_t i = 2; i < list.size(); ++i)
        if(list[i].is_number())
            stroke.numbers[i - 2] = list[i];
        else
            refuse(" has something else than numbers");
    return stroke;
}

int Labels::Paint(const Json &strokes, const Fields &part, float halfWidth, float height, bool wrap)
{
    std::vector<Stroke> list;
    for(const Json &stroke : strokes)
        list.push_back(ReadStroke(stroke, part));

    constexpr int size = scene::textureSize;
    // The size of a pixel in units along the longer side, widened by 1.3 for a softer edge.
    const float pixel = std::max(2 * halfWidth, height) / size * 1.3f;
    Picture picture(size, size);
    for(int y = 0; y < size; ++y)
        for(int x = 0; x < size; ++x)
        {
            // Takes the centre of the pixel. Row 0 is the top of the picture, while y counts from
            // the bottom.
            vec2 p((x + 0.5f) / size * 2 * halfWidth - halfWidth, (size - y - 0.5f) / size * height);
            // With a halfWidth of 2, an x of 1.5 is painted like -0.5 and -1.5 like 0.5. Both ends
            // thus meet at x = 0 of the design, and it runs on across the seam.
            if(wrap && std::abs(p.x) > halfWidth / 2)
                p.x -= std::copysign(halfWidth, p.x);
            Vec4 paint(0); // premultiplied
            for(const Stroke &stroke : list)
            {
                const float a = stroke.Cover(p, pixel) * stroke.color.a;
                // Each stroke covers the earlier ones by its own alpha, so the order of the list
                // is the order of the layers.
                paint = Vec4(stroke.color.r, stroke.color.g, stroke.color.b, 1) * a + paint * (1 - a);
            }
            for(int k = 0; k < 4; ++k)
                picture.At(x, y)[k] = std::uint8_t(glm::clamp(paint[k], 0.f, 1.f) * 255 + 0.5f);
        }
    return Keep(std::move(picture));
}

int Labels::Keep(Picture picture)
{
    for(std::size_t i = 0; i < pictures.size(); ++i)
        if(pictures[i].pixels == picture.pixels)
            return i;
    pictures.push_back(std::move(picture));
    return pictures.size() - 1;
}

const Labels::Drawing &Labels::FindDrawing(const std::string &name, const Fields &user) const
{
    const auto at = drawings.find(name);
    if(at == drawings.end())
        user.Refuse("names an unknown drawing \"" + name + "\"");
    return at->second;
}

void Labels::Draw(const std::string &name, const std::string &file, int columns, int rows)
{
    constexpr float margin = scene::textureMargin, inside = scene::textureSize - 2 * margin;
    Drawing &drawing = drawings[name];
    for(int row = 0; row < rows; ++row)
        for(int column = 0; column < columns; ++column)
        {
            // Places the whole drawing so that this tile's part falls into the picture. Tiles
            // advance by inside, so the margins repeat what the neighbours show. If the size were
            // 256 and the margin 8, column 1 would start the drawing at 8 - 240 = -232.
            const Rect whole = {margin - float(column) * inside, margin - float(row) * inside, float(columns) * inside,
                                float(rows) * inside};
            const int number = Keep(DrawSvg(file, scene::textureSize, whole));
            if(row == 0 && column == 0)
                drawing = {number, columns, rows};
        }
    names[name] = drawing.first;
}
