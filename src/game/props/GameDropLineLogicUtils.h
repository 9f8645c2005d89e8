#pragma once
#include "game/props/ShelfLineContainer.h"
#include <deque>
#include <vector>

class Board;

// The hanging shelves of a level. Taking the last good of one removes it, and those above come down; putting the good back restores it
// and lifts them again. Shelves move in steps of eight rows.
class GameDropLineLogicUtils
{
public:
    static constexpr int intervalY = 8;

    explicit GameDropLineLogicUtils(Board &board); // hangs them up and puts the goods on them

    bool Empty() const { return all.empty(); }
    const std::vector<ShelfLine *> &Standing() const { return shelfLineContainer.GetAllDropShelfLines(); }
    int MinRow() const { return shelfLineContainer.MinRow; }
    ShelfLine *GetShelfLineByRact(const LogicBlock &shelf) const; // the one whose goods stand on this board of the file

    bool Stands(const ShelfLine &line) const { return shelfLineContainer.Contains(line); }

    bool OnRemoveBlock(Block &block);                  // true: its shelf went with it
    bool IsBlockCanDropLine(const Block &block) const; // the good's shelf stands and is empty
    void OnRevertBlock(Block &block);

private:
    ShelfLine &AddShelfLine(const ShelfLine &like);
    void InitBlockComplated(Board &board);
    void PlaceCovered(Goods covered, Board &board);
    int IsLineCanDrop(const ShelfLine &line) const; // rows that it can fall
    void DropUpwardLine(ShelfLine &line);

    std::deque<ShelfLine> all;
    ShelfLineContainer shelfLineContainer;
    std::vector<ShelfLine *> dropLineRecoders; // emptied shelves, which an undo can bring back
};
