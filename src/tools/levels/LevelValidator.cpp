/*
 * Checks level tables against map files and model tables and writes the results as text reports.
 * Most public checks walk through one table, load the map of each row, gather text from the
 * smaller checks and write one file at the end. Layer 0 of a map holds boards, layer 1 boxes, and
 * the layers from 2 on goods. The position helpers link these layers by comparing rectangles in
 * whole units.
 */
#include "tools/levels/LevelValidator.h"
#include "data/levels/MapData.h"
#include "data/tables/Csv.h"
#include "data/tables/DailyLevelInfo.h"
#include "data/tables/DungeonLevelInfo.h"
#include "data/tables/GameInfo.h"
#include "data/tables/GoodModelInfo.h"
#include "data/tables/LevelInfoVariants.h"
#include "data/tables/ModelCollectionInfo.h"
#include "data/tables/RewardSetInfo.h"
#include "data/tables/UnlockModesInfo.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Log.h"
#include "game/board/LevelCheckUtils.h"
#include <algorithm>
#include <filesystem>

static constexpr int rowDistance = 8, boxHeight = 6;
static constexpr const char *duplicateModel = "  模型ID:{0}重复使用！", *missingFile = "关卡文件{0}丢失！\n";

// ---- positions ----

template <class Test> static int FindFirst(const LogicLevel &layer, Test test)
{
    // The result is an index into this very layer, or -1 if nothing matches.
    const auto found = std::find_if(layer.blocks.begin(), layer.blocks.end(), [&](const LogicBlock &block) { return test(block.ract); });
    return found == layer.blocks.end() ? -1 : int(found - layer.blocks.begin());
}

// The block must lie within the width of the board and exactly one unit above it. On a board with
// x 0, width 9 and y 8, a block 4 wide at x 5, y 9 stands; at x 6 it sticks out. Fractions are cut
// off first.
static bool StandsOn(const Rect &block, const Rect &board)
{
    return int(block.x) >= int(board.x) && int(block.Right()) <= int(board.Right()) && int(block.y) == int(board.y + 1);
}

// Looks for a block on a given board; GetBlockOnBoardIndex1 goes the other way and looks for the
// board under a given block.
int LevelValidator::GetBlockOnBoardIndex(const LogicLevel &blockLevel, const LogicBlock &board)
{
    return FindFirst(blockLevel, [&](const Rect &block) { return StandsOn(block, board.ract); });
}

int LevelValidator::GetBlockOnBoardIndex1(const LogicLevel &boardLevel, const LogicBlock &mode)
{
    return FindFirst(boardLevel, [&](const Rect &board) { return StandsOn(mode.ract, board); });
}

// Only the lower left corner of the good is compared, and all edges of the box count as inside.
int LevelValidator::GetBlockOnBoxIndex(const LogicLevel &boxLevel, const LogicBlock &mode)
{
    const int x = int(mode.ract.x), y = int(mode.ract.y);
    return FindFirst(boxLevel, [&](const Rect &box) {
        return x >= int(box.x) && x <= int(box.Right()) && y >= int(box.y) && y <= int(box.y + boxHeight);
    });
}

// ---- level files ----

std::optional<MapData> LevelValidator::Load(int mapIndex) const
try
{
    // Damaged files end up like lost ones: the callers just see an empty result.
    return MapData_Json::LoadLogicMapDataByIndex(tables.files, mapIndex);
}
catch(const std::exception &)
{
    return std::nullopt;
}

// Reports goods that float, boards without goods and uneven distances between rows. A map that
// cannot be loaded yields a single finding.
std::string LevelValidator::CheckMapData(int mapIndex)
{
    const std::optional<MapData> map = Load(mapIndex);
    if(!map)
        return Finding(missingFile, mapIndex);
    std::string text = Format("关卡文件:{0}", mapIndex);
    Log::Write(Log::Level::Debug, text);

    const LogicLevel &boxes = map->logicMap[1];
    LogicLevel plainBoards;
    std::set<int> rows, usedBoards;
    // Boards that carry a box are set aside: their goods are looked up in the box, and they must
    // not be reported as empty.
    for(const LogicBlock &board : map->logicMap[0].blocks)
        if(GetBlockOnBoardIndex(boxes, board) < 0)
        {
            plainBoards.blocks.push_back(board);
            rows.insert(int(board.ract.y));
        }
    // `usedBoards` holds indices into `plainBoards`, not into layer 0, so the loop below has to
    // count through the same list.
    for(std::size_t layer = 2; layer < map->logicMap.size(); ++layer)
        for(const LogicBlock &goods : map->logicMap[layer].blocks)
            if(const int board = GetBlockOnBoardIndex1(plainBoards, goods); board >= 0)
                usedBoards.insert(board);
            else if(GetBlockOnBoxIndex(boxes, goods) < 0)
                text += Finding("  第{0}层的第{1}行第{2}列的块悬空!", layer, goods.ract.y, goods.ract.x);
    for(int i = 0; i < int(plainBoards.blocks.size()); ++i)
        if(!usedBoards.contains(i))
            text += Finding(" 第{0}行第{1}列的木板上没有物品!", plainBoards.blocks[i].ract.y, plainBoards.blocks[i].ract.x);
    // The set is sorted and free of duplicates, so neighbours in it are neighbouring heights. For
    // 0, 8 and 20 only 20 is reported, being 12 above 8. The text names the distance 8 itself and
    // must change along with rowDistance.
    for(auto row = rows.begin(); row != rows.end(); ++row)
        if(row != rows.begin() && *row - *std::prev(row) != rowDistance)
            text += Finding(" 高度为:{0}的货架和下方货架间距不为8!", *row);
    return text + '\n';
}

// ---- models of a level ----

// The models of each width that a level may use for a player who has passed so many levels.
static std::map<int, std::vector<int>> ModelSupply(const ConfigTables &tables, const GameInfo &level, int passedLevels)
{
    // First everything unlocked up to this point, then without the models that the level rules
    // out. Both steps must be finished before the supply is built, which draws on this set alone.
    std::set<int> usable;
    for(const auto &[passed, row] : *tables.unlockModesInfoDic)
        if(passed <= passedLevels)
            usable.insert(row.unlockModes.begin(), row.unlockModes.end());
    for(const int id : level.unuseMode)
        usable.erase(id);

    std::map<int, std::vector<int>> supply;
    for(const int series : level.modeSeries)
        for(const auto &[id, model] : *tables.goodModelInfoDic)
            if(model.modeSeries == series && usable.contains(id))
                supply[model.modeWidth].push_back(id);
    // Special models must be unlocked as well. One that already came in through its series is not
    // added again, or the supply would look larger than it is.
    for(const int id : level.specialMode)
        if(const GoodModelInfo *model = tables.goodModelInfoDic->Find(id); model && usable.contains(id))
            if(std::vector<int> &list = supply[model->modeWidth]; !std::count(list.begin(), list.end(), id))
                list.push_back(id);
    return supply;
}

// Compares the kinds that the map wants of each width with the usable models. If it wants 5 kinds
// of width 3 and 3 are usable, 2 are reported missing; a surplus is fine.
std::string LevelValidator::CheckSupply(const MapData &map, const GameInfo &level, int passedLevels)
{
    auto supply = ModelSupply(tables, level, passedLevels);
    std::string text = Format("   编辑器关卡号:{0} 共有{1}个快", level.mapDataIndex, LevelCheckUtils::FindAllGoodsBlock(map).size());
    // A width without models gets an empty list from the map's operator[], so all its kinds count
    // as missing.
    for(const auto &[width, kinds] : map.blockTypeKinds)
        if(const int missing = kinds - int(supply[width].size()); missing > 0)
            text += Finding("  宽度为{0}的块差{1}个", width, missing);
    return text + '\n';
}

// Here the number of special models of a width must match the kinds in the map exactly, so a
// surplus is reported too. Repeated and unknown IDs do not count. Widths that only the table has
// are not mentioned.
std::string LevelValidator::CheckSpecialModels(const MapData &map, const GameInfo &level)
{
    std::string text;
    std::set<int> seen;
    std::map<int, int> counts; // by width
    for(const int id : level.specialMode)
        if(!seen.insert(id).second)
            text += Finding(duplicateModel, id);
        else if(const GoodModelInfo *model = tables.goodModelInfoDic->Find(id))
            ++counts[model->modeWidth];
        else
            text += Finding("  模型ID:{0} 商品模型配表中没有！", id);
    for(const auto &[width, kinds] : map.blockTypeKinds)
        if(!counts.contains(width))
            text += Finding("  表中模型没有模型宽度为{0}的块！", width);
        else if(counts[width] != kinds)
            text += Finding("  模型宽度为{0}的块数量不匹配！表中个数为{1}地图中个数为{2}", width, counts[width], kinds);
    return text;
}

// `seen` belongs to the caller and grows with each call. Passing the same set for all rows of a
// table also finds models repeated in different rows, and leaves the set of all models in that
// table.
std::string LevelValidator::CheckDuplicates(const std::vector<int> &models, std::set<int> &seen)
{
    std::string text;
    for(const int id : models)
        if(!seen.insert(id).second)
            text += Finding(duplicateModel, id);
    return text;
}

// ---- the reports ----

static const ConfigTable<LevelInfo> &LevelTable(const ConfigTables &tables, int variant)
{
    // Variants count from 1, entries from 0.
    return *LevelInfoVariants(tables).at(std::size_t(variant - 1));
}

// The folder and the name are joined as they are, so the name must begin with a slash. A file that
// cannot be written ends the check with an exception.
void LevelValidator::WriteReport(const char *name, const std::string &text) const
{
    std::filesystem::create_directories(folder);
    if(!WriteFile(folder + name, text.data(), text.size()))
        throw std::runtime_error(folder + name + ": cannot be written");
}

void LevelValidator::CheckModeNum()
{
    std::string report;
    for(const auto &[id, row] : *LevelTable(tables, levelTable))
    {
        report += Format("关卡表:LevelInfo{0}\n", levelTable) + CheckMapData(row.mapDataIndex);
        // A lost file was already reported by CheckMapData, so it is skipped here. The player who
        // reaches level `id` has passed `id - 1` levels, which decides the unlocked models.
        if(const std::optional<MapData> map = Load(row.mapDataIndex))
            report += Format("第{0}关:", id) + CheckSupply(*map, CloneAs<GameInfo>(row), id - 1);
    }
    WriteReport("/关卡检查数据.txt", report);
}

// All days are checked for a player with the same progress, dailyUnlockLevel. A lost map goes to
// the log and not into the report.
void LevelValidator::CheckDailyModeNum(int dailyUnlockLevel)
{
    std::string report;
    for(const auto &[id, row] : *tables.dailyLevelInfoDic)
    {
        std::vector<std::string> date = Split(row.Day, '/'); // day, month, year
        // A shorter date gets empty parts, so that the three accesses below stay in range.
        date.resize(3);
        if(const std::optional<MapData> map = Load(row.mapDataIndex))
            report += Format("{0}年{1}月{2}日", ToInteger(date[2]), ToInteger(date[1]), ToInteger(date[0])) +
                      CheckSupply(*map, CloneAs<GameInfo>(row), dailyUnlockLevel);
        else
            Log::Write(Log::Level::Error, Finding("关卡文件:{0}丢失！！！", row.mapDataIndex));
    }
    WriteReport("/每日关卡检查数据.txt", report);
}

void LevelValidator::CheckDungeonModeNum()
{
    std::string report;
    for(const auto &[id, row] : *tables.dungeonLevelInfoDic)
    {
        report += Format("副本关卡ID:{0} ", id) + CheckMapData(row.mapDataIndex);
        // Dungeon levels are measured by their list of special models, without regard to what the
        // player has unlocked.
        if(const std::optional<MapData> map = Load(row.mapDataIndex))
            report += CheckSpecialModels(*map, CloneAs<GameInfo>(row)) + '\n';
    }
    WriteReport("/副本关卡检查数据.txt", report);
}

void LevelValidator::CheckCollectModeNum()
{
    std::string report;
    // The order of the loops matters: `unlocked` and `rewarded` must be complete before the
    // collections are checked, and `collected` before the model table. The first two are kept
    // apart, so a model may be in both tables but only once in each.
    std::set<int> unlocked, rewarded, collected;
    for(const auto &[id, row] : *tables.unlockModesInfoDic)
        report += Format("模型解锁配表ID:{0} {1}\n", id, CheckDuplicates(row.unlockModes, unlocked));
    for(const auto &[id, row] : *tables.rewardSetInfoDic)
        if(!row.ModelUnlock.empty())
            report += Format("奖励组合配表ID:{0} {1}\n", id, CheckDuplicates(row.ModelUnlock, rewarded));
    for(const auto &[id, row] : *tables.modelCollectionInfoDic)
    {
        report += Format("方块收集配表ID:{0} ", id);
        // In this table modeSeries is used as a list of model IDs. Each must be new to the
        // collections and be obtainable by an unlock or a reward.
        for(const int model : row.modeSeries)
            if(!collected.insert(model).second)
                report += Finding(duplicateModel, model);
            else if(!unlocked.contains(model) && !rewarded.contains(model))
                report += Finding("  模型ID:{0}无法解锁！", model);
        report += '\n';
    }
    report += "商品模型配表检测结果\n";
    // Each model gets a line, which stays empty if a collection contains it.
    for(const auto &[id, row] : *tables.goodModelInfoDic)
        report += (collected.contains(id) ? "" : Finding("  模型ID:{0} 方块收集配表中没有！", id)) + '\n';
    WriteReport("/收集物品检查数据.txt", report);
}

// Logs the first level found for each map width and writes no report. The map must be tested
// before the insertion, which reads its size and succeeds only for a new width.
void LevelValidator::CheckWidthLevel() const
{
    std::set<float> widths;
    for(const auto &[id, row] : *LevelTable(tables, levelTable))
        if(const std::optional<MapData> map = Load(row.mapDataIndex); map && widths.insert(map->mapSize.x).second)
            Log::Info("宽度：{0}   关卡：{1}  MapIndex:{2}", map->mapSize.x, id, row.mapDataIndex);
}
