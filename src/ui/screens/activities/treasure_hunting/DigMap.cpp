/*
 * Draws one round of the digging game and plays its motions. Render throws away the old components
 * and rebuilds slots, cells and gems from the activity's record, keeping pointers to them by
 * index. The motions look their components up by that index, so they need a Render before them and
 * must not have another while they run. Hammer, gems and stars move in the screen's coordinates,
 * above the map. The record is only read here: digging and completing gems are decided elsewhere.
 */
#include "ui/screens/activities/treasure_hunting/DigMap.h"
#include "activities/treasure_hunting/ActivityTreasureHunting.h"
#include "engine/base/Text.h"
#include "engine/gui/EffectGuest.h"
#include "engine/gui/Tween.h"
#include "frame/SoundComponent.h"
#include "ui/GuiActivityTreasureHunting/UI_DigGem.h"
#include "ui/GuiActivityTreasureHunting/UI_DigStar.h"
#include "ui/GuiActivityTreasureHunting/UI_LatticeCom.h"
#include "ui/GuiActivityTreasureHunting/UI_RapCom.h"
#include "ui/GuiActivityTreasureHunting/UI_TopGemCom.h"
#include "ui/GuiActivityTreasureHunting/UI_TreasureHuntingCom.h"
#include "ui/screens/common/GuiExtension.h"

using namespace GuiActivityTreasureHunting;
using gui::Ease, gui::Property, gui::Tween;

static constexpr int flyingOrder = 10; // above everything that the guide raises

// Adds a new component whose position is its centre.
template <class UI> static UI &AddCentred(gui::Component &parent, Vec2 centre)
{
    UI &added = parent.AddNew(UI::CreateInstance());
    added.SetPivot({0.5f, 0.5f}, true);
    added.SetPosition(centre);
    return added;
}

// Its size in cells, standing upright as its picture is drawn.
static Vec2 UprightSize(const GemInfo &gem)
{
    // A gem that covers 3 by 1 cells and has isRotation set is drawn from a picture 1 wide and 3
    // high.
    return gem.isRotation ? Vec2{float(gem.height), float(gem.width)} : Vec2{float(gem.width), float(gem.height)};
}

static std::string PictureOf(const GemInfo &gem)
{
    return GuiExtension::GetItemUrl(ResBundleEnum::GuiActivityTreasureHunting, "ui/gem_" + gem.name);
}

// ---- drawing a round ----

void DigMap::Render(const std::function<void(int)> &onClickItem)
{
    auto &map = screen.m_MapCom;
    map.m_lIS.RemoveChildren();
    map.m_BackCom.RemoveChildren();
    screen.m_TargetCom.m_Slots.RemoveChildren();
    // These lists point to the children just removed, so they have to be emptied together with
    // them.
    cells.clear();
    gems.clear();
    slots.clear();
    // The longer side decides, so that the cells stay square: a list 600 wide with 5 by 6 cells
    // gives 100 per cell.
    cellSize = map.m_lIS.Width() / float(std::max(dig.map_x, dig.map_y));
    RenderSlots();
    // Past the last round the slots are still drawn, but there are no cells or gems to strike or
    // fly.
    if(dig.IsMaxRound())
        return;
    RenderList(onClickItem);
    GemRender();
}

// Cells are numbered row by row. With 5 by 6 cells of 100 in a 600 by 600 list, the margin is 50
// by 0, and cell 7 is in column 2 of row 1, with its corner at 250, 100.
Vec2 DigMap::CellCorner(int cell) const
{
    const Vec2 margin = (screen.m_MapCom.m_lIS.Size() - Vec2{float(dig.map_x), float(dig.map_y)} * cellSize) / 2;
    return margin + Vec2{float(cell % dig.map_x), float(cell / dig.map_x)} * cellSize;
}

void DigMap::RenderList(const std::function<void(int)> &onClickItem)
{
    for(int index = 0; index < dig.map_x * dig.map_y; ++index)
    {
        Cell &cell = AddCentred<Cell>(screen.m_MapCom.m_lIS, CellCorner(index) + Vec2{cellSize, cellSize} / 2);
        cell.SetName(ToText(index));
        cell.SetScale(cellSize / cell.Width());
        cell.m_latticeType.Select(dig.GetMapLatticeInfo(index) ? "dug" : "covered");
        // Rounds count from 1, pages from 0.
        cell.m_c1.Select(dig.Rounds - 1);
        // The callback is copied into each cell, because the reference passed to Render need not
        // outlive the call.
        cell.OnClick([onClickItem, index] { onClickItem(index); });
        cells.push_back(&cell);
    }
}

void DigMap::GemRender()
{
    for(const GemInfo &info : dig.gemInfos)
    {
        // Areas[0] has to be the gem's top left cell, since the centre is measured from its corner
        // with the size as it lies on the map.
        const Vec2 centre = CellCorner(info.Areas[0]) + Vec2{float(info.width), float(info.height)} * cellSize / 2;
        UI_DigGem &gem = AddCentred<UI_DigGem>(screen.m_MapCom.m_BackCom, centre);
        gem.m_icon.SetUrl(PictureOf(info));
        gem.SetSize(UprightSize(info) * cellSize * 0.94f);
        // The gem was sized upright, so a lying one is turned about its centre to cover its cells:
        // 1 by 3 turned becomes 3 by 1. A square gem covers the same cells either way and is not
        // turned.
        gem.SetRotation(info.isRotation && info.width != info.height ? -90 : 0);
        // A completed gem is hidden and not left out, so that indexes keep matching gemInfos.
        gem.SetVisible(!info.isComplete);
        gems.push_back(&gem);
    }
}

// The slots stand side by side, each in proportion to its gem, as large as the picture allows.
void DigMap::RenderSlots()
{
    static constexpr float gap = 0.35f; // cells
    gui::Component &picture = screen.m_TargetCom.m_Slots;
    // Starts one gap below zero because every gem adds a gap, including the last. Gems 1 and 2
    // cells wide need -0.35 + 1.35 + 2.35 = 3.35.
    Vec2 needed = {-gap, 1};
    for(const GemInfo &info : dig.gemInfos)
        needed = {needed.x + UprightSize(info).x + gap, std::max(needed.y, UprightSize(info).y)};
    const float unit = std::min(picture.Width() / needed.x, picture.Height() / needed.y);
    float left = (picture.Width() - needed.x * unit) / 2;
    for(const GemInfo &info : dig.gemInfos)
    {
        const Vec2 size = UprightSize(info) * unit;
        UI_TopGemCom &slot = AddCentred<UI_TopGemCom>(picture, {left + size.x / 2, picture.Height() / 2});
        slot.SetName(info.name);
        slot.m_icon.SetUrl(PictureOf(info));
        slot.SetSize(size);
        slot.m_isComplete.Select(info.isComplete);
        slot.m_Appear_Tr.Play();
        slots.push_back(&slot);
        left += size.x + gap * unit;
    }
}

// ---- motion ----

static void Break(DigMap::Cell &cell)
{
    cell.m_latticeType.Select("dug");
    gui::PlayEffect(cell.m_EffectLoader, "PlankEffect");
}

Task<> DigMap::Strike(int index)
{
    Cell &cell = *cells[std::size_t(index)];
    UI_RapCom &hammer = AddCentred<UI_RapCom>(screen, screen.FromStage(cell.Center()));
    hammer.SetSortingOrder(flyingOrder);
    // The planks break at the marked moment of the hammer's animation, while the hammer itself
    // stays until the animation has ended.
    hammer.m_Rap_Eff.SetHook("flag", [&cell] { Break(cell); });
    co_await hammer.m_Rap_Eff.Played();
    hammer.RemoveFromParent();
}

void DigMap::UncoverAll()
{
    // Cells that are already dug are skipped, so the effect does not play on them again.
    for(Cell *cell : cells)
        if(cell->m_latticeType.PageName() != "dug")
            Break(*cell);
}

// A curve that bends away from the straight line, in the direction of travel.
static void MoveToSlot(gui::Object &gem, Vec2 to, float scale)
{
    const Vec2 from = gem.Position();
    // From 100, 100 to 500, 300 the middle is 300, 200, and the curve passes through 375, 275.
    const Vec2 bend = (from + to) / 2 + Vec2{from.x >= to.x ? -75.f : 75.f, from.y >= to.y ? -75.f : 75.f};
    Tween(gem, Property::Position, {.x = to.x, .y = to.y}).In(0.4f, Ease::SineOut).Through({bend});
    Tween(gem, Property::Scale, {.x = scale}).In(0.4f, Ease::Linear);
}

Task<> DigMap::GemFlyToTarget(int index)
{
    UI_DigGem &gem = *gems[std::size_t(index)];
    UI_TopGemCom &slot = *slots[std::size_t(index)];
    // Moves the gem from the map's layer to the screen, so that its position and the slot's are in
    // the same coordinates.
    screen.Adopt(gem);
    gem.SetSortingOrder(flyingOrder);
    // The slots show gems upright, so a turned gem is straightened before it leaves. Its width
    // then also matches the slot's for the scale below.
    if(gem.Rotation() != 0)
    {
        Tween(gem, Property::Rotation, {}).In(0.1f, Ease::Linear);
        co_await Seconds(0.1);
    }
    co_await gem.m_t0.Played();
    MoveToSlot(gem, screen.FromStage(slot.Center()), slot.Width() / gem.Width());
    // Has to match the 0.4 s in MoveToSlot, or the gem would vanish before it arrives or linger on
    // the slot.
    co_await Seconds(0.4);
    gem.RemoveFromParent();
    slot.m_isComplete.Select(1);
    slot.m_Inlay_Tr.SetHook("flag", [&slot] { gui::PlayEffect(slot.m_n24, "InlayFX"); });
    slot.m_Inlay_Tr.Play();
}

Task<> DigMap::GemFlyToBox(const gui::Object &box)
{
    const Vec2 target = screen.FromStage(box.ToStage({box.Width() / 2, box.Height() / 3}));
    std::vector<Task<>> flights;
    // All stars are launched before the first is awaited, so they fly together and the sound plays
    // once, after the last has landed.
    for(UI_TopGemCom *slot : slots)
    {
        slot->m_t1.Play();
        flights.push_back(FlyStar(screen.FromStage(slot->Center()), target));
    }
    for(const Task<> &flight : flights)
        co_await flight;
    GameEntry::SoundComponent().PlaySound(SoundType::box_full);
}

Task<> DigMap::FlyStar(Vec2 from, Vec2 to)
{
    UI_DigStar &star = AddCentred<UI_DigStar>(screen, from);
    star.m_Fly.Play();
    gui::PlayEffect(star.m_PrefabPivot, "ComboFlyEff");
    Tween(star, Property::Position, {.x = to.x, .y = to.y}).In(0.6f, Ease::SineOut).After(0.4f).Then([&star] {
        gui::PlayEffect(star.m_PrefabPivot, "ComboEndEff");
        star.m_MoveEnd.Play([&star] { star.RemoveFromParent(); });
    });
    // Covers the 0.4 s before the start and the 0.6 s of flight. The star's end animation runs on
    // after this task is done, and the star removes itself when it is over.
    co_await Seconds(1);
}
