#include "game/view/Furniture.h"
#include "data/tables/GameInfo.h"
#include "game/play/Level.h"
#include "game/view/Digits.h"
#include "game/view/GoodViews.h"
#include "game/view/LevelStage.h"

Furniture::Furniture(const LevelStage &stage, const GameInfo &levelInfo) : stage(stage)
{
    const Board &board = stage.level.board;
    for(const LogicBlock &shelf : board.mapData.logicMap[0].blocks)
        if(shelf.type == LogicBlockType::ShelfBlock)
            AddBoard(shelf, levelInfo);
    for(std::size_t i = 0; i < board.boxs.size(); ++i)
        AddBox(int(i), levelInfo);
}

void Furniture::AddBoard(const LogicBlock &shelf, const GameInfo &levelInfo)
{
    constexpr float edge = 0.3f;
    const BoardGeometry::CellPosition cell = stage.geometry.Cell(shelf.ract);
    const Vec3 size(shelf.ract.width, shelf.ract.y == 0 ? 4 : edge, BoardGeometry::Depth);
    scene::Node &board = stage.Create("Board", stage.container);
    board.SetPosition(cell.position + Vec3(0, 1, 0));
    board.SetRotation(cell.rotation);
    board.SetScale(size);
    if(scene::Node *cube = board.Find("Cube"))
    {
        if(const scene::Material *wood = stage.models.FindMaterial(levelInfo.shelfMaterial))
            cube->material = *wood;
        cube->material.tiling = Vec4(size.x / size.z, 1, 0, 0);
    }

    struct Trim
    {
        const char *name;
        Vec3 at, scale;
        float turn;
    };
    const Trim trims[] = {
        {"BoardOutLine", {1, 0, 0}, {edge / size.x, 1, 1}, 0},          {"BoardOutLine", {0, 0, 0}, {-edge / size.x, 1, 1}, 0},
        {"BoardOutLine", {0, 0, 0}, {1, 1, -edge / size.z}, 0},         {"Chamfer", {0, 0, 0}, {edge / size.x, 1, edge / size.z}, 0},
        {"Chamfer", {1, 0, 0}, {edge / size.z, 1, edge / size.x}, -90},
    };
    for(const Trim &trim : trims)
    {
        scene::Node &piece = stage.Create(trim.name, board);
        piece.SetPosition(trim.at);
        piece.SetScale(trim.scale);
        piece.SetRotation(Vec3(0, trim.turn, 0));
        if(const scene::Material *wood = stage.models.FindMaterial(levelInfo.shelfLineMaterial))
            piece.material = *wood;
    }
}

void Furniture::AddBox(int index, const GameInfo &levelInfo)
{
    scene::Node &box = stage.Create("Box", stage.container);
    box.SetPosition(stage.geometry.Cell(stage.level.board.boxs[index]).position);
    stage.Create(stage.models.Find(levelInfo.BoxMode) ? levelInfo.BoxMode : "box1", *box.Find("Container"));
    const int count = stage.level.board.boxBlockMaxCounts[index];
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
        boxGameObjects[i]->Find("MyCanvas/Progress")->material.fill = atFirst ? float(left) / float(atFirst) : 0;
        RefreshMyFont(stage.models, *boxGameObjects[i]->Find("MyCanvas/MyUIFont"), left);
    }
}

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
    return any;
}

void Furniture::ShowBoxesCo(GoodViews &goods)
{
    NodeTweens &tweens = stage.tweens;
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
            tweens.Motion(holder, 0.5f, [&holder](float t) {
                const float grow = (t - 0.4f) / 0.4f, settle = (t - 0.8f) / 0.2f;
                holder.SetScale(grow < 0     ? 0.01f
                                : settle < 0 ? 0.4f + 0.7f * Curve::easeOutQuad(grow)
                                             : 1.1f - 0.1f * Curve::easeOutQuad(settle));
            });
        }
}
