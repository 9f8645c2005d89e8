/*
 * Draws the pictures, loaded contents, shapes and frame animations of the UI. PictureLook::Draw is
 * the common path for pictures of packages: it chooses between one plain quad, a grid of bands and
 * a repeated pattern, and Image, Loader and MovieClip all draw through it. Loader turns a name
 * into a picture, a component or a texture from outside, and counts its requests so that a late
 * answer cannot replace newer content. Graph and MovieClip are moved by a ticker, which stops when
 * they are disposed of.
 */
#include "engine/gui/Picture.h"
#include "engine/base/Log.h"
#include "engine/graphics/Texture.h"
#include "engine/gui/Shape.h"
#include <algorithm>
#include <array>
#include <cmath>
#include <span>
#include <utility>

namespace gui
{
// Shared by all loaders. While it is empty, SetUrl can only warn about a name that no package has.
static std::function<void(const std::string &, Loader::Answer)> external;

// ---- pictures ----

// A stretched picture is cut into three bands in each direction: two ends that keep their size, and the middle.
struct Band
{
    float from, to;   // units of the frame
    // Both are fractions of the page, so 0 to 1 covers all of it.
    float uvFrom, uv; // start and length on the atlas page
};

// With a natural length of 50, ends of 10 and a corner scale of 1, a frame of 200 gives bands at
// 0-10, 10-190 and 190-200, and the middle shows all 30 units between the ends. A frame of 40
// leaves only 20 for the middle, so it shows the picture from 15 to 35 and crops 5 on each side.
static std::array<Band, 3> Cut(float length, float natural, float before, float after, float corner, float place, float extent, float whole)
{
    // `texels` is the share of the page that one unit of the picture takes: 100 pixels for 50
    // units on a page of 1000 make 0.002.
    const float first = before * corner, last = length - after * corner, texels = extent / natural / whole;
    const float between = natural - before - after;
    // A middle that is too long is cropped. Compressing it would blur it.
    const float shown = before + after > 0 ? std::min(between, (last - first) / corner) : between;
    return {{{0, first, place / whole, before * texels},
             {first, last, place / whole + (before + (between - shown) / 2) * texels, shown * texels},
             {last, length, (place + extent) / whole - after * texels, after * texels}}};
}

// At most three rows and columns.
static void DrawBands(Canvas &canvas, const Texture &page, std::span<const Band> columns, std::span<const Band> rows)
{
    // Nine fields with 4 corners and 6 indices each. More than three bands in a direction would
    // write past both arrays.
    Canvas::Vertex vertices[36];
    std::uint16_t indices[54];
    std::size_t corners = 0, count = 0;
    for(const Band &row : rows)
        for(const Band &column : columns)
        {
            // An end of size 0 gives an empty band, such as 0 to 0, which needs no triangles.
            if(column.from >= column.to || row.from >= row.to)
                continue;
            // The corners are numbered upper left, upper right, lower left, lower right, as the
            // loops below write them. The two triangles share the diagonal from 0 to 3.
            for(const int step : {0, 1, 3, 0, 3, 2})
                indices[count++] = std::uint16_t(corners + std::size_t(step));
            for(const bool lower : {false, true})
                for(const bool right : {false, true})
                    vertices[corners++] = {{right ? column.to : column.from, lower ? row.to : row.from},
                                           {column.uvFrom + (right ? column.uv : 0), row.uvFrom + (lower ? row.uv : 0)}};
        }
    canvas.Triangles(&page, {vertices, corners}, {indices, count}, Canvas::Shading::Picture);
}

// Fills the width with whole patterns, and ends as the picture does.
static void DrawRepeated(Canvas &canvas, const Texture &page, const PictureData &p, float width, std::span<const Band> rows)
{
    // A picture 100 wide with a pattern of 30 has three whole patterns, so `copy` is 90 and `end`
    // is 10. For a width of 230, `total` is 7 * 30 + 10 = 220, and k = 230 / 220 stretches
    // everything slightly to fill the frame exactly.
    const float copy = std::floor(p.size.x / p.repeat) * p.repeat, end = p.size.x - copy;
    const float total = std::round((width - end) / p.repeat) * p.repeat + end, k = width / total;
    const float texels = p.place.width / p.size.x / float(page.width);
    for(float from = 0; from < total; from += copy)
    {
        // In that example the copies start at 0, 90 and 180, and the last shows 40: one more
        // pattern and the closing 10.
        const float shown = std::min(copy, total - from);
        const Band column{from * k, (from + shown) * k, p.place.x / float(page.width), shown * texels};
        DrawBands(canvas, page, {&column, 1}, rows);
    }
}

void PictureLook::Draw(Canvas &canvas, const Sprite &sprite, Vec2 size) const
{
    if(!sprite || !canvas.Sees({0, 0, size.x, size.y}))
        return;
    const PictureData &p = *sprite.operator->();
    const Texture &page = sprite.Page();
    // The transform is shared with whatever is drawn next, so it is put back at the end.
    const Canvas::Transform before = canvas.transform;
    // Mirrors within the frame: x becomes size.x - x, so the picture stays in its place.
    if(flip)
        canvas.transform = before * Canvas::Transform{-1, 0, 0, 1, size.x, 0};

    // A frame no wider than the picture has no room for another pattern and is drawn like any
    // other.
    const bool repeats = p.repeat > 0 && size.x > p.size.x;
    if(!repeats && p.left + p.top + p.right + p.bottom <= 0)
    {
        // The page holds just a part of the picture, so the quad covers the same part of the
        // frame. With a width of 100, an offset of 10 and a part of 60, a frame of 200 gets a quad
        // from 20 with a width of 120.
        const Vec2 k = size / p.size, whole{float(page.width), float(page.height)};
        const Vec2 corner = p.offset * k, extent = p.part * k, from = p.place.Corner() / whole, part = p.place.Size() / whole;
        canvas.Quad(page, {corner.x, corner.y, extent.x, extent.y}, {from.x, from.y, part.x, part.y});
    }
    else
    {
        // One scale serves both directions, so corners are not distorted. It shrinks further if
        // two ends would overlap: ends of 20 and 20 in a frame of 30 get 0.75 and meet in the
        // middle.
        float k = corner > 0 ? corner : std::min(1.f, size.y / p.size.y);
        if(p.left + p.right > 0)
            k = std::min(k, size.x / (p.left + p.right));
        if(p.top + p.bottom > 0)
            k = std::min(k, size.y / (p.top + p.bottom));
        const auto rows = Cut(size.y, p.size.y, p.top, p.bottom, k, p.place.y, p.place.height, float(page.height));
        if(repeats)
            DrawRepeated(canvas, page, p, size.x, rows);
        else
            DrawBands(canvas, page, Cut(size.x, p.size.x, p.left, p.right, k, p.place.x, p.place.width, float(page.width)), rows);
    }
    canvas.transform = before;
}

Image::Image(const ElementData &data) : Object(&data), look{data.corner, data.flip} { SetPicture(data.source); }

Image::Image(std::string_view url)
{
    // If no package has the picture, the size is left as it was.
    SetPicture(url);
    if(sprite)
        SetSize(sprite->size);
}

void Image::SetPicture(std::string_view value)
{
    // The same name is not looked up again.
    if(value == url)
        return;
    url = value;
    sprite = url.empty() ? Sprite() : Packages::FindPicture(url);
    if(!sprite && !url.empty())
        Log::Warning("no loaded package has the picture \"{0}\"", url);
    // A stretched picture is a panel and takes touches. Others are decoration and let them through.
    passive = !sprite || sprite->left + sprite->top + sprite->right + sprite->bottom <= 0;
}

bool Image::Apply(const Value &value)
{
    if(value.property != Property::Picture)
        return Object::Apply(value);
    SetPicture(value.text);
    return true;
}

bool Image::Get(Value &value) const
{
    if(value.property != Property::Picture)
        return Object::Get(value);
    value.text = url;
    return true;
}

void Image::Draw(Canvas &canvas) { look.Draw(canvas, sprite, Size()); }

// ---- loaders ----

Loader::Loader() = default;

// `fill` has to be set before SetUrl, which places a component by it at once.
Loader::Loader(const ElementData &data) : look{data.corner, data.flip}, fill(data.fill)
{
    Settle(data);
    SetUrl(data.source);
}

void Loader::SetExternal(std::function<void(const std::string &, Answer)> source) { external = std::move(source); }

void Loader::Clear()
{
    // Makes the answers to all requests still on their way outdated.
    ++request;
    url.clear();
    sprite = {};
    texture.reset();
    if(content)
        content->RemoveFromParent();
    content = {};
}

void Loader::SetUrl(std::string_view value)
{
    // After SetTexture the name is empty while a texture is shown. Without the second condition,
    // SetUrl("") would then leave the texture in place.
    if(value == url && !texture)
        return;
    const std::string fresh(value); // `value` may refer to `url`
    Clear();
    url = fresh;
    if(url.empty())
        return;
    // Names are tried in this order: picture, component, source from outside. A picture therefore
    // hides a component of the same name.
    sprite = Packages::FindPicture(url);
    if(!sprite && Packages::FindComponent(url))
        content = static_cast<Component &>(AddChild(Packages::Create(url), 0));
    else if(!sprite && external)
        external(url, [self = Weak<Loader>(this), now = request](std::shared_ptr<const Texture> found) {
            // The answer may come after the loader is gone, or after Clear: if request 4 is
            // answered when `request` is already 5, the texture is dropped.
            if(!self || self->request != now)
                return;
            self->texture = std::move(found);
            self->Arrange();
        });
    else if(!sprite)
        Log::Warning("nothing is called \"{0}\"", url);
    Arrange();
}

void Loader::SetTexture(std::shared_ptr<const Texture> value)
{
    // Also forgets the name and any pending request, so that its answer cannot replace this
    // texture. A null texture just empties the loader.
    Clear();
    texture = std::move(value);
    Arrange();
}

void Loader::SetFill(Fill value)
{
    fill = value;
    Arrange();
}

Component *Loader::Content() const { return content.Get(); }
// Also true while a picture from outside is still awaited, or was not found.
bool Loader::Empty() const { return !sprite && !texture && !content; }

// At most one of the three is set, because Clear runs before each change. A pixel of a texture
// counts as one unit.
Vec2 Loader::NaturalSize() const
{
    if(sprite)
        return sprite->size;
    if(texture)
        return {float(texture->width), float(texture->height)};
    return content ? content->Size() : Vec2();
}

// The frame may be larger than the loader. A picture of 100 x 50 in 200 x 200 gives k = (2, 4):
// Fit makes it 200 x 100 at (0, 50), Cover makes it 400 x 200 at (-100, 0).
static Rect Frame(Fill fill, Vec2 natural, Vec2 size)
{
    const Vec2 k = size / natural;
    float scale = 1;
    switch(fill)
    {
    case Fill::Stretch:
        return {0, 0, size.x, size.y};
    case Fill::Fit:
        scale = std::min(k.x, k.y);
        break;
    case Fill::Cover:
        scale = std::max(k.x, k.y);
        break;
    case Fill::FitWidth:
        scale = k.x;
        break;
    case Fill::FitHeight:
    case Fill::Panorama:
        scale = k.y;
        break;
    case Fill::None:
        break;
    }
    const Vec2 extent = natural * scale, corner = (size - extent) / 2;
    return {corner.x, corner.y, extent.x, extent.y};
}

void Loader::Arrange()
{
    const Vec2 natural = NaturalSize();
    if(natural.x <= 0 || natural.y <= 0)
        return;
    // Pictures and textures need no placing, since Draw computes their frame each time.
    if(!content)
        return;
    const Rect frame = Frame(fill, natural, Size());
    content->SetPivot({0, 0});
    content->SetPosition(frame.Corner());
    // Stretch gives the component a new size, so that it can arrange its own children. The other
    // ways keep its size and scale it evenly.
    if(fill == Fill::Stretch)
        content->SetSize(Size());
    else
        content->SetScale(frame.width / natural.x);
}

void Loader::Resized(Vec2 before)
{
    Component::Resized(before);
    Arrange();
}

// The whole frame can be touched, also where its content leaves it free.
bool Loader::Hit(Vec2 local) const { return Rect{0, 0, Width(), Height()}.Contains(local); }

bool Loader::Apply(const Value &value)
{
    if(value.property != Property::Picture)
        return Component::Apply(value);
    SetUrl(value.text);
    return true;
}

bool Loader::Get(Value &value) const
{
    if(value.property != Property::Picture)
        return Component::Get(value);
    value.text = url;
    return true;
}

// What a panorama shows at both sides of its picture.
static void DrawEdges(Canvas &canvas, const Texture &texture, const Rect &picture, float width)
{
    constexpr float edge = 0.15f; // share of the picture that repeats: scenery, but not the house in its middle
    const float strip = edge * picture.width;
    // Strips go outward from the picture, every other one mirrored, so that neighbours meet at the
    // same column of the picture. The loop does nothing if the picture reaches the sides.
    for(int i = 0; float(i) * strip < picture.x; ++i)
    {
        const float shown = std::min(edge, edge * (picture.x / strip - float(i)));
        // With picture.x = 40 and a strip of 30, the first strip covers 10 to 40 and runs from
        // 0.15 to 0 of the picture. The second has 10 left, covers 0 to 10 and runs from 0.10 to
        // 0.15, where the first begins.
        const float inner = i % 2 ? edge : 0, outer = i % 2 ? edge - shown : shown; // distances from the edge in the picture
        const float breadth = shown * picture.width, left = picture.x - float(i) * strip - breadth;
        canvas.Quad(texture, {left, 0, breadth, picture.height}, {outer, 0, inner - outer, 1});
        canvas.Quad(texture, {width - left - breadth, 0, breadth, picture.height}, {1 - inner, 0, inner - outer, 1});
    }
}

void Loader::Draw(Canvas &canvas)
{
    if(sprite || texture)
    {
        const Rect frame = Frame(fill, NaturalSize(), Size());
        const Canvas::Transform before = canvas.transform;
        // The edges are given in the loader's own space, so they come before the shift to the
        // frame's corner.
        if(texture && fill == Fill::Panorama)
            DrawEdges(canvas, *texture, frame, Width());
        canvas.transform = before * Canvas::Transform{1, 0, 0, 1, frame.x, frame.y};
        // Cover draws only what lies inside the loader. For a frame of 400 x 200 at (-100, 0) in a
        // loader of 200 x 200, the quad starts at 100 in the frame and shows the texture from 0.25
        // with a width of 0.5.
        if(sprite)
            look.Draw(canvas, sprite, frame.Size());
        else if((fill == Fill::Cover || (fill == Fill::Panorama && frame.x < 0)) && !look.flip) // crops what does not fit
            canvas.Quad(*texture, {-frame.x, -frame.y, Width(), Height()},
                        {-frame.x / frame.width, -frame.y / frame.height, Width() / frame.width, Height() / frame.height});
        else
            canvas.Quad(*texture, {0, 0, frame.width, frame.height}, look.flip ? Rect{1, 0, -1, 1} : Rect{0, 0, 1, 1});
        // Children are placed in the loader's space and would be shifted by the frame's corner
        // otherwise.
        canvas.transform = before;
    }
    Component::Draw(canvas);
}

// ---- graphs ----

Graph::Graph(const ElementData *data) : Object(data), ticker([this](float seconds) { Tick(seconds); })
{
    if(data && !data->graphs.empty())
        shape = data->graphs[0];
    // Without a shape there is nothing to touch, so touches go through.
    passive = shape.shape == Shape::None;
}

void Graph::SetShape(const GraphData &value)
{
    shape = value;
    passive = shape.shape == Shape::None;
}

void Graph::SetGuest(std::unique_ptr<Guest> fresh)
{
    // Keeps the former guest alive until the end of the function, so that `guest` and the ticker
    // are already settled when it is destroyed.
    const std::unique_ptr<Guest> before = std::exchange(guest, std::move(fresh));
    if(guest && !Disposed())
        ticker.Start();
    else
        ticker.Stop();
}

void Graph::Tick(float seconds)
{
    // The ticker runs only while there is a guest. Step may remove it through SetGuest, so it is
    // checked again afterwards.
    guest->Step(seconds);
    if(guest && guest->Over())
        SetGuest(nullptr);
}

void Graph::Disposing() { ticker.Stop(); }

bool Graph::Apply(const Value &value)
{
    if(value.property != Property::Color && value.property != Property::Outline)
        return Object::Apply(value);
    (value.property == Property::Color ? shape.fill : shape.line) = {value.x, value.y, value.z, value.w};
    return true;
}

bool Graph::Get(Value &value) const
{
    if(value.property != Property::Color && value.property != Property::Outline)
        return Object::Get(value);
    const Color &color = value.property == Property::Color ? shape.fill : shape.line;
    value.x = color.r;
    value.y = color.g;
    value.z = color.b;
    value.w = color.a;
    return true;
}

void Graph::Draw(Canvas &canvas)
{
    DrawShape(canvas, shape, Size());
    // The guest is drawn over the shape.
    if(guest)
        guest->Draw(canvas, *this);
}

// ---- clips ----

MovieClip::MovieClip(const ElementData &data)
    : Object(&data), look{data.corner, data.flip}, ticker([this](float seconds) { Tick(seconds); })
{
    passive = true;
    if(data.clips.empty())
        return;
    rate = data.clips[0].rate;
    // A picture that is not found still takes its place, so that the numbers of the frames stay
    // right. Nothing is drawn for it.
    for(const std::string &picture : data.clips[0].frames)
        frames.push_back(Packages::FindPicture(picture));
    Play();
}

// A negative `to` means the last frame, a negative `turns` means without end. A `whenDone` left
// from an earlier call is replaced without being called.
void MovieClip::Play(int from, int to, int turns, std::function<void()> whenDone)
{
    const int end = FrameCount() - 1;
    first = std::clamp(from, 0, std::max(0, end));
    last = to < 0 ? end : std::clamp(to, first, std::max(first, end));
    times = turns;
    done = std::move(whenDone);
    time = 0;
    frame = first;
    if(!frames.empty() && !Disposed())
        ticker.Start();
}

void MovieClip::Stop()
{
    ticker.Stop();
    // A stopped clip has not finished, so `done` is dropped and not called.
    done = {};
}

void MovieClip::SetFrame(int value) { frame = std::clamp(value, 0, std::max(0, FrameCount() - 1)); }
void MovieClip::Disposing() { Stop(); }

void MovieClip::Tick(float seconds)
{
    time += seconds * rate;
    // At 12 frames per second, half a second makes `passed` 6. For frames 2 to 5 the length is 4,
    // so an endless clip shows 2 + 6 % 4 = 4, while one with a single turn ends on 5.
    const int length = last - first + 1, passed = int(time);
    if(times < 0 || passed < length * times)
    {
        frame = first + passed % length;
        return;
    }
    frame = last;
    ticker.Stop();
    // The ticker is stopped and `done` emptied before the call, so that the callback can start the
    // clip again with a new one.
    if(const auto call = std::exchange(done, {}))
        call();
}

bool MovieClip::Apply(const Value &value)
{
    if(value.property != Property::Frame)
        return Object::Apply(value);
    // A frame set from outside ends the animation, because the next tick would overwrite it.
    Stop();
    SetFrame(int(value.x));
    return true;
}

bool MovieClip::Get(Value &value) const
{
    if(value.property != Property::Frame)
        return Object::Get(value);
    value.x = float(frame);
    return true;
}

void MovieClip::Draw(Canvas &canvas)
{
    // `frame` is a valid index here: Play and SetFrame clamp it, and the list does not change
    // after the constructor.
    if(!frames.empty())
        look.Draw(canvas, frames[std::size_t(frame)], Size());
}
}
