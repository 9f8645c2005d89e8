/*
 * Builds the fixed parts of the cupboard: its shelves, an optional figure and the boxes. The
 * constructor uses a complete shelf model if there is one, and otherwise assembles each shelf from
 * a board and pieces of trim. The nodes are kept in lists, through which textures are exchanged
 * later and boxes are hidden and shown again. The index of a box is the same in the board's arrays
 * and in boxGameObjects.
 */
#include "game/view/Furniture.h"
#include "data/tables/GameInfo.h"
#include "engine/base/Log.h"
#include "game/play/Level.h"
#include "game/view/Digits.h"
#include "game/view/GoodViews.h"
#include "game/view/LevelStage.h"
#include <algorithm>
#include <map>

static constexpr float edge = 0.3f; // thickness of the trim

// The shelves that are built of boards. In a straight row with boxes they are joined into one, so the floor has no holes between boxes.
static std::vector<LogicBlock> BuiltShelves(const MapData &map)
{
    const std::vector<LogicBlock> &boxes = map.logicMap[1].blocks;
    const bool isStraight = std::ranges::all_of(map.boardAngles, [](auto angle) { return angle == 0; });
    std::vector<LogicBlock> shelves;
    for(LogicBlock shelf : map.logicMap[0].blocks)
    {
        const float row = shelf.ract.y;
        if(shelf.type != LogicBlockType::ShelfBlock)
            continue;
        // A box belongs to the shelf one row below it. Rows without boxes keep their gaps.
        if(isStraight && std::ranges::any_of(boxes, [row](const LogicBlock &box) { return box.ract.y == row + 1; }))
        {
            // Each shelf of such a row is widened to the whole map, so an earlier one is dropped
            // first. Two shelves of width 3 on a map of width 8 leave a single board of width 8.
            std::erase_if(shelves, [row](const LogicBlock &other) { return other.ract.y == row; });
            shelf.ract.x = 0;
            shelf.ract.width = map.mapSize.x;
        }
        shelves.push_back(shelf);
    }
    return shelves;
}

// Shelves that are as wide as the cupboard shade its wall. Others stand before it, so that only floor and ceiling do.
scene::Cupboard Furniture::Inside(bool isPrebuilt) const
{
    constexpr float floor = -1.8f, ceiling = 41; // of the rooms' model
    const MapData &map = stage.level.board.mapData;
    std::map<float, float> widths; // of the boards in each row; a belt replaces the lowest
    for(const LogicBlock &shelf : BuiltShelves(map))
        widths[shelf.ract.y] += shelf.ract.width;
    // A row may be one column short: boards of widths 3 and 4 still fill a map of width 8. Any
    // tilted board or rows beyond the screen rule out a full cupboard.
    const bool isFull = !map.overScreenRow && (widths.contains(0) || stage.level.belt) &&
                        std::ranges::all_of(map.boardAngles, [](auto angle) { return angle == 0; }) &&
                        std::ranges::all_of(widths, [&](const auto &row) { return row.second >= map.mapSize.x - 1; });
    // The distance between shelves is the whole height of the room here, so no shelf shades the
    // wall between floor and ceiling.
    scene::Cupboard inside = {.left = 0, .width = 29, .floor = floor, .depth = BoardGeometry::Depth, .shelves = ceiling - floor};
    if(isFull || isPrebuilt)
    {
        inside.floor = stage.geometry.GetUnifyScale();
        inside.shelves = GameDropLineLogicUtils::intervalY * stage.geometry.GetUnifyScale();
    }
    return inside;
}

Furniture::Furniture(const LevelStage &stage, const GameInfo &levelInfo) : stage(stage)
{
    const Board &board = stage.level.board;
    // The pointer becomes a flag. A shelfMode without a model is logged and leads to boards, while
    // an empty one leads to them silently.
    const bool isPrebuilt = stage.models.Find(levelInfo.shelfMode);
    if(isPrebuilt)
        AddPrebuiltShelf(levelInfo);
    else if(!levelInfo.shelfMode.empty())
        Log::Error("there is no shelf model {0}; boards are built instead", levelInfo.shelfMode);
    // A prebuilt shelf counts as a full cupboard here, whatever the map's rows look like.
    stage.world.cupboard = Inside(isPrebuilt);
    for(const LogicBlock &shelf : BuiltShelves(board.mapData))
        if(!isPrebuilt)
        {
            AddFrontBoard(shelf, levelInfo);
            if(levelInfo.boardThickness > 0)
                AddBackBoard(shelf, levelInfo);
        }
    // What a drawn cupboard has beside its shelves, such as the eyes of a frog.
    if(const std::string figure = "Figure" + std::to_string(levelInfo.mapDataIndex); stage.models.Find(figure))
        stage.Create(figure, stage.container);
    for(std::size_t i = 0; i < board.boxs.size(); ++i)
        AddBox(int(i), levelInfo);
}

// The model's lowest board is shelfHeight high, so the goods are raised to stand on it.
void Furniture::AddPrebuiltShelf(const GameInfo &levelInfo)
{
    // The model is not a child of the stage's container, so raising the container below moves the
    // goods but not the shelf.
    scene::Node &shelf = stage.Create(levelInfo.shelfMode, *stage.world.root.Find("OthersContainer"));
    shelf.SetScale(stage.container.Scale());
    shelf.SetRotation(Vec3(0, 180, 0));
    shelf.SetPosition(stage.container.Position());
    // This has to come after the shelf has taken the container's position. A shelfHeight of 1
    // changes nothing, and 1.5 raises the container by half a scaled unit.
    stage.container.SetPosition(stage.container.Position() + Vec3(0, (levelInfo.shelfHeight - 1) * stage.geometry.GetUnifyScale(), 0));
}

void Furniture::AddFrontBoard(const LogicBlock &shelf, const GameInfo &levelInfo)
{
    const Vec3 position = stage.geometry.GetBlockRealPosition(shelf.ract) + Vec3(0, 1, 0);
    const Vec3 size(shelf.ract.width, edge, BoardGeometry::Depth);
    scene::Node &board = AddBoard(shelf, position, size, Vec4(size.x / size.z, 1, 0, 0), levelInfo);
    // Set after AddBoard, which may replace the whole material of the cube.
    board.Find("Cube")->material.ground = 1; // a dark surface, before which the goods stand out
    // Trim is a child of the scaled board, so its thickness is divided by the board's size. On a
    // board of width 6, x is 0.05, which the scale turns back into 0.3.
    const float x = edge / size.x, z = edge / size.z;
    const Trim trims[] = {
        {"BoardOutLine", {1, 0, 0}, {x, 1, 1}, {}},     {"BoardOutLine", {0, 0, 0}, {-x, 1, 1}, {}},
        {"BoardOutLine", {0, 0, 0}, {1, 1, -z}, {}},    {"Chamfer", {0, 0, 0}, {x, 1, z}, {}},
        {"Chamfer", {1, 0, 0}, {z, 1, x}, {0, -90, 0}},
    };
    InitShelfLine(board, trims, levelInfo);
    // Only front boards are listed here, so back boards stay visible while the boxes are hidden.
    BoxBoardGameObjects.push_back(&board);
}

// Adds an upright board at the rear end of a shelf.
void Furniture::AddBackBoard(const LogicBlock &shelf, const GameInfo &levelInfo)
{
    constexpr float rowHeight = 8; // backs as high as a row join to a silhouette, which gets a thick outline
    // The boardThickness is used as the height of the back. A value of 8 gives a height of 7.6 and
    // an outline of 0.75, a value of 2 gives 2 and 0.3.
    const bool joins = levelInfo.boardThickness >= rowHeight;
    // Its upper edge stays below the surface of the next shelf, where it would flicker.
    const float width = shelf.ract.width, height = joins ? rowHeight - 0.4f : levelInfo.boardThickness;
    const Vec3 position = stage.geometry.GetBlockRealPosition(shelf.ract, BoardGeometry::Depth) + Vec3(0, 0.7f, 0);
    // The negative height turns the board upwards from its position. Trim at y = -1 therefore lies
    // on its upper edge.
    scene::Node &board = AddBoard(shelf, position, Vec3(width, -height, -1), Vec4(1, height / width, 0, 0), levelInfo);
    const float thick = joins ? 2.5f * edge : edge, x = thick / width, y = thick / height;
    constexpr float unit = 1.f / 3; // the trim's models are three units high
    const Trim trims[] = {
        {"BoardOutLine", {1, 0, 0}, {x, unit, 1}, {}},        {"BoardOutLine", {0, 0, 0}, {-x, unit, 1}, {}},
        {"BoardOutLine", {0, -1, 0}, {1, y * unit, 1}, {}},   {"Chamfer", {0, -1, 0}, {x, -unit, -y}, {90, 0, 0}},
        {"Chamfer", {1, -1, 0}, {-x, -unit, -y}, {90, 0, 0}},
    };
    InitShelfLine(board, trims, levelInfo);
}

// Creates the part that front and back boards have in common and lists it for ChangeBoardTexture.
// Position and size are those of the container's space.
scene::Node &Furniture::AddBoard(const LogicBlock &shelf, Vec3 position, Vec3 size, Vec4 tiling, const GameInfo &levelInfo)
{
    scene::Node &board = stage.Create("Board", stage.container), &cube = *board.Find("Cube");
    board.SetPosition(position);
    board.SetRotation(stage.geometry.GetBlockRealRotation(shelf.ract));
    board.SetScale(size);
    if(const scene::Material *wood = stage.models.FindMaterial(levelInfo.shelfMaterial))
        cube.material = *wood;
    // Must follow the assignment of the wood, which would overwrite the tiling. Without such a
    // material the model keeps its own.
    cube.material.tiling = tiling;
    BoardGameObjects.push_back(&board);
    return board;
}

// Positions and scales of the trim are relative to the board, so 1 means its full extent. Each
// piece is listed, so that its texture can be changed apart from that of the boards.
void Furniture::InitShelfLine(scene::Node &board, std::span<const Trim> trims, const GameInfo &levelInfo)
{
    for(const Trim &trim : trims)
    {
        scene::Node &piece = stage.Create(trim.name, board);
        piece.SetPosition(trim.at);
        piece.SetScale(trim.scale);
        piece.SetRotation(trim.rotation);
        if(const scene::Material *wood = stage.models.FindMaterial(levelInfo.shelfLineMaterial))
            piece.material = *wood;
        BoardLineGameObjects.push_back(&piece);
    }
}

// A negative texture leaves that group as it is, so boards and trim can be changed separately.
void Furniture::ChangeBoardTexture(int BoardTexture, int BoardLineTexture)
{
    if(BoardTexture >= 0)
        for(scene::Node *board : BoardGameObjects)
            board->Find("Cube")->material.texture = BoardTexture;
    if(BoardLineTexture >= 0)
        for(scene::Node *piece : BoardLineGameObjects)
            piece->material.texture = BoardLineTexture;
}

void Furniture::InitShelfCoverBoard(float y)
{
    const MapData &map = stage.level.board.mapData;
    // The node is created at the first call; later calls move and resize the same one.
    if(!cover)
        cover = &stage.container.Add("ShelfCoverBoard");
    cover->layer = scene::Layer::Target;
    // The centre is scaled with the node: on a map of width 10 it lies at x = 5, and vertically in
    // the middle of the rows beyond the screen.
    cover->box = {.center = Vec3(0.5f, 0.5f, -4)}; // in front of all goods
    cover->SetPosition(Vec3(0, y + 1, 0));
    cover->SetScale(Vec3(map.mapSize.x, map.overScreenRow, 1));
}

void Furniture::AddBox(int index, const GameInfo &levelInfo)
{
    scene::Node &box = stage.Create("Box", stage.container);
    box.SetPosition(stage.geometry.GetBlockRealPosition(stage.level.board.boxs[index]));
    stage.Create(stage.models.Find(levelInfo.BoxMode) ? levelInfo.BoxMode : "box1", *box.Find("Container"));
    const int count = stage.level.board.boxBlockMaxCounts[index];
    // Draws the lines between the goods, one fewer than there are goods. With 3 goods they stand
    // at -0.25 and 0.25 on a bar that reaches from -0.75 to 0.75.
    for(int i = 1; i < count; ++i)
        stage.Create("BoxGoodsLine", *box.Find("MyCanvas/Progress")).SetPosition(Vec3(1.5f * i / count - 0.75f, 0, 0));
    boxGameObjects.push_back(&box);
}

void Furniture::RefreshBoxBlock()
{
    const Board &board = stage.level.board;
    for(std::size_t i = 0; i < boxGameObjects.size(); ++i)
    {
        const int left = int(board.boxBlocks[i].size()), atFirst = board.boxBlockMaxCounts[i];
        // A box that had no goods at first gets an empty bar instead of a division by zero.
        boxGameObjects[i]->Find("MyCanvas/Progress")->material.fill = atFirst ? float(left) / float(atFirst) : 0;
        RefreshMyFont(stage.models, *boxGameObjects[i]->Find("MyCanvas/MyUIFont"), left);
    }
}

// Hides boxes, front boards and the first good of each box if at least one box still has goods,
// and returns whether it did. If all are empty, boxes and boards are made visible instead.
bool Furniture::HideBoxes(GoodViews &goods)
{
    bool any = false;
    for(const Goods &box : stage.level.board.boxBlocks)
        if(!box.empty())
        {
            goods.ViewOf(*box[0]).holder->SetActive(false);
            any = true;
        }
    for(scene::Node *box : boxGameObjects)
        box->SetActive(!any);
    for(scene::Node *board : BoxBoardGameObjects)
        board->SetActive(!any);
    return any;
}

// Undoes HideBoxes. The boards are back at once, the boxes grow from 0.4 to full size, and the
// first good of each box that still has any pops up.
void Furniture::ShowBoxesCo(GoodViews &goods)
{
    NodeTweens &tweens = stage.tweens;
    for(scene::Node *board : BoxBoardGameObjects)
        board->SetActive(true);
    for(scene::Node *box : boxGameObjects)
    {
        box->SetActive(true);
        box->Find("Container")->SetScale(0.4f);
        tweens.TweenScaleFunction(*box->Find("Container"), Vec3(1), 0.2f, Curve::easeOutQuad);
    }
    for(const Goods &box : stage.level.board.boxBlocks)
        if(!box.empty())
        {
            scene::Node &holder = *goods.ViewOf(*box[0]).holder;
            holder.SetActive(true);
            goods.PopUp(holder, 0.2f);
        }
}
