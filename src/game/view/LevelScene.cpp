#include "game/view/LevelScene.h"
#include "data/tables/GameInfo.h"
#include "engine/graphics/Effect.h"
#include "engine/scene/Data.h"
#include "game/play/Level.h"
#include "game/view/Digits.h"
#include "frame/EffectConfig.h"
#include "game/view/ShelfViews.h"
#include <algorithm>
#include <array>
#include <map>

namespace
{
constexpr float moveTime = 1;  // of goods that come forward
constexpr float pitch = 1.56f; // from one place of the tray to the next
constexpr float frameScale = 1.6f;
const Vec3 remapBoxPosition(14.5f, 1, 0); // the middle of the belt
constexpr std::uint32_t target = 1u << scene::Layer::Target;

constexpr Color goodsColor[] = {{1, 1, 1}, {0.74f, 0.64f, 0.66f}, {0.52f, 0.43f, 0.47f}}; // by layer, the front one first
}

LevelScene::LevelScene(std::shared_ptr<const scene::Models> models)
    : tray(*this), models(std::move(models)), camera(world.root.AddNew(std::make_unique<scene::Camera>("Main Camera"))),
      plane(camera.Add("Plane")), holder(plane.Add("Contaner")), places(plane.Add("Places"))
{
    camera.nearest = 20;
    camera.farthest = 260;
    places.SetPosition(Vec3(0, 0.6f, 0));
    world.cupboard = {.left = 0, .width = 29, .floor = 1, .depth = BoardGeometry::Depth, .shelves = 8};
}

LevelScene::~LevelScene() { Clear(); }

void LevelScene::SetScreen(Vec2 pixels, bool withBanner)
{
    const float r = pixels.y / pixels.x;
    camera.screen = pixels;
    camera.fieldOfView = std::max(7.7625f * r + 12.2f, 26.f) + (withBanner ? 2 : 0);
    camera.SetPosition(Vec3(14.5f, withBanner ? 32.8f : 34, -std::max(128.f, 20 * r + 90)));
    camera.SetRotation(Vec3(withBanner ? 8 : 7.6f, 0, 0));
    plane.SetPosition(withBanner ? Vec3(0, std::min(-4.5f * r + 1.5f, -6.5f), std::max(9 * r + 28, 44.f))
                                 : Vec3(0, std::min(-3.6225f * r - 0.85f, -7.3f), std::max(9.05625f * r + 28.85f, 45.f)));
}

// ---- a level is built ----

void LevelScene::Clear()
{
    tweens.Clear();
    tray.Clear();
    shelves.reset();
    views.clear();
    boxes.clear();
    locks.clear();
    belt = nullptr;
    remapBlocks.clear();
    reverted.clear();
    holder.DestroyChildren();
    places.DestroyChildren();
    for(scene::Node **node : {&container, &others})
        if(*node)
        {
            (*node)->Destroy();
            *node = nullptr;
        }
    level = nullptr;
}

void LevelScene::Show(Level &shown, const GameInfo &levelInfo)
{
    Clear();
    level = &shown;
    beltStep = std::max(0.1f, levelInfo.conveyorTimeSpace);
    const MapData &map = level->board.mapData;
    geometry = std::make_unique<BoardGeometry>(map);
    container = &world.root.Add("GoodsContainer");
    container->SetPosition(geometry->ContainerPosition());
    container->SetScale(geometry->unifyScale);
    others = &world.root.Add("OthersContainer");

    const std::string room = models->Find(levelInfo.BgMode) ? levelInfo.BgMode : "DefaultBackgroundModel";
    models->Create(room, *others);
    for(const LogicBlock &shelf : map.logicMap[0].blocks)
        if(shelf.type == LogicBlockType::ShelfBlock)
            AddBoard(shelf, levelInfo);
    shelves = std::make_unique<ShelfViews>(*models, *container, tweens, *level, levelInfo.dropShelfName);
    for(std::size_t i = 0; i < level->board.boxs.size(); ++i)
        AddBox(int(i), levelInfo);
    AddTray();
    AddLocks();
    if(level->belt && (belt = models->Create("Conveyor", *container)))
    {
        belt->SetPosition(container->FromWorld(remapBoxPosition));
        belt->SetScale(Vec3(1, 0.3f, 1));
    }
    OnBoardChanged();
}

void LevelScene::AddBoard(const LogicBlock &shelf, const GameInfo &levelInfo)
{
    constexpr float edge = 0.3f;
    const BoardGeometry::CellPosition cell = geometry->Cell(shelf.ract);
    const Vec3 size(shelf.ract.width, shelf.ract.y == 0 ? 4 : edge, BoardGeometry::Depth);
    scene::Node &board = *models->Create("Board", *container);
    board.SetPosition(cell.position + Vec3(0, 1, 0));
    board.SetRotation(cell.rotation);
    board.SetScale(size);
    if(scene::Node *cube = board.Find("Cube"))
    {
        if(const scene::Material *wood = models->FindMaterial(levelInfo.shelfMaterial))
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
        scene::Node &piece = *models->Create(trim.name, board);
        piece.SetPosition(trim.at);
        piece.SetScale(trim.scale);
        piece.SetRotation(Vec3(0, trim.turn, 0));
        if(const scene::Material *wood = models->FindMaterial(levelInfo.shelfLineMaterial))
            piece.material = *wood;
    }
}

void LevelScene::AddBox(int index, const GameInfo &levelInfo)
{
    scene::Node &box = *models->Create("Box", *container);
    box.SetPosition(geometry->Cell(level->board.boxs[index]).position);
    models->Create(models->Find(levelInfo.BoxMode) ? levelInfo.BoxMode : "box1", *box.Find("Container"));
    const int count = level->board.boxBlockMaxCounts[index];
    for(int i = 1; i < count; ++i)
        models->Create("BoxGoodsLine", *box.Find("MyCanvas/Progress"))->SetPosition(Vec3(1.5f * i / count - 0.75f, 0, 0));
    boxes.push_back(&box);
}

void LevelScene::AddTray()
{
    holder.SetScale(frameScale);
    models->Create("hechengkuang", holder);
}

// Wishes that are still open hold the first places of the tray.
void LevelScene::AddLocks()
{
    for(int i = 0; i < level->GetUnCollectedGoodShowNum(); ++i)
    {
        scene::Node &lock = *models->Create("BottomLockDefaultPrefab", places);
        lock.SetPosition(Vec3((float(i) - 3) * pitch, -0.5f, 0));
        lock.SetScale(frameScale);
        locks.push_back(&lock);
    }
}

// From the right, whichever wish came true.
void LevelScene::OpenLocks()
{
    for(; int(locks.size()) > level->GetUnCollectedGoodShowNum(); locks.pop_back())
    {
        scene::Node &lock = *locks.back();
        if(scene::Node *closed = lock.Find("closed"))
            closed->SetActive(false);
        if(scene::Node *open = lock.Find("open"))
            open->SetActive(true);
        tweens.Rotation(lock, FromEuler(Vec3(0, 0, -20)), 0.5f);
        tweens.Scale(lock, Vec3(0.01f), 0.6f, Curve::easeInBack, [&lock] { lock.Destroy(); });
    }
}

// ---- the belt ----

void LevelScene::OnBelt(Block &block)
{
    GoodView &view = ViewOf(block);
    SetTint(block, view, 0);
    view.root->SetRotation(Vec3(0));
}

void LevelScene::RunBelt()
{
    if(!belt)
        return;
    const float steps = float(level->BeltClock()) / beltStep;
    belt->material.tiling = Vec4(1.1f, 1, steps * 0.12f, 0);
    const float start = remapBoxPosition.x - (camera.screen.x / camera.screen.y * 30.4f + 7.1f); // left of the screen
    for(const Block *block : level->belt->conveyorblocks)
        if(const auto view = views.find(block); view != views.end())
        {
            scene::Node &root = *view->second.root;
            root.SetPosition(container->FromWorld(
                Vec3(start + level->belt->Way(*block, level->BeltClock()) * geometry->unifyScale, remapBoxPosition.y, 0)));
            if(camera.ToScreen(root.WorldPosition()).x > camera.screen.x + 100) // it will not come again
            {
                root.Destroy();
                views.erase(view);
            }
        }
}

float LevelScene::PlayOpeningAnimation()
{
    constexpr float height = 50;
    std::map<int, std::vector<ShelfLine *>> rows;
    for(ShelfLine *line : level->shelves->Standing())
        if(line->y < 60)
            rows[line->y].push_back(line);
    float start = 0;
    for(auto &[y, lines] : rows)
    {
        std::sort(lines.begin(), lines.end(), [](const ShelfLine *a, const ShelfLine *b) { return a->x < b->x; });
        float after = start;
        for(const ShelfLine *line : lines)
        {
            std::vector<scene::Node *> parts = {&shelves->Board(*line)};
            for(const Block *block : line->TotalBlocks())
                if(const auto view = views.find(block); view != views.end())
                    parts.push_back(view->second.root);
            for(scene::Node *part : parts)
            {
                const Vec3 place = part->Position();
                part->SetPosition(place + Vec3(0, height, 0));
                tweens.After(after, [this, part, place] { tweens.Position(*part, place, EffectConfig::DropInterval.Value()); });
            }
            after += EffectConfig::ColumnInterval.Value();
        }
        start += EffectConfig::RowInterval.Value();
    }
    return rows.empty() ? 0 : start + EffectConfig::ShowGameStageDelay.Value();
}

// ---- goods on the shelves ----

GoodView &LevelScene::ViewOf(Block &block)
{
    GoodView &view = views[&block];
    if(view.root)
        return view;
    const float w = block.ract.width, h = block.ract.height;
    view.root = models->Create("AABBBox", *container);
    view.root->data = &block;
    view.root->SetScale(Vec3(w, h, w));
    view.holder = view.root->Find("Contaner");
    view.model = models->Create(level->board.modeNames[block.blockId], *view.holder);
    view.model->SetScale(Vec3(1 / w, 1 / h, 1 / w));
    return view;
}

void LevelScene::SetTint(const Block &block, GoodView &view, int layer)
{
    const bool fresh = view.layer < 0;
    view.layer = layer;
    view.model->material.shininess = layer ? 0 : 1;
    if(fresh)
        view.model->material.color = goodsColor[layer];
    SetCovers(block, view);
}

void LevelScene::SetCovers(const Block &block, GoodView &view)
{
    Block *const key = const_cast<Block *>(&block);
    const Board &board = level->board;
    view.model->covers.clear();
    scene::Node *shine = view.root->Find("GoldShine");
    if(!board.goldBlocks.Contains(key) && shine)
        shine->Destroy();
    else if(board.goldBlocks.Contains(key) && !shine)
    {
        scene::Node &light = view.root->Add("GoldShine");
        light.SetPosition(Vec3(0.5f, 0.5f, 0));
        light.SetScale(Vec3(1) / view.root->Scale());
        light.effect = std::make_unique<Effect>("GoldShine");
    }
    if(const int *left = board.goldBlocks.Find(key))
        if(const scene::Material *gold = models->FindMaterial("GoldMaterial"))
        {
            view.model->covers.push_back(*gold);
            view.model->covers.back().mask = models->FindTexture("金皮收缩-" + std::to_string(std::clamp(4 - *left, 0, 3)));
        }

    scene::Node *ice = view.model->Find("bingkuai");
    if(const int *left = board.iceBlocks.Find(key))
    {
        if(!ice)
        {
            ice = models->Create("bingkuai", *view.model);
            ice->SetRotation(Vec3(-90, 0, 0));
            ice->SetScale(Vec3(block.ract.width - 0.05f, block.ract.width, block.ract.height - 0.05f));
        }
        static constexpr const char *masks[] = {"冰皮收缩-2", "冰皮收缩-1", "金皮收缩-0"};
        ice->material.mask = models->FindTexture(masks[std::clamp(*left - 1, 0, 2)]);
    }
    else if(ice)
        ice->Destroy();

    scene::Node *bomb = view.holder->Find("Bomb");
    if(const int *left = board.bombBlocks.Find(key))
    {
        if(!bomb)
        {
            bomb = models->Create("Bomb", *view.holder); // before the good's corner, 2.6 large whatever the good's size
            const Vec3 size(block.ract.width, block.ract.height, block.ract.width);
            bomb->SetPosition(Vec3(1.2f / size.x - 0.5f, 0, 0.51f));
            bomb->SetRotation(Vec3(0, 180, 0));
            bomb->SetScale(2.6f / size);
        }
        ShowNumber(*models, *bomb->Find("MyCanvas/ScaleCenter/MyUIFont"), *left);
    }
    else if(bomb)
        bomb->Destroy();
}

void LevelScene::ShowGood(Block &block, int layer, Vec3 place, Vec3 rotation, float time)
{
    const bool fresh = !views.contains(&block);
    GoodView &view = ViewOf(block);
    SetTint(block, view, layer);

    if(std::erase(remapBlocks, &block)) // lands with a little hop
    {
        view.root->SetPosition(place);
        view.root->SetRotation(rotation);
        view.holder->SetScale(0);
        tweens.Stop(*view.root);
        tweens.Position(*view.root, place + Vec3(0, 1, 0), 0.22f, Curve::easeOutQuint,
                        [this, root = view.root, place] { tweens.Position(*root, place, 0.22f, Curve::easeOutQuint); });
        tweens.Scale(*view.holder, Vec3(1), 0.22f, Curve::easeOutQuint);
        return;
    }

    if(fresh)
        time = 0;
    const bool falls = std::exchange(block.isDropping, false) && !fresh; // with its shelf
    tweens.Position(*view.root, place, falls ? EffectConfig::DropDuration.Value() : time, falls ? Curve::fall : Curve::smooth);
    tweens.Rotation(*view.root, FromEuler(rotation), time);
    if(std::erase(reverted, &block)) // glides home from the tray, held a little above the shelf, and drops
        tweens.Position(*view.holder, Vec3(0.5f, 0.1f, 0.5f), 0.45f, Curve::smooth,
                        [this, holder = view.holder] { tweens.Position(*holder, Vec3(0.5f, 0, 0.5f), 0.2f, Curve::easeOutBounce); });
}

void LevelScene::OnBoardChanged()
{
    const Board &board = level->board;
    const std::size_t seen = std::min(board.blocks.size(), std::size(goodsColor));
    const auto depths = geometry->Depths(board.blocks, seen);
    for(std::size_t k = 0; k < seen; ++k)
        for(std::size_t i = 0; i < board.blocks[k].size(); ++i)
        {
            Block &block = *board.blocks[k][i];
            if(const ShelfLine *line = block.shelfLine)
            {
                const float depth = float(std::max(0, line->DepthOf(block)));
                const auto cell =
                    BoardGeometry::CalculateCellPosition(board.mapData, line->Ract(), line->angle, line->axis, block.ract.Corner(), depth);
                ShowGood(block, depth > 0 ? 1 : 0, cell.position, cell.rotation, moveTime);
                views[&block].root->SetActive(depth == 0);
                continue;
            }
            const BoardGeometry::CellPosition cell = geometry->Cell(block.ract);
            ShowGood(block, int(k), cell.position + cell.direction * depths[k][i], cell.rotation, moveTime);
        }
    for(std::size_t k = seen; k < board.blocks.size(); ++k)
        for(const Block *block : board.blocks[k])
            if(const auto view = views.find(block); view != views.end())
            {
                view->second.root->Destroy();
                views.erase(view);
            }
    ShowBoxes(0.3f);
    shelves->RefreshLayers();
}

void LevelScene::OnShelfMoved(ShelfLine &line, bool falls) { shelves->Move(line, falls); }
void LevelScene::OnShelfRemoved(ShelfLine &line) { shelves->Remove(line); }
void LevelScene::OnShelfRestored(ShelfLine &line) { shelves->Restore(line); }
void LevelScene::OnLock(ShelfLine &line, int left) { shelves->SetLocks(line, left); }
void LevelScene::OnLinkBreak(ShelfLine &line) { shelves->BreakLink(line); }
void LevelScene::OnCurtain(ShelfLine &line, bool open) { shelves->SetCurtain(line, open, 0.2f); }

void LevelScene::ShowBoxes(float time)
{
    const Board &board = level->board;
    for(std::size_t i = 0; i < boxes.size(); ++i)
    {
        const Goods &goods = board.boxBlocks[i];
        if(!goods.empty())
        {
            const Vec3 place = geometry->GetBoxBlockRealPosition(board.boxs[i], goods[0]->ract);
            const bool rises = !views.contains(goods[0]);
            ShowGood(*goods[0], 0, place, Vec3(0), time);
            if(rises && !views[goods[0]].root->data.has_value())
                views[goods[0]].root->SetPosition(place - Vec3(0, 1, 0));
        }
        for(std::size_t k = 1; k < goods.size(); ++k)
            if(const auto view = views.find(goods[k]); view != views.end())
            {
                view->second.root->Destroy();
                views.erase(view);
            }
        if(scene::Node *bar = boxes[i]->Find("MyCanvas/Progress"))
            bar->material.fill = board.boxBlockMaxCounts[i] ? float(goods.size()) / board.boxBlockMaxCounts[i] : 0;
        if(scene::Node *font = boxes[i]->Find("MyCanvas/MyUIFont"))
            ShowNumber(*models, *font, int(goods.size()));
    }
}

// ---- what the rules decided ----

void LevelScene::OnTake(Block &block, int)
{
    GoodView &view = ViewOf(block);
    if(scene::Node *collider = view.root->Find("BoxCollider"))
        collider->SetActive(false);
    if(scene::Node *shadow = view.root->Find("Shadow"))
        shadow->SetActive(false);
    view.lifted = false;
    SetTint(block, view, 0);
    view.model->material.color = goodsColor[0];
    view.model->material.ground = 0;
    tweens.Stop(*view.root);
    tweens.Stop(*view.holder);
}

void LevelScene::OnSpecialTake(Block &block)
{
    OnTake(block, -1);
    OnMagnet(block, false);
}

void LevelScene::OnCover(Block &block, Cover cover, int)
{
    const auto view = views.find(&block);
    if(view == views.end())
        return;
    SetCovers(block, view->second);
    if(scene::Node *bomb = cover == Cover::Bomb ? view->second.holder->Find("Bomb/MyCanvas/ScaleCenter") : nullptr)
        tweens.Scale(*bomb, Vec3(1.2f, 1.2f, 1), 0.1f, Curve::smooth, [this, bomb] { tweens.Scale(*bomb, Vec3(1), 0.1f); });
}

// The last count hops and glows.
void LevelScene::RunBombs(float seconds)
{
    bombTime += seconds;
    for(const auto &[block, left] : level->board.bombBlocks)
    {
        const auto view = views.find(block);
        scene::Node *const canvas = view == views.end() ? nullptr : view->second.holder->Find("Bomb/MyCanvas");
        if(!canvas || left != 1)
            continue;
        const float swing = std::sin(8 * bombTime), glow = std::abs(swing);
        canvas->SetPosition(Vec3(-0.1f * swing, 0.35f * glow, 0));
        canvas->SetScale(Vec3(1, 1 + 0.05f * std::sin(16 * bombTime), 1));
        canvas->Find("ScaleCenter")->SetRotation(Vec3(0, 0, 10 * swing));
        for(const char *part : {"ScaleCenter/Square", "ScaleCenter/Square (2)"})
            canvas->Find(part)->material.color = {1, glow, glow, 1};
    }
}

void LevelScene::OnGoldCollected(Block &block, int) { OnCover(block, Cover::Gold, 0); }

void LevelScene::OnTrayChanged(const std::vector<Tray::Triple> &triples, bool placesMoved, bool isRemind)
{
    if(placesMoved && level->isAddOneZonePropUsed && !holder.Find("AddOneZoneKuang"))
    {
        if(scene::Node *frame = holder.Find("hechengkuang"))
            frame->Destroy();
        models->Create("AddOneZoneKuang", holder)->SetRotation(Vec3(90, 0, 0));
        tweens.Scale(holder, Vec3(1.15f * frameScale), 0.21f, Curve::smooth,
                     [this] { tweens.Scale(holder, Vec3(frameScale), 0.14f, Curve::easeOutBack); });
    }
    OpenLocks();
    tray.Plan(level->tray.bottomBlocks, triples, isRemind);
}

// Up and away, to wherever the magnet hangs.
void LevelScene::OnMagnet(Block &block, bool fromTray)
{
    if(fromTray)
        tray.Forget(block);
    GoodView &view = ViewOf(block);
    scene::Node &root = *view.root, &holder = *view.holder;
    const Vec3 magnet = camera.ToWorld(Vec3(0, -1.1f, 65));
    tweens.Stop(root);
    tweens.Stop(holder);
    if(scene::Node *collider = root.Find("BoxCollider"))
        collider->SetActive(false);
    view.model->material.ground = 0;
    tweens.Position(holder, root.FromWorld(magnet), 0.5f, Curve::easeInCubic, [this, key = &block, &root] {
        root.Destroy();
        views.erase(key);
    });
    tweens.Scale(holder, holder.Scale() * 0.4f, 0.5f, Curve::easeInCubic);
}

void LevelScene::OnRevert(Block &block)
{
    tray.Forget(block);
    GoodView &view = ViewOf(block);
    if(scene::Node *collider = view.root->Find("BoxCollider"))
    {
        collider->SetActive(true);
        collider->box->size = Vec3(1);
    }
    if(scene::Node *shadow = view.root->Find("Shadow"))
        shadow->SetActive(true);
    view.model->material.ground = 1;
    tweens.Rotation(*view.holder, FromEuler(Vec3(0, 180, 0)), 0.45f);
    tweens.Scale(*view.holder, Vec3(1), 0.45f);
    reverted.push_back(&block);
}

void LevelScene::OnRemap(const Goods &front) { remapBlocks = front; }

// ---- the finger ----

static Block *BlockOf(const scene::Hit &hit)
{
    const scene::Node *root = hit.node->Parent();
    Block *const *block = root ? std::any_cast<Block *>(&root->data) : nullptr;
    return block ? *block : nullptr;
}

Block *LevelScene::GoodAt(Vec2 pixel) const
{
    const auto hit = world.Cast(camera.Through(pixel), target);
    return hit ? BlockOf(*hit) : nullptr;
}

bool LevelScene::IsOver(const Block &block, Vec2 pixel) const
{
    const auto hits = world.CastAll(camera.Through(pixel), target);
    return std::any_of(hits.begin(), hits.end(), [&](const scene::Hit &hit) { return BlockOf(hit) == &block; });
}

void LevelScene::Lift(const Block &block, bool up)
{
    const auto found = views.find(&block);
    if(found == views.end())
        return;
    GoodView &view = found->second;
    view.lifted = up;
    tweens.Position(*view.holder, Vec3(0.5f, up ? 1 / view.root->Scale().y : 0, 0.5f), 0.05f, Curve::easeOutCubic);
    if(scene::Node *collider = view.root->Find("BoxCollider"); collider && collider->box)
        collider->box->size = Vec3(up ? 1.5f : 1); // a finger may slip a little
}

Vec2 LevelScene::ScreenPlace(const Block &block) const
{
    const auto view = views.find(&block);
    if(view == views.end())
        return {};
    const Vec3 pixel = camera.ToScreen(view->second.root->ToWorld(Vec3(0.5f)));
    return {pixel.x, pixel.y};
}

Rect LevelScene::ScreenArea(const Goods &goods) const
{
    Vec2 low = {1e6f, 1e6f}, high = {-1e6f, -1e6f};
    for(const Block *block : goods)
        if(const auto view = views.find(block); view != views.end())
            for(const Vec3 &corner : {Vec3(0, 0, 0.5f), Vec3(1, 1, 0.5f)})
            {
                const Vec3 pixel = camera.ToScreen(view->second.root->ToWorld(corner));
                low = {std::min(low.x, pixel.x), std::min(low.y, pixel.y)};
                high = {std::max(high.x, pixel.x), std::max(high.y, pixel.y)};
            }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

Vec2 LevelScene::SlotPlace(int slot) const
{
    const float step = pitch * (level && level->isAddOneZonePropUsed ? 0.875f : 1);
    const Vec3 pixel = camera.ToScreen(places.ToWorld(Vec3(-3.5f * pitch + step * (slot + 0.5f), 0, 0)));
    return {pixel.x, pixel.y};
}

// ---- a frame ----

void LevelScene::Draw(bool dry)
{
    world.dry = dry;
    world.Draw(camera);
}

void LevelScene::Step(float seconds)
{
    world.Step(seconds);
    tweens.Step(seconds);
    const float toward = std::min(1.f, seconds / 0.07f); // a good that comes forward brightens in a fifth of a second
    for(auto &[block, view] : views)
        if(view.layer >= 0)
        {
            Color &color = view.model->material.color;
            const Color &goal = goodsColor[view.layer];
            if(color != goal)
                color = {color.r + (goal.r - color.r) * toward, color.g + (goal.g - color.g) * toward,
                         color.b + (goal.b - color.b) * toward, 1};
        }
    if(level)
    {
        RunBelt();
        RunBombs(seconds);
    }
    tray.Step(seconds);
}
