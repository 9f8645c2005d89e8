#pragma once
#include "game/props/ShelfLineContainer.h"
#include <deque>
#include <vector>

class Board;

// The hanging shelves of a level. Taking the last good of a shelf removes the shelf, and those above fall. Undo restores the shelf and
// lifts them again. Shelves move in steps of eight rows.
class GameDropLineLogicUtils
{
public:
    static constexpr int intervalY = 8;

    explicit GameDropLineLogicUtils(Board &board); // creates the shelves and places the goods on them

    bool Empty() const { return all.empty(); }
    const std::vector<ShelfLine *> &Standing() const { return shelfLineContainer.GetAllDropShelfLines(); }
    int MinRow() const { return shelfLineContainer.MinRow; }
    ShelfLine *GetShelfLineByRact(const LogicBlock &shelf) const; // the hanging shelf for a board of the level file

    bool Stands(const ShelfLine &line) const { return shelfLineContainer.Contains(line); }

    bool OnRemoveBlock(Block &block);                  // returns true if its shelf was removed too
    bool IsBlockCanDropLine(const Block &block) const; // whether the good's shelf is empty and still there
    void OnRevertBlock(Block &block);

private:
    ShelfLine &AddShelfLine(const ShelfLine &like);
    void InitBlockComplated(Board &board);
    void PlaceCovered(Goods covered, Board &board);
    int IsLineCanDrop(const ShelfLine &line) const; // number of rows that it can fall
    void DropUpwardLine(ShelfLine &line);

    std::deque<ShelfLine> all;
    ShelfLineContainer shelfLineContainer;
    std::vector<ShelfLine *> dropLineRecoders; // removed shelves, which undo can restore
};
