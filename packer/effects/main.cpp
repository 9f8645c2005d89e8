// Packs the effects of content/effects and their sprites into one bundle.
#include "engine/assets/Records.h"
#include "engine/graphics/EffectData.h"
#include "packer/Cache.h"
#include "packer/Json.h"
#include "packer/Svg.h"
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <map>

namespace
{
// Gathers the effects and the sprites they use, then packs both. AddFile turns a file into an
// EffectData, whose emitters refer to sprites by the numbers that Sprite hands out. Pack draws the
// sprites listed by then, so it comes after the last AddFile and Sprite.
class Packer
{
public:
    explicit Packer(std::string content) : content(std::move(content)) {}

    void AddFile(const std::filesystem::path &path)
    {
        const std::string where = "content/effects/" + path.filename().string();
        const Json file = ReadJson(path);
        const Fields fields(file, where);
        EffectData effect;
        effect.name = path.stem();
        effect.scale = fields.Get("scale", 1.f);
        effect.hold = fields.Get("hold", false);
        effect.rate = fields.Get("rate", 0.f);
        effect.moves = fields.Get("moves", false);
        // Looked up without using the value, since Done would refuse the word otherwise.
        fields.Find("when"); // a remark for readers
        // Applied to the lengths here, while scale is stored with the effect. With a zoom of 2, a
        // size of [10, 20] is stored as 20 to 40.
        const float zoom = fields.Get("zoom", 1.f);
        // Takes only the emitters from another effect in the same folder; the scale, rate and zoom
        // are still those of this file. A "like" in the other file is not followed.
        const Json like = fields.Has("like") ? ReadJson(path.parent_path() / (fields.Get<std::string>("like") + ".json")) : Json();
        // The pointer leads into like or file, so it outlives the temporary Fields. A file with
        // both "like" and "emitters" is refused by Done, because its own emitters are not asked
        // for.
        const Json *emitters = fields.Has("like") ? Fields(like, where).Find("emitters") : fields.Find("emitters");
        if(!emitters || emitters->empty())
            fields.Refuse("has no emitters");
        for(const Json &emitter : *emitters)
            effect.emitters.push_back(ReadEmitter(Fields(emitter, where), zoom));
        fields.Done();
        effects.effects.push_back(effect);
    }

    Bytes Pack()
    {
        std::map<std::string, Bytes> files = {{"effects", records::Write(EffectsData::version, effects)}};
        for(std::size_t i = 0; i < effects.sprites.size(); ++i)
        {
            constexpr float size = EffectsData::spriteSize;
            // The entry's name is the sprite's number, the same one that the emitters hold.
            files[std::to_string(i)] =
                DrawSvg(content + "/" + FileOf(effects.sprites[i]), EffectsData::spriteSize, {0, 0, size, size}).Pack();
        }
        return Bundle::Pack(files);
    }

    // Returns the number of a sprite and appends it if it is new: the names a, b, a give 0, 1, 0.
    // The list only grows, so numbers given out earlier stay right.
    int Sprite(const std::string &name)
    {
        const auto at = std::find(effects.sprites.begin(), effects.sprites.end(), name);
        if(at == effects.sprites.end())
            effects.sprites.push_back(name);
        return int(std::find(effects.sprites.begin(), effects.sprites.end(), name) - effects.sprites.begin());
    }

private:
    // A slash decides the folder: "spark" is effects/sprites/spark.svg, and "fruit/pear" is
    // pictures/fruit/pear.svg.
    static std::string FileOf(const std::string &sprite)
    {
        return (sprite.find('/') == sprite.npos ? "effects/sprites/" : "pictures/") + sprite + ".svg";
    }

    // One number serves as both ends of the span. The fallback is multiplied by the unit as well:
    // the default size of 50 becomes 100 at a zoom of 2.
    static Span ReadSpan(const Fields &emitter, const char *word, Span fallback, float unit = 1)
    {
        const std::vector<float> numbers = emitter.List<float>(word);
        if(numbers.empty())
            return {fallback.from * unit, fallback.to * unit};
        if(numbers.size() > 2)
            emitter.Refuse(std::string("\"") + word + "\" has more than 2 numbers");
        return {numbers.front() * unit, numbers.back() * unit};
    }

    static Vec2 ReadPair(const Fields &emitter, const char *word, Vec2 unit = {1, 1})
    {
        // An absent pair is (0, 0), and a third number is dropped.
        const Vec3 pair = emitter.Vector(word);
        return Vec2{pair.x, pair.y} * unit;
    }

    EmitterData ReadEmitter(const Fields &from, float zoom)
    {
        EmitterData emitter;
        emitter.name = from.Get<std::string>("name", "");
        emitter.count = from.Get("count", 1);
        emitter.delay = from.Get("delay", 0.f);
        emitter.time = from.Get("time", 0.f);
        emitter.loop = from.Get("loop", 0.f);
        emitter.life = ReadSpan(from, "life", {0.5f, 0.5f});
        emitter.at = ReadPair(from, "at", {zoom, zoom});
        emitter.box = ReadPair(from, "box", {zoom, zoom});
        // Only x follows the zoom here; y is stored as written.
        emitter.sway = ReadPair(from, "sway", {zoom, 1});
        emitter.radius = ReadSpan(from, "radius", {}, zoom);
        emitter.angle = ReadSpan(from, "angle", {0, 360});
        emitter.speed = ReadSpan(from, "speed", {}, zoom);
        emitter.drag = ReadSpan(from, "drag", {});
        emitter.gravity = ReadSpan(from, "gravity", {}, zoom);
        emitter.swirl = ReadSpan(from, "swirl", {});
        emitter.size = ReadSpan(from, "size", {50, 50}, zoom);
        emitter.stretch = ReadSpan(from, "stretch", {});
        emitter.turn = ReadSpan(from, "turn", {});
        emitter.spin = ReadSpan(from, "spin", {});
        emitter.flip = ReadSpan(from, "flip", {});
        emitter.grow = from.Get<std::vector<float>>("grow", {1});
        emitter.alpha = from.Get<std::vector<float>>("alpha", {1, 1, 1, 0});
        emitter.add = from.Get("add", 0.f);
        emitter.follow = from.Get("follow", false);
        // Two different values share this field: [3, 0.1] gives 3 ghosts and a ghostTime of 0.1.
        // Without it there are no ghosts.
        const Vec2 trail = ReadPair(from, "trail");
        emitter.ghosts = int(trail.x);
        emitter.ghostTime = trail.y;
        for(const std::string &name : from.List<std::string>("sprite"))
        {
            // Refused here, the error names the effect that uses the sprite; DrawSvg could only
            // name the picture.
            if(!std::filesystem::exists(content + "/" + FileOf(name)))
                from.Refuse("has a sprite \"" + name + "\", but there is no content/" + FileOf(name));
            emitter.sprites.push_back(Sprite(name));
        }
        // ["#ff0000", ["#00ff00", "#0000ff"]] gives two entries in colors, the first with one key
        // and the second with two. Without the field, colors stays empty.
        for(const Json &colour : from.List<Json>("colour")) // one colour, or a list of colours over the particle's life
        {
            emitter.colors.emplace_back();
            for(const Json &key : colour.is_array() ? colour : Json::array({colour}))
                emitter.colors.back().push_back(from.ToColour(key.get<std::string>()));
        }
        // The defaults of count, life, grow and alpha pass this test, but sprite has none, so
        // every emitter must name one.
        if(emitter.count < 1 || emitter.sprites.empty() || emitter.grow.empty() || emitter.alpha.empty() || emitter.life.from <= 0)
            from.Refuse("has an emitter without a sprite, a life, or anything to give birth to");
        from.Done();
        return emitter;
    }

    const std::string content;
    EffectsData effects;
};
}

int main(int, char **arguments)
try
{
    const std::string content = arguments[1];
    std::vector<std::filesystem::path> files;
    for(const auto &file : std::filesystem::directory_iterator(content + "/effects"))
        if(IsSource(file, ".json"))
            files.push_back(file.path());
    // The directory is listed in no particular order. Sorted, the same content gives the same
    // sprite numbers in each run, without which WriteChanged would see a change where there is
    // none.
    std::sort(files.begin(), files.end());

    Packer packer(content);
    for(const auto &file : files)
        packer.AddFile(file);
    // These names do not pass the check in ReadEmitter, so a missing picture is only noticed when
    // Pack draws it. One that an emitter already uses keeps its number.
    for(const char *skin : {"金皮光点-1", "冰皮碎裂"}) // sprites that the game passes to effects
        packer.Sprite(skin);
    const Bytes bundle = packer.Pack();
    // The last step, so an error in any effect leaves the bundle of the previous run as it was.
    WriteChanged(std::string(arguments[2]) + "/particleeffect.bundle", bundle.data(), bundle.size());
}
catch(const std::exception &error)
{
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
