/*
 * Draws a tree of nodes with OpenGL. Draw() collects meshes in view as items and effects as node
 * pointers, sorts the items, joins neighbours of the same kind into instanced batches, submits
 * these and then draws the effects on sheets that face the camera. The list of sorted items points
 * into the item list, which must not grow after Sort(). Batches and instances are rebuilt from the
 * sorted list for the screen area being drawn. If there is a kept frame, DrawChanges() first
 * separates what rests from what moves.
 */
#include "engine/scene/Painter.h"
#include "engine/graphics/Effect.h"
#include "engine/graphics/KeptFrame.h"
#include "engine/graphics/Quality.h"
#include "engine/graphics/Shader.h"
#include "engine/scene/Models.h"
#include <algorithm>
#include <cstring>
#include <epoxy/gl.h>
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>
#include <glm/gtc/type_ptr.hpp>
#include <tuple>
#include <utility>

namespace scene
{
// ---- shaders; z points away from the player ----

static constexpr char vertexShader[] = R"(
layout(location = 0) in vec3 part;       // of the mesh's reach
layout(location = 1) in vec3 normal;
layout(location = 2) in vec4 color;     // and gloss
layout(location = 3) in vec2 paint;
layout(location = 4) in float label;
layout(location = 5) in vec4 row0;      // of the world matrix
layout(location = 6) in vec4 row1;
layout(location = 7) in vec4 row2;
layout(location = 8) in vec4 tint;
layout(location = 9) in vec4 base;
layout(location = 10) in vec4 tiling;
layout(location = 11) in vec4 surface;  // shininess, fill, thickness, ground
layout(location = 12) in vec4 more;     // texture, mask, depth, reach
uniform mat4 view;
uniform vec3 eye;

out vec3 place, outward;
out vec2 uv, skin;                      // of a texture, and of the mesh's own label
out vec4 spot;                          // on the mesh: seen from the front, and from above
flat out vec4 own, light;               // each triangle has one colour and gloss
flat out vec4 numbers;                  // texture or label, mask, height of the node, ground

void main()
{
    // Also correct for stretched and mirrored nodes
    vec3 a = row0.xyz, b = row1.xyz, c = row2.xyz;
    mat3 turn = transpose(mat3(cross(b, c), cross(c, a), cross(a, b)));
    outward = normalize(turn * normal) * sign(dot(a, cross(b, c)));

    vec3 position = vec3(min(part.x, 2. * surface.y - 1.), part.yz) * more.w;
    vec4 point = vec4(position, 1);
    place = vec3(dot(row0, point), dot(row1, point), dot(row2, point)) + outward * surface.z;
    own = color * vec4(base.rgb, surface.x);
    light = tint;
    uv = paint * tiling.xy + tiling.zw;
    skin = paint;
    spot = vec4(position.xy * tiling.xy + tiling.zw, position.xz);
    numbers = vec4(more.x < 0. ? label : more.x, more.y, row1.w, surface.w);

    gl_Position = view * vec4(place, 1);
    if(more.z != 0.)
    {
        vec4 moved = view * vec4(place + normalize(place - eye) * more.z, 1);
        gl_Position.z = moved.z / moved.w * gl_Position.w;
    }
})";

// Shared by the fragment shaders: Prepare() puts the constant margin before it and one of the main
// functions after it. Colours are multiplied by their alpha, in the textures that Painted() reads
// as well as in the results, which is what the blend function in Submit() expects.
static constexpr char fragmentStart[] = R"(
uniform sampler2DArray textures;
uniform vec3 eye;
uniform vec4 room;      // of a cupboard: its left side, width, floor and depth
uniform float shelves;  // from one to the next; 0: there is no cupboard
in vec3 place, outward;
in vec2 uv, skin;
in vec4 spot;
flat in vec4 own, light, numbers;
out vec4 result;

vec4 Drawing(float layer, vec2 at)
{
    at = mix(vec2(margin), vec2(1. - margin), at);
    return texture(textures, vec3(at.x, 1. - at.y, layer));
}
vec4 Tile(float layer, vec2 at)
{
    vec2 flipped = vec2(at.x, -at.y);
    return texture(textures, vec3(flipped, layer));
}
vec3 Painted(vec2 at)                   // the mesh's colour below its label or texture
{
    if(numbers.x < 0.)
        return own.rgb;
    vec4 t = Tile(numbers.x, at);
    return own.rgb * (1. - t.a) + t.rgb;
}

vec3 Lit(vec3 c, float shine)
{
    vec3 n = normalize(outward), v = normalize(eye - place), sun = normalize(vec3(-.45, .75, -.65)), r = reflect(-v, n);
    float key = smoothstep(.12, .92, dot(n, sun) * .5 + .5);
    vec3 dark = c * mix(vec3(.46, .38, .44), vec3(1), c * .45);         // shadows keep their colour
    vec3 s = mix(dark, c * vec3(1.06, 1.03, .98), key);
    s += c * vec3(.30, .18, .08) * max(-n.y, 0.);                       // warm light from the shelf below

    float pane = smoothstep(-.74, -.62, r.x) * smoothstep(-.30, -.42, r.x) * smoothstep(-.30, -.10, r.y) * smoothstep(.80, .62, r.y) * step(r.z, 0.);
    float glare = max(dot(r, sun), 0.), glare4 = glare * glare * glare * glare, edge = 1. - max(dot(n, v), 0.);
    s += vec3(1, .98, .92) * (pane * .55 + .18 * glare4 * glare4 * glare4) * shine;   // a window at the left
    s += vec3(.55, .70, .85) * (edge * edge * edge) * (.2 + .2 * n.y);                // pale edge
    return s;
}

// The shade from the floor, the next shelf and the corners.
vec3 Shade()
{
    vec3 s = vec3(1);
    float height = 30., ground = numbers.w;
    bool inside = shelves > 0. && place.x > room.x - .07 && place.x < room.x + room.y + .07 && place.z > .07 && place.y > room.z - .04;
    if(inside)
        height = mod(place.y - room.z + .011, shelves);
    height = mix(height, place.y - numbers.z, ground);
    s *= mix(vec3(.66, .52, .50), vec3(1), smoothstep(-.19, 1.4, height));
    if(inside)
    {
        float deep = smoothstep(0., room.w, place.z), side = min(place.x - room.x, room.x + room.y - place.x);
        s *= mix(vec3(1), vec3(.56, .45, .47), smoothstep(4.8, 0., shelves - height) * (.35 + .65 * deep));
        s *= mix(vec3(1), mix(vec3(.72, .60, .60), vec3(1), smoothstep(-.4, 4.4, side)), deep);
    }
    if(shelves > 0.)                                                    // the sun stands at the upper left
        return s * mix(.93, 1.06, smoothstep(-33., 33., place.y - room.z - 22. - (place.x - room.x - room.y / 2.)));
    return s * .95;
}
)";

// Submit() uses the value of a look as an index into this list, so the order must match
// Material::Look. The last entry belongs to no look.
static constexpr const char *fragmentShaders[] = {
    // Surface
    R"(
void main()
{
    result = vec4(Lit(Painted(uv), own.a) * Shade() * light.rgb, 1) * light.a;
})",
    // Flat
    R"(
void main()
{
    result = Drawing(numbers.x, uv) * vec4(light.rgb, 1) * light.a;
})",
    // Shadow
    R"(
uniform float softness;
void main()
{
    result = vec4(.20, .08, .05, 1) * (light.a * smoothstep(.625 + softness, .625 - softness, length(spot.zw)));
})",
    // Gold: the good's own colours as bronze, gold and pale gold, so that its face and label stay readable. A dark horizon and two bright
    // stripes across each good tell metal from yellow paint.
    R"(
void main()
{
    float there = Drawing(numbers.y, spot.xy).r;
    float tone = dot(Painted(skin), vec3(.35, .5, .15));
    vec3 c = mix(vec3(.50, .22, .02), vec3(.98, .62, .06), smoothstep(.05, .45, tone));
    c = mix(c, vec3(1., .92, .52), smoothstep(.5, .95, tone));
    vec3 n = normalize(outward), r = reflect(normalize(place - eye), n);
    c *= mix(vec3(1), vec3(.70, .54, .42), smoothstep(.30, .0, abs(r.y + .3)));
    float across = spot.x + .6 * spot.y;
    float stripes = smoothstep(.09, .07, abs(across - .62)) + smoothstep(.03, .015, abs(across - .78));
    c = mix(c, vec3(1., .98, .80), max(.55 * stripes, smoothstep(.8, .7, there)));       // also its curled edge
    float foil = smoothstep(.45, .55, there), shadow = .5 * smoothstep(.1, .3, there) * (1. - foil);
    result = vec4(Lit(c, 1.) * Shade() * light.rgb * foil, foil + shadow) * light.a;
})",
    // Ice: a block whose height is z. Nearly clear, with white frost along its edges, snow on top, and cracks where pieces have broken off.
    R"(
void main()
{
    vec3 at = vec3(spot.xy, spot.w - .5), inside = .5 - abs(at);
    float low = min(inside.x, inside.y), high = max(inside.x, inside.y);
    float edge = max(low, min(high, inside.z));                                     // the middle one of three: one is 0 on each face
    float crystals = sin(at.x * 31. + at.z * 17.) * sin(at.z * 37. - at.x * 13.) * sin(at.y * 23. + at.z * 29.);
    float frost = smoothstep(.17, .0, edge + .05 * crystals);
    float snow = smoothstep(-.015, .015, at.z - .43 + .035 * sin(at.x * 19. + at.y * 15.) + .02 * sin(at.x * 41.));

    float there = Drawing(numbers.y, vec2(spot.z + .5, spot.w)).r;
    float whole = smoothstep(.45, .55, there), crack = smoothstep(.42, .1, abs(there - .5));
    float glint = smoothstep(.46, .5, fract((at.x + at.z) * 1.1 + .1)) * smoothstep(.62, .58, fract((at.x + at.z) * 1.1 + .1));

    float white = max(max(frost * .8, snow), max(crack * .7, glint * .3 * whole));
    vec3 c = mix(vec3(.30, .78, 1.), vec3(.95, .99, 1.), white * white);
    float a = mix(light.a * mix(.4, .75, whole), 1., white);
    result = vec4(mix(c, Lit(c, .5), .3) * light.rgb, 1) * a;
})",
    // A surface without label and texture, because a software driver reads the texture of every pixel, even if it is not used.
    R"(
void main()
{
    result = vec4(Lit(own.rgb, own.a) * Shade() * light.rgb, 1) * light.a;
})"};
// Must stay the index of the last shader above. Submit() picks it for a Surface batch whose mesh
// has no labels and whose instances have no texture.
static constexpr std::size_t plainSurface = 5;

// Called by the first Submit() rather than the constructor, because it needs a current GL context.
void Painter::Prepare()
{
    for(std::size_t i = 0; i < shaders.size(); ++i)
    {
        // Drawing() maps 0 to 1 onto margin to 1 - margin: with a margin of 0.01, it reads from
        // 0.01 to 0.99. The cast keeps a division of integers from giving 0.
        const std::string margin = "const float margin = " + std::to_string(float(textureMargin) / textureSize) + ";\n";
        shaders[i] = std::make_unique<Shader>(vertexShader, margin + fragmentStart + fragmentShaders[i]);
    }
    glGenBuffers(1, &instanceBuffer);
}

Painter::Painter() = default;
Painter::~Painter()
{
    if(instanceBuffer)
        glDeleteBuffers(1, &instanceBuffer);
}

std::shared_ptr<Painter> Painter::Shared()
{
    // A weak pointer, so the painter and its GL buffer go away with the last user; the next call
    // then makes a new one.
    static std::weak_ptr<Painter> shared;
    std::shared_ptr<Painter> painter = shared.lock();
    if(!painter)
        shared = painter = std::make_shared<Painter>();
    return painter;
}

// The visible space of a camera, bounded by planes.
class Painter::View
{
public:
    // The camera is kept by reference and must outlive the view. Since z points away from the
    // player, the camera looks along its own z axis.
    explicit View(const Camera &camera)
        : camera(camera), eye(camera.WorldPosition()), ahead(camera.WorldRotation() * Vec3(0, 0, 1)),
          toClip(camera.Projection() * camera.View())
    {
        // A point is visible if -w < x < w in clip space, and likewise for y and z. Each half of
        // that is a plane made from the last row plus or minus another: i = 0 gives w + x > 0, i =
        // 1 gives w - x > 0.
        const Matrix rows = glm::transpose(toClip);
        for(int i = 0; i < 6; ++i)
        {
            planes[i] = rows[3] + (i % 2 ? -1.f : 1.f) * rows[i / 2];
            // With a normal of length 1, the dot product in Sees() is a distance in world units
            // and can be compared with a radius.
            planes[i] /= glm::length(Vec3(planes[i]));
        }
    }
    // Rejects a sphere that lies wholly behind one plane. One near a corner of the view can pass
    // although it is outside, which costs a little time but loses nothing.
    bool Sees(Vec3 middle, float radius) const
    {
        return std::all_of(std::begin(planes), std::end(planes),
                           [&](const Vec4 &plane) { return glm::dot(plane, Vec4(middle, 1)) > -radius; });
    }
    // Measured along the line of sight, not straight to the eye, and negative behind the camera.
    // This is the distance that HeightAt() is given in Pixels().
    float Distance(Vec3 place) const { return glm::dot(place - eye, ahead); }
    bool IsInFrontOf(const Matrix &world, Vec3 middle) const
    {
        // Two unit vectors have the cosine of their angle as dot product, so a smaller angle means
        // a larger number. For an angle of 60 degrees the limit would be 0.5.
        static const float least = std::cos(glm::radians(MeshData::frontAngle));
        return glm::dot(glm::normalize(eye - middle), glm::normalize(Vec3(world[2]))) > least;
    }
    // HeightAt() is what the screen's height shows at that distance: if it is 20 units on 1000
    // pixels, a length of 2 covers 100 pixels.
    float Pixels(float length, float distance) const { return length * camera.screen.y / camera.HeightAt(distance); }
    PixelArea Screen() const { return {0, 0, int(camera.screen.x), int(camera.screen.y)}; }

    // Finds the part of the screen that a box can cover, and its distances.
    void Locate(Item &item, const Matrix &world, Vec3 low, Vec3 high, float margin) const
    {
        // Stays the result if the loop below gives up.
        item.area = Screen();
        item.nearest = INFINITY;
        const Matrix toScreen = toClip * world;
        // Starts inside out, so the first corner sets both limits.
        Vec2 least = {INFINITY, INFINITY}, most = -least;
        for(int corner = 0; corner < 8; ++corner)
        {
            // Each bit of the number picks one side: corner 5 is binary 101, which takes high x,
            // low y and high z.
            const Vec4 at = toScreen * Vec4(corner & 1 ? high.x : low.x, corner & 2 ? high.y : low.y, corner & 4 ? high.z : low.z, 1);
            // A corner level with the eye or behind it has no place on the screen, and dividing by
            // its w would throw it to the wrong side. The item then counts as covering the whole
            // screen at any distance.
            if(at.w <= 0)
            {
                item.nearest = 0;
                item.farthest = INFINITY;
                return;
            }
            item.nearest = std::min(item.nearest, at.w);
            item.farthest = std::max(item.farthest, at.w);
            // Clip coordinates go from -1 to 1: -1 becomes 0, 0 the middle and 1 the full width or
            // height.
            const Vec2 pixel = Vec2{at.x / at.w + 1, at.y / at.w + 1} * camera.screen / 2;
            least = {std::min(least.x, pixel.x), std::min(least.y, pixel.y)};
            most = {std::max(most.x, pixel.x), std::max(most.y, pixel.y)};
        }
        item.area = PixelArea::Around(least.x - margin, least.y - margin, most.x + margin, most.y + margin).Cut(Screen());
    }

private:
    const Camera &camera;
    Vec3 eye, ahead;
    Matrix toClip;
    Vec4 planes[6];
};

void Painter::Collect(const Node &node, const View &view)
{
    // Ends the walk for the whole subtree. A mesh that is hidden or out of view does not, because
    // children can lie far from their parent.
    if(!node.Active())
        return;
    if(node.mesh && node.visible)
    {
        Add(node, node.material, view);
        for(const Material &cover : node.covers)
            Add(node, cover, view);
    }
    // Effects are not tested against the view. The pointers are used until DrawEffects(), so the
    // tree must not change during Draw().
    if(node.effect)
        effects.push_back(&node);
    for(int i = 0; i < node.ChildCount(); ++i)
        Collect(node.Child(i), view);
}

void Painter::Add(const Node &node, const Material &m, const View &view)
{
    using Look = Material::Look;
    const Matrix &world = node.World();
    const MeshData &mesh = node.mesh->part;
    const Vec3 middle = node.ToWorld((mesh.low + mesh.high) / 2.f), half = (mesh.high - mesh.low) / 2.f;
    // Adds up the three scaled half sides, which is at least the half diagonal whatever the
    // rotation: half sides of 3, 4 and 0 give 7, while the diagonal is 5. Thickness is added
    // because the vertex shader pushes the surface outwards by it.
    const float radius = glm::length(Vec3(world[0])) * half.x + glm::length(Vec3(world[1])) * half.y + glm::length(Vec3(world[2])) * half.z;
    if(!view.Sees(middle, radius + m.thickness))
        return;

    // Clear items are blended. They must be drawn from far to near and do not write depth.
    const bool clear = m.fade || m.look != Look::Surface;
    const float distance = view.Distance(middle);
    const bool isFar = m.look == Look::Shadow || view.Pixels(radius, distance) < 210; // shadows fade towards their edge
    // The numbers of triangle sets in the library: the near set for a large item, otherwise a
    // front set if the node's z axis points towards the eye, or else the far set.
    const int triangles = !isFar ? mesh.near : view.IsInFrontOf(world, middle) ? mesh.front : mesh.far;
    // Opaque items get distance 0, so that Sort() finds them equal there and goes on to group them
    // by look and triangles.
    items.push_back({node.mesh->library, triangles, m.look, clear, m.order, clear ? distance : 0});
    Item &item = items.back();
    // Puts the blended items behind the opaque ones: at a material order of 0, opaque items have
    // 0, shadows 8 and other clear items 10. A material order of 8 or more would lift an opaque
    // item into that range.
    if(clear)
        item.order += m.look == Look::Shadow ? 8 : 10;
    // An odd number of mirrored axes reverses the winding of the triangles. Submit() then swaps
    // the front face, or culling would remove the visible side.
    item.mirrored = glm::determinant(glm::mat3(world)) < 0;
    // The margin is one pixel for rounding plus the thickness, taken twice, at the item's
    // distance.
    view.Locate(item, world, mesh.low, mesh.high, 1 + view.Pixels(2 * m.thickness, view.Distance(middle)));
    // The vertex shader moves the depth of the item by the same amount, so the range that
    // CoversAny() compares has to move with it.
    item.nearest += m.depth;
    item.farthest += m.depth;

    Instance &instance = item.instance;
    // A world matrix ends with the row 0, 0, 0, 1, so three rows are enough. GLM stores columns,
    // so the numbers are picked across them.
    for(int i = 0; i < 3; ++i)
        instance.rows[i] = Vec4(world[0][i], world[1][i], world[2][i], world[3][i]);
    instance.color = Vec4(m.color.r, m.color.g, m.color.b, m.color.a);
    instance.base = Vec4(m.base.r, m.base.g, m.base.b, 1);
    instance.tiling = m.tiling;
    // Stretches the mask over the mesh's whole front, in place of the material's tiling. For x
    // from -2 to 6, half is 4, the factor 0.125 and the offset 0.25: -2 becomes 0 and 6 becomes 1.
    if(m.look == Look::Gold)
        instance.tiling = Vec4(0.5f / half.x, 0.5f / half.y, -mesh.low.x / half.x / 2, -mesh.low.y / half.y / 2);
    instance.surface = Vec4(m.shininess, m.fill, m.thickness, m.ground);
    // A negative texture makes the vertex shader use the label of the vertex instead. The mesh's
    // reach turns its stored positions back into their real size.
    instance.more = Vec4(m.texture, m.mask, m.depth, mesh.reach);
}

void Painter::Use(std::size_t number, const Surroundings &around)
{
    const Shader &shader = *shaders[number];
    const auto &[toClip, eye, cupboard] = around;
    shader.Use();
    shader.SetMatrix("view", glm::value_ptr(toClip));
    shader.Set("eye", eye.x, eye.y, eye.z);
    shader.Set("room", cupboard.left, cupboard.width, cupboard.floor, cupboard.depth);
    // A cupboard without width switches off the shade of shelves and corners in Shade().
    shader.Set("shelves", cupboard.width > 0 ? cupboard.shelves : 0);
    shader.Set("textures", 0);
    // No other shader declares this uniform. With 0.375, a shadow fades out between 0.25 and 1
    // from its middle; with 0.02, between 0.605 and 0.645, which is nearly a hard edge.
    if(number == std::size_t(Material::Look::Shadow))
        shader.Set("softness", Quality::Level() > 0 ? 0.375f : 0.02f);
}

// True if the item is transparent and something that moves must be drawn before it. Shadows never cover the foil of a good, and may be
// drawn in any order.
bool Painter::CoversAny(const Item &item, const std::vector<Item> &moving)
{
    using Look = Material::Look;
    const auto matters = [&](const Item &other) {
        if(other.look == Look::Shadow)
            return item.look != Look::Shadow && item.look != Look::Gold;
        // An opaque mover that is wholly nearer can be drawn later, since it covers the item
        // anyway: if it reaches from 5 to 8 and the item starts at 10, the order does not matter.
        // Blended movers depend on the order at any distance.
        return other.clear || other.farthest > item.nearest;
    };
    // For an opaque item the answer is false, because the depth test settles what is in front.
    return item.clear && std::ranges::any_of(moving, [&](const Item &other) { return matters(other) && other.area.Touches(item.area); });
}

// A software driver draws whatever rests once, into the kept picture. The frame takes colours and depth from there and adds what moves. If
// that is little, such as goods that turn in the tray, there is time for smooth edges.
void Painter::DrawChanges(const Surroundings &around, KeptFrame &frame)
{
    constexpr long little = 48000; // pixels; with more, the first frame of the next level would be late
    // Copied before the moving items are taken out of the sorted list, because smooth drawing
    // needs both kinds in their order.
    const std::vector<const Item *> all = sorted;
    std::vector<Item> moving;
    PixelArea busy;
    // The number depends on the camera, the cupboard and the quality level, which change the look
    // of the picture even if no item changes.
    const std::uint64_t view = HashOf(around, std::uint64_t(Quality::Level()));
    if(frame.DrawsAreas())
        kept.Begin(frame.Width(), frame.Height(), view);
    else
        frame.Note(view, {0, 0, frame.Width(), frame.Height()});
    // Goes through the items in drawing order, so at each one the list of moving items holds
    // exactly those that are drawn before it. CoversAny() relies on this. Items that rest stay in
    // the sorted list.
    std::erase_if(sorted, [&](const Item *item) {
        const struct
        {
            const Models *library;
            // Look, transparency and order share one number: look 1, clear, with order 10 gives 1
            // + 8 + 160 = 169. This keeps them apart while looks stay below 8.
            std::int32_t triangles, look;
        } kind{item->library, item->triangles, int(item->look) + 8 * item->clear + 16 * item->order};
        const std::uint64_t look = HashOf(item->instance, HashOf(kind));
        // If the frame does not draw areas, nothing is kept and the items all count as moving.
        if(frame.DrawsAreas() && kept.Add(look, item->area, CoversAny(*item, moving)))
            return false;
        frame.Note(look, item->area);
        // The first area replaces the default one, which would otherwise be part of the union.
        busy = moving.empty() ? item->area : busy.Union(item->area);
        // A copy, because the function given to the frame below keeps these items, while the next
        // Draw() clears the painter's own list.
        moving.push_back(*item);
        return true;
    });
    if(frame.DrawsAreas())
        kept.End(frame, [&](const PixelArea &area) {
            // By now the sorted list holds just the resting items.
            MakeBatches(area);
            Submit(around);
        });
    if(moving.empty())
        return;

    const bool isSmooth = frame.DrawsAreas() && busy.Pixels() <= little;
    if(isSmooth) // together with what rests there
    {
        // The pointers in the full list lead into the painter's items, not into this list, so it
        // can be cleared and filled from them. Drawing order is kept.
        moving.clear();
        for(const Item *item : all)
            if(item->area.Touches(busy))
                moving.push_back(*item);
    }
    // Owns its items and a copy of the surroundings, so it does not depend on what Draw() leaves
    // behind. It does use the painter, which must still exist when it is called.
    frame.Add([this, items = std::move(moving), around, busy, isSmooth](const PixelArea &area) {
        // MakeBatches() reads the sorted list, so that is pointed at the items held here.
        sorted.clear();
        for(const Item &item : items)
            sorted.push_back(&item);
        const auto draw = [&](const PixelArea &part) {
            MakeBatches(part);
            Submit(around);
        };
        // Smooth drawing stays within the busy part, because its items were chosen by touching
        // that part.
        if(isSmooth)
            kept.DrawSmooth(area.Cut(busy), draw);
        else
            draw(area);
    });
}

// ---- drawing ----

// Groups effects at about the same distance into sheets. Each sheet needs one draw call.
void Painter::MakeSheets(const View &view)
{
    constexpr float thickness = 4;
    // From far to near, so that nearer sheets are blended over farther ones.
    std::ranges::stable_sort(effects, std::greater(), [&](const Node *node) { return view.Distance(node->WorldPosition()); });
    // The sheets are views into the list of effects, which must not be sorted or extended until
    // they are drawn.
    sheets.clear();
    for(std::size_t first = 0, end = 0; first < effects.size(); first = end)
    {
        const float farthest = view.Distance(effects[first]->WorldPosition());
        // The first node of a sheet is its farthest. Distances of 20, 18, 16 and 15 give one sheet
        // with 20 to 16 and another with 15. The step before the test puts at least one effect
        // into a sheet, so the outer loop moves on.
        for(++end; end < effects.size() && view.Distance(effects[end]->WorldPosition()) >= farthest - thickness;)
            ++end;
        sheets.emplace_back(effects.data() + first, end - first);
    }
}

// A sheet faces the camera. It is moved a little towards it, so that the goods at its place do not cover the effects.
void Painter::DrawEffects(const Camera &camera)
{
    constexpr float nearer = 3.5f;
    const Matrix view = camera.Projection() * camera.View();
    // The smaller ratio, so that the design fits both ways: a screen of 540 by 1200 gives 0.5 and
    // 0.625, and 0.5 is used.
    const float pixels = std::min(camera.screen.x / 1080, camera.screen.y / 1920); // per unit of the design
    std::vector<Effect::Quad> quads;
    for(const auto &nodes : sheets)
    {
        // The last node is the nearest of the sheet, so the sheet lies in front of its other nodes
        // as well.
        const Vec3 middle = camera.ToScreen(nodes.back()->WorldPosition()) - Vec3(0, 0, nearer);
        quads.clear();
        for(const Node *node : nodes)
        {
            // From pixels to units of the design, in which the quads are placed.
            const Vec3 offset = (camera.ToScreen(node->WorldPosition()) - middle) / pixels;
            // Collect() appends to the common list, so the quads from here on belong to this node
            // and are moved to its place.
            const std::size_t first = quads.size();
            node->effect->Collect(quads);
            for(std::size_t i = first; i < quads.size(); ++i)
                quads[i].at += Vec2{offset.x, offset.y};
        }
        // World units per pixel at the sheet's distance, times pixels per unit of the design: a
        // height of 20 on 1000 pixels at 0.5 makes one design unit 0.01 world units. This keeps
        // effects the same size at any distance.
        Matrix sheet(glm::mat3_cast(camera.WorldRotation()) * (camera.HeightAt(middle.z) / camera.screen.y * pixels));
        sheet[3] = Vec4(camera.FromScreen(middle), 1);
        Effect::DrawAll(quads, glm::value_ptr(view * sheet), 1, true);
    }
}

// Returns the number of draw calls for the whole screen. A dry run stops after counting and
// submits nothing. Drawing a kept frame can take another number, because its batches are made anew
// for each area.
int Painter::Draw(const Node &root, const Camera &camera, const Cupboard &cupboard, bool dry)
{
    items.clear();
    effects.clear();
    const View view(camera);
    Collect(root, view);
    Sort();
    MakeSheets(view);
    // Serves the count and also the direct Submit() below.
    MakeBatches(view.Screen());
    const int calls = int(sheets.size() + batches.size());
    if(dry)
        return calls;
    const Surroundings around{camera.Projection() * camera.View(), camera.WorldPosition(), cupboard};
    if(KeptFrame *frame = KeptFrame::Current())
        DrawChanges(around, *frame);
    else
    {
        // A scissor rectangle would limit the clearing to its inside. The clearing also needs
        // depth writes, which Submit() turns on again when it ends.
        glDisable(GL_SCISSOR_TEST);
        glClear(GL_DEPTH_BUFFER_BIT);
        Submit(around);
    }
    // Comes after the meshes, so that effects are blended over the finished scene.
    DrawEffects(camera);
    return calls;
}

void Painter::Sort()
{
    sorted.clear();
    for(const Item &item : items)
        sorted.push_back(&item);
    // Transparent items are drawn from far to near, all others grouped by mesh.
    std::ranges::stable_sort(sorted, [](const Item *a, const Item *b) {
        // The distances are swapped between the two sides, which sorts them from large to small
        // while the other keys go up. False sorts before true, so opaque items lead within an
        // order. Equal items keep their order in the tree.
        return std::tie(a->order, a->clear, b->distance, a->look, a->triangles, a->mirrored) <
               std::tie(b->order, b->clear, a->distance, b->look, b->triangles, b->mirrored);
    });
}

void Painter::MakeBatches(const PixelArea &area)
{
    batches.clear();
    instances.clear();
    for(const Item *item : sorted)
    {
        if(!item->area.Touches(area))
            continue;
        // What Submit() has to switch between draw calls. Textures are missing here because they
        // are chosen per instance.
        const auto kind = [](const Item &i) { return std::tuple(i.library, i.triangles, i.look, i.clear, i.mirrored); };
        // Compares with the last batch alone, so the order of blended items survives: kinds A, A,
        // B, A give three batches of 2, 1 and 1. A new batch starts at the end of the instances
        // and is counted up below.
        if(batches.empty() || kind(*batches.back().item) != kind(*item))
            batches.push_back({item, instances.size(), 0});
        ++batches.back().count;
        instances.push_back(item->instance);
    }
}

namespace
{
// A software driver stores all triangles of a frame until it draws them, which takes more than 30 MB in a level. This class flushes them in
// portions. The driver draws one portion while the next is prepared, so that it never stores more than two.
class Portions
{
public:
    // OpenGL ignores a null sync here, so this also holds when no portion was completed.
    ~Portions() { glDeleteSync(previous); }

    void Add(int triangles)
    {
        constexpr int portion = 8000;
        // In nanoseconds. The limit keeps a stuck driver from blocking the program forever.
        constexpr GLuint64 second = 1'000'000'000;
        queued += triangles;
        if(queued < portion)
            return;
        // The surplus is dropped: 5000 and 5000 triangles make one portion of 10000, and counting
        // restarts at 0.
        queued = 0;
        const GLsync fence = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
        // Sends the fence along with the commands before it. Without this, the later wait could be
        // for a fence that still sits in the queue.
        glFlush();
        // Waits for the portion before the one just sent, not for that one, so that the driver can
        // draw while the next is prepared.
        if(previous)
            glClientWaitSync(previous, 0, second);
        glDeleteSync(std::exchange(previous, fence));
    }

private:
    int queued = 0;
    GLsync previous = nullptr;
};
}

// The attributes of an instance follow those of a vertex.
void Painter::EnableInstances()
{
    for(unsigned i = 0; i < instanceAttributes; ++i)
    {
        // This state belongs to the bound vertex array, so it is set again after another library
        // is bound.
        glEnableVertexAttribArray(Models::vertexAttributes + i);
        // Moves the attribute on once per instance instead of once per vertex.
        glVertexAttribDivisor(Models::vertexAttributes + i, 1);
    }
}

void Painter::SetInstances(std::size_t first)
{
    // Treats an instance as a row of Vec4s whose order must match the locations in the vertex
    // shader. The start is shifted to the batch: for first = 2 and i = 3, it is two whole
    // instances and three Vec4s in. The pointers refer to the buffer bound at this moment, which
    // must be the instance buffer.
    for(unsigned i = 0; i < instanceAttributes; ++i)
        glVertexAttribPointer(Models::vertexAttributes + i, 4, GL_FLOAT, false, sizeof(Instance),
                              reinterpret_cast<void *>(first * sizeof(Instance) + i * sizeof(Vec4)));
}

void Painter::Submit(const Surroundings &around)
{
    if(!instanceBuffer)
        Prepare();
    glEnable(GL_DEPTH_TEST);
    // Covers draw the same triangles again at equal depth, which a strict comparison would reject.
    glDepthFunc(GL_LEQUAL);
    glDepthMask(true);
    glDisable(GL_STENCIL_TEST);
    glEnable(GL_CULL_FACE);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glBindBuffer(GL_ARRAY_BUFFER, instanceBuffer);
    // Uploads the instances of all batches at once; a batch finds its own by its first index. New
    // storage on each call means that draws still in the queue keep their data.
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(instances.size() * sizeof(Instance)), instances.data(), GL_STREAM_DRAW);

    const bool software = Quality::SoftwareDriver();
    Portions portions;
    const Item *before = nullptr;
    // No shader has this number, so the first batch calls Use() and sets the uniforms for these
    // surroundings.
    std::size_t shader = shaders.size(); // none
    int corners = 0;
    for(const Batch &batch : batches)
    {
        const Item &item = *batch.item;
        const bool newLibrary = !before || before->library != item.library;
        if(newLibrary)
        {
            item.library->Bind();
            EnableInstances();
        }
        if(!before || before->clear != item.clear)
        {
            (item.clear ? glEnable : glDisable)(GL_BLEND);
            // Blended items are tested against depth but do not write it, or a nearer one could
            // hide parts of another that is drawn later.
            glDepthMask(!item.clear);
        }
        glFrontFace(item.mirrored ? GL_CW : GL_CCW);
        if(newLibrary || before->triangles != item.triangles)
        {
            corners = item.library->SetTriangles(item.triangles);
            // SetInstances() needs this buffer, and choosing triangles may have bound another.
            glBindBuffer(GL_ARRAY_BUFFER, instanceBuffer);
        }
        bool isPlain = item.look == Material::Look::Surface && !item.library->HasLabels(item.triangles);
        // Looks at each instance, because a batch can mix textures: a single one with a texture
        // rules out the plain shader for the whole batch.
        for(const Instance &instance : std::span(instances).subspan(batch.first, std::size_t(batch.count)))
        {
            item.library->NeedTexture(int(instance.more.x));
            item.library->NeedTexture(int(instance.more.y));
            isPlain &= instance.more.x < 0;
        }
        // The exchange stores the new number while comparing it with the old, so a run of batches
        // with the same shader sets it up once.
        if(const std::size_t number = isPlain ? plainSurface : std::size_t(item.look); number != std::exchange(shader, number))
            Use(number, around);
        SetInstances(batch.first);
        // Indices are 16 bits wide, so one set of triangles can address at most 65536 vertices.
        glDrawElementsInstanced(GL_TRIANGLES, corners, GL_UNSIGNED_SHORT, nullptr, batch.count);
        if(software)
            portions.Add(corners / 3 * batch.count);
        before = &item;
    }
    // Unbinding keeps later buffer calls from changing the library's vertex array. The lines below
    // leave depth test and culling off, and depth writes and blending on, whatever the last batch
    // had.
    glBindVertexArray(0);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glFrontFace(GL_CCW);
    glDepthMask(true);
    glEnable(GL_BLEND);
}
}
