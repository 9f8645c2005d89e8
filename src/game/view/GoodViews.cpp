#include "game/view/GoodViews.h"
#include "engine/graphics/Effect.h"
#include "game/play/Level.h"
#include "game/view/Covers.h"
#include "game/view/LevelStage.h"
#include "game/view/ShelfViews.h"
#include <algorithm>

using scene::Node;

namespace
{
constexpr Color goodsColor[] = {{1, 1, 1}, {0.74f, 0.64f, 0.66f}, {0.52f, 0.43f, 0.47f}}; // by layer, the front one first
constexpr std::uint32_t target = 1u << scene::Layer::Target;
constexpr float behindAll = 12; // the depth of a good that no layer shows
const Vec3 rest(0.5f, 0, 0.5f); // of a holder

Block *BlockOf(const scene::Hit &hit)
{
    const Node *root = hit.node->Parent();
    Block *const *block = root ? std::any_cast<Block *>(&root->data) : nullptr;
    return block ? *block : nullptr;
}

// A hanging shelf shows one layer at a time.
bool IsBehindOthers(const Block &block) { return block.shelfLine && block.shelfLine->DepthOf(block) > 0; }

void SetOnBoard(GoodView &view, bool stands)
{
    Node &collider = *view.root->Find("BoxCollider");
    collider.SetActive(stands);
    collider.box->size = Vec3(1);
    view.root->Find("Shadow")->SetActive(stands);
    view.model->material.ground = stands;
}

// A magnet calls for the finger.
void AddBloom(const LevelStage &stage, Node &holder)
{
    Node &bloom = stage.Create("MagnetBloom", holder);
    bloom.SetPosition(Vec3(0, 0.48f, 0));
    bloom.SetRotation(Vec3(0, 180, 0));
    bloom.SetScale(Vec3(2.3f, 2, 1));
    Node &sparks = holder.Add("MagnetBloomEffect");
    sparks.SetPosition(Vec3(0, 0.5f, 0.5f));
    sparks.effect = std::make_unique<Effect>("MagnetBloomEffect");
}
}

// ---- they come and go ----

GoodView &GoodViews::ViewOf(Block &block)
{
    GoodView &view = logicFindGo[&block];
    if(view.root)
        return view;
    const Vec3 size(block.ract.width, block.ract.height, block.ract.width);
    const Pose home = Home(block, behindAll);
    view.root = &stage.Create("AABBBox", *home.parent);
    view.root->data = &block;
    view.root->SetPosition(home.position);
    view.root->SetRotation(home.rotation);
    view.root->SetScale(size);
    view.holder = view.root->Find("Contaner");
    view.model = &stage.Create(stage.level.board.modeNames.at(block.blockId), *view.holder);
    view.model->SetScale(1.f / size);
    if(block.blockType == BlockType::magnetBlock)
        AddBloom(stage, *view.holder);
    return view;
}

GoodView *GoodViews::Find(const Block &block)
{
    const auto view = logicFindGo.find(&block);
    return view == logicFindGo.end() ? nullptr : &view->second;
}

GoodView GoodViews::Release(Block &block)
{
    const GoodView view = Loosen(block);
    logicFindGo.erase(&block);
    return view;
}

void GoodViews::Destroy(const Block &block)
{
    if(const GoodView *view = Find(block))
    {
        view->root->Destroy();
        logicFindGo.erase(&block);
    }
}

// ---- on the board ----

GoodViews::Pose GoodViews::Home(const Block &block, float depth) const
{
    const Board &board = stage.level.board;
    if(block.shelfLine)
        return {&shelves.Board(*block.shelfLine), shelves.PlaceOnBoard(block)};
    if(const int box = board.IsRactInter(block.ract); box >= 0)
        return {&stage.container, stage.geometry.GetBoxBlockRealPosition(board.boxs[box], block.ract)};
    const BoardGeometry::CellPosition cell = stage.geometry.Cell(block.ract);
    return {&stage.container, cell.position + cell.direction * depth, cell.rotation};
}

void GoodViews::RefreshNormalBlock()
{
    const Board &board = stage.level.board;
    const std::size_t seen = std::min(board.blocks.size(), std::size(goodsColor));
    const auto depths = stage.geometry.Depths(board.blocks, seen);
    for(std::size_t k = 0; k < board.blocks.size(); ++k)
        for(std::size_t i = 0; i < board.blocks[k].size(); ++i)
        {
            Block &block = *board.blocks[k][i];
            if(k >= seen)
                Destroy(block);
            else if(block.Row() >=
                    board.GetClickedHeightByMapSize()) // what peeps out from under the roof is dim, like all that cannot be taken
                InitNormalBlockGameObject(block, 2, Home(block, depths[k][i]));
            else
                InitNormalBlockGameObject(block, block.shelfLine ? 0 : int(k), Home(block, depths[k][i]));
        }
    for(const Goods &box : board.boxBlocks)
        for(Block *block : box)
            block == box[0] ? InitBoxBlockGameObject(*block) : Destroy(*block);
    remapBlocks.clear();
    isFirst = false;
}

void GoodViews::InitNormalBlockGameObject(Block &block, int layer, const Pose &pose)
{
    const bool fresh = !Find(block);
    GoodView &view = ViewOf(block);
    Node &root = *view.root, &holder = *view.holder;
    NodeTweens &tweens = stage.tweens;
    const bool shows = !view.isExploded && !IsBehindOthers(block), comesForward = shows && !root.Active();
    root.SetActive(shows);
    if(root.Parent() != pose.parent)
    {
        tweens.StopTween(root);
        root.SetParentInPlace(*pose.parent);
    }
    if(fresh)
        view.model->material.color = goodsColor[layer];
    RefreshGoodColor(block, view, layer);

    if(std::ranges::count(remapBlocks, &block)) // lands with a little hop
    {
        tweens.StopTween(root);
        root.SetPosition(pose.position);
        root.SetRotation(pose.rotation);
        tweens.TweenPositionFunction(
            root, pose.position + Vec3(0, 1, 0), 0.22f, Curve::easeOutQuint,
            [&tweens, &root, place = pose.position] { tweens.TweenPositionFunction(root, place, 0.22f, Curve::easeOutQuint); });
        tweens.TweenScaleFunction(holder, Vec3(0.01f), 0);
        tweens.TweenScaleFunction(holder, Vec3(1), 0.22f, Curve::easeOutQuint);
        return;
    }
    tweens.TweenPositionFunction(root, pose.position, fresh ? 0 : LevelStage::time1);
    tweens.TweenRotationFunction(root, FromEuler(pose.rotation), fresh ? 0 : LevelStage::time1);
    if(comesForward) // the next layer of a hanging shelf
    {
        tweens.TweenScaleFunction(holder, Vec3(0.6f), 0);
        tweens.TweenScaleFunction(holder, Vec3(1), 0.25f, Curve::easeOutBack);
    }
    if(std::erase(reverted, &block)) // glides home from the tray, held a little above the shelf, and drops
        tweens.TweenPositionFunction(holder, rest + Vec3(0, 0.1f, 0), 0.45f, Curve::smooth,
                                     [&tweens, &holder] { tweens.TweenPositionFunction(holder, rest, 0.2f, Curve::easeOutBounce); });
}

// The next one rises out of its box.
void GoodViews::InitBoxBlockGameObject(Block &block)
{
    const bool rises = !Find(block) && !isFirst && !std::ranges::count(remapBlocks, &block);
    const Pose home = Home(block, 0);
    InitNormalBlockGameObject(block, 0, home);
    if(!rises)
        return;
    const GoodView &view = ViewOf(block);
    view.root->SetPosition(home.position - Vec3(0, 1, 0));
    stage.tweens.TweenPositionFunction(*view.root, home.position, LevelStage::time1);
    view.holder->SetScale(0.01f);
    stage.tweens.TweenScaleFunction(*view.holder, Vec3(1), 0.4f, [](float t) { return Curve::easeOutBack(std::max(0.f, 2 * t - 1)); });
}

void GoodViews::RefreshGoodColor(const Block &block, GoodView &view, int layer)
{
    view.layer = layer;
    view.model->material.shininess = layer ? 0 : 1;
    Covers::Refresh(stage, block, view);
}

// ---- off it, and back ----

GoodView &GoodViews::Take(Block &block)
{
    GoodView &view = ViewOf(block);
    SetOnBoard(view, false);
    view.isExploded = false;
    view.model->material.color = goodsColor[0];
    RefreshGoodColor(block, view, 0);
    stage.tweens.StopTween(*view.root);
    stage.tweens.StopTween(*view.holder);
    return view;
}

GoodView &GoodViews::Loosen(Block &block)
{
    GoodView &view = ViewOf(block);
    view.root->SetActive(true);
    if(view.root->Parent() != &stage.container)
        view.root->SetParentInPlace(stage.container);
    return view;
}

void GoodViews::Revert(Block &block)
{
    GoodView &view = Loosen(block);
    SetOnBoard(view, true);
    stage.tweens.TweenRotationFunction(*view.holder, FromEuler(Vec3(0, 180, 0)), 0.45f);
    stage.tweens.TweenScaleFunction(*view.holder, Vec3(1), 0.45f);
    reverted.push_back(&block);
}

void GoodViews::PlayBombExplodeAnimation(Block &block)
{
    GoodView &view = ViewOf(block);
    view.isExploded = true;
    view.root->SetActive(false);
    explodeBlockGos.push_back(&block);
}

// They are back as plain goods, with a jump.
void GoodViews::BomoResurgence()
{
    for(const Block *block : std::exchange(explodeBlockGos, {}))
        if(GoodView *view = Find(*block); view && std::exchange(view->isExploded, false))
        {
            view->root->SetActive(!IsBehindOthers(*block));
            stage.tweens.TweenPositionFunction(*view->holder, rest + Vec3(0, 0.3f, 0), 0.2f, Curve::smooth,
                                               [this, holder = view->holder] { stage.tweens.TweenPositionFunction(*holder, rest, 0.2f); });
        }
}

// ---- the finger ----

Block *GoodViews::At(Vec2 pixel) const
{
    const auto hit = stage.world.Cast(stage.camera.Through(pixel), target);
    return hit ? BlockOf(*hit) : nullptr;
}

bool GoodViews::IsMouseSuspensionBlock(const Block &block, Vec2 pixel) const
{
    return std::ranges::count(stage.world.CastAll(stage.camera.Through(pixel), target), &block, BlockOf);
}

void GoodViews::TweenGoodPosition(const Block &block, bool up)
{
    GoodView *const view = Find(block);
    Node *const collider = view ? view->root->Find("BoxCollider") : nullptr;
    if(!collider || !collider->Active()) // a magnet was quicker than the finger
        return;
    stage.tweens.TweenPositionFunction(*view->holder, rest + Vec3(0, up ? 1 / view->root->Scale().y : 0, 0), 0.05f, Curve::easeOutCubic);
    collider->box->size = Vec3(up ? 1.5f : 1); // a finger may slip a little
}

// ---- a frame ----

void GoodViews::Step(float seconds)
{
    time += seconds;
    const float toward = std::min(1.f, seconds / 0.07f); // a good that comes forward brightens in a fifth of a second
    for(auto &[block, view] : logicFindGo)
    {
        Color &color = view.model->material.color;
        const Color &goal = goodsColor[view.layer];
        if(color == goal)
            continue;
        color = std::abs(goal.g - color.g) < 0.004f ? goal
                                                    : Color{color.r + (goal.r - color.r) * toward, color.g + (goal.g - color.g) * toward,
                                                            color.b + (goal.b - color.b) * toward, 1};
        Covers::Tint(view);
    }
    for(const auto &[block, left] : stage.level.board.bombBlocks)
        if(GoodView *view = left == 1 ? Find(*block) : nullptr)
            Covers::BombWarningAnimation(*view, time);
    if(!stage.level.isGameOver)
        BomoResurgence();
}
