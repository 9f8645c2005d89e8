/*
 * Keeps a node tree for each good that is shown and brings it into line with the rules of the
 * board. RefreshNormalBlock reads the board, creates or destroys views in logicFindGo, and starts
 * the tweens that carry the roots to their places. Two nodes share the motion: the root has the
 * place on the board, while its child, the holder, does lifts, hops, drops and flights. Revert and
 * Remap only record goods in lists, which the next refresh uses up. Step runs the countdowns and,
 * when a shuffle's vanishing ends, calls the refresh that was held back until then.
 */
#include "game/view/GoodViews.h"
#include "engine/graphics/Effect.h"
#include "frame/EffectConfig.h"
#include "game/play/Level.h"
#include "game/view/Covers.h"
#include "game/view/LevelStage.h"
#include "game/view/ShelfViews.h"
#include "game/view/ShuffleRings.h"
#include <algorithm>
#include <cmath>
#include <glm/gtc/quaternion.hpp>

using scene::Node;

namespace
{
// The number of entries also limits how many layers RefreshNormalBlock keeps views for. Step
// compares only the green parts to see whether a fade is finished, so the entries must differ in
// green.
constexpr Color goodsColor[] = {{1, 1, 1}, {0.74f, 0.64f, 0.66f}, {0.52f, 0.43f, 0.47f}}; // by layer, front to back
constexpr std::uint32_t target = 1u << scene::Layer::Target;
constexpr float behindAll = 12; // depth of a good that is in no visible layer
constexpr float liftTime = 0.05f, vanishTime = 0.15f, landingTime = 0.22f, boxWait = 0.2f;
constexpr Curve boxGoodStartCurve = Curve::easeOutQuart;
const Vec3 rest(0.5f, 0, 0.5f); // default position of a holder

// Relies on ViewOf, which stores a Block pointer in the data of the root, the parent of the node
// that is hit. Casting the address of the data gives null instead of an exception if it holds
// another type, so other nodes yield null.
Block *BlockOf(const scene::Hit &hit)
{
    const Node *root = hit.node->Parent();
    Block *const *block = root ? std::any_cast<Block *>(&root->data) : nullptr;
    return block ? *block : nullptr;
}

// The rules know only width and height, so the width serves as depth too.
Vec3 SizeOf(const Block &block) { return Vec3(block.ract.width, block.ract.height, block.ract.width); }

// A hanging shelf shows only one layer.
bool IsBehindOthers(const Block &block) { return block.shelfLine && block.shelfLine->DepthOf(block) > 0; }

// Switches everything that depends on whether a good stands on the board. It also turns the shadow
// on, so callers that want it hidden at first must do that afterwards.
void SetOnBoard(GoodView &view, bool stands)
{
    view.isOnBoard = stands;
    Node &collider = *view.root->Find("BoxCollider");
    collider.SetActive(stands);
    // Undoes the enlargement made by TweenGoodPosition. A size above 1 is how GlideHome and DropIn
    // recognize a lifted good.
    collider.box->size = Vec3(1);
    view.root->Find("Shadow")->SetActive(stands);
    view.model->material.ground = stands;
}

// The glow and the sparks that mark a magnet or a stopwatch.
void AddBloom(const LevelStage &stage, Node &holder, const std::string &name, float width, float height)
{
    Node &bloom = stage.Create(name, holder);
    bloom.SetPosition(Vec3(0, height, 0));
    bloom.SetRotation(Vec3(0, 180, 0));
    bloom.SetScale(Vec3(width, 2, 1));
    Node &sparks = holder.Add(name + "Effect");
    sparks.SetPosition(Vec3(0, 0.5f, 0.5f));
    sparks.effect = std::make_unique<Effect>(name + "Effect");
}
}

// ---- creating and removing ----

GoodView &GoodViews::ViewOf(Block &block)
{
    // The lookup inserts an empty entry for an unknown good, and its null root shows that the
    // nodes must still be built. References to entries of an unordered_map survive later
    // insertions, so a view can be used until its own good is erased.
    GoodView &view = logicFindGo[&block];
    if(view.root)
        return view;
    const Vec3 size = SizeOf(block);
    // The depth of a new good is provisional; a refresh that shows it puts it at its real depth
    // without a tween.
    const Pose home = Home(block, behindAll);
    view.root = &stage.Create("AABBBox", *home.parent);
    view.root->data = &block;
    view.root->SetPosition(home.position);
    view.root->SetRotation(home.rotation);
    view.root->SetScale(size);
    view.holder = view.root->Find("Contaner");
    view.model = &stage.Create(stage.level.board.modeNames.at(block.blockId), *view.holder);
    // Cancels the scale of the root, so the model keeps its own proportions. With a root scale of
    // (2, 3, 2) the model gets (1/2, 1/3, 1/2).
    view.model->SetScale(1.f / size);
    if(block.blockType == BlockType::magnetBlock)
        AddBloom(stage, *view.holder, "MagnetBloom", 2.3f, 0.48f);
    else if(block.blockType == BlockType::timeBlock)
        AddBloom(stage, *view.holder, "TimeBloom", 2, 0.5f);
    return view;
}

GoodView *GoodViews::FindBlockGo(const Block &block)
{
    const auto view = logicFindGo.find(&block);
    return view == logicFindGo.end() ? nullptr : &view->second;
}

// Returns a copy, because erasing the entry ends the life of the original. The tween of the holder
// must stop first: the end of GlideHome's flight refers to the entry in the map.
GoodView GoodViews::Release(Block &block)
{
    const GoodView view = Loosen(block);
    stage.tweens.StopTween(*view.holder);
    logicFindGo.erase(&block);
    return view;
}

void GoodViews::Destroy(const Block &block)
{
    if(const GoodView *view = FindBlockGo(block))
    {
        view->root->Destroy();
        logicFindGo.erase(&block);
    }
}

// ---- on the board ----

GoodViews::Pose GoodViews::Home(const Block &block, float depth) const
{
    // The position is relative to the returned parent, so the two belong together. Only goods that
    // are neither on a hanging shelf nor in a box use the depth.
    const Board &board = stage.level.board;
    if(block.shelfLine)
        return {&shelves.Board(*block.shelfLine), shelves.PlaceOnBoard(block)};
    if(const int box = board.IsRactInter(block.ract); box >= 0)
        return {&stage.container, stage.geometry.GetBoxBlockRealPosition(board.boxs[box], block.ract),
                stage.geometry.GetBoxBlockRealRotation()};
    return {&stage.container, stage.geometry.GetBlockRealPosition(block.ract, depth), stage.geometry.GetBlockRealRotation(block.ract)};
}

// Can be called at any time and as often as needed: goods with a view move on from where they are,
// and new ones appear in place.
void GoodViews::RefreshNormalBlock()
{
    if(vanishEndsIn > 0) // a shuffle; Step refreshes them afterwards
        return;
    const Board &board = stage.level.board;
    // Depths are requested only for these layers. The loop must therefore test for deeper layers
    // before it reads depths[k][i].
    const std::size_t seen = std::min(board.blocks.size(), std::size(goodsColor));
    const auto depths = stage.geometry.Depths(board.blocks, seen);
    for(std::size_t k = 0; k < board.blocks.size(); ++k)
        for(std::size_t i = 0; i < board.blocks[k].size(); ++i)
        {
            Block &block = *board.blocks[k][i];
            if(k >= seen)
                Destroy(block);
            else if(block.Row() >= board.GetClickedHeightByMapSize()) // above the reachable rows, so it is dimmed
                InitNormalBlockGameObject(block, 2, Home(block, depths[k][i]));
            else
                InitNormalBlockGameObject(block, block.shelfLine ? 0 : int(k), Home(block, depths[k][i]));
        }
    // Only the first good of a box has a view. When it leaves, the next one has none yet, which is
    // how InitBoxBlockGameObject recognizes it. An empty box never reaches box[0].
    for(const Goods &box : board.boxBlocks)
        for(Block *block : box)
            block == box[0] ? InitBoxBlockGameObject(*block) : Destroy(*block);
    // The landing belongs to this one refresh; later ones move the same goods with ordinary
    // tweens.
    remapBlocks.clear();
    isFirst = false;
}

void GoodViews::InitNormalBlockGameObject(Block &block, int layer, const Pose &pose)
{
    // Must be asked before ViewOf, which creates the missing view.
    const bool fresh = !FindBlockGo(block);
    GoodView &view = ViewOf(block);
    Node &root = *view.root;
    NodeTweens &tweens = stage.tweens;
    view.risesIn = 0;
    root.SetActive(!view.isExploded && !IsBehindOthers(block));
    if(root.Parent() != pose.parent)
    {
        // Positions are relative to the parent, so a tween that is still running would head for
        // coordinates of the old one.
        tweens.StopTween(root);
        root.SetParentInPlace(*pose.parent);
    }
    // A new good has its brightness at once. For the others RefreshGoodColor only sets the layer,
    // and Step fades the color toward it.
    if(fresh)
        view.model->material.color = goodsColor[layer];
    RefreshGoodColor(block, view, layer);

    // Removes the good from the list even if the landing of a shuffle takes precedence below, so
    // no glide is left over for a later refresh.
    const bool isReverted = std::erase(reverted, &block);
    if(std::ranges::count(remapBlocks, &block))
        return PlayRemapAnimation(block, view, pose);
    tweens.TweenPositionFunction(root, pose.position, fresh ? 0 : LevelStage::time1);
    tweens.TweenRotationFunction(root, FromEuler(pose.rotation), fresh ? 0 : LevelStage::time1);
    // The root and the holder move at the same time: the flight aims at the root's current place
    // in every frame, wherever its tween has brought it.
    if(isReverted)
        GlideHome(view);
}

// During play, a box's next good stays hidden for a moment and then rises from one unit below.
void GoodViews::InitBoxBlockGameObject(Block &block)
{
    const GoodView *known = FindBlockGo(block);
    const bool isShuffled = std::ranges::count(remapBlocks, &block);
    // The good is still waiting to rise. Going on would reset risesIn and show it too early.
    if(known && known->risesIn > 0 && !isShuffled)
        return;
    const Pose home = Home(block, 0);
    InitNormalBlockGameObject(block, 0, home);
    if(known || isFirst || isShuffled)
        return;
    GoodView &view = ViewOf(block);
    // Replaces the place that was just set. Step shows the good after boxWait and moves it up from
    // here.
    view.root->SetPosition(home.position - Vec3(0, 1, 0));
    view.root->SetActive(false);
    view.risesIn = boxWait;
}

// The scale is 0.01 while waiting, then grows from 0.4 to 1.1 in 0.2 seconds and settles at 1 in
// another 0.1. With a wait of 0.2 the motion lasts 0.5 seconds, and growth starts at t = 0.4.
void GoodViews::PopUp(Node &holder, float wait) const
{
    constexpr float growTime = 0.2f, settleTime = 0.1f;
    const float time = wait + growTime + settleTime;
    stage.tweens.Motion(holder, time, [&holder, wait, time](float t) {
        const float grow = (t * time - wait) / growTime, settle = (t * time - wait - growTime) / settleTime;
        holder.SetScale(grow < 0     ? 0.01f
                        : settle < 0 ? 0.4f + 0.7f * UseCurve(Curve::easeOutQuad, grow)
                                     : 1.1f - 0.1f * UseCurve(Curve::easeOutQuad, settle));
    });
}

// On its way, the good stays as near as the tray, so that neither the tray nor other goods cover it.
void GoodViews::FlyFromTray(Node &holder, std::function<Vec3()> goal, std::function<void()> done) const
{
    const scene::Camera &camera = stage.camera;
    // The start is kept in camera coordinates, so it stays fixed on the screen if the camera
    // moves. The goal is asked for again on every call, because it may move too.
    const auto fly = [&holder, &camera, goal = std::move(goal), start = camera.FromWorld(holder.WorldPosition()), scale = holder.Scale().y,
                      rotation = holder.Rotation(), facing = FromEuler(Vec3(0, 180, 0))](float t) {
        const float part = UseCurve(Curve::smooth, t);
        const Vec3 from = camera.ToScreen(camera.ToWorld(start)), to = camera.ToScreen(goal());
        holder.SetWorldPosition(camera.FromScreen(glm::mix(from, Vec3(to.x, to.y, from.z), part)));
        // The good stays near the camera, so it must shrink to look as large as it will at its
        // goal. Flying at depth 10 toward a goal at depth 20, it ends at scale 0.5.
        holder.SetScale(glm::mix(scale, from.z / to.z, part));
        holder.SetRotation(glm::normalize(glm::slerp(rotation, facing, part)));
    };
    stage.tweens.Motion(holder, LevelStage::time1, fly, std::move(done));
}

// Moves an undone good to a point slightly above its place, where it sparkles and drops.
void GoodViews::GlideHome(GoodView &view)
{
    const Vec3 above = rest + Vec3(0, 0.1f, 0);
    const auto goal = [&root = *view.root, above] { return root.ToWorld(above); };
    view.isReturning = true;
    view.model->material.ground = 0;
    FlyFromTray(*view.holder, goal, [this, &view, above] {
        Node &root = *view.root, &holder = *view.holder;
        // The flag must be cleared on arrival, or the good would go on ignoring lifts and wobbles.
        StopReturn(view);
        holder.SetPosition(above);
        holder.SetScale(1);
        view.model->material.ground = 1;
        root.Find("Shadow")->SetActive(true);
        if(root.Active())
            stage.returned.Fire(stage.Pixel(root.ToWorld(Vec3(0.5f))));
        // The player may have touched the good during its flight. TweenGoodPosition then only
        // enlarged the collider, so the good stays up here until it is lowered.
        if(const bool isLifted = root.Find("BoxCollider")->box->size.x > 1; !isLifted)
            stage.tweens.TweenPositionFunction(holder, rest, 0.2f, Curve::easeOutBounce);
    });
}

// Stops the holder only if it is really flying back, so that a lift or another motion is not cut
// off.
void GoodViews::StopReturn(GoodView &view)
{
    if(std::exchange(view.isReturning, false))
        stage.tweens.StopTween(*view.holder);
}

// ---- the start of a level ----

static constexpr float dropHeight = 1.15f;
// The holder's position is scaled by the root, so the height is divided by that scale. For a root
// of height 2, a height of 1.15 becomes 0.575.
static Vec3 Above(const Node &root, float height) { return rest + Vec3(0, height / root.Scale().y, 0); }

void GoodViews::Raise()
{
    // Reaches only goods that already have a view, so a refresh must come first.
    for(auto &[block, view] : logicFindGo)
        view.holder->SetPosition(Above(*view.root, dropHeight));
}

// The curtain rises faster and faster, and a little beyond the screen.
void GoodViews::DropIn(float curtainTime)
{
    constexpr float fallTime = 0.14f, squashTime = 0.15f, squash = 0.2f, alongRow = 0.04f, uncovered = 0.75f;
    // Long enough for the last good: its fall starts after at most 0.75 * curtainTime + 0.04
    // seconds. Until dropEndsIn runs out, Wobble does nothing, since it would drive the same
    // holder.
    const float time = dropEndsIn = curtainTime + alongRow + fallTime + squashTime;
    for(auto &[block, view] : logicFindGo)
    {
        const Vec2 place = stage.Pixel(view.root->WorldPosition()) / stage.camera.screen;
        // The square root matches the accelerating curtain. With a curtainTime of 1, a good at a
        // quarter of the screen's height starts after 0.375 seconds and one at the top after 0.75,
        // plus up to 0.04 toward the right edge.
        const float start = uncovered * curtainTime * std::sqrt(std::clamp(place.y, 0.f, 1.f)) + alongRow * std::clamp(place.x, 0.f, 1.f);
        const auto drop = [&root = *view.root, &holder = *view.holder, &collider = *view.root->Find("BoxCollider"), start, time](float t) {
            if(!collider.Active()) // taken
                return;
            const float fall = std::clamp((t * time - start) / fallTime, 0.f, 1.f);
            const float land = std::clamp((t * time - start - fallTime) / squashTime, 0.f, 1.f);
            // Tested on every call, because goods can be tapped while they drop. The position of a
            // lifted good is left to the tween of the lift.
            const bool isLifted = collider.box->size.x > 1;
            // Half a sine wave: flat is 0.2 in the middle of the landing, which gives the scale
            // (1.1, 0.8, 1.1), and returns to 0 at the end.
            const float flat = isLifted ? 0 : squash * std::sin(3.1416f * land);
            holder.SetScale(Vec3(1 + flat / 2, 1 - flat, 1 + flat / 2));
            if(!isLifted)
                holder.SetPosition(Above(root, dropHeight * (1 - fall * fall)));
        };
        stage.tweens.Motion(*view.holder, time, drop);
    }
}

// ---- the shuffle ----

void GoodViews::Remap(const Goods &front)
{
    // Goods with a view are added below and may then be listed twice. That does no harm, because
    // the list is only searched for whether it contains a good.
    remapBlocks = front;
    // While this runs, RefreshNormalBlock returns at once. Step makes up for it after 0.15
    // seconds, with the board as it is then.
    vanishEndsIn = vanishTime;
    landingEndsIn = vanishTime + landingTime;
    const Board &board = stage.level.board;
    for(const auto *lists : {&board.blocks, &board.boxBlocks})
        for(const Goods &goods : *lists)
            for(Block *block : goods)
                if(GoodView *view = FindBlockGo(*block))
                {
                    Vanish(*view);
                    remapBlocks.push_back(block); // it lands too if a guide brings it to the front
                }
}

// The good spins and shrinks, those in the lowest row first. It keeps its front to the player, because another side needs another draw
// call.
void GoodViews::Vanish(GoodView &view)
{
    constexpr float shrinkTime = 0.09f, turn = -150;
    StopReturn(view);
    stage.tweens.StopTween(*view.root);
    stage.tweens.StopTween(*view.holder);
    view.risesIn = 0;
    Node &root = *view.root;
    root.Find("Shadow")->SetActive(false);
    const float height = std::clamp(stage.Pixel(root.WorldPosition()).y / stage.camera.screen.y, 0.f, 1.f);
    // The start is delayed by up to 0.15 - 0.09 = 0.06 seconds. A good at half the screen's height
    // shrinks from 0.03 to 0.12 seconds, and even the highest is done when the vanishing ends.
    const auto spin = [&root, start = (vanishTime - shrinkTime) * height, size = root.Scale(), rotation = root.Rotation(),
                       middle = root.Position() + root.Rotation() * (root.Scale() / 2.f)](float t) {
        const float part = UseCurve(Curve::easeInQuad, std::clamp((t * vanishTime - start) / shrinkTime, 0.f, 1.f));
        root.SetRotation(FromEuler(Vec3(0, 0, turn * part)) * rotation);
        root.SetScale(size * (1 - 0.99f * part));
        // The root's origin is a corner of its box. Moving it along with the turn and the scale
        // keeps the middle in place; otherwise the good would swing around that corner.
        root.SetPosition(middle - root.Rotation() * (root.Scale() / 2.f));
    };
    stage.tweens.Motion(root, vanishTime, spin);
}

// The good grows at its new place and hops.
void GoodViews::PlayRemapAnimation(const Block &block, GoodView &view, const Pose &pose)
{
    Node &root = *view.root, &holder = *view.holder, &shadow = *root.Find("Shadow");
    NodeTweens &tweens = stage.tweens;
    StopReturn(view);
    // Vanish left the root turned and almost without size, so rotation and scale are set anew
    // along with the position.
    tweens.StopTween(root);
    tweens.StopTween(holder);
    root.SetPosition(pose.position);
    root.SetRotation(pose.rotation);
    root.SetScale(SizeOf(block));
    SetOnBoard(view, true);
    shadow.SetActive(false);
    holder.SetPosition(rest);
    holder.SetRotation(Vec3(0, 180, 0));
    holder.SetScale(0.01f);
    const auto drop = [&tweens, &root, place = pose.position] {
        tweens.TweenPositionFunction(root, place, landingTime, Curve::easeOutQuint);
    };
    // The root rises by one unit and then comes down, each in landingTime, while the holder grows
    // during the rise. The shadow waits until the good has its full size.
    tweens.TweenPositionFunction(root, pose.position + Vec3(0, 1, 0), landingTime, Curve::easeOutQuint, drop);
    tweens.TweenScaleFunction(holder, Vec3(1), landingTime, Curve::easeOutQuint, [&shadow] { shadow.SetActive(true); });
}

void GoodViews::GatherInRings(const Goods &goods)
{
    const std::vector<Vec3> places = FindCirclePoints(goods.size(), stage.level.board.mapData.mapSize);
    for(std::size_t i = 0; i < goods.size(); ++i)
    {
        // Puts all roots under the same container, so that the points of the rings mean the same
        // for goods from shelves and boxes.
        GoodView &view = Loosen(*goods[i]);
        StopReturn(view);
        view.layer = 0;
        SetOnBoard(view, false);
        stage.tweens.TweenPositionFunction(*view.root, places[i], ringTime);
        // Multiplies the scale the holder has now, so a good that is already scaled keeps its
        // proportion.
        TweenGoodScale(*goods[i], view.holder->Scale().y * EffectConfig::RemapGoodsScale.Value(), ringTime);
    }
}

void GoodViews::RefreshGoodColor(const Block &block, GoodView &view, int layer)
{
    view.layer = layer;
    view.model->material.shininess = layer ? 0 : 1;
    Covers::Refresh(stage, block, view);
}

// ---- taking and returning ----

GoodView &GoodViews::Take(Block &block)
{
    GoodView &view = ViewOf(block);
    SetOnBoard(view, false);
    view.isExploded = false;
    // Jumps to full brightness instead of fading there through Step.
    view.model->material.color = goodsColor[0];
    RefreshGoodColor(block, view, 0);
    view.risesIn = 0;
    StopReturn(view);
    stage.tweens.StopTween(*view.root);
    // A lift that has just begun may finish. Step counts liftEndsIn down past zero, hence the
    // comparison with <=.
    if(view.liftEndsIn <= 0)
        stage.tweens.StopTween(*view.holder);
    return view;
}

// Leaves the collider and isOnBoard as they are; Revert and GatherInRings set them afterwards.
GoodView &GoodViews::Loosen(Block &block)
{
    GoodView &view = ViewOf(block);
    view.risesIn = 0;
    view.root->SetActive(true);
    if(vanishEndsIn > 0) // taken in the middle of a shuffle
    {
        stage.tweens.StopTween(*view.root);
        // Vanish may have turned and shrunk the root already, and no landing would restore it once
        // the good is taken.
        view.root->SetRotation(Vec3(0));
        view.root->SetScale(SizeOf(block));
    }
    if(view.root->Parent() != &stage.container)
        view.root->SetParentInPlace(stage.container);
    return view;
}

void GoodViews::Revert(Block &block)
{
    GoodView &view = Loosen(block);
    SetOnBoard(view, true);
    view.root->Find("Shadow")->SetActive(false); // hidden until it has landed
    // Must follow SetOnBoard, which shows the shadow. GlideHome turns it on again at the end of
    // the flight.
    reverted.push_back(&block);
}

void GoodViews::PlayBombExplodeAnimation(Block &block)
{
    GoodView &view = ViewOf(block);
    // The view stays in the map. The flag keeps a refresh from showing the good again in the
    // meantime.
    view.isExploded = true;
    view.root->SetActive(false);
    explodeBlockGos.push_back(&block);
}

// Shows the exploded goods again, as plain goods, with a hop.
void GoodViews::BomoResurgence()
{
    // Emptying the list first makes the hop happen once per explosion. Goods that were taken since
    // have lost the flag and are skipped, as are those without a view.
    for(const Block *block : std::exchange(explodeBlockGos, {}))
        if(GoodView *view = FindBlockGo(*block); view && std::exchange(view->isExploded, false))
        {
            view->root->SetActive(!IsBehindOthers(*block));
            stage.tweens.TweenPositionFunction(*view->holder, rest + Vec3(0, 0.3f, 0), 0.2f, Curve::smooth,
                                               [this, holder = view->holder] { stage.tweens.TweenPositionFunction(*holder, rest, 0.2f); });
        }
}

// ---- touch input ----

Block *GoodViews::At(Vec2 pixel) const
{
    const auto hit = stage.world.Cast(stage.camera.Through(pixel), target);
    return hit ? BlockOf(*hit) : nullptr;
}

bool GoodViews::IsMouseSuspensionBlock(const Block &block, Vec2 pixel) const
{
    // Looks at every good under the finger, so it also finds one that lies behind another. Hits
    // that belong to no good become null and match nothing.
    return std::ranges::count(stage.world.CastAll(stage.camera.Through(pixel), target), &block, BlockOf);
}

void GoodViews::TweenGoodPosition(const Block &block, bool up)
{
    GoodView *const view = FindBlockGo(block);
    Node *const collider = view ? view->root->Find("BoxCollider") : nullptr;
    if(!collider || !collider->Active()) // a magnet has taken it in the meantime
        return;
    if(!view->isReturning)
    {
        // One unit on the board, converted to the scale of the root: 0.5 for a good of height 2.
        const Vec3 lifted(0, up ? 1 / view->root->Scale().y : 0, 0);
        stage.tweens.TweenPositionFunction(*view->holder, rest + lifted, liftTime, Curve::easeOutCubic);
        // Tells Take that the lift is still running and must not be cut off.
        view->liftEndsIn = up ? liftTime : 0;
    }
    collider->box->size = Vec3(up ? 1.5f : 1); // a lifted good tolerates a small movement of the finger
}

void GoodViews::Wobble(const Block &block)
{
    constexpr float angle = 7, swings = 2, time = 0.3f;
    const GoodView *view = FindBlockGo(block);
    if(!view || view->isReturning || dropEndsIn > 0)
        return;
    const auto swing = [&holder = *view->holder](float t) {
        holder.SetScale(1); // a good that still grows in its box ends that motion
        // Two swings that die away: the first peak, at t = 0.125, is 7 * 0.875 = 6.1 degrees. At t
        // = 1 the good faces the front again.
        holder.SetRotation(Vec3(0, 180, angle * (1 - t) * std::sin(6.2832f * swings * t)));
    };
    stage.tweens.Motion(*view->holder, time, swing);
}

void GoodViews::TweenGoodScale(Block &block, float scale, float time)
{
    stage.tweens.TweenScaleFunction(*ViewOf(block).holder, Vec3(scale), time);
}

void GoodViews::LockAllBlock(bool isUnLock)
{
    // Goods that are off the board are left out, so unlocking cannot make a taken good tappable.
    for(const auto &[block, view] : logicFindGo)
        if(view.isOnBoard)
            view.root->Find("BoxCollider")->SetActive(isUnLock);
}

// ---- every frame ----

void GoodViews::Step(float seconds)
{
    time += seconds;
    landingEndsIn -= seconds;
    dropEndsIn -= seconds;
    // The first test lets the refresh happen only once, in the frame in which the time runs out.
    // It must come before the loop, since it adds and removes entries of the map.
    if(vanishEndsIn > 0 && (vanishEndsIn -= seconds) <= 0)
        RefreshNormalBlock();
    // The share of the remaining difference that is covered in this frame: half of it for 0.035
    // seconds. The limit of 1 keeps a long frame from overshooting.
    const float toward = std::min(1.f, seconds / 0.07f); // a good that moves forward brightens within 0.2 seconds
    for(auto &[block, view] : logicFindGo)
    {
        view.liftEndsIn -= seconds;
        if(view.risesIn > 0 && (view.risesIn -= seconds) <= 0)
        {
            view.root->SetActive(true);
            // The depth can be 0, because only goods in boxes wait to rise and their place does
            // not depend on it.
            stage.tweens.TweenPositionFunction(*view.root, Home(*block, 0).position, LevelStage::time1, boxGoodStartCurve);
            PopUp(*view.holder);
        }
        Color &color = view.model->material.color;
        const Color &goal = goodsColor[view.layer];
        if(color == goal)
            continue;
        // Covering a share of the rest never quite arrives, so a small remainder is skipped. From
        // then on the comparison above leaves the good alone.
        color = std::abs(goal.g - color.g) < 0.004f ? goal
                                                    : Color{color.r + (goal.r - color.r) * toward, color.g + (goal.g - color.g) * toward,
                                                            color.b + (goal.b - color.b) * toward, 1};
        Covers::Tint(view);
    }
    // Warns only for bombs whose count is down to 1.
    for(const auto &[block, left] : stage.level.board.bombBlocks)
        if(GoodView *view = left == 1 ? FindBlockGo(*block) : nullptr)
            Covers::BombWarningAnimation(*view, time);
    // Exploded goods stay hidden for as long as the level is over, and return in the first frame
    // in which it is not.
    if(!stage.level.isGameOver)
        BomoResurgence();
}
