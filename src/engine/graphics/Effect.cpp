/*
 * Plays particle effects described by data. Load fills one shared library, from which each Effect
 * takes its description. Step advances the clock, lets Emit create the particles that have come
 * due and removes those whose life is over. Collect then computes quads for the living ones from
 * their age and seed, so no movement is added up from step to step. DrawAll draws the quads as
 * instances, or hands them to the current KeptFrame; the first real drawing uploads sprites and
 * shader, so it needs a graphics context.
 */
#include "engine/graphics/Effect.h"
#include "engine/assets/Bundle.h"
#include "engine/assets/Records.h"
#include "engine/base/Log.h"
#include "engine/graphics/EffectData.h"
#include "engine/graphics/KeptFrame.h"
#include "engine/graphics/Picture.h"
#include "engine/graphics/Quality.h"
#include "engine/graphics/Shader.h"
#include "engine/graphics/Texture.h"
#include <algorithm>
#include <array>
#include <cmath>
#include <epoxy/gl.h>
#include <utility>

static constexpr float pi = 3.14159265f;
static float Radians(float degrees) { return degrees * pi / 180; }

// ---- shared data ----

// Sprites are tinted: middle grey becomes the colour, darker greys its shades, and white stays white. With "add", a sprite only adds light
// to what is behind it.
static constexpr char vertexShader[] = R"(
layout(location = 0) in vec2 at;
layout(location = 1) in vec4 axes;
layout(location = 2) in vec2 kind;
layout(location = 3) in vec4 color;
uniform mat4 place;
out vec3 uv;
out vec4 dye;
out float add;
void main()
{
    vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2. - 1.;
    uv = vec3(corner.x * .5 + .5, .5 - corner.y * .5, kind.x);
    dye = color;
    add = kind.y;
    gl_Position = place * vec4(at + axes.xy * corner.x + axes.zw * corner.y, 0, 1);
})";
// The colour is multiplied by alpha here, to suit the blending in DrawAll. With add at 1 the
// output alpha is 0, so nothing behind is darkened.
static constexpr char fragmentShader[] = R"(
uniform sampler2DArray sprites;
uniform float alpha;
in vec3 uv;
in vec4 dye;
in float add;
out vec4 result;
void main()
{
    vec4 t = texture(sprites, uv);
    vec3 s = t.rgb / max(t.a, .004), shade = dye.rgb * dye.rgb * vec3(.94, .76, .76);
    vec3 c = dye.r < 0. ? s : s.r < .5 ? mix(shade, dye.rgb, s.r * 2.) : mix(dye.rgb, vec3(1), s.r * 2. - 1.);
    float a = t.a * dye.a * alpha;
    result = vec4(c * a, a * (1. - add));
})";

namespace
{
struct Library
{
    std::shared_ptr<EffectsData> data = std::make_shared<EffectsData>(); // also held by running effects
    std::shared_ptr<const Bundle> bundle;                                // released when its pictures have been uploaded
    std::unique_ptr<Texture> sprites;
    std::unique_ptr<Shader> shader;
    unsigned vertexArray = 0, buffer = 0;

    // The pointer refers to one effect but owns the whole data, so a running effect stays valid
    // when Load replaces the library.
    std::shared_ptr<const EffectData> Find(std::string_view name) const
    {
        for(const EffectData &effect : data->effects)
            if(effect.name == name)
                return {data, &effect};
        return nullptr;
    }

    void Upload()
    {
        constexpr int size = EffectsData::spriteSize;
        sprites = std::make_unique<Texture>(size, size, Texture::Options{.mipmaps = true, .layers = int(data->sprites.size())});
        Picture picture;
        for(std::size_t i = 0; i < data->sprites.size(); ++i)
            if(const auto file = bundle->Find(std::to_string(i));
               file && picture.Unpack(*file) && picture.width == size && picture.height == size)
                sprites->UpdateWithMipmaps(picture, int(i));
        bundle = nullptr;

        shader = std::make_unique<Shader>(vertexShader, fragmentShader);
        glGenVertexArrays(1, &vertexArray);
        glBindVertexArray(vertexArray);
        glGenBuffers(1, &buffer);
        glBindBuffer(GL_ARRAY_BUFFER, buffer);
        std::size_t offset = 0;
        // Location and number of floats, in the order of Quad's members: right and up together
        // fill axes, sprite and add fill kind. The offsets are 0, 8, 24 and 32 bytes, so Quad and
        // this list must change together.
        for(const auto &[place, count] : {std::pair{0, 2}, {1, 4}, {2, 2}, {3, 4}})
        {
            glEnableVertexAttribArray(place);
            glVertexAttribPointer(place, count, GL_FLOAT, false, sizeof(Effect::Quad), reinterpret_cast<void *>(offset));
            glVertexAttribDivisor(place, 1);
            offset += count * sizeof(float);
        }
    }
};
}
static Library &library = *new Library; // never destroyed, because the graphics context ends before static objects are destroyed

void Effect::Load(std::shared_ptr<const Bundle> bundle)
{
    const auto file = bundle ? bundle->Find("effects") : nullptr;
    library = {};
    if(file && records::Read(*file, EffectsData::version, *library.data))
        library.bundle = std::move(bundle);
    else
        Log::Warning("There are no effects");
}

bool Effect::Exists(std::string_view name) { return library.Find(name) != nullptr; }

// ---- playing ----

// Interpolates between evenly spaced keys. t runs from 0 to 1.
static float Mix(float a, float b, float t) { return a + (b - a) * t; }
static Color Mix(const Color &a, const Color &b, float t) { return {Mix(a.r, b.r, t), Mix(a.g, b.g, t), Mix(a.b, b.b, t), 1}; }
template <class T> static T Along(const std::vector<T> &keys, float t)
{
    // Needs at least one key. With three keys, t = 0.75 gives x = 1.5: halfway between the second
    // and the third.
    const float x = std::clamp(t, 0.f, 1.f) * float(keys.size() - 1);
    const std::size_t i = std::min(std::size_t(x), keys.size() - 1);
    const float f = x - float(i);
    return Mix(keys[i], keys[std::min(i + 1, keys.size() - 1)], f * f * (3 - 2 * f));
}

// The k-th random number of a particle, from 0 to 1. It is always the same for the same seed.
static float RandomNumber(unsigned seed, unsigned k)
{
    unsigned h = seed ^ (k + 1) * 0x9e3779b9u;
    h = (h ^ h >> 16) * 0x85ebca6bu;
    h = (h ^ h >> 13) * 0xc2b2ae35u;
    return float((h ^ h >> 16) >> 8) / 16777216;
}

// The numbers passed to RandomNumber.
namespace
{
// Each property draws with its own number, so they vary independently. Path and Collect ask again
// whenever they need a value, so none is stored; renumbering changes how a given seed looks.
enum Choice : unsigned
{
    Life,
    Drag,
    Gravity,
    Radius,
    Speed,
    BoxX,
    BoxY,
    Swirl,
    Sway,
    Turn,
    Spin,
    Size,
    Flip,
    Stretch,
    FlipStart,
    Spread = 17
};
}

Effect::Effect(std::string_view name, unsigned seed) : data(library.Find(name)), seed(seed)
{
    if(data)
        scale = data->scale;
    // Seed 0 is replaced by a running number, so that such effects differ from each other. The
    // parameter hides the member, hence this->seed.
    static unsigned count = 0;
    if(!seed)
        this->seed = ++count;
    if(!data)
        return;
    sources.resize(data->emitters.size());
    if(!data->hold)
        Play();
    held = data->hold;
}

Effect::~Effect() = default;

void Effect::Play()
{
    held = false;
    // Births start again at 0, so the particles get the same seeds as before. Those still living
    // stay.
    for(Source &source : sources)
        source = {now, 0};
}

void Effect::Play(std::string_view part)
{
    held = false;
    for(std::size_t i = 0; i < sources.size(); ++i)
        if(data->emitters[i].name == part)
            sources[i] = {now, 0};
}

void Effect::Stop()
{
    held = false;
    for(Source &source : sources)
        source.since = -1;
}

// Affects only emitters named "skin", see Collect. An unknown sprite gives -1, which restores
// their own sprites.
void Effect::SetSkin(std::string_view sprite)
{
    const auto &names = library.data->sprites;
    const auto at = std::find(names.begin(), names.end(), sprite);
    skin = at == names.end() ? -1 : int(at - names.begin());
}

bool Effect::Moves() const { return data && data->moves; }

bool Effect::Over() const
{
    return !held && living.empty() && std::all_of(sources.begin(), sources.end(), [](const Source &source) { return source.since < 0; });
}

void Effect::Step(float seconds, Vec2 to)
{
    waiting += seconds;
    // Short steps add up until one period of the rate has passed: at 10 per second, steps of 0.06
    // s take effect every second time, with 0.12 s.
    if(data && waiting * data->rate < 1 && data->rate > 0)
        return;
    seconds = std::exchange(waiting, 0.f);
    // At the first step there is no earlier position; without this, births would be spread along a
    // line from the origin.
    before = now > 0 ? place : to;
    place = to;
    last = now;
    now += seconds;
    const std::size_t older = living.size();
    for(std::size_t i = 0; i < sources.size(); ++i)
        if(sources[i].since >= 0)
            Emit(i);
    // The emitters lie in one vector, so comparing their addresses gives their order; being
    // stable, the sort keeps older particles first.
    if(living.size() > older) // drawn in the order of the emitters
        std::stable_sort(living.begin(), living.end(), [](const Particle &a, const Particle &b) { return a.emitter < b.emitter; });
    std::erase_if(living, [this](const Particle &p) { return now - p.born >= p.emitter->life(RandomNumber(p.seed, Life)); });
}

// Creates the particles that an emitter has emitted since the last step.
void Effect::Emit(std::size_t number)
{
    const EmitterData &emitter = data->emitters[number];
    Source &source = sources[number];
    const float count = float(emitter.count);
    for(;; ++source.births)
    {
        // With a count of 5, birth 7 is number 2 of turn 1. The count must not be 0.
        const unsigned turn = source.births / unsigned(emitter.count), inTurn = source.births % unsigned(emitter.count);
        if(turn > 0 && emitter.loop <= 0)
        {
            source.since = -1; // finished
            return;
        }
        // Taken from the schedule, not from the frame. Birth 7 above, with delay 0.5, loop 2 and
        // time 1, comes 0.5 + 2 + 0.4 = 2.9 s after the start.
        const double born = source.since + emitter.delay + turn * emitter.loop + float(inTurn) * emitter.time / count;
        if(born > now)
            return;
        if(now - born > emitter.life.to) // the effect was not updated for a long time
            continue;
        // A particle left out still counts as a birth, so the others keep their seeds and
        // directions.
        if(!Quality::DrawsParticle(inTurn))
            continue;
        const unsigned own = seed * 7919u + unsigned(number) * 104729u + source.births * 1299709u;
        // The directions of a burst are evenly spaced. Those of a stream follow the golden ratio, which also spreads them evenly.
        const float even = float(source.births) * (emitter.time > 0 ? 0.618034f : 1 / count);
        // A burst of 4 has steps of 0.25, each moved by up to half a step; floor then leaves only
        // the fraction for the angle range.
        const float share = RandomNumber(seed, unsigned(number)) + even + 0.5f * RandomNumber(own, Spread) / count;
        // A particle born a quarter into the step starts a quarter of the way from before to
        // place, so fast movement leaves no clumps.
        const float moved = now > last ? float(std::clamp((born - last) / (now - last), 0., 1.)) : 1;
        living.push_back({&emitter, born, before + (place - before) * moved, source.births, own, emitter.angle(share - std::floor(share))});
    }
}

// Solves the movement for any age directly. Starting offset and flight turn with the swirl; sway
// and fall are added afterwards and so keep their axes.
Vec2 Effect::Path(const Particle &p, float age)
{
    const EmitterData &e = *p.emitter;
    const auto lot = [&](unsigned k) { return RandomNumber(p.seed, k); };
    const float drag = e.drag(lot(Drag));
    const float run = drag > 0 ? (1 - std::exp(-drag * age)) / drag : age; // the time in which it would fly as far without drag
    // With drag 2 and age 1, run is 0.43 and the fall 0.28 of the gravity, instead of 1 and 0.5
    // without drag.
    const float fall = e.gravity(lot(Gravity)) * (drag > 0 ? (age - run) / drag : age * age / 2);
    const float angle = Radians(p.angle), out = e.radius(lot(Radius)) + e.speed(lot(Speed)) * run;
    const Vec2 way = Vec2{std::cos(angle), std::sin(angle)} * out + e.box * Vec2{lot(BoxX) - 0.5f, lot(BoxY) - 0.5f};
    const float swirl = Radians(e.swirl(lot(Swirl)) * age), c = std::cos(swirl), s = std::sin(swirl);
    const float sway = e.sway.x * std::sin(2 * pi * (e.sway.y * age + lot(Sway)));
    return e.at + Vec2{way.x * c - way.y * s + sway, way.x * s + way.y * c - fall};
}

void Effect::Collect(std::vector<Quad> &quads) const
{
    const float grown = data ? scale / data->scale : 1;
    for(const Particle &p : living)
    {
        const EmitterData &e = *p.emitter;
        const auto lot = [&](unsigned k) { return RandomNumber(p.seed, k); };
        const bool skinned = skin >= 0 && e.name == "skin";
        // Oldest ghost first, so that the particle itself lies on top. With 3 ghosts and a
        // ghostTime of 0.3, ghost 3 lags 0.3 s behind and has a fade of 1/4.
        for(int ghost = e.ghosts; ghost >= 0; --ghost)
        {
            const float age = float(now - p.born) - (ghost ? float(ghost) * e.ghostTime / float(e.ghosts) : 0);
            if(age < 0)
                continue;
            const float t = age / e.life(lot(Life)), fade = 1 - float(ghost) / (float(e.ghosts) + 1);
            Color color = e.colors.empty() || skinned ? Color{-1, -1, -1} : Along(e.colors[p.index % e.colors.size()], t);
            color.a = Along(e.alpha, t) * fade;
            if(color.a < 0.004f)
                continue;

            const Vec2 path = Path(p, age);
            const float width = e.size(lot(Size)) * Along(e.grow, t) * fade / 2 * grown;
            float angle = Radians(e.turn(lot(Turn)) + e.spin(lot(Spin)) * age), height = width;
            if(const float stretch = e.stretch(lot(Stretch)); stretch > 0) // stretched in its direction of movement
            {
                // The direction comes from the path 0.01 s later and replaces turn and spin;
                // movement to the right, (1, 0), gives up = (1, 0).
                const Vec2 way = Path(p, age + 0.01f) - path;
                angle = std::atan2(-way.x, way.y);
                height *= stretch;
            }
            const Vec2 up = {-std::sin(angle), std::cos(angle)};
            Vec2 right = {up.y, -up.x};
            if(const float flip = e.flip(lot(Flip)); flip != 0)
            {
                const float turned = std::cos(2 * pi * (flip * age + lot(FlipStart)));
                right = right * (std::abs(turned) < 0.25f ? 0.25f : turned); // keeps a minimum width, so that it never disappears
            }
            // Shifts the sprites by one after each round of colours. With 2 colours and 2 sprites,
            // the index alone would always pair them the same way; this gives sprites 0, 1, 1, 0.
            const std::size_t turn = p.index + p.index / std::max<std::size_t>(e.colors.size(), 1);
            const int sprite = skinned ? skin : e.sprites[turn % e.sprites.size()];
            quads.push_back({(e.follow ? place : p.home) + path * grown, right * width, up * height, float(sprite), e.add, color});
        }
    }
}

void Effect::Draw(const float *matrix, float alpha) const
{
    static std::vector<Quad> quads;
    quads.clear();
    Collect(quads);
    DrawAll(quads, matrix, alpha);
}

static void AddTo(KeptFrame &frame, const std::vector<Effect::Quad> &quads, const float *matrix, float alpha, bool insideScene)
{
    struct
    {
        std::array<float, 16> matrix;
        float alpha;
    } about{{}, alpha};
    std::copy_n(matrix, about.matrix.size(), about.matrix.begin());
    const std::uint64_t hash = HashOf(about);
    const auto pixel = [&](Vec2 at) { // from the lower left corner
        const float depth = matrix[3] * at.x + matrix[7] * at.y + matrix[15];
        const Vec2 seen = {matrix[0] * at.x + matrix[4] * at.y + matrix[12], matrix[1] * at.x + matrix[5] * at.y + matrix[13]};
        return (seen / depth + Vec2{1, 1}) * Vec2{float(frame.Width()), float(frame.Height())} / 2;
    };
    std::vector<PixelArea> areas;
    for(const Effect::Quad &quad : quads)
    {
        const Vec2 corners[] = {pixel(quad.at + quad.right + quad.up), pixel(quad.at + quad.right - quad.up),
                                pixel(quad.at - quad.right + quad.up), pixel(quad.at - quad.right - quad.up)};
        const auto [left, right] = std::ranges::minmax(corners, {}, &Vec2::x);
        const auto [bottom, top] = std::ranges::minmax(corners, {}, &Vec2::y);
        areas.push_back(PixelArea::Around(left.x, bottom.y, right.x, top.y));
        // The hash of matrix and alpha goes into that of each quad, so changing either marks all
        // quads as changed.
        frame.Note(HashOf(quad, hash), areas.back());
    }
    // Holds copies, because the caller's quads and matrix may have changed when it runs.
    // KeptFrame::Current() must be null by then, or DrawAll would record again instead of drawing.
    frame.Add([quads, areas = std::move(areas), about, insideScene](const PixelArea &area) {
        std::vector<Effect::Quad> inside;
        for(std::size_t i = 0; i < quads.size(); ++i)
            if(areas[i].Touches(area))
                inside.push_back(quads[i]);
        Effect::DrawAll(inside, about.matrix.data(), about.alpha, insideScene);
    });
}

void Effect::DrawAll(const std::vector<Quad> &quads, const float *matrix, float alpha, bool insideScene)
{
    if(quads.empty())
        return;
    if(KeptFrame *frame = KeptFrame::Current())
        return AddTo(*frame, quads, matrix, alpha, insideScene);
    if(!library.sprites)
        library.Upload();
    const Shader &shader = *library.shader;
    shader.Use();
    shader.SetMatrix("place", matrix);
    shader.Set("alpha", alpha);
    shader.Set("sprites", 0);
    library.sprites->Bind(0);
    (insideScene ? glEnable : glDisable)(GL_DEPTH_TEST);
    // Quads write no depth, so they cannot cut holes into each other where they overlap.
    glDepthMask(false);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glBindVertexArray(library.vertexArray);
    glBindBuffer(GL_ARRAY_BUFFER, library.buffer);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(quads.size() * sizeof(Quad)), quads.data(), GL_STREAM_DRAW);
    glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, GLsizei(quads.size()));
    glBindVertexArray(0);
    // Depth writing is turned on and testing off again for later drawing; blending stays on and
    // culling off.
    glDepthMask(true);
    glDisable(GL_DEPTH_TEST);
}
