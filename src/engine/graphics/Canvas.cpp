/*
 * Gathers shapes into one vertex and one index array, split into draw calls that share their
 * textures, clip, stencil state and shape. Triangles turns each shape into pixels and lets Enter
 * pick its call; Submit empties the arrays, either through Draw at once or through Record, which
 * gives the current kept frame a copy that Replay later draws area by area. A layer sends the same
 * path into a target of its own and then puts that back as one quad. Begin must come first in a
 * frame, and each push, mask or layer must be closed before End.
 */
#include "engine/graphics/Canvas.h"
#include "engine/graphics/Blur.h"
#include "engine/graphics/CanvasShader.h"
#include "engine/graphics/KeptFrame.h"
#include "engine/graphics/Quality.h"
#include "engine/graphics/Shader.h"
#include "engine/graphics/Texture.h"
#include <algorithm>
#include <array>
#include <cassert>
#include <cmath>
#include <epoxy/gl.h>
#include <functional>
#include <map>
#include <utility>
#include <vector>

namespace
{
constexpr std::size_t maxTextures = 8; // of one draw call
// A 16-bit index reaches 65536 vertices, so one batch cannot hold more.
constexpr std::size_t maxVertices = 65536, maxIndices = 3 * maxVertices;
// Real texture numbers are 0 to 7, so this value cannot be mistaken for one.
constexpr std::uint8_t untextured = 255;

struct Corner // as the graphics card gets it
{
    Vec2 position, uv;
    std::uint32_t color, extra;
    std::uint32_t mode; // texture, shading and grey, a byte each
};
// Two positions of 8 bytes and three words of 4 make 28. There must be no padding, because LookOf
// hashes the raw bytes and Prepare uses this size as the stride.
static_assert(sizeof(Corner) == 28);

struct Box
{
    float left, top, right, bottom;
    bool Contains(const Box &b) const { return b.left >= left && b.top >= top && b.right <= right && b.bottom <= bottom; }
    bool Touches(const Box &b) const { return b.left < right && b.top < bottom && b.right > left && b.bottom > top; }
    bool operator==(const Box &) const = default;
    // Boxes that lie apart give a result whose right is less than its left, or whose bottom is
    // less than its top. Whoever uses the result has to expect that.
    Box Cut(const Box &b) const
    {
        return {std::max(left, b.left), std::max(top, b.top), std::min(right, b.right), std::min(bottom, b.bottom)};
    }
    void Include(Vec2 p)
    {
        left = std::min(left, p.x);
        right = std::max(right, p.x);
        top = std::min(top, p.y);
        bottom = std::max(bottom, p.y);
    }
    // It is inside out, so that the first Include sets all four sides. Until then it touches
    // nothing and is contained in any ordinary box.
    static constexpr Box Nothing() { return {1e9f, 1e9f, -1e9f, -1e9f}; }
};
constexpr Box everywhere = {-1e9f, -1e9f, 1e9f, 1e9f};

// Each nested mask raises the value in the stencil buffer. Drawing is visible where the value equals the number of open masks.
struct Stencil
{
    enum class Do : std::uint8_t
    {
        Test,
        Raise,
        Lower
    } what = Do::Test;
    std::uint8_t level = 0;
    bool operator==(const Stencil &) const = default;
};

struct SoftShape
{
    Canvas::Transform toShape; // from pixels to units around its middle
    Vec2 half;
    float corner, pixelsPerUnit;
    bool ellipse, reversed;
};

struct Call
{
    std::uint32_t first, count = 0;
    int shape = -1;
    CanvasNeeds needs;
    std::array<const Texture *, maxTextures> textures;
    Stencil stencil;
    bool clipped = false; // needs its clip; otherwise everything in it is inside
    Box clip, bounds = Box::Nothing();
};

// Replay can draw a piece without its neighbours, because its corners and indices each lie in one
// unbroken run.
struct Piece // what one call of Triangles adds
{
    std::size_t call;
    std::uint32_t firstCorner, corners, firstIndex, indices;
    Box box; // the visible part
};

// What a frame that keeps its picture has to remember of the collected pieces.
struct Recording
{
    std::vector<Corner> corners;
    std::vector<std::uint16_t> indices;
    std::vector<Call> calls;
    std::vector<Piece> pieces;
    std::vector<SoftShape> shapes;
};

// The current clip rectangles and masks.
struct Limits
{
    std::vector<Box> clips; // the first is the whole target
    // The number of open masks, which is also the stencil value at which drawing is visible.
    std::uint8_t masks = 0;
    Stencil stencil{};
    // False means that the stencil buffer may hold anything; ApplyStencil then clears it before
    // its first use, so that frames without masks do not pay for it.
    bool stencilClear = false;
    int shape = -1;
};
}

struct Canvas::State : Limits
{
    std::unique_ptr<Corner[]> corners = std::make_unique<Corner[]>(maxVertices);
    std::unique_ptr<std::uint16_t[]> indices = std::make_unique<std::uint16_t[]>(maxIndices);
    std::size_t cornerCount = 0, indexCount = 0;
    std::vector<Call> calls;
    std::vector<Piece> pieces;
    std::vector<SoftShape> shapes; // of this frame
    Box limit = everywhere;        // the only part of the target that is drawn now
    bool writesMask = false;

    // How many layers are open. Only the outermost one does anything; the count lets EndLayer find
    // its partner.
    int layers = 0;
    float blurRadius = 0;
    Limits outside; // the state to restore after the layer
    Color colorOutside;
    float greyOutside = 0, glowOutside = 0;
    Box painted = Box::Nothing();         // the part of the layer that is not empty
    std::shared_ptr<PixelArea> layerArea; // the same in pixels, known at its end
    std::unique_ptr<RenderTarget> layer;
    std::unique_ptr<Blur> blur;

    bool dry = false;
    int width = 0, height = 0, drawCalls = 0, lastDrawCalls = 0;
    std::map<CanvasNeeds, std::unique_ptr<Shader>> shaders;
    std::size_t texturesAtOnce = maxTextures;
    unsigned array = 0, cornerBuffer = 0, indexBuffer = 0;

    void Prepare();
    void DropIfCovered(const Box &opaque);
    void Submit();
    void Draw();
    void Record(KeptFrame &frame);
    void Replay(const Recording &recording, const PixelArea &area);
    void DoForLayer(std::function<void()> step);
    std::uint64_t LookOf(const Stencil &how, int shape) const;
    std::uint64_t LookOf(const Piece &piece) const;
    // Boxes count rows from above, pixel areas from below. At height 100, a box from 10 to 30
    // becomes an area from 70 to 90.
    PixelArea ToPixels(const Box &box) const
    {
        return PixelArea::Around(box.left, float(height) - box.bottom, box.right, float(height) - box.top);
    }
    Box FromPixels(const PixelArea &area) const
    {
        return {float(area.left), float(height - area.top), float(area.right), float(height - area.bottom)};
    }
    void Clear(const Box &box);
    const Shader &ShaderFor(const CanvasNeeds &needs);
    std::uint8_t Enter(const Box &box, const Texture *texture);
    void Reserve(std::size_t vertices, std::size_t indices, Canvas &canvas);
    void WholeScreen(Stencil how, Canvas &canvas);
    void ApplyStencil(const Stencil &stencil);
};

// ---- colours and transforms ----

static std::uint32_t PackPremultiplied(float r, float g, float b, float a)
{
    // Adding 0.5 rounds to the nearest step: 0.5 gives 128. Values outside 0 to 1 are clamped
    // first, so that no channel spills into the next.
    const auto byte = [](float value) { return std::uint32_t(std::clamp(value, 0.f, 1.f) * 255 + 0.5f); };
    return byte(r) | byte(g) << 8 | byte(b) << 16 | byte(a) << 24;
}

std::uint32_t Canvas::Pack(Color c) { return PackPremultiplied(c.r * c.a, c.g * c.a, c.b * c.a, c.a); }
std::uint32_t Canvas::Edge(float place, float softness) { return PackPremultiplied(place, softness, 0, 0); }

// A transform that flattens everything has no inverse; with k = 0 the result sends each point to
// the origin and nothing is divided by zero. Otherwise the 2 x 2 part is inverted and then applied
// to the negative shift: scale 2 with shift 10 becomes scale 0.5 with shift -5.
Canvas::Transform Canvas::Transform::Inverse() const
{
    const float whole = a * d - b * c, k = whole == 0 ? 0 : 1 / whole;
    const Transform turned{d * k, -b * k, -c * k, a * k};
    const Vec2 shift = turned({-x, -y});
    return {turned.a, turned.b, turned.c, turned.d, shift.x, shift.y};
}

// The determinant is the factor by which areas grow, so its root is the mean for lengths: scales
// of 2 and 8 give 4.
float Canvas::Transform::Scale() const { return std::sqrt(std::abs(a * d - b * c)); }

// ---- collecting ----

Canvas::Canvas() : state(std::make_unique<State>()) {}

Canvas::~Canvas()
{
    // Nothing was made on the graphics card if all frames were dry, and then there may be no
    // context to call.
    if(!state->array)
        return;
    glDeleteVertexArrays(1, &state->array);
    glDeleteBuffers(1, &state->cornerBuffer);
    glDeleteBuffers(1, &state->indexBuffer);
}

void Canvas::State::Prepare()
{
    glGenVertexArrays(1, &array);
    glGenBuffers(1, &cornerBuffer);
    glGenBuffers(1, &indexBuffer);
    // The vertex array remembers the attribute layout and the index buffer, so Draw gets both back
    // by binding it.
    glBindVertexArray(array);
    glBindBuffer(GL_ARRAY_BUFFER, cornerBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
    const auto at = [](std::size_t offset) { return reinterpret_cast<const void *>(offset); };
    for(unsigned i = 0; i < 5; ++i)
        glEnableVertexAttribArray(i);
    glVertexAttribPointer(0, 2, GL_FLOAT, false, sizeof(Corner), at(offsetof(Corner, position)));
    glVertexAttribPointer(1, 2, GL_FLOAT, false, sizeof(Corner), at(offsetof(Corner, uv)));
    glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, true, sizeof(Corner), at(offsetof(Corner, color)));
    glVertexAttribPointer(3, 4, GL_UNSIGNED_BYTE, true, sizeof(Corner), at(offsetof(Corner, extra)));
    glVertexAttribIPointer(4, 4, GL_UNSIGNED_BYTE, sizeof(Corner), at(offsetof(Corner, mode)));

    if(Quality::SoftwareDriver())
        texturesAtOnce = 1; // for a software driver, more calls are cheaper than more textures
}

void Canvas::Begin(int width, int height)
{
    if(!dry && !state->array)
        state->Prepare();
    state->dry = dry;
    state->width = width;
    state->height = height;
    state->drawCalls = 0;
    // Replaces all limits at once: one clip the size of the target, no mask and no shape.
    static_cast<Limits &>(*state) = {{Box{0, 0, float(width), float(height)}}};
    state->stencilClear = KeptFrame::Current(); // which clears it
    state->shapes.clear();
    transform = {};
    color = {};
    grey = glow = 0;
}

void Canvas::End()
{
    assert(state->clips.size() == 1 && state->masks == 0 && state->shape < 0 && state->layers == 0);
    state->Submit();
    state->lastDrawCalls = state->drawCalls;
}

int Canvas::DrawCalls() const { return state->lastDrawCalls; }
Vec2 Canvas::Size() const { return {float(state->width), float(state->height)}; }

// Finds the draw call that a shape can join, or begins a new one. Returns the number of its texture in that call.
std::uint8_t Canvas::State::Enter(const Box &box, const Texture *texture)
{
    // Only the last call is considered, because joining an earlier one would draw the shape
    // beneath what came after it.
    const Box &clip = clips.back();
    const bool inside = clips.size() == 1 || clip.Contains(box);
    Call *call = calls.empty() ? nullptr : &calls.back();
    if(call && (call->stencil != stencil || call->shape != shape))
        call = nullptr;
    // The shape needs no clip, but the clip of this call would cut a part of it off.
    if(call && inside && call->clipped && !call->clip.Contains(box))
        call = nullptr;
    // A shape that needs the clip can join a call that has the same one, or an unclipped call
    // whose content lies wholly inside it. A call with bounds 10 to 50 loses nothing when it takes
    // on a clip of 0 to 100.
    if(call && !inside && !(call->clipped ? call->clip == clip : clip.Contains(call->bounds)))
        call = nullptr;

    // A software driver fills a large plain area faster with a shader that reads no texture.
    const auto isLarge = [](const Box &b) { return (b.right - b.left) * (b.bottom - b.top) > 20'000; };
    // The condition holds if just one of the two has a texture, and the size tested is that of the
    // plain one. An area of 200 x 101 counts as large, one of 200 x 100 does not.
    if(call && texturesAtOnce == 1 && !texture != !call->needs.textures && isLarge(texture ? call->bounds : box))
        call = nullptr;

    std::uint8_t place = untextured;
    if(texture && call)
    {
        // A texture that is not in the call yet gets the next free number, which is the present
        // count. If the call is full, a new one has to begin.
        const auto end = call->textures.begin() + call->needs.textures;
        const auto known = std::find(call->textures.begin(), end, texture);
        if(known == end && call->needs.textures == texturesAtOnce)
            call = nullptr;
        else
            place = std::uint8_t(known - call->textures.begin());
    }
    if(!call)
    {
        call = &calls.emplace_back();
        call->first = std::uint32_t(indexCount);
        call->stencil = stencil;
        call->shape = shape;
        call->needs.mask = stencil.what != Stencil::Do::Test;
        call->needs.shape = shape >= 0;
        place = texture ? 0 : untextured;
    }
    // The number equals the count just when the texture is new to the call, including the first
    // one of a fresh call.
    if(texture && place == call->needs.textures)
        call->textures[call->needs.textures++] = texture;
    if(!inside)
    {
        call->clipped = true;
        call->clip = clip;
    }
    // The whole box goes in, even where it is clipped, since later shapes are compared with these
    // bounds before they may join or change the clip.
    call->bounds.Include({box.left, box.top});
    call->bounds.Include({box.right, box.bottom});
    return place;
}

void Canvas::State::Reserve(std::size_t vertices, std::size_t more, Canvas &canvas)
{
    assert(vertices <= maxVertices && more <= maxIndices);
    // Must run before a place in the arrays is taken, because submitting sets both counts back to
    // 0. With 65000 corners collected, a shape of 1000 no longer fits and starts a new batch.
    if(cornerCount + vertices > maxVertices || indexCount + more > maxIndices)
        canvas.state->Submit();
}

static Box BoxOf(const Canvas::Transform &transform, Rect place)
{
    Box box = Box::Nothing();
    // All four corners are needed, because after a turn any of them can be the outermost.
    for(const Vec2 corner :
        {place.Corner(), Vec2{place.Right(), place.y}, Vec2{place.x, place.Bottom()}, Vec2{place.Right(), place.Bottom()}})
        box.Include(transform(corner));
    return box;
}

void Canvas::NoteOpaque(Rect place)
{
    // Grey and glow lower the alpha that is written, and the bounding box of a turned rectangle is
    // larger than the rectangle. This has to come before the rectangle is collected, or it would
    // be dropped as well.
    if(color.a >= 1 && grey == 0 && glow == 0 && transform.Upright())
        state->DropIfCovered(BoxOf(transform, place));
}

// Drops everything collected so far if this opaque rectangle covers the whole target.
void Canvas::State::DropIfCovered(const Box &opaque)
{
    const Box inner{0.25f, 0.25f, float(width) - 0.25f, float(height) - 0.25f}; // allows for rounding
    // A mask, a shape or a smaller clip would let the old content show beside the rectangle.
    if(masks || shape >= 0 || !opaque.Cut(clips.back()).Contains(inner))
        return;
    if(std::ranges::any_of(calls, [](const Call &call) { return call.needs.mask; })) // these calls must reset the stencil
        return;
    calls.clear();
    pieces.clear();
    cornerCount = indexCount = 0;
    // Inside a layer it is the layer that is covered, not the frame.
    if(KeptFrame *frame = KeptFrame::Current(); frame && layers == 0 && !dry)
        frame->Cover();
}

void Canvas::Quad(const Texture &texture, Rect place, Rect uv, Color tint, Shading shading, std::uint32_t extra)
{
    const Vertex vertices[4] = {{{place.x, place.y}, {uv.x, uv.y}, ~0u, extra},
                                {{place.Right(), place.y}, {uv.Right(), uv.y}, ~0u, extra},
                                {{place.Right(), place.Bottom()}, {uv.Right(), uv.Bottom()}, ~0u, extra},
                                {{place.x, place.Bottom()}, {uv.x, uv.Bottom()}, ~0u, extra}};
    static constexpr std::uint16_t indices[6] = {0, 1, 2, 0, 2, 3};
    const Color before = color;
    // The tint goes through the member because both NoteOpaque and Triangles read it there. The
    // corners can then stay white, which takes the short way in Triangles.
    color = color * tint;
    if(texture.Opaque())
        NoteOpaque(place);
    Triangles(&texture, vertices, indices, shading);
    color = before;
}

void Canvas::Triangles(const Texture *texture, std::span<const Vertex> vertices, std::span<const std::uint16_t> indices, Shading shading)
{
    // In a mask the shape counts and not the colour, so a fully faded object still has to be
    // written.
    if(indices.empty() || (color.a <= 0 && !state->writesMask))
        return;
    state->Reserve(vertices.size(), indices.size(), *this);

    const float alpha = color.a * (1 - 0.3f * grey);
    // The colours are multiplied by alpha before glow reduces the last value. At glow 1 that value
    // is 0, the blend mode keeps all of the background, and the colour is added to it.
    const float tint[4] = {color.r * alpha, color.g * alpha, color.b * alpha, alpha * (1 - glow)};
    const std::uint32_t whole = PackPremultiplied(tint[0], tint[1], tint[2], tint[3]);
    // Shift 16, for example, picks the third byte and tint[2]. Both factors are premultiplied, so
    // their product is too. White needs no arithmetic.
    const auto tinted = [&](std::uint32_t c) {
        const auto channel = [&](int shift) { return float(c >> shift & 255) * (1 / 255.f) * tint[shift / 8]; };
        return c == ~0u ? whole : PackPremultiplied(channel(0), channel(8), channel(16), channel(24));
    };

    Box box = Box::Nothing();
    Corner *const corners = &state->corners[state->cornerCount];
    std::uint32_t last = ~0u, lastTinted = whole; // neighbouring vertices mostly have the same colour
    for(std::size_t i = 0; i < vertices.size(); ++i)
    {
        const Vertex &vertex = vertices[i];
        Corner &corner = corners[i];
        corner.position = transform(vertex.position);
        corner.uv = vertex.uv;
        if(vertex.color != last)
            lastTinted = tinted(last = vertex.color);
        corner.color = lastTinted;
        corner.extra = vertex.extra;
        box.Include(corner.position);
    }
    // The corners were written behind the counted ones, and the counts have not moved yet, so
    // leaving here adds nothing.
    if(!state->clips.back().Touches(box))
        return;

    if(texture && !dry)
        texture->Complete();
    // Tint and fading are taken out again: a corner becomes full if its own alpha byte is above 0,
    // otherwise empty.
    if(state->writesMask) // the alpha of a mask does not matter
        for(std::size_t i = 0; i < vertices.size(); ++i)
            corners[i].color = vertices[i].color >> 24 ? ~0u : 0;

    const bool distance = shading == Shading::Distance;
    // Enter may open a new call and decides the texture number, so the mode can be filled in only
    // now. Texture 2 with distances and grey 1 gives 0xFF0102.
    const std::uint32_t mode = state->Enter(box, texture) | std::uint32_t(distance) << 8 | std::uint32_t(grey * 255) << 16;
    for(std::size_t i = 0; i < vertices.size(); ++i)
        corners[i].mode = mode;
    // Uses the counts from before this shape, so it must come before they are raised.
    state->pieces.push_back({state->calls.size() - 1, std::uint32_t(state->cornerCount), std::uint32_t(vertices.size()),
                             std::uint32_t(state->indexCount), std::uint32_t(indices.size()), box.Cut(state->clips.back())});
    std::uint16_t *const out = &state->indices[state->indexCount];
    // The caller counts from its own first vertex. With 100 corners already collected, index 2
    // becomes 102.
    for(std::size_t i = 0; i < indices.size(); ++i)
        out[i] = std::uint16_t(indices[i] + state->cornerCount);
    state->cornerCount += vertices.size();
    state->indexCount += indices.size();
    Call &call = state->calls.back();
    call.count += std::uint32_t(indices.size());
    call.needs.distance = call.needs.distance || distance;
    call.needs.grey = call.needs.grey || grey > 0;
}

// ---- clips and masks ----

void Canvas::PushClip(Rect place)
{
    const Box box = BoxOf(transform, place);
    // The scissor works in whole pixels: a clip from 10.4 to 20.6 becomes 10 to 21. Cutting it
    // with the current clip means that an inner clip can only narrow the outer one.
    const Box whole = {std::round(box.left), std::round(box.top), std::round(box.right), std::round(box.bottom)};
    state->clips.push_back(whole.Cut(state->clips.back()));
}

void Canvas::PopClip() { state->clips.pop_back(); }
bool Canvas::Sees(Rect place) const { return state->clips.back().Touches(BoxOf(transform, place)); }

// Changes the stencil under the outermost clip, whatever transform and inner clip are set, and
// puts everything back afterwards. It writes as a mask so that a faded colour cannot make
// Triangles skip it.
void Canvas::State::WholeScreen(Stencil how, Canvas &canvas)
{
    const Transform before = canvas.transform;
    const Stencil between = stencil;
    canvas.transform = {};
    stencil = how;
    clips.push_back(clips.front());
    const float w = float(width), h = float(height);
    const Vertex vertices[4] = {{{0, 0}, {}}, {{w, 0}, {}}, {{w, h}, {}}, {{0, h}, {}}};
    static constexpr std::uint16_t indices[6] = {0, 1, 2, 0, 2, 3};
    const bool writing = std::exchange(writesMask, true);
    canvas.Triangles(nullptr, vertices, indices, Shading::Plain);
    writesMask = writing;
    clips.pop_back();
    stencil = between;
    canvas.transform = before;
}

// The first mask has level 0: its shape raises 0 to 1, and UseMask then shows what has 1.
// Reversed, everything is raised to 1 first and the shape is lowered back to 0, which leaves a
// hole. Where triangles of the mask overlap, the value changes just once, because after that the
// test for equality fails. A mask inside another works the same way, one level higher.
void Canvas::BeginMask(bool reversed)
{
    const std::uint8_t level = state->masks++;
    if(reversed)
        state->WholeScreen({Stencil::Do::Raise, level}, *this);
    state->stencil = reversed ? Stencil{Stencil::Do::Lower, state->masks} : Stencil{Stencil::Do::Raise, level};
    state->writesMask = true;
}

void Canvas::UseMask()
{
    state->stencil = {Stencil::Do::Test, state->masks};
    state->writesMask = false;
}

void Canvas::EndMask()
{
    // Pixels that passed the innermost mask go back down one level and so rejoin those that it
    // hid; the test then follows with the reduced count.
    state->WholeScreen({Stencil::Do::Lower, state->masks}, *this);
    state->stencil = {Stencil::Do::Test, --state->masks};
}

bool Canvas::PushShape(Rect place, float corner, bool ellipse, bool reversed)
{
    // After false the caller must not call PopShape, which would end the shape that is already
    // open.
    if(state->shape >= 0)
        return false;
    const Vec2 middle = place.Center();
    // Moves the origin to the middle of the rectangle, so that the inverse leads from pixels to
    // units counted from there.
    const Transform centered = transform * Transform{1, 0, 0, 1, middle.x, middle.y};
    state->shape = int(state->shapes.size());
    // The corner is at most half the shorter side: 30 on a rectangle of 100 x 40 becomes 20.
    // Entries stay after PopShape, because collected calls refer to them by number.
    state->shapes.push_back({centered.Inverse(), place.Size() / 2, std::min({corner, place.width / 2, place.height / 2}), transform.Scale(),
                             ellipse, reversed});
    return true;
}

void Canvas::PopShape() { state->shape = -1; }

// ---- layers ----

void Canvas::BeginLayer(float blur)
{
    State &s = *state;
    // The count rises even when nothing else happens, so that EndLayer stays in step.
    if(s.layers++ || dry)
        return;
    s.Submit();
    s.blurRadius = blur;
    // Blur carries colour in from outside the current clip, so a blurred layer collects under the
    // outermost one.
    const Box seen = blur > 0 ? s.clips.front() : s.clips.back();
    s.outside = std::exchange(static_cast<Limits &>(s), {{seen}});
    // Inside the layer colours are neutral; the saved values are applied once, to the finished
    // picture. Otherwise everything would fade twice.
    s.colorOutside = std::exchange(color, {});
    s.greyOutside = std::exchange(grey, 0.f);
    s.glowOutside = std::exchange(glow, 0.f);
    s.painted = Box::Nothing();
    // A new object for each layer, because recorded steps hold on to theirs until they are
    // replayed. EndLayer fills it in.
    s.layerArea = std::make_shared<PixelArea>();
    s.DoForLayer([&s] {
        const bool fresh = !s.layer || s.layer->Result().width != s.width || s.layer->Result().height != s.height;
        if(fresh)
            s.layer = std::make_unique<RenderTarget>(s.width, s.height, true);
        s.layer->Begin();
        // A new target has undefined content. Later layers find it empty because each one clears
        // up after itself.
        if(fresh)
            s.Clear({0, 0, float(s.width), float(s.height)});
        s.stencilClear = false;
    });
}

void Canvas::EndLayer()
{
    State &s = *state;
    if(--s.layers || dry)
        return;
    // Has to come before the area is worked out, since Submit adds the bounds of the last calls to
    // painted.
    s.Submit();
    const Box whole{0, 0, float(s.width), float(s.height)};
    const float blurRadius = s.blurRadius;
    // Blur spreads beyond what was painted, so it takes the whole target. Otherwise the painted
    // part is widened to full pixels: 10.3 to 20.2 becomes 10 to 21.
    const Box seen =
        blurRadius > 0
            ? whole
            : whole.Cut({std::floor(s.painted.left), std::floor(s.painted.top), std::ceil(s.painted.right), std::ceil(s.painted.bottom)});
    static_cast<Limits &>(s) = s.outside;
    color = s.colorOutside;
    grey = s.greyOutside;
    glow = s.glowOutside;
    *s.layerArea = s.ToPixels(seen);
    if(KeptFrame *frame = KeptFrame::Current())
    {
        // The pieces of the layer were noted in neutral colours, so a change of its fade or mask
        // shows up only here.
        frame->Note(HashOf(std::array{color.r, color.g, color.b, color.a, grey, glow}, s.LookOf(s.stencil, s.shape)), *s.layerArea);
        if(blurRadius > 0 && frame->DrawsAreas())
            frame->NoteChange(*s.layerArea); // of a blurred layer, no part can be drawn alone
    }
    // Everything is captured by value, because the step may run later, when the members hold other
    // values.
    s.DoForLayer([this, seen, whole, blurRadius, limits = s.outside, tint = color, washed = grey, light = glow] {
        State &s = *state;
        s.layer->End();
        static_cast<Limits &>(s) = limits;
        if(seen.left >= seen.right || seen.top >= seen.bottom)
            return;
        const Texture *picture = &s.layer->Result();
        if(blurRadius > 0)
        {
            if(!s.blur)
                s.blur = std::make_unique<Blur>();
            picture = &s.blur->Apply(*picture, blurRadius);
        }
        color = tint;
        grey = washed;
        glow = light;
        const Rect place{seen.left, seen.top, seen.right - seen.left, seen.bottom - seen.top};
        const Vec2 size{whole.right, whole.bottom};
        const Transform before = std::exchange(transform, {});
        // At height 100, a top edge at 10 reads from 0.9 and a bottom edge at 40 from 0.6.
        Quad(*picture, place, {place.x / size.x, 1 - place.y / size.y, place.width / size.x, -place.height / size.y}); // rows from below
        transform = before;
        // The picture must be drawn before the layer it comes from is cleared.
        s.Submit();
        s.layer->Begin();
        s.Clear(seen.Cut(s.limit)); // for the next layer
        s.layer->End();
    });
}

// Begins or ends the layer now, or when a kept frame draws an area of it.
void Canvas::State::DoForLayer(std::function<void()> step)
{
    KeptFrame *const frame = KeptFrame::Current();
    if(!frame)
        return step();
    // The area is shared and not copied, because it is still empty when the first step is added.
    // The step also holds a bare pointer to this state, which must live as long as the frame can
    // replay it.
    frame->Add([this, step = std::move(step), whole = layerArea](const PixelArea &area) {
        if(!whole->Touches(area))
            return;
        limit = FromPixels(area);
        step();
        limit = everywhere;
    });
}

void Canvas::State::Clear(const Box &box)
{
    // The scissor keeps glClear to the box, so that a replay of one area leaves the rest alone.
    glEnable(GL_SCISSOR_TEST);
    glScissor(int(box.left), int(float(height) - box.bottom), int(box.right - box.left), int(box.bottom - box.top));
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT);
    glDisable(GL_SCISSOR_TEST);
}

// ---- drawing ----

const Shader &Canvas::State::ShaderFor(const CanvasNeeds &needs)
{
    // The first use of a combination adds an empty entry, which is then filled and kept for later
    // frames.
    auto &shader = shaders[needs];
    if(!shader)
        shader = MakeShader(needs);
    return *shader;
}

void Canvas::State::ApplyStencil(const Stencil &how)
{
    const bool writes = how.what != Stencil::Do::Test;
    if(!writes && how.level == 0)
        glDisable(GL_STENCIL_TEST);
    else
    {
        if(!std::exchange(stencilClear, true))
        {
            // Both the scissor and the stencil mask would restrict glClear. Draw sets its scissor
            // after this call, so switching it off here does no harm.
            glDisable(GL_SCISSOR_TEST);
            glStencilMask(255);
            glClearStencil(0);
            glClear(GL_STENCIL_BUFFER_BIT);
        }
        glEnable(GL_STENCIL_TEST);
        // Only pixels at the given level pass, and only those are raised or lowered. While a mask
        // is written the colour stays off; Draw turns it on again at its end.
        glStencilFunc(GL_EQUAL, how.level, 255);
        glStencilOp(GL_KEEP, GL_KEEP, !writes ? GL_KEEP : how.what == Stencil::Do::Raise ? GL_INCR : GL_DECR);
    }
    glColorMask(!writes, !writes, !writes, !writes);
}

void Canvas::Flush()
{
    state->Submit();
    if(state->layers) // it is unknown where other code will draw
        state->painted = {0, 0, float(state->width), float(state->height)};
}

void Canvas::State::Submit()
{
    drawCalls += int(calls.size());
    for(const Call &call : calls)
    {
        painted.Include({call.bounds.left, call.bounds.top});
        painted.Include({call.bounds.right, call.bounds.bottom});
    }
    // A recording copies the arrays, so they can be emptied below in either case.
    if(KeptFrame *frame = KeptFrame::Current(); frame && !dry && indexCount)
        Record(*frame);
    else if(!dry)
        Draw();
    calls.clear();
    pieces.clear();
    cornerCount = indexCount = 0;
}

std::uint64_t Canvas::State::LookOf(const Stencil &how, int shapeNumber) const
{
    // The shape number itself is left out, as it depends on what else was drawn in the frame. The
    // call with -1 supplies the stencil part.
    if(shapeNumber < 0)
        return HashOf(std::array{std::uint8_t(how.what), how.level});
    const auto &[toShape, half, corner, pixelsPerUnit, ellipse, reversed] = shapes[std::size_t(shapeNumber)];
    return HashOf(std::array{half.x, half.y, corner, pixelsPerUnit, float(ellipse), float(reversed)}, HashOf(toShape, LookOf(how, -1)));
}

std::uint64_t Canvas::State::LookOf(const Piece &piece) const
{
    const Call &call = calls[piece.call];
    const std::span own(&corners[piece.firstCorner], piece.corners);
    // All corners of a piece have the same mode, so the first one tells the texture.
    const std::uint32_t texture = own[0].mode & 255;
    return HashOf(std::as_bytes(own),
                  HashOf(texture == untextured ? 0 : call.textures[texture]->Content(), LookOf(call.stencil, call.shape)));
}

void Canvas::State::Record(KeptFrame &frame)
{
    for(const Piece &piece : pieces)
        frame.Note(LookOf(piece), ToPixels(piece.box));
    // Copies everything, since the arrays are filled anew while the frame still holds the
    // recording. All shapes go along because calls refer to them by number.
    const auto recording = std::make_shared<const Recording>(
        Recording{{&corners[0], &corners[cornerCount]}, {&indices[0], &indices[indexCount]}, calls, pieces, shapes});
    frame.Add([this, recording](const PixelArea &area) { Replay(*recording, area); });
}

// Collects the pieces in the area again and draws them.
void Canvas::State::Replay(const Recording &recording, const PixelArea &area)
{
    // Uses the arrays of the collecting side, which must be empty now. They are large enough,
    // because each piece comes from a single batch and is copied at most once.
    limit = FromPixels(area);
    shapes = recording.shapes;
    // This is no valid number, so the first visible piece opens a call.
    std::size_t call = recording.calls.size();
    for(const Piece &piece : recording.pieces)
    {
        if(!piece.box.Touches(limit))
            continue;
        if(std::exchange(call, piece.call) != piece.call)
        {
            calls.push_back(recording.calls[call]);
            calls.back().first = std::uint32_t(indexCount);
            calls.back().count = 0;
        }
        std::copy_n(&recording.corners[piece.firstCorner], piece.corners, &corners[cornerCount]);
        // Moves an index from the recorded corners to the copied ones: with firstCorner 40 and 8
        // corners here, 42 becomes 10.
        for(std::uint32_t i = 0; i < piece.indices; ++i)
            indices[indexCount++] = std::uint16_t(recording.indices[piece.firstIndex + i] - piece.firstCorner + cornerCount);
        cornerCount += piece.corners;
        calls.back().count += piece.indices;
    }
    Draw();
    calls.clear();
    cornerCount = indexCount = 0;
    limit = everywhere;
}

void Canvas::State::Draw()
{
    if(calls.empty())
        return;
    glBindVertexArray(array);
    glBindBuffer(GL_ARRAY_BUFFER, cornerBuffer);
    // Only the array buffer is bound by hand; the index buffer came with the vertex array.
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(cornerCount * sizeof(Corner)), corners.get(), GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indexCount * sizeof(std::uint16_t)), indices.get(), GL_STREAM_DRAW);

    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    for(const Call &call : calls)
    {
        const Shader &shader = ShaderFor(call.needs);
        shader.Use();
        shader.Set("size", float(width), float(height));
        ApplyStencil(call.stencil);
        for(int i = 0; i < call.needs.textures; ++i)
            call.textures[i]->Bind(i);
        if(call.shape >= 0)
        {
            const SoftShape &shape = shapes[std::size_t(call.shape)];
            const Transform &t = shape.toShape;
            shader.Set("turn", t.a, t.b, t.c, t.d);
            shader.Set("shift", t.x, t.y);
            shader.Set("shape", shape.half.x, shape.half.y, shape.corner, shape.ellipse);
            shader.Set("edgeWidth", shape.pixelsPerUnit, shape.reversed ? -1.f : 1.f);
        }
        const Box whole{0, 0, float(width), float(height)}, clip = (call.clipped ? call.clip : whole).Cut(limit).Cut(whole);
        (clip == whole ? glDisable : glEnable)(GL_SCISSOR_TEST);
        // OpenGL counts from the lower edge: at height 100, a clip from 10 to 40 starts at 60 and
        // is 30 high. An empty cut can have a negative size, which glScissor rejects, hence the 0.
        glScissor(int(clip.left), int(float(height) - clip.bottom), std::max(0, int(clip.right - clip.left)),
                  std::max(0, int(clip.bottom - clip.top)));
        glDrawElements(GL_TRIANGLES, GLsizei(call.count), GL_UNSIGNED_SHORT,
                       reinterpret_cast<const void *>(call.first * sizeof(std::uint16_t)));
    }
    // The last call may have written a mask, and with colour switched off later clears and drawing
    // would have no effect.
    glColorMask(true, true, true, true);
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_STENCIL_TEST);
    glBindVertexArray(0);
}
