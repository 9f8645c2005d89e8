/*
 * Reads the sources under src/ line by line and fails for each quoted include that leads to a
 * higher floor. FloorOf turns both the file's own path and the included path into a floor number,
 * and the two are compared.
 */
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

// The layers of src/, the lowest first.
static const std::vector<std::vector<std::string>> floors = {
    {"engine/"},
    {"frame/"},
    {"net/"},
    {"platform/device/", "platform/analytics/"},
    {"data/"},
    {"platform/ads/", "platform/store/", "platform/social/"},
    {"team/"},
    {"activities/"},
    {"game/"},
    {"ui/screens/"},
    {"tools/", "Game.h", "Game.cpp", "main.cpp"},
};

// The first matching beginning decides; -1 means that the path belongs to no floor.
static int FloorOf(const std::string &path)
{
    for(std::size_t floor = 0; floor < floors.size(); ++floor)
        for(const std::string &place : floors[floor])
            if(path.starts_with(place))
                return int(floor);
    return -1;
}

TEST(House, NoFileIncludesOneFromAHigherFloor)
{
    const std::filesystem::path house = SOURCE_DIR "/src";
    for(const auto &entry : std::filesystem::recursive_directory_iterator(house))
    {
        const std::string path = entry.path().lexically_relative(house).string();
        if(!path.ends_with(".h") && !path.ends_with(".cpp"))
            continue;
        const int floor = FloorOf(path);
        EXPECT_GE(floor, 0) << path << " stands on no floor";
        std::ifstream file(entry.path());
        for(std::string line; std::getline(file, line);)
        {
            // The 10 characters cut off are the directive up to its quote. Other lines and unknown
            // paths give -1, which is never above a file's floor.
            const int included = line.starts_with("#include \"") ? FloorOf(line.substr(10)) : -1;
            EXPECT_LE(included, floor) << path << ": " << line;
        }
    }
}
