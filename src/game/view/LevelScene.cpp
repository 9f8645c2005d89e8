/*
 * Builds the node tree of a level, passes the decisions of the rules to the views and converts
 * places on the board to pixels. Show clears the previous level, creates container and room, then
 * the views that work on them, and connects the tray last. From then on the callbacks of
 * LevelListener start animations, and Step advances them once a frame. InitCamera fits the view to
 * the screen and repeats the steps that depend on it, so the camera can also change while a level
 * is shown.
 */
#include "game/view/LevelScene.h"
#include "data/tables/GameInfo.h"
#include "frame/EffectConfig.h"
#include "game/play/Level.h"
#include "game/view/Covers.h"
#include "game/view/LevelViews.h"
#include <algorithm>

// Members are built in the order of their declaration. stage comes first because the other views
// refer to it, and they take the member, since shared has been moved from.
LevelViews::LevelViews(LevelStage shared, const GameInfo &levelInfo, const LevelLook &look, scene::Node &plane,
                       const Event<Vec2> &collected)
    : stage(std::move(shared)), look(look), furniture(stage, levelInfo), shelves(stage, levelInfo.dropShelfName, look.offersVideo),
      goods(stage, shelves), magnets(stage, goods, collected), frame(stage, plane, look.BottomLock())
{
    // OnBelt uses belt without a check, so the rules may report goods of a belt only for a level
    // that has one.
    if(stage.level.belt)
        belt.emplace(stage, goods, levelInfo.conveyorTimeSpace);
}

// camera and plane refer to nodes inside world, which is declared before them. As a child of the
// camera, plane keeps its place on the screen when the camera moves.
LevelScene::LevelScene(std::shared_ptr<const scene::Models> models)
    : models(std::move(models)), camera(world.root.AddNew(std::make_unique<scene::Camera>("Main Camera"))), plane(camera.Add("Plane"))
{
    camera.nearest = 20;
    camera.farthest = 260;
}

LevelScene::~LevelScene() { Clear(); }

void LevelScene::InitCamera(Vec2 pixels, bool withBanner, float coveredPixels)
{
    covered = coveredPixels;
    // Height by width. Without a banner the limits below take over at about 16:9, where the
    // formulas give an angle of 26.0 and a distance of 125.6, raised to 128. At r = 2 they give
    // 27.7 and 130.
    const float r = pixels.y / pixels.x;
    camera.screen = pixels;
    camera.fieldOfView = std::max(7.7625f * r + 12.2f, 26.f) + (withBanner ? 2 : 0);
    camera.SetPosition(Vec3(14.5f, withBanner ? 32.8f : 34, -std::max(128.f, 20 * r + 90)));
    camera.SetRotation(Vec3(withBanner ? 8 : 7.6f, 0, 0));
    plane.SetPosition(withBanner ? Vec3(0, std::min(-4.5f * r + 1.5f, -6.5f), std::max(9 * r + 28, 44.f))
                                 : Vec3(0, std::min(-3.6225f * r - 0.85f, -7.3f), std::max(9.05625f * r + 28.85f, 45.f)));

    // Moves the camera back, while the cupboard's lower edge stays on the tray, until the tallest good of the top shelf is visible.
    const Vec3 foot(14.5f, 0, 0), tip(14.5f, 39, 0), step = (camera.Position() - foot) * 0.002f;
    // One step is 0.2 percent of the first distance to foot, so 120 steps add at most 24 percent.
    // Moving along the line through foot, without turning, leaves foot at the same pixel.
    for(int steps = 0; steps < 120 && camera.ToScreen(tip).y > pixels.y - covered; ++steps)
        camera.SetPosition(camera.Position() + step);
    // Both results depend on the final camera position, so they follow the loop. Any x would do,
    // because the camera is tilted about the x axis only.
    UIPositionTo3DPosition({0, pixels.y - covered});
    HideCoveredSign();
}

// It shows if it hangs below the counters, all but its upper quarter. Behind them one would see specks or half of it.
void LevelScene::HideCoveredSign()
{
    // Null before the first Show and after Clear.
    if(sign)
        sign->SetActive(camera.ToScreen(sign->ToWorld(Vec3(0, 1, 0))).y < camera.screen.y - covered);
}

void LevelScene::UIPositionTo3DPosition(Vec2 screenPosition)
{
    if(!views || !views->stage.level.IsDropBoardMode())
        return;
    // Cuts the line of sight with the plane z = 0 of the board. With origin.z = -128 and
    // direction.z = 0.8 the quotient is -160, so the point lies 160 directions ahead of the
    // camera.
    const scene::Ray ray = camera.Through(screenPosition);
    const Vec3 onBoard = ray.origin - ray.direction * (ray.origin.z / ray.direction.z);
    views->furniture.InitShelfCoverBoard(views->stage.container.FromWorld(onBoard).y);
}

// ---- building a level ----

void LevelScene::Clear()
{
    // Tweens hold references to nodes, and the tray points to the views and to shadows in the
    // scene. Both let go before these are destroyed.
    tweens.Clear();
    tray.Start(nullptr);
    views.reset();
    sign = nullptr;
    // Counts down, so that the removal of a child does not shift those still to come. The camera
    // stays, and with it its child plane.
    for(int i = world.root.ChildCount(); i-- > 0;) // including remaining shadows and effects
        if(scene::Node &node = world.root.Child(i); &node != &camera)
            node.Destroy();
}

scene::Node &LevelScene::InitGoodContiner(const BoardGeometry &geometry)
{
    scene::Node &container = world.root.Add("GoodsContainer");
    container.SetPosition(geometry.ContainerPosition());
    container.SetScale(geometry.GetUnifyScale());
    return container;
}

void LevelScene::InitBGModel(const std::string &bgName)
{
    // A name without a model falls back to the default room.
    if(const scene::Node *const room =
           models->Create(models->Find(bgName) ? bgName : "DefaultBackgroundModel", world.root.Add("OthersContainer")))
        sign = room->Find("sign");
    // A new room brings a new sign, which InitCamera has not seen if it ran earlier.
    HideCoveredSign();
}

void LevelScene::Show(Level &level, const GameInfo &levelInfo, const LevelLook &look)
{
    Clear();
    const BoardGeometry geometry(level.board.mapData);
    scene::Node &container = InitGoodContiner(geometry);
    InitBGModel(levelInfo.BgMode);

    // The stage keeps references to level and to members of this scene, so level must live until
    // the next Clear or Show.
    views = std::make_unique<LevelViews>(LevelStage{level, *models, world, camera, container, geometry, tweens, sounded, returned},
                                         levelInfo, look, plane, collected);
    // AimAll counts places from the number of locked slots, so the goods need new targets when the
    // frame frees one.
    views->frame.freed.Set([this] { tray.AimAll(); });
    tray.Start(views.get());
    OnBoardChanged();
    // InitCamera skips this while there are no views, so it is made up for here.
    UIPositionTo3DPosition({0, camera.screen.y - covered});
    views->shelves.HideOpenAnimationBlocks();
    // There are two openings: goods wait above their places until DropIn, or, with hanging
    // shelves, boxes may be hidden until the shelves are down. The flags remember what is still to
    // be done.
    if((views->goodsAreRaised = !level.IsDropBoardMode()))
        views->goods.Raise();
    views->hidesBoxes = level.IsDropBoardMode() && views->furniture.HideBoxes(views->goods);
}

void LevelScene::DropIn(float curtainTime)
{
    // exchange clears the flag, so the goods drop once even if both the curtain and
    // PlayOpeningAnimation ask for it.
    if(views && std::exchange(views->goodsAreRaised, false))
        views->goods.DropIn(curtainTime);
}

float LevelScene::PlayOpeningAnimation()
{
    if(!views->stage.level.IsDropBoardMode())
    {
        constexpr float withoutCurtain = 0.15f;
        // Does nothing if the goods have already dropped with the curtain.
        DropIn(withoutCurtain);
        return 0;
    }
    sounded.Fire(SoundType::kaichangxialuo);
    float seconds = views->shelves.PlayOpeningAnimation();
    // The delay is added to seconds inside the call, so it also counts in the result. If the
    // shelves took 1 s and the delay were 0.2 s, the boxes would appear at 1.2 s and the stage
    // delay would be added to 1.2.
    if(std::exchange(views->hidesBoxes, false))
        tweens.After(seconds += EffectConfig::ShowBoxDelay.Value(), [this] { views->furniture.ShowBoxesCo(views->goods); });
    return seconds + EffectConfig::ShowGameStageDelay.Value();
}

void LevelScene::ChangeBoardTexture(std::string_view boards, std::string_view trim)
{
    views->furniture.ChangeBoardTexture(models->FindTexture(boards), models->FindTexture(trim));
}

void LevelScene::PlayBottomUnLockAnimation() { views->frame.PlayBottomUnLockAnimation(); }

float LevelScene::GatherInRings(const Goods &goods)
{
    views->goods.GatherInRings(goods);
    return GoodViews::ringTime;
}

// ---- decisions of the rules ----

void LevelScene::OnBoardChanged()
{
    // Show calls this too, to give new views their first state.
    views->shelves.Refresh();
    views->goods.RefreshNormalBlock();
    views->furniture.RefreshBoxBlock();
}

void LevelScene::OnTake(Block &block, int) { views->goods.Take(block); }
void LevelScene::OnRemap(const Goods &front) { views->goods.Remap(front); }
void LevelScene::OnBelt(Block &block) { views->belt->InitConveyorBlockGameObject(block); }
void LevelScene::OnLock(ShelfLine &line, int left) { views->shelves.SetLocks(line, left); }
void LevelScene::OnLinkBreak(ShelfLine &line) { views->shelves.BreakLink(line); }
void LevelScene::OnAllCurtainsClosed() { views->shelves.BlinkCurtains(); }

// The good may have been in a hidden layer. Its view is created because the HUD asks for its position.
void LevelScene::OnGoldCollected(Block &block, int) { views->goods.ViewOf(block); }

void LevelScene::OnSpecialTake(Block &block)
{
    if(block.blockType == BlockType::magnetBlock)
        views->magnets.Call(block);
    else // the HUD moves the stopwatch to the timer
        views->goods.Destroy(block);
}

void LevelScene::OnCover(Block &block, Cover cover, int left)
{
    GoodView &view = views->goods.ViewOf(block);
    if(cover == Cover::Ice)
        Covers::PlayIceShake(views->stage, view);
    else if(cover == Cover::Bomb && left >= 2) // the last count has its own warning
        Covers::PlayBombShakeAnimation(views->stage, view);
}

void LevelScene::OnBombExplode(Block &block)
{
    views->goods.PlayBombExplodeAnimation(block);
    sounded.Fire(SoundType::geposui);
}

void LevelScene::OnTrayChanged(const std::vector<Tray::Triple> &triples, bool placesMoved, bool isRemind)
{
    // The frame goes first, because the tray reads the places and the number of locked slots from
    // it when it aims its goods.
    views->frame.Refresh();
    tray.SetBottomAnimationClasss(views->stage.level.tray.bottomBlocks, triples, placesMoved, isRemind);
}

void LevelScene::OnMagnet(Block &block, bool fromTray)
{
    // The good has to leave the tray's queue before the magnet pulls it, or the tray would go on
    // setting its position every frame. The gap stays open for takeOffTime.
    if(fromTray)
        tray.RemoveBlockAnimation(block, MagnetViews::takeOffTime);
    views->magnets.Pull(block);
}

void LevelScene::OnRevert(Block &block)
{
    // Without a gap time, the remaining goods close up at once.
    tray.RemoveBlockAnimation(block);
    if(block.Row() == Belt::Row)
        views->belt->PlayRevertConveyorBlockAnimation(block);
    else
        views->goods.Revert(block);
}

// ---- touch input ----

Block *LevelScene::GoodAt(Vec2 pixel) const { return views->goods.At(pixel); }
// Like the other methods for touch input, this needs a shown level, as views is not checked.
bool LevelScene::IsMouseSuspensionBlock(const Block &block, Vec2 pixel) const { return views->goods.IsMouseSuspensionBlock(block, pixel); }
void LevelScene::LockAllBlock(bool isUnLock) { views->goods.LockAllBlock(isUnLock); }
ShelfLine *LevelScene::LockLabelAt(Vec2 pixel) const { return views->shelves.LockLabelAt(pixel); }

void LevelScene::Wobble(const Block &block)
{
    views->goods.Wobble(block);
    const Board &board = views->stage.level.board;
    // Layers with a smaller index lie in front. For a good in layer 2, layers 0 and 1 are searched
    // for rectangles that cross its own.
    for(int layer = 0; layer < board.GetBlockLevelIndex(block); ++layer)
        for(const Block *other : board.blocks[std::size_t(layer)])
            if(IsRectCross(other->ract, block.ract))
                views->goods.Wobble(*other);
}

void LevelScene::TweenGoodPosition(Block &block, bool up)
{
    const ShelfFunctions &functions = *views->stage.level.functions;
    const Goods goods = functions.Linked(block);
    // Only lifting is refused. A call with up == false passes, so that a good lifted earlier can
    // come down.
    if(up && goods.size() == 1 && std::ranges::count(functions.linkBoards, block.shelfLine)) // the ribbon holds the good
        return;
    for(const Block *one : goods)
        views->goods.TweenGoodPosition(*one, up);
}

Vec2 LevelScene::ScreenPlace(const Block &block) const
{
    const GoodView *view = views ? views->goods.FindBlockGo(block) : nullptr;
    // The root spans a unit cube, so 0.5 on each axis is the centre. Without a level or a view the
    // result is the zero vector.
    return view ? views->stage.Pixel(view->root->ToWorld(Vec3(0.5f))) : Vec2();
}

Rect LevelScene::ScreenArea(const Goods &goods) const
{
    // Starts inside out, so the first corner sets all four sides. If none of the goods has a view,
    // width and height come out as -2,000,000.
    Vec2 low = {1e6f, 1e6f}, high = {-1e6f, -1e6f};
    for(const Block *block : goods)
        if(const GoodView *view = views->goods.FindBlockGo(*block))
            for(const Vec3 &corner : {Vec3(0, 0, 0.5f), Vec3(1, 1, 0.5f)})
            {
                const Vec2 pixel = views->stage.Pixel(view->root->ToWorld(corner));
                low = {std::min(low.x, pixel.x), std::min(low.y, pixel.y)};
                high = {std::max(high.x, pixel.x), std::max(high.y, pixel.y)};
            }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

Rect LevelScene::ScreenArea(const Rect &ract) const
{
    const auto pixel = [&stage = views->stage](float x, float y) { return stage.Pixel(stage.container.ToWorld(Vec3(x, y, 0))); };
    const Vec2 low = pixel(ract.x, ract.y), high = pixel(ract.Right(), Top(ract));
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

Vec2 LevelScene::SlotPlace(int slot) const
{
    return views ? views->stage.Pixel(views->frame.GetBottomGameObjectWorldPosition(slot)) : Vec2();
}

Vec2 LevelScene::GetBottomPosition(bool isOffset) const
{
    if(!views)
        return {};
    const scene::Node &container = views->stage.container;
    // The offset is added in units of the container, where 7 means rows, and therefore before the
    // conversion back to the world.
    const Vec3 place = container.FromWorld(LevelStage::remapBoxPosition) + Vec3(0, isOffset ? 7 : 0, 0);
    return views->stage.Pixel(container.ToWorld(place));
}

std::optional<Vec2> LevelScene::PlaceOfADIcon(const ShelfLine &line) const { return views->shelves.PlaceOfADIcon(line); }

// ---- every frame ----

bool LevelScene::IsAnimation() const { return views && (!views->magnets.Settled() || views->goods.IsLanding()); }
// True without a level, since Clear leaves the tray empty.
bool LevelScene::Settled() const { return tray.Settled() && (!views || views->magnets.Settled()); }

void LevelScene::Draw(bool dry)
{
    world.dry = dry;
    world.Draw(camera);
}

void LevelScene::Step(float seconds)
{
    if(!views)
        return;
    world.Step(seconds);
    tweens.Step(seconds);
    views->goods.Step(seconds);
    views->magnets.Step(seconds);
    if(views->belt)
        views->belt->UpdateConveyorBlockPosition();
    // The tray comes last, so the places it gives its goods are the ones this frame shows.
    tray.UpdateLogicAnimations(seconds);
}
