#pragma once
#include "game/board/BoardGeometry.h"
#include "game/view/CurtainView.h"
#include "game/view/DropLine.h"
#include "game/view/LinkFlower.h"
#include "game/view/LockBoardView.h"
#include <list>
#include <optional>

// Displays the hanging shelves with their planks, ribbons and curtains. The goods on a shelf are children of its node and move with it.
class ShelfViews
{
public:
    ShelfViews(const LevelStage &stage, const std::string &look, bool offersVideo);

    scene::Node &Board(const ShelfLine &line) { return ViewOf(line).board; }
    Vec3 PlaceOnBoard(const Block &block) const;

    void Refresh(); // updates shelves and curtains from the rules
    void SetLocks(const ShelfLine &line, int left);
    void BreakLink(const ShelfLine &line);
    void BlinkCurtains() { curtainsBlink = true; } // with the next refresh, curtains that stay open close for a moment
    bool IsUntying(const ShelfLine *line) const;   // its goods wait until the ribbon is gone

    ShelfLine *LockLabelAt(Vec2 pixel) const; // the locked shelf whose video label is at this position
    std::optional<Vec2> PlaceOfADIcon(const ShelfLine &line) const;

    void HideOpenAnimationBlocks(); // moves the shelves above the screen
    float PlayOpeningAnimation();   // lowers them row by row; returns the seconds until the last row starts

private:
    struct View
    {
        View(const LevelStage &stage, ShelfLine &line, scene::Node &board, const std::string &look);

        ShelfLine &line;
        scene::Node &board;
        DropLine dropLine;
        int row;            // its displayed row, or the row it moves to
        bool stands = true; // false once it is removed
        bool waitsAbove = false, isUntying = false;
        std::optional<LockBoardView> locks;
        std::optional<LinkFlower> flower;
        std::optional<CurtainView> curtain;
    };

    void CreateDropShelf(ShelfLine &line, const std::string &look, bool offersVideo);
    View &ViewOf(const ShelfLine &line);
    BoardGeometry::CellPosition Cell(const ShelfLine &line) const;
    Vec3 FindLineLocalPosition(const ShelfLine &line) const;
    void RefreshThickness(View &view, float time);
    void PlayDismissEffect(View &view);
    void Restore(View &view);
    void Fall(View &view);
    void FlyLine(View &view);
    void InitPosition(View &view); // places it above the screen
    void PlayDropAnimation(View &view);
    bool RefreshCurtain(View &view); // returns true if the curtain moves

    const LevelStage &stage;
    std::list<View> views;
    bool needPlayPlaceSound = false; // shelves that land together play one sound
    bool curtainsBlink = false;
};
