#pragma once
#include "engine/base/Geometry.h"
#include "engine/base/OrderedMap.h"
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class ConfigFiles;

enum class LogicBlockType
{
    FullBlock = 0, // goods
    NotFullBlock = 1,
    ShelfBlock = 2, // boards
    BoxBlock = 3,
    DropShelfBlock = 4
};

enum class BlockFunctionType // of goods
{
    NoFunction = 0,
    IceBlock = 1,
    BombBlock = 2
};

enum class ShelfFunctionType // of boards
{
    NoFunction = 0,
    LockShelf = 1,
    LinkShelf = 2,
    CurtainShelf = 3
};

struct LogicBlock
{
    Rect ract; // in grid units; x and y are the lower left corner, and y counts up
    LogicBlockType type = LogicBlockType::FullBlock;
    BlockFunctionType blockFunctionType = BlockFunctionType::NoFunction;
    int blockFunctionNum = 0; // the count of a bomb
    int fixedGroupId = 0;     // if not 0, all goods with this id are of the same kind

    bool operator==(const LogicBlock &) const = default;
};

struct LogicLevel
{
    std::vector<LogicBlock> blocks;

    void RemoveBlock(int x, int y); // removes the first block with this corner
    bool operator==(const LogicLevel &) const = default;
};

struct ShelfFunctionRecord
{
    ShelfFunctionType shelfFunctionType = ShelfFunctionType::NoFunction;
    int shelfFunctionNum = 0; // chains of a lock; 0 when a curtain starts closed

    bool operator==(const ShelfFunctionRecord &) const = default;
};

// The layout of a level: the positions of boards, boxes and goods. The kinds of goods are assigned when the level is dealt.
struct MapData
{
    Vec2 mapSize;                        // columns, and rows on the screen
    int overScreenRow = 0;               // rows above the screen, whose boards drop down
    std::vector<LogicLevel> logicMap;    // 0 boards, 1 boxes, then the goods from the back to the front
    OrderedMap<int, int> blockTypeKinds; // number of kinds for each width of goods

    // One entry for each board of layer 0
    std::vector<int> boardAngles; // degrees
    std::vector<int> boardAxis;   // the pivot of the tilt: 0 either end, 1 left, 2 right
    std::vector<ShelfFunctionRecord> shelfFunctionRecords;

    MapData() = default;
    explicit MapData(Vec2 size) : mapSize(size), logicMap(2) {}

    int GetClickedHeightByMapSize() const { return mapSize.x >= 36 ? 48 : 40; } // goods on the rows from here on are out of reach

    // For the level editor. Boards and boxes always go to their own layer. The caller keeps the per-board lists in step.
    void AddLevel() { logicMap.emplace_back(); }
    void RemoveLevel();
    void AddBlock(int level, const LogicBlock &block);
    void RemoveBlock(int level, int blockIndex);
    void ChangeValue(int key, int value) { blockTypeKinds[key] = value; }

    // Whether the rectangle overlaps a block of the layer (Cross), or lies wholly inside one (Inter). blockIndex receives the first such
    // block, or 0 if there is none.
    bool IsRactCross(int level, const Rect &ract, int &blockIndex) const;
    bool IsRactCross(int level, const Rect &ract) const;
    bool IsRactInter(int level, const Rect &ract, int &blockIndex) const;
    bool IsRactInter(int level, const Rect &ract) const;
    bool FindCurrentPositionBlockIndex(int x, int y, int &levelIndex, int &blockIndex) const; // searches boards, boxes, then goods
};

// Reads and writes level files. The short form has one-letter member names and is the one that ships; the full form uses the names above.
namespace MapData_Json
{
MapData CreateFromJson(std::string_view text);  // reads either form; the exception names the invalid field
std::string ToMapData_Json(const MapData &map); // the short form
std::string ToFullText(const MapData &map);
bool IsShort(std::string_view text);

// Reserved: convert a text from the full form to the short one, and back. They log and return nothing if it is invalid or already
// converted.
std::optional<std::string> MapData2MapData_Json(std::string_view mapData);
std::optional<std::string> MapData_Json2MapData(std::string_view mapData_Json);

MapData LoadLogicMapDataByIndex(ConfigFiles &files, int levelIndex); // of the file; logs and throws if there is no valid file

// Passes the map to `use`. If that throws for an updated file, the packaged one is tried. Throws if neither can be used.
void UseLogicMapData(ConfigFiles &files, int levelIndex, const std::function<void(MapData)> &use);
}
