/*
 * Shows the shelves of a level and animates their changes. Each view remembers the row it last
 * displayed and whether it stood; Refresh compares this with the level and lets the shelf
 * collapse, return, rise or fall. A ribbon being untied holds back falls and the collapse of its
 * own shelf until its callback runs Refresh again. For the opening, HideOpenAnimationBlocks lifts
 * the boards first, then PlayOpeningAnimation schedules their descent. Callbacks keep references
 * to views, so a view must stay at its address while they are pending.
 */
#include "game/view/ShelfViews.h"
#include "frame/EffectConfig.h"
#include "game/play/Level.h"
#include "game/view/LevelStage.h"
#include <algorithm>
#include <map>

using scene::Node;

namespace
{
constexpr float dismissTime = 0.16f;
constexpr int nextLayerDepth = 6;
constexpr float openingHeight = 50, highestOpeningRow = 60;
constexpr Color curtainTint = Color::Hex(0xE6B3FF);
}

ShelfViews::View::View(const LevelStage &stage, ShelfLine &line, Node &board, const std::string &look)
    : line(line), board(board), dropLine(stage, line, board, look), row(line.y)
{
}

ShelfViews::ShelfViews(const LevelStage &stage, const std::string &look, bool offersVideo) : stage(stage)
{
    for(ShelfLine *line : stage.level.shelves->Standing())
        CreateDropShelf(*line, look, offersVideo);
}

void ShelfViews::CreateDropShelf(ShelfLine &line, const std::string &look, bool offersVideo)
{
    Node &board = stage.Create("DropBoard", stage.container);
    board.SetPosition(FindLineLocalPosition(line));
    board.SetRotation(Cell(line).rotation);
    View &view = views.emplace_back(stage, line, board, look);
    RefreshThickness(view, 0);

    const ShelfFunctions &functions = *stage.level.functions;
    if(const int *locks = functions.lockBoards.Find(&line))
        view.locks.emplace(stage, view.dropLine.body, line.width, *locks, offersVideo);
    if(std::ranges::count(functions.linkBoards, &line))
    {
        view.flower.emplace(stage, view.dropLine.body, line.width);
        view.dropLine.SetMaterial(*stage.models.FindMaterial("LinkShelfMaterial"), *stage.models.FindMaterial("LinkShelfWall"));
    }
    // A found entry means that the shelf has a curtain; the value behind the pointer tells whether
    // it is open.
    if(const bool *open = functions.curtainShelfDic.Find(&line))
    {
        view.curtain.emplace(stage, view.dropLine.body, line.width, *open);
        view.dropLine.SetModelColor(curtainTint);
    }
}

ShelfViews::View &ShelfViews::ViewOf(const ShelfLine &line)
{
    // The result is dereferenced unchecked, so the line must have a view, which means it stood
    // when this object was created.
    return *std::ranges::find(views, &line, [](const View &view) { return &view.line; });
}

// ---- positions ----

BoardGeometry::CellPosition ShelfViews::Cell(const ShelfLine &line) const
{
    return BoardGeometry::CalculateCellPosition(stage.level.board.mapData, line.Ract(), line.angle, line.axis, line.Ract().Corner(), 0);
}

Vec3 ShelfViews::FindLineLocalPosition(const ShelfLine &line) const { return Cell(line).position + Vec3(0, 1, 0); }

// All hidden layers are placed directly behind the nearest one and glide forward when it is gone. Deeper places would be inside the back
// wall.
Vec3 ShelfViews::PlaceOnBoard(const Block &block) const
{
    // The x is relative to the shelf: a good at 5 on a shelf at 3 gets 2. Depths of 6 and 12 both
    // give 6. The good must be on a shelf.
    return Vec3(block.ract.x - float(block.shelfLine->x), 0, std::clamp(block.shelfLine->DepthOf(block), 0, nextLayerDepth));
}

// Those in the lowest row are as thick as the rail above the drawers, which would otherwise show below them.
void ShelfViews::RefreshThickness(View &view, float time)
{
    view.dropLine.SetThickness(view.line.y == stage.level.shelves->MinRow() ? 1.1f : 1, time);
}

void ShelfViews::Refresh()
{
    // One ribbon being untied stops the falls of all shelves. Their `row` is left unchanged, so
    // the difference remains and a later Refresh starts the fall.
    const bool untying = std::ranges::any_of(views, &View::isUntying); // nothing falls onto goods that are still waiting
    bool curtainsMove = false;
    for(View &view : views)
    {
        const bool stands = stage.level.shelves->Stands(view.line);
        if(stands && !view.stands)
            Restore(view);
        else if(!stands && view.stands && !view.isUntying)
            PlayDismissEffect(view);
        else if(stands && view.line.y > view.row)
            FlyLine(view);
        else if(stands && view.line.y < view.row && !untying)
            Fall(view);
        view.dropLine.RefreshLayerCount();
        // Unlike ||, the |= calls RefreshCurtain for every view, even after one curtain has moved.
        // The result leads to a single sound for all of them.
        curtainsMove |= RefreshCurtain(view);
    }
    // A request to blink lasts for one Refresh.
    curtainsBlink = false;
    if(curtainsMove)
        stage.sounded.Fire(SoundType::switch1);
}

// The shelf collapses in a cloud of splinters.
void ShelfViews::PlayDismissEffect(View &view)
{
    view.stands = false;
    Node &body = view.dropLine.body;
    // Shelves from this height upwards collapse without splinters or sound.
    if(view.row < stage.level.board.GetClickedHeightByMapSize())
    {
        stage.world.Play("ShelfDismissEffect", view.board.ToWorld(Vec3(float(view.line.width) / 2, 3, 0)));
        stage.sounded.Fire(SoundType::geposui);
    }
    // The body is switched off only if this tween runs to its end; a Restore before that replaces
    // the tween and keeps the body visible.
    stage.tweens.TweenScaleFunction(body, Vec3(1, 0.01f, 1), dismissTime, Curve::easeInQuad, [&body] { body.SetActive(false); });
}

void ShelfViews::Restore(View &view)
{
    view.stands = true;
    view.row = view.line.y;
    // A tween of zero time sets the position at once and, unlike SetPosition, also ends a fall or
    // rise that is still running.
    stage.tweens.TweenPositionFunction(view.board, FindLineLocalPosition(view.line), 0);
    RefreshThickness(view, 0);
    Node &body = view.dropLine.body;
    body.SetActive(true);
    if(!view.flower) // a removed ribbon is not restored
        view.dropLine.RefreshMaterial();
    // This squashes the body at once and ends a collapse still in progress, whose action would
    // deactivate the body. The next tween then unfolds it from there.
    stage.tweens.TweenScaleFunction(body, Vec3(1, 0.01f, 1), 0);
    stage.tweens.TweenScaleFunction(body, Vec3(1), LevelStage::time1);
}

void ShelfViews::Fall(View &view)
{
    view.row = view.line.y;
    RefreshThickness(view, LevelStage::time1);
    // During the opening the board still hangs above. Recording the row is enough, as
    // PlayDropAnimation computes the target when it starts.
    if(view.waitsAbove)
        return;
    // All shelves share this flag: the first to land plays the sound and clears it, so shelves
    // that land together are heard once.
    needPlayPlaceSound = true;
    stage.tweens.TweenDropPositionFunction(view.board, FindLineLocalPosition(view.line), [this] {
        if(std::exchange(needPlayPlaceSound, false))
            stage.sounded.Fire(SoundType::gefangzhi);
    });
}

void ShelfViews::FlyLine(View &view)
{
    view.row = view.line.y;
    RefreshThickness(view, 0);
    if(!view.waitsAbove)
        stage.tweens.TweenPositionFunction(view.board, FindLineLocalPosition(view.line), LevelStage::time1);
}

// ---- planks, ribbons and curtains ----

void ShelfViews::SetLocks(const ShelfLine &line, int left) { ViewOf(line).locks->RefreshLockBoardUI(left); }

ShelfLine *ShelfViews::LockLabelAt(Vec2 pixel) const
{
    // The ray is cast with just the bit of the UI layer. A hit counts if it is the icon of a
    // standing, locked shelf below the height limit; otherwise the result is null.
    if(const auto hit = stage.world.Cast(stage.camera.Through(pixel), 1u << scene::Layer::UI))
        for(const View &view : views)
            if(view.stands && view.locks && view.locks->ADIcon() == hit->node && view.row < stage.level.board.GetClickedHeightByMapSize())
                return &view.line;
    return nullptr;
}

std::optional<Vec2> ShelfViews::PlaceOfADIcon(const ShelfLine &line) const
{
    // Empty if the shelf has no view, no lock or no icon.
    for(const View &view : views)
        if(&view.line == &line && view.locks && view.locks->ADIcon())
            return stage.Pixel(view.locks->ADIcon()->WorldPosition());
    return {};
}

void ShelfViews::BreakLink(const ShelfLine &line)
{
    View &view = ViewOf(line);
    // Must be set before the next Refresh, which would otherwise collapse the shelf under its
    // ribbon. The shelf must still have its ribbon here.
    view.isUntying = true;
    view.flower->LinkBoardBreakAnimation([this, &view] {
        // The flag is cleared before Refresh reads it below.
        view.isUntying = false;
        view.flower.reset();
        if(stage.level.shelves->Stands(view.line)) // a good was put back in the meantime
            view.dropLine.RefreshMaterial();
        // Makes up for what was held back: this shelf collapses if it no longer stands, and others
        // fall unless another ribbon is still being untied.
        Refresh();
    });
}

bool ShelfViews::IsUntying(const ShelfLine *line) const
{
    // A null line gives false, since no view has that address.
    return std::ranges::any_of(views, [&](const View &view) { return view.isUntying && &view.line == line; });
}

bool ShelfViews::RefreshCurtain(View &view)
{
    if(!view.curtain)
        return false;
    // Blink is tried only if SetOpen returns false.
    if(const bool *open = stage.level.functions->curtainShelfDic.Find(&view.line))
        return view.curtain->SetOpen(*open) || (curtainsBlink && view.curtain->Blink());
    // The entry is gone from the level, so the curtain is removed; returning false means it adds
    // no sound.
    view.curtain.reset();
    view.dropLine.RefreshMaterial();
    return false;
}

// ---- the opening ----

void ShelfViews::HideOpenAnimationBlocks()
{
    // Boards above this height keep their place and take no part in the opening, because
    // `waitsAbove` is not set for them.
    for(View &view : views)
        if(view.board.Position().y <= highestOpeningRow)
            InitPosition(view);
}

void ShelfViews::InitPosition(View &view)
{
    // Until PlayDropAnimation clears this, Fall and FlyLine leave the board alone.
    view.waitsAbove = true;
    view.board.SetActive(false);
    view.board.SetPosition(FindLineLocalPosition(view.line) + Vec3(0, openingHeight, 0));
}

void ShelfViews::PlayDropAnimation(View &view)
{
    view.waitsAbove = false;
    view.board.SetActive(true);
    // The target is computed now, so a change of row during the wait is included.
    stage.tweens.TweenPositionFunction(view.board, FindLineLocalPosition(view.line), EffectConfig::DropInterval.Value());
}

float ShelfViews::PlayOpeningAnimation()
{
    // The sorted keys give the order of the descent: rows from the lowest y upwards, and within a
    // row by rising x.
    std::map<int, std::map<int, View *>> rows; // row, column
    for(View &view : views)
        if(view.waitsAbove)
            rows[view.row][view.line.x] = &view;
    float start = 0;
    for(const auto &[y, row] : rows)
    {
        float after = start;
        for(const auto &[x, view] : row)
        {
            // With intervals of 0.1 for rows and 0.05 for columns, the second shelf of the third
            // row starts after 0.25 s. The pointer is copied because `rows` ends with this
            // function.
            stage.tweens.After(after, [this, view = view] { PlayDropAnimation(*view); });
            after += EffectConfig::ColumnInterval.Value();
        }
        start += EffectConfig::RowInterval.Value();
    }
    // This is the number of rows times the row interval, 0 if no board waits. It does not include
    // the descent itself, so boards may still be moving at that time.
    return start;
}
