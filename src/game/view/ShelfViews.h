#pragma once
#include "game/board/BoardGeometry.h"
#include "game/view/CurtainView.h"
#include "game/view/DropLine.h"
#include "game/view/LinkFlower.h"
#include "game/view/LockBoardView.h"
#include <list>
#include <optional>

// The shelves that hang by themselves, with their planks, ribbons and curtains. Goods that stand on one are children of its board, and so
// go wherever it goes.
class ShelfViews
{
public:
    ShelfViews(const LevelStage &stage, const std::string &look, bool offersVideo);

    scene::Node &Board(const ShelfLine &line) { return ViewOf(line).board; }
    Vec3 PlaceOnBoard(const Block &block) const;

    void Refresh(); // as the rules have them now: shelves go, fall, come back and rise, curtains change
    void SetLocks(const ShelfLine &line, int left);
    void BreakLink(const ShelfLine &line);
    bool IsUntying(const ShelfLine *line) const; // its goods wait on it until the ribbon is gone

    ShelfLine *LockLabelAt(Vec2 pixel) const; // the shelf whose label offers a video there
    std::optional<Vec2> PlaceOfADIcon(const ShelfLine &line) const;

    void HideOpenAnimationBlocks(); // they wait above the screen
    float PlayOpeningAnimation();   // and come down, row after row; gives the seconds until the last row has started

private:
    struct View
    {
        View(const LevelStage &stage, ShelfLine &line, scene::Node &board, const std::string &look);

        ShelfLine &line;
        scene::Node &board;
        DropLine dropLine;
        int row;            // where it is shown, or on its way to
        bool stands = true; // is shown at all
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
    void InitPosition(View &view); // above the screen
    void PlayDropAnimation(View &view);
    bool RefreshCurtain(View &view); // true: it moves

    const LevelStage &stage;
    std::list<View> views;
    bool needPlayPlaceSound = false; // shelves that fall together land with one knock
};
