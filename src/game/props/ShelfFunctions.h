#pragma once
#include "engine/base/OrderedMap.h"
#include "game/board/ShelfLine.h"
#include <vector>

class GameDropLineLogicUtils;
class LevelListener;

// Shelves with a will of their own: locked ones open with triples, tied ones give all their goods at once, and curtains open and close
// with every good that is taken elsewhere.
class ShelfFunctions
{
public:
    ShelfFunctions(const MapData &map, const GameDropLineLogicUtils &shelves, int visibleRows, LevelListener &listener);

    bool CanLift(const Block &block) const { return !IsBlockLocked(block) && IsCurtainOpen(block); }

    bool IsLockBoardMode() const { return !lockBoards.Empty(); }
    bool IsLinkBoardMode() const { return !linkBoards.empty(); }
    bool IsCurtainMode() const { return !curtainShelfDic.Empty(); }

    bool IsBlockLocked(const Block &block) const;
    int GetUnlockBoardCnt() const; // locks left on all shelves
    void AutoBreakBoardLock();     // one, after a triple
    void BreakBoardLock(ShelfLine &line, bool isBreakAll);
    ShelfLine *FirstLocked() const; // the one to be helped with

    Goods Linked(Block &block) const; // with the rest of its shelf if that is tied, the block itself first
    Goods TakeLinked(Block &block);   // the same, and the tie is gone

    bool IsCurtainOpen(const Block &block) const;
    void AfterClickBlock(const Block &block); // curtains change
    void RemoveCurtain(ShelfLine &line);      // for every shelf that has gone, with a curtain or without

    OrderedMap<ShelfLine *, int> lockBoards;       // locks left
    OrderedMap<ShelfLine *, bool> curtainShelfDic; // open?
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
