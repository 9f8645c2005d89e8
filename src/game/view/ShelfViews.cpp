#include "game/view/ShelfViews.h"
#include "engine/scene/Models.h"
#include "engine/scene/Node.h"
#include "game/board/BoardGeometry.h"
#include "game/play/Level.h"
#include "game/view/Digits.h"
#include "frame/EffectConfig.h"
#include "game/view/NodeTweens.h"

using scene::Node;

static constexpr float time1 = 1;

ShelfViews::ShelfViews(const scene::Models &models, Node &container, NodeTweens &tweens, const Level &level, const std::string &look)
    : models(models), container(container), tweens(tweens), level(level)
{
    for(ShelfLine *line : level.shelves->Standing())
        Add(*line, look);
    for(const auto &[line, left] : level.functions->lockBoards)
        SetLocks(*line, left);
    for(const auto &[line, open] : level.functions->curtainShelfDic)
        SetCurtain(*line, open, 0);
    for(ShelfLine *line : level.functions->linkBoards)
    {
        Node &flower = *models.Create("LinkFlower", *views[line].board);
        flower.SetPosition(Vec3(0, 2.3f, -0.7f));
        if(Node *ribbon = flower.Find("line"))
            ribbon->SetScale(Vec3(float(line->width) / 9, 0.6f, 1));
        if(Node *bow = flower.Find("flower"))
            bow->SetPosition(Vec3(float(line->width) * 0.5f, 0, 0));
        views[line].flower = &flower;
    }
    RefreshLayers();
}

Vec3 ShelfViews::Place(const ShelfLine &line) const
{
    const Vec2 corner = {float(line.x), float(line.y)};
    return BoardGeometry::CalculateCellPosition(level.board.mapData, line.Ract(), line.angle, line.axis, corner, 0).position +
           Vec3(0, 1, 0);
}

void ShelfViews::Add(ShelfLine &line, const std::string &look)
{
    View &view = views[&line];
    view.board = models.Create("DropBoard", container);
    view.board->SetPosition(Place(line));
    const Vec2 corner = {float(line.x), float(line.y)};
    view.board->SetRotation(
        BoardGeometry::CalculateCellPosition(level.board.mapData, line.Ract(), line.angle, line.axis, corner, 0).rotation);
    view.frame = models.Create(models.Find(look) ? look : "xialuo_full", *view.board->Find("LeftBottom/ModelContaner"));
    const float width = float(line.width);
    for(const char *part : {"tfRightDown", "tfRight", "tfRightUp"})
        if(Node *piece = view.frame->Find(part))
            piece->SetPosition(Vec3(-width, piece->Position().y, piece->Position().z));
    for(const char *part : {"tfUp", "tfDown", "tfBack"})
        if(Node *piece = view.frame->Find(part))
            piece->SetScale(Vec3(width, piece->Scale().y, piece->Scale().z));
    if(line.isMultiLayer)
        if(Node *back = view.frame->Find("tfBack"))
            if(const scene::Material *blue = models.FindMaterial("matBlue"))
                back->material = *blue;
}

void ShelfViews::RefreshLayers()
{
    for(auto &[line, view] : views)
        if(Node *badge = view.frame->Find("tfLayer"))
        {
            badge->SetActive(line->isMultiLayer && line->layerDepth.size() > 0);
            if(Node *font = badge->Find("tfMyUIFont"))
                ShowNumber(models, *font, int(line->layerDepth.size()), "小数-");
        }
}

void ShelfViews::Move(ShelfLine &line, bool falls)
{
    tweens.Position(*views[&line].board, Place(line), falls ? EffectConfig::DropDuration.Value() : time1,
                    falls ? Curve::fall : Curve::smooth);
}

void ShelfViews::Remove(ShelfLine &line) { views[&line].board->SetActive(false); }

void ShelfViews::Restore(ShelfLine &line)
{
    View &view = views[&line];
    view.board->SetActive(true);
    view.board->SetPosition(Place(line));
    if(Node *body = view.board->Find("LeftBottom"))
    {
        body->SetScale(Vec3(1, 0.01f, 1));
        tweens.Scale(*body, Vec3(1), time1);
    }
}

// Bars before the goods, spread over the height of the shelf. The upper ones break first.
void ShelfViews::SetLocks(ShelfLine &line, int left)
{
    View &view = views[&line];
    const float scale = float(line.width) / 9.5f;
    if(view.locks.empty() && left > 0)
    {
        for(int i = 0; i < left; ++i)
        {
            Node &bar = *models.Create("BoardBreakAnimation", *view.board);
            bar.SetPosition(Vec3(0, 7.f * float(i + 1) / float(left + 1), -0.5f));
            bar.SetRotation(Vec3(0, 180, 0));
            bar.SetScale(Vec3(scale, 1, 1));
            view.locks.push_back(&bar);
        }
        view.label = models.Create("BoxLock", *view.board);
        view.label->SetScale(Vec3(scale, 1, 1));
    }
    for(; int(view.locks.size()) > left; view.locks.pop_back())
    {
        Node &bar = *view.locks.back(); // it tips over and falls out of the picture
        tweens.Rotation(bar, FromEuler(Vec3(0, 180, 35)), 0.3f);
        tweens.Position(bar, bar.Position() + Vec3(0, -12, -3), 0.4f, Curve::easeInQuad, [&bar] { bar.Destroy(); });
    }
    if(left == 0 && view.label)
    {
        view.label->Destroy();
        view.label = nullptr;
    }
}

void ShelfViews::BreakLink(ShelfLine &line)
{
    if(Node *flower = std::exchange(views[&line].flower, nullptr))
    {
        tweens.Scale(*flower, Vec3(1.2f, 1.2f, 1), 0.1f, Curve::smooth,
                     [this, flower] { tweens.Scale(*flower, Vec3(1, 0.01f, 1), 0.25f, Curve::smooth, [flower] { flower->Destroy(); }); });
    }
}

// Two halves that shrink to their outer edges.
void ShelfViews::SetCurtain(ShelfLine &line, bool open, float time)
{
    View &view = views[&line];
    const float width = float(line.width), folded = 0.56f / width;
    if(!view.curtain)
    {
        view.curtain = &view.board->Add("Curtain");
        view.curtain->SetPosition(Vec3(0, 0, -0.9f));
        view.curtain->SetScale(Vec3(width, 7, 1));
        for(const bool right : {false, true})
        {
            Node &half = view.curtain->Add(right ? "rightBoard" : "leftBoard");
            half.SetPosition(Vec3(right, 0, 0));
            half.SetScale(Vec3(right ? -0.5f : 0.5f, 1, 1));
            models.Create("CurtainDoorBoard", half)->name = "board";
            Node &handle = *models.Create("CurtainDoorHandle", half);
            handle.name = "boardHandle";
            handle.SetPosition(Vec3(1, 0, 0));
            handle.SetScale(Vec3(11.2f / width, 1, 1));
        }
    }
    for(const char *half : {"leftBoard", "rightBoard"})
    {
        Node &side = *view.curtain->Find(half);
        tweens.Scale(*side.Find("board"), Vec3(open ? folded : 1, 1, 1), time);
        tweens.Position(*side.Find("boardHandle"), Vec3(open ? folded : 1, 0, 0), time);
    }
}
