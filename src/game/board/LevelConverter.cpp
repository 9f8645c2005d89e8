/*
 * Translates between the block map of a level and a flat record of containers and goods, measured
 * in half cells so that a border of 1 fits around the contents of a container. ConvertToLevelInfo
 * reads boxes first, then shelves, then goods, because shelves merge into boxes that are already
 * listed and goods look up the container they stand in. It ends by counting the goods sizes, and
 * the way back through ConvertToMapData relies on the layer count from that step. The string
 * methods print single cells.
 */
#include "game/board/LevelConverter.h"
#include "data/levels/MapData.h"
#include "engine/base/Text.h"

using LevelConverter::containerThickness;

// The values stand in a fixed order without names, so a reader must know the positions; ToString
// keeps the same order and labels each value.
std::string ContainerCell::ToRawString() const
{
    return Format("{0},{1},{2},{3},{4},{5},{6},{7},{8},{9},{10},{11},{12}", x, y, width, height, type, attachment, attachmentDetail, angle,
                  axis, unitX, unitY, unitWidth, unitHeight);
}

std::string ContainerCell::ToString() const
{
    return Format("x is : {0},y is : {1},width is : {2},height is : {3},type is : {4},attachment is : {5},attachmentDetail is : {6},"
                  "angle is : {7},axis is : {8},unitX is : {9},unitY is : {10},unitWidth is : {11},unitHeight is : {12}",
                  x, y, width, height, type, attachment, attachmentDetail, angle, axis, unitX, unitY, unitWidth, unitHeight);
}

std::string GoodsCell::ToRawString() const
{
    return Format("{0},{1},{2},{3},{4},{5},{6},{7},{8}", x, y, width, height, layer, type, attachment, attachmentDetail, kindId);
}

std::string GoodsCell::ToString() const
{
    return Format("x is : {0},y is : {1},width is : {2},height is : {3},layer is : {4},type is : {5},attachment is : {6},"
                  "attachmentDetail is : {7},kindId is : {8}",
                  x, y, width, height, layer, type, attachment, attachmentDetail, kindId);
}

void EditLevelInfo::CalculateGoodsSizeInfo()
{
    // Starting from zero lets the method run again after the goods have changed. Sizes are listed
    // in the order in which they are first met.
    layerCount = 0;
    goodsSizeCounts.clear();
    for(const GoodsCell &goods : goodsInfos)
    {
        if(goods.type != 1)
            continue;
        // This is the highest layer index plus one, not the number of layers in use: goods on
        // layers 0 and 3 alone give 4.
        layerCount = std::max(layerCount, goods.layer + 1);
        const auto same = [&](const SizeCount &size) { return size.width == goods.width && size.height == goods.height; };
        const auto known = std::find_if(goodsSizeCounts.begin(), goodsSizeCounts.end(), same);
        if(known == goodsSizeCounts.end())
            goodsSizeCounts.push_back({goods.width, goods.height, 1});
        else
            ++known->count;
    }
}

static bool IsOverlapping(const ContainerCell &a, int x, int y, int width, int height)
{
    // Edges that merely touch do not count: a container at y 0 with height 16 and a good at y 16
    // compare 16 < 16.
    return a.IsXCross(x, width) && std::max(a.y, y) < std::min(a.y + a.height, y + height);
}

static ContainerCell ToContainer(const LogicBlock &block)
{
    // Doubles the cells and adds a border on both sides: a shelf 5 wide and 1 high becomes 12 by
    // 4. Fractions of a cell are cut off before doubling.
    return {.x = 2 * int(block.ract.x),
            .y = 2 * int(block.ract.y),
            .width = 2 * int(block.ract.width) + 2 * containerThickness,
            .height = 2 * int(block.ract.height) + 2 * containerThickness};
}

// Merges a fixed shelf under a box into the box.
static bool Absorb(std::vector<ContainerCell> &boxes, const ContainerCell &board)
{
    // The first matching box takes the shelf. It keeps its own rectangle, while the unit fields
    // store that of the shelf, before ConvertToLevelInfo can raise the shelf's height to 16.
    for(ContainerCell &box : boxes)
        if(box.type == ContainerCell::Box && box.y == board.y && IsOverlapping(box, board.x, board.y, board.width, board.height))
        {
            box.attachment = board.attachment;
            box.attachmentDetail = board.attachmentDetail;
            box.angle = board.angle;
            box.axis = board.axis;
            box.unitX = board.x;
            box.unitY = board.y;
            box.unitWidth = board.width;
            box.unitHeight = board.height;
            return true;
        }
    return false;
}

std::optional<EditLevelInfo> LevelConverter::ConvertToLevelInfo(const MapData &mapData)
{
    // Layer 0 holds the shelves, layer 1 the boxes, and goods start at layer 2.
    if(mapData.logicMap.size() < 3)
        return std::nullopt;
    EditLevelInfo level;
    level.mapWidth = 2 * int(mapData.mapSize.x) + 2;
    level.mapHeight = 2 * int(mapData.mapSize.y) + 2;
    level.overScreenRow = 2 * mapData.overScreenRow;

    for(const LogicBlock &block : mapData.logicMap[1].blocks)
    {
        ContainerCell &box = level.containerInfos.emplace_back(ToContainer(block));
        // A box lies one cell above its shelf. Lowering it by 2 gives both the same y, which
        // Absorb compares: a shelf in row 4 gives 8, and its box in row 5 gives 10 - 2 = 8.
        box.y -= 2;
        box.type = ContainerCell::Box;
    }
    // The lists may be shorter than the list of shelves; a missing entry reads as a default value.
    const auto entry = [](const auto &list, std::size_t i) {
        return i < list.size() ? list[i] : typename std::decay_t<decltype(list)>::value_type();
    };
    // The records belong to the shelves by index, so a shelf that is merged into a box still uses
    // up its index.
    for(std::size_t i = 0; i < mapData.logicMap[0].blocks.size(); ++i)
    {
        const LogicBlock &block = mapData.logicMap[0].blocks[i];
        const ShelfFunctionRecord function = entry(mapData.shelfFunctionRecords, i);
        ContainerCell board = ToContainer(block);
        board.type = int(block.type) - 1;
        board.attachment = int(function.shelfFunctionType);
        board.attachmentDetail = function.shelfFunctionNum;
        board.angle = entry(mapData.boardAngles, i);
        board.axis = entry(mapData.boardAxis, i);
        if(board.type == ContainerCell::Shelf && Absorb(level.containerInfos, board))
            continue;
        // With a height of 4, a good drawn some rows above the shelf would not overlap it and
        // would miss the correction of its y below.
        if(board.height == 4) // a shelf of one row; its goods stand in the eight rows above it
            board.height = 16;
        level.containerInfos.push_back(board);
    }

    for(std::size_t layer = 2; layer < mapData.logicMap.size(); ++layer)
        for(const LogicBlock &block : mapData.logicMap[layer].blocks)
        {
            // The border shifts goods inwards: a good in column 3, row 5 gets x = 7 and y = 9,
            // just inside a container at x = 6, y = 8.
            GoodsCell goods{.x = 2 * int(block.ract.x) + containerThickness,
                            .y = 2 * int(block.ract.y) - containerThickness,
                            .width = 2 * int(block.ract.width),
                            .height = 2 * int(block.ract.height),
                            .layer = int(layer) - 2,
                            .type = block.type == LogicBlockType::FullBlock || block.type == LogicBlockType::NotFullBlock,
                            .attachment = int(block.blockFunctionType),
                            .attachmentDetail = block.blockFunctionNum,
                            .kindId = block.fixedGroupId};
            // The first container that overlaps puts the good on its lower border, whatever row
            // the good was drawn in. Boxes are listed before shelves, so they win. A good that
            // overlaps no container keeps its y.
            for(const ContainerCell &container : level.containerInfos)
                if(IsOverlapping(container, goods.x, goods.y, goods.width, goods.height))
                {
                    goods.y = container.y + 1;
                    break;
                }
            level.goodsInfos.push_back(goods);
        }
    level.CalculateGoodsSizeInfo();
    for(const auto &[width, kinds] : mapData.blockTypeKinds)
        level.widthGroups.push_back({2 * width, kinds});
    return level;
}

MapData LevelConverter::ConvertToMapData(const EditLevelInfo &levelInfo)
{
    // Takes off the border and the doubling: a width of 22 becomes 22 / 2 - 1 = 10 cells.
    MapData map({float(levelInfo.mapWidth / 2 - 1), float(levelInfo.mapHeight / 2 - 1)});
    map.overScreenRow = levelInfo.overScreenRow / 2;
    map.logicMap.resize(levelInfo.layerCount + 2);
    for(const ContainerCell &container : levelInfo.containerInfos)
    {
        // A skipped container adds neither a shelf nor a record, which keeps both lists in step.
        if(container.type < ContainerCell::Shelf || container.type > ContainerCell::DropShelf)
            continue;
        const Rect board{float(container.x / 2), float(container.y / 2), float((container.width - 2 * containerThickness) / 2), 1};
        map.AddBlock(0, {.ract = board,
                         .type = container.type == ContainerCell::DropShelf ? LogicBlockType::DropShelfBlock : LogicBlockType::ShelfBlock});
        // A box is split again into a shelf and a box one row higher, the reverse of the lowering
        // by 2 in ConvertToLevelInfo.
        if(container.type == ContainerCell::Box)
            map.AddBlock(1, {.ract = {board.x, board.y + 1, board.width, 6}, .type = LogicBlockType::BoxBlock});
        map.shelfFunctionRecords.push_back({ShelfFunctionType(container.attachment), container.attachmentDetail});
        map.boardAngles.push_back(container.angle);
        map.boardAxis.push_back(container.axis);
    }
    // layerCount must exceed the layer of each good, or `at` throws std::out_of_range.
    for(const GoodsCell &goods : levelInfo.goodsInfos)
        map.logicMap.at(goods.layer + 2)
            .blocks.push_back({.ract = {float((goods.x - containerThickness) / 2), float((goods.y + containerThickness) / 2),
                                        float(goods.width / 2), float(goods.height / 2)},
                               .blockFunctionType = BlockFunctionType(goods.attachment),
                               .blockFunctionNum = goods.attachmentDetail,
                               .fixedGroupId = goods.kindId});
    for(const auto &[width, kinds] : levelInfo.widthGroups)
        map.ChangeValue(width / 2, kinds);
    return map;
}
