// Plays the descriptions in content/sounds and packs what is heard: effects together, each piece of music by itself.
//   pack_sounds CONTENT OUT GENERATED
//   pack_sounds --check CONTENT [DIR]      measures them all instead; DIR keeps the sounds to listen to
#include "packer/Cache.h"
#include "packer/sounds/Measure.h"
#include "packer/sounds/Vorbis.h"
#include <cstdio>
#include <fstream>
#include <iterator>

namespace fs = std::filesystem;

struct Source
{
    std::string name, text;
    bool isSong = false;
};

static std::string ReadText(const fs::path &path)
{
    std::ifstream file(path);
    if(!file)
        Refuse(path.string() + ": cannot be read");
    return {std::istreambuf_iterator<char>(file), {}};
}

static std::vector<Source> FindSources(const fs::path &folder)
{
    std::vector<Source> sources;
    for(const char *kind : {"effects", "music"})
        for(const fs::path &path : fs::directory_iterator(folder / kind))
            sources.push_back({path.stem(), ReadText(path), kind == std::string("music")});
    std::sort(sources.begin(), sources.end(),
              [](const Source &a, const Source &b) { return std::tie(a.isSong, a.name) < std::tie(b.isSong, b.name); });
    return sources;
}

// The instruments of a sound. It is rendered again when one of them or this program changes.
static std::string Ingredients(const Source &source, const nlohmann::json &instruments, const std::string &program)
{
    std::string text = program + source.text;
    for(const auto &[name, layers] : instruments.items())
        if(source.text.find('"' + name + '"') != std::string::npos)
            text += name + layers.dump();
    return text;
}

static Description Understand(const Source &source)
{
    try
    {
        return ReadDescription(source.text);
    }
    catch(const std::exception &error)
    {
        Refuse("content/sounds: " + source.name + ".json: " + error.what());
    }
}

// The seconds at which a song's sections begin, in a line.
static Bytes WriteSections(const Score &score)
{
    std::string line;
    for(const double start : score.sections)
        line += (line.empty() ? "" : " ") + std::to_string(start);
    return {line.begin(), line.end()};
}

static void Pack(const fs::path &content, const fs::path &out)
{
    const std::string shared = ReadText(content / "sounds/instruments.json");
    const Instruments instruments = ReadInstruments(shared);
    std::string program;
    for(const fs::path &path : fs::directory_iterator(content / "../packer/sounds"))
        program += Fingerprint(ReadText(path));

    const std::vector<Source> sources = FindSources(content / "sounds");
    std::vector<Bytes> sounds(sources.size());
    Cache cache(out / "../packed/cache/sounds");
    ForAll(sources.size(), [&](std::size_t i) {
        const Source &source = sources[sources.size() - 1 - i]; // music takes longest and goes first
        sounds[sources.size() - 1 - i] = cache.Get(Fingerprint(Ingredients(source, nlohmann::json::parse(shared), program)),
                                                   [&] { return EncodeVorbis(Render(Understand(source), instruments), 0.35f); });
    });
    cache.Sweep();

    std::map<std::string, std::map<std::string, Bytes>> bundles;
    for(std::size_t i = 0; i < sources.size(); ++i)
    {
        const Source &source = sources[i];
        bundles[source.isSong ? source.name : "sounds"][source.name] = std::move(sounds[i]);
        if(source.isSong)
            bundles[source.name]["sections"] = WriteSections(ReadScore(Understand(source)));
    }
    for(const auto &[name, files] : bundles)
    {
        const Bytes bundle = Bundle::Pack(files);
        WriteChanged(out / (name + ".bundle"), bundle.data(), bundle.size());
    }
}

static int Check(const fs::path &content, const fs::path &keep)
{
    const Instruments instruments = ReadInstruments(ReadText(content / "sounds/instruments.json"));
    const std::vector<Source> sources = FindSources(content / "sounds");
    std::vector<Figures> figures(sources.size());
    ForAll(sources.size(), [&](std::size_t i) {
        const Description description = Understand(sources[i]);
        const Stereo sound = Render(description, instruments);
        figures[i] = Measure(sound, ReadScore(description), sources[i].isSong);
        if(const Bytes file = keep.empty() ? Bytes() : EncodeVorbis(sound, 1); !file.empty())
            WriteChanged(keep / (sources[i].name + ".ogg"), file.data(), file.size());
    });
    int marks = 0;
    PrintHeading();
    for(std::size_t i = 0; i < sources.size(); ++i)
        marks += Judge(sources[i].name, figures[i], sources[i].isSong);
    std::printf("%zu sounds, %d figures out of range\n", sources.size(), marks);
    return marks ? 1 : 0;
}

int main(int count, char **arguments)
try
{
    if(count > 2 && std::string_view(arguments[1]) == "--check")
        return Check(arguments[2], count > 3 ? arguments[3] : "");
    if(count != 4)
        Refuse("pack_sounds CONTENT OUT GENERATED, or --check CONTENT [DIR]");
    Pack(arguments[1], arguments[2]);
}
catch(const std::exception &error)
{
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
