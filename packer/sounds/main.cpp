// Plays the descriptions in content/sounds and packs what is heard: effects together, each piece of music by itself.
//   pack_sounds CONTENT OUT GENERATED
//   pack_sounds --check CONTENT [DIR]      measures them all instead; DIR keeps the sounds to listen to
#include "engine/base/Text.h"
#include "packer/Cache.h"
#include "packer/sounds/Measure.h"
#include "packer/sounds/Vorbis.h"
#include <cstdio>
#include <numeric>

namespace fs = std::filesystem;

// One description: the name of its file without the extension, and the whole text. File() gives
// the path as it appears in messages.
struct Source
{
    std::string name, text;
    bool isSong = false;
    std::string File() const { return std::string("content/sounds/") + (isSong ? "music/" : "effects/") + name + ".json"; }
};

// The game looks for click_goods_2, _3 and so on until one is missing.
static void RefuseGap(const Source &source, const fs::path &folder)
{
    // For click_goods_4 this finds the number 4, the sound "click_goods_" and the take before it,
    // click_goods_3. Without an underscore rfind returns npos, which plus 1 is 0, so that the
    // number is 0 and the name passes.
    const std::size_t end = source.name.rfind('_') + 1;
    const int number = end > 0 ? std::atoi(source.name.c_str() + end) : 0;
    const std::string sound = source.name.substr(0, end), before = sound + std::to_string(number - 1);
    const auto exists = [&](const std::string &name) { return fs::exists(folder / "effects" / (name + ".json")); };
    // A number counts as a take only if the name without it exists as an effect; otherwise it is
    // just part of the name. The test for more than 2 comes first, as it also ensures that there
    // is an underscore to cut off. Take 2 follows the bare name and needs no check.
    if(!source.isSong && number > 2 && exists(sound.substr(0, sound.size() - 1)) && !exists(before))
        Refuse(source.File() + ": would never be heard, because there is no " + before + "; number the takes without a gap");
}

static std::vector<Source> FindSources(const fs::path &folder)
{
    // A recording is refused with a hint, since it would otherwise be passed over in silence like
    // other unknown files. The extension is compared in lower case, so .WAV is caught as well.
    static const std::set<std::string> recordings = {".aac", ".aif", ".aiff", ".flac", ".m4a", ".mid", ".mp3", ".ogg", ".opus", ".wav"};
    std::vector<Source> sources;
    for(const char *kind : {"effects", "music"})
        for(const fs::path &path : fs::directory_iterator(folder / kind))
            if(IsSource(path, ".json"))
                sources.push_back({path.stem(), ReadText(path), kind == std::string("music")});
            else if(recordings.contains(ToLower(path.extension())))
                Refuse("content/sounds/" + std::string(kind) + "/" + path.filename().string() +
                       ": sounds are described in .json files, as content/sounds/README.md explains");
    // Folders are listed in no certain order. Effects come before music here, and Pack relies on
    // that to start with the music.
    std::sort(sources.begin(), sources.end(),
              [](const Source &a, const Source &b) { return std::tie(a.isSong, a.name) < std::tie(b.isSong, b.name); });
    for(const Source &source : sources)
        RefuseGap(source, folder);
    return sources;
}

// The instruments of a sound. It is rendered again when one of them or this program changes.
static std::string Ingredients(const Source &source, const nlohmann::json &instruments, const std::string &program)
{
    // The text from which the fingerprint in the cache is made. An instrument belongs to it if its
    // name stands in quotes anywhere in the description; a name that means something else there
    // costs no more than a needless rendering.
    std::string text = program + source.text;
    for(const auto &[name, layers] : instruments.items())
        if(source.text.find('"' + name + '"') != std::string::npos)
            text += name + layers.dump();
    return text;
}

// Names the file in the message of a mistake.
template <class Work> static auto InFile(const std::string &file, const Work &work)
{
    try
    {
        return work();
    }
    catch(const std::exception &error)
    {
        Refuse(file + ": " + error.what());
    }
}

static Instruments ReadShared(const std::string &text)
{
    return InFile("content/sounds/instruments.json", [&] { return ReadInstruments(text); });
}

// The seconds at which a song's sections begin, in a line.
static Bytes WriteSections(const Score &score)
{
    std::string line;
    // Sections at 0 and 12.5 seconds become "0.000000 12.500000".
    for(const double start : score.sections)
        line += (line.empty() ? "" : " ") + std::to_string(start);
    return {line.begin(), line.end()};
}

static void Pack(const fs::path &content, const fs::path &out)
{
    const std::string shared = ReadText(content / "sounds/instruments.json");
    const Instruments instruments = ReadShared(shared);
    // The set sorts the fingerprints, so the order in which the folder lists its files does not
    // change the result.
    std::set<std::string> prints;
    for(const fs::path &path : fs::directory_iterator(content / "../packer/sounds"))
        if(IsSource(path, ".cpp") || IsSource(path, ".h"))
            prints.insert(Fingerprint(ReadText(path)));
    const std::string program = std::accumulate(prints.begin(), prints.end(), std::string());

    const std::vector<Source> sources = FindSources(content / "sounds");
    // Has its full size from the start: each call below fills the place of its own source, and no
    // order of the calls can mix them up.
    std::vector<Bytes> sounds(sources.size());
    Cache cache(out / "../packed/cache/sounds");
    ForAll(sources.size(), [&](std::size_t i) {
        const Source &source = sources[sources.size() - 1 - i]; // music takes longest and goes first
        // The quality 0.35 stands in a source file of this folder, so changing it changes the
        // fingerprint and encodes everything anew.
        sounds[sources.size() - 1 - i] = cache.Get(Fingerprint(Ingredients(source, nlohmann::json::parse(shared), program)), [&] {
            return InFile(source.File(), [&] { return EncodeVorbis(Render(ReadDescription(source.text), instruments), 0.35f); });
        });
    });
    cache.Sweep();

    std::map<std::string, std::map<std::string, Bytes>> bundles;
    for(std::size_t i = 0; i < sources.size(); ++i)
    {
        const Source &source = sources[i];
        bundles[source.isSong ? source.name : "sounds"][source.name] = std::move(sounds[i]);
        // The score is read again because a sound from the cache comes as encoded bytes alone,
        // without the times of its sections.
        if(source.isSong)
            bundles[source.name]["sections"] = WriteSections(ReadScore(ReadDescription(source.text)));
    }
    std::set<std::string> written;
    for(const auto &[name, files] : bundles)
    {
        const Bytes bundle = Bundle::Pack(files);
        WriteChanged(out / (name + ".bundle"), bundle.data(), bundle.size());
        written.insert(name);
    }
    DeleteOldBundles(out, "sounds", written);
}

static int Check(const fs::path &content, const fs::path &keep)
{
    const Instruments instruments = ReadShared(ReadText(content / "sounds/instruments.json"));
    const std::vector<Source> sources = FindSources(content / "sounds");
    std::vector<Figures> figures(sources.size());
    ForAll(sources.size(), [&](std::size_t i) {
        const Stereo sound = InFile(sources[i].File(), [&] {
            const Description description = ReadDescription(sources[i].text);
            Stereo rendered = Render(description, instruments);
            // Reading the score a second time gives the very notes that were rendered, because
            // their unevenness depends on nothing but their number.
            figures[i] = Measure(rendered, ReadScore(description), sources[i].isSong);
            return rendered;
        });
        // Without a folder to keep the sounds in, the slow encoding is left out and the empty file
        // is not written.
        if(const Bytes file = keep.empty() ? Bytes() : EncodeVorbis(sound, 1); !file.empty())
            WriteChanged(keep / (sources[i].name + ".ogg"), file.data(), file.size());
    });
    int marks = 0;
    PrintHeading();
    // Printed after all sounds are measured, so that the lines stand in the order of the sources.
    for(std::size_t i = 0; i < sources.size(); ++i)
        marks += Judge(sources[i].name, figures[i], sources[i].isSong);
    std::printf("%zu sounds, %d figures out of range\n", sources.size(), marks);
    // Any mark makes the program fail, so that a script can notice it.
    return marks ? 1 : 0;
}

int main(int count, char **arguments)
try
{
    // The count includes the program's own name. This must come before the test below, because
    // --check with CONTENT and DIR also makes 4.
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
