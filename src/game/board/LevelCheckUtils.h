#pragma once
#include "engine/base/OrderedMap.h"
#include <string>
#include <vector>

struct DealingRules;
struct EditLevelInfo;
struct GameInfo;
struct LogicBlock;
struct MapData;

// A rule for level files.
struct LevelRule
{
    enum Weight
    {
        Warning,   // probably not what the designer meant
        Error,     // the level plays differently from its drawing
        Unplayable // the level cannot be built or cannot be won
    };

    const char *name;
    Weight weight;
    const char *text; // with placeholders for the finding's numbers; shown in English (ToolTexts.h)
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

// Validates levels without changing them.
namespace LevelCheckUtils
{
// The findings of the layout rules, as the level editor shows them.
LevelMessages ExtractLevelMsg(const MapData &currentMapData);
LevelMessages ExtractLevelMsg(const EditLevelInfo &level);
bool TryPopupDialog(const std::string &text, bool popup); // always false: findings never open a dialog or stop a save
bool IsOverMap(int x, int y, int width, int height, int mapWidth, int mapHeight);

// Counts for the editor's summary. Widths and groups keep the order in which they are first met.
std::vector<LogicBlock> FindAllGoodsBlock(const MapData &map);
OrderedMap<int, int> CalculateBlockWidthCount(const std::vector<LogicBlock> &goods);
OrderedMap<int, OrderedMap<int, int>> CalculateFixedWidthCount(const std::vector<LogicBlock> &goods); // width, fixed group, count

std::vector<LevelFinding> CheckLayout(const EditLevelInfo &level); // the layout rules
std::vector<LevelFinding> Check(const MapData &map);               // the layout rules and the rules of the game

// Throws an exception with the first rule that makes the level unplayable, either by its map or by the goods of its row.
void RequirePlayable(const MapData &map, const GameInfo &levelInfo, const DealingRules &rules);
}
