#pragma once
#include "data/levels/MapData.h"
#include "data/tables/ConfigTables.h"
#include <optional>

struct LevelInfo;

namespace GameEditor
{
// Where the editor loads maps from and saves them to. Every operation throws if a file is damaged or cannot be written.
class LevelFiles
{
public:
    // content: the folder of the packed bundles. dataFolder: the folder of the recipes.
    LevelFiles(const std::string &content, std::string dataFolder);

    std::optional<MapData> Load(int levelNum); // the saved file, else the map that the game ships; empty if there is neither
    bool Has(int levelNum) const;              // one of the two
    bool IsPlayed(int levelNum) const;         // by any level
    int LevelOf(int levelNum) const;           // the main level that is tested with this map; 0: none

    // Replaces the file in one step. If a level-test checkout stands beside this one, it gets a copy and is told which level to test.
    void SaveToFile(int levelNum, const MapData &map) const;

private:
    static void SaveToFile2(const std::string &path, const MapData &map);
    void SaveTestLevel(int levelNum, const std::string &testFolder) const;

    ConfigTables tables;
    const std::string dataFolder;
    std::map<int, std::vector<const LevelInfo *>> levelInfoDic; // the main levels that play each map
    std::size_t nowLevelIndex = 0;                              // which of them is tested
};
}
