#pragma once
#include "engine/base/OrderedMap.h"
#include <string>
#include <vector>

struct DealingRules;
struct EditLevelInfo;
struct GameInfo;
struct LogicBlock;
struct MapData;

// A rule that level files must keep.
struct LevelRule
{
    enum Weight
    {
        Warning,   // probably not what the designer meant
        Error,     // plays otherwise than drawn
        Unplayable // cannot be built, or never won
    };

    const char *name;
    Weight weight;
    const char *text; // with places for the finding's numbers
};

struct LevelFinding
{
    const LevelRule *rule;
    std::string text;
};

// One line for each finding.
struct LevelMessages
{
    std::string errors, warnings;
};

// Validates a level before anybody plays it. Nothing here changes the level.
namespace LevelCheckUtils
{
// The findings of the layout rules, as the level editor shows them.
LevelMessages ExtractLevelMsg(const MapData &currentMapData);
LevelMessages ExtractLevelMsg(const EditLevelInfo &level);
bool TryPopupDialog(const std::string &text, bool popup); // Always false: findings never open a dialog or stop a save.
bool IsOverMap(int x, int y, int width, int height, int mapWidth, int mapHeight);

// Counts for the editor's summary. Widths and groups keep the order in which they are first met.
std::vector<LogicBlock> FindAllGoodsBlock(const MapData &map);
OrderedMap<int, int> CalculateBlockWidthCount(const std::vector<LogicBlock> &goods);
OrderedMap<int, OrderedMap<int, int>> CalculateFixedWidthCount(const std::vector<LogicBlock> &goods); // width, fixed group, count

std::vector<LevelFinding> CheckLayout(const EditLevelInfo &level); // the layout rules
std::vector<LevelFinding> Check(const MapData &map);               // these, and the rules that the game adds

// Throws a text with the name of the first rule that makes the level unplayable, by itself or with the goods of its row.
void RequirePlayable(const MapData &map, const GameInfo &levelInfo, const DealingRules &rules);
}
