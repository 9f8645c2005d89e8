#pragma once
#include "game/board/ShelfLine.h"
#include <deque>
#include <vector>

class Board;

// The hanging shelves of a level. Taking the last good of one removes it, and those above come down; putting the good back restores it
// and lifts them again. Shelves move in steps of eight rows.
class DropShelves
{
public:
    static constexpr int intervalY = 8;

    explicit DropShelves(Board &board); // hangs them up and puts the goods on them

    bool Empty() const { return all.empty(); }
    const std::vector<ShelfLine *> &Standing() const { return standing; }
    int MinRow() const { return minRow; }         // the lowest at the start: those that stand there are thicker
    ShelfLine *On(const LogicBlock &shelf) const; // the one whose goods stand on this board of the file

    bool Stands(const ShelfLine &line) const;

    bool OnRemoveBlock(Block &block); // true: its shelf went with it
    void OnRevertBlock(Block &block);

private:
    ShelfLine &AddShelfLine(const ShelfLine &like);
    void PlaceCovered(Goods covered, Board &board);
    bool HasRow(int row) const;
    std::vector<ShelfLine *> GetRow(int row) const;
    int DropOf(const ShelfLine &line) const; // rows that it can fall
    void DropUpwardLine(ShelfLine &line);

    std::deque<ShelfLine> all;
    std::vector<ShelfLine *> standing, dropLineRecoders;
    int minRow = 0;
};
