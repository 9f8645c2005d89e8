#pragma once
#include "engine/base/Text.h"
#include <optional>
#include <set>
#include <string>

class ConfigTables;
struct GameInfo;
struct LogicBlock;
struct LogicLevel;
struct MapData;

// Checks the packed level files and the tables of goods against each other. Each check replaces its report in the given folder, and throws
// if it cannot be written.
class LevelValidator
{
public:
    static constexpr int levelTables = 10; // LevelInfo and its variants

    LevelValidator(const ConfigTables &tables, std::string folder, int levelTable = 1)
        : tables(tables), folder(std::move(folder)), levelTable(levelTable)
    {
    }

    void CheckModeNum();                          // main levels: layout, and enough unlocked models for each width
    void CheckDailyModeNum(int dailyUnlockLevel); // daily levels: enough models for a player who has passed that many levels
    void CheckDungeonModeNum();                   // dungeon levels: layout, and one special model for each kind
    void CheckCollectModeNum();                   // models listed twice, never unlocked, or missing from the collection
    void CheckWidthLevel() const;                 // logs the first main level of each board width
    std::string CheckMapData(int mapIndex);       // floating goods, empty shelves and uneven rows of one file

    int Findings() const { return findings; } // of all checks so far

    // Each returns the first matching index in the layer, or -1.
    static int GetBlockOnBoardIndex(const LogicLevel &blockLevel, const LogicBlock &board);
    static int GetBlockOnBoardIndex1(const LogicLevel &boardLevel, const LogicBlock &mode);
    static int GetBlockOnBoxIndex(const LogicLevel &boxLevel, const LogicBlock &mode);

private:
    std::optional<MapData> Load(int mapIndex) const;
    std::string CheckSupply(const MapData &map, const GameInfo &level, int passedLevels);
    std::string CheckSpecialModels(const MapData &map, const GameInfo &level);
    std::string CheckDuplicates(const std::vector<int> &models, std::set<int> &seen);
    void WriteReport(const char *name, const std::string &text) const;

    template <class... Values> std::string Finding(std::string_view text, const Values &...values)
    {
        ++findings;
        return Format(text, values...);
    }

    const ConfigTables &tables;
    const std::string folder;
    const int levelTable; // the variant of LevelInfo that is checked; 1 is the base table
    int findings = 0;
};
