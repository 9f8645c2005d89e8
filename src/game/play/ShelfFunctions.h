#pragma once
#include "engine/base/OrderedMap.h"
#include "game/board/ShelfLine.h"
#include <vector>

class GameDropLineLogicUtils;
class LevelListener;

// Special hanging shelves. Triples open locked shelves, a tied shelf gives all its goods with one tap, and curtains open and close with
// every good that is taken from another shelf.
class ShelfFunctions
{
public:
    ShelfFunctions(const MapData &map, const GameDropLineLogicUtils &shelves, int visibleRows, LevelListener &listener);

    bool CanLift(const Block &block) const { return !IsBlockLocked(block) && IsCurtainOpen(block); }

    bool IsLockBoardMode() const { return !lockBoards.Empty(); }
    bool IsLinkBoardMode() const { return !linkBoards.empty(); }
    bool IsCurtainMode() const { return !curtainShelfDic.Empty(); }

    bool IsBlockLocked(const Block &block) const;
    int GetUnlockBoardCnt() const; // total number of locks left
    void AutoBreakBoardLock();     // opens one lock after a triple
    void BreakBoardLock(ShelfLine &line, bool isBreakAll);
    ShelfLine *FirstLocked() const; // the shelf that a revive opens

    Goods Linked(Block &block) const; // the goods that are taken together with this one, which comes first
    Goods TakeLinked(Block &block);   // the same, and removes the tie

    bool IsCurtainOpen(const Block &block) const;
    void AfterClickBlock(const Block &block); // opens and closes curtains
    void RemoveCurtain(ShelfLine &line);      // call for every removed shelf, with or without a curtain

    OrderedMap<ShelfLine *, int> lockBoards;       // number of locks left
    OrderedMap<ShelfLine *, bool> curtainShelfDic; // true if open
    std::vector<ShelfLine *> linkBoards;

private:
    std::vector<ShelfLine *> GetShelfLinePriorityIndexs() const;
    void CheckAllShelfLineIsCurtainAndClosed();
    bool IsSeen(const ShelfLine &line) const { return line.y < visibleRows; }

    const GameDropLineLogicUtils &shelves;
    const int visibleRows;
    LevelListener &listener;
    ShelfLine *lastTarget = nullptr;
};
