/*
 * Reads the sources under src/ and fails for each quoted include that leads to a folder in a later
 * row of the table. LayerOf gives the row for a path, and the test compares the row of the file
 * with the row of each include. For example, engine/gui/ is row 3 and may use engine/graphics/ in
 * row 2, but not the other way round.
 */
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

// The folders of src/, the lowest first. A file may include those in its own row and in the rows above it. A folder also stands for its
// subfolders that have no row of their own.
static const std::vector<std::vector<std::string>> layers = {
    {"engine/base/"},
    {"engine/assets/"},
    {"engine/audio/", "engine/graphics/"},
    {"engine/gui/"},
    {"engine/scene/"},
    {"engine/app/"},
    {"frame/"},
    {"frame/ui/"},
    {"frame/start/"},
    {"net/"},
    {"platform/device/", "platform/analytics/"},
    {"data/tables/"},
    {"data/levels/"},
    {"data/config/", "data/player/"},
    {"platform/ads/", "platform/store/", "platform/social/"},
    {"team/"},
    {"activities/"},
    {"game/board/"},
    {"game/props/"},
    {"game/play/"},
    {"game/view/"},
    {"game/guides/"},
    {"game/flow/"},
    {"ui/screens/common/"},
    {"ui/screens/home/"},
    {"ui/screens/level/", "ui/screens/team/"},
    {"ui/screens/activities/"},
    {"tools/", "Game.h", "Game.cpp", "main.cpp"},
};

// The longest matching folder wins, whatever the order of the rows. A path in frame/ui/ matches
// both frame/ (6 characters) and frame/ui/ (9), and so gets row 7 and not 6. Without a match the
// result is -1.
static int LayerOf(const std::string &path)
{
    int found = -1;
    std::size_t length = 0;
    for(std::size_t layer = 0; layer < layers.size(); ++layer)
        for(const std::string &folder : layers[layer])
            if(path.starts_with(folder) && folder.size() > length)
            {
                found = int(layer);
                length = folder.size();
            }
    return found;
}

TEST(Layers, NoFileIncludesOneFromAHigherLayer)
{
    const std::filesystem::path source = SOURCE_DIR "/src";
    for(const auto &entry : std::filesystem::recursive_directory_iterator(source))
    {
        const std::string path = entry.path().lexically_relative(source).string();
        const bool hidden = entry.path().filename().string().starts_with('.'); // by an editor
        if(hidden || (!path.ends_with(".h") && !path.ends_with(".cpp")))
            continue;
        const int layer = LayerOf(path);
        // A new folder must get a place in the table, or its files fail here.
        EXPECT_GE(layer, 0) << path << " is in no layer";
        std::ifstream file(entry.path());
        for(std::string line; std::getline(file, line);)
        {
            // System headers and paths outside the table give -1 and pass.
            const int included = line.starts_with("#include \"") ? LayerOf(line.substr(10)) : -1;
            EXPECT_LE(included, layer) << path << ": " << line;
        }
    }
}
