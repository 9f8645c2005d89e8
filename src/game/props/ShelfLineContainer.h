#pragma once
#include "game/board/ShelfLine.h"
#include <vector>

// The hanging shelves that have not been removed, in the order in which they were added.
class ShelfLineContainer
{
public:
    void Add(ShelfLine &line) { lines.push_back(&line); }
    void Remove(ShelfLine &line) { std::erase(lines, &line); }
    void InitShelfLineComplated(); // sets MinRow
    void InitShelfColor();

    bool Contains(const ShelfLine &line) const;
    bool HasRow(int row) const;
    std::vector<ShelfLine *> GetRow(int row) const;
    int MaxRow() const; // needs at least one shelf
    const std::vector<ShelfLine *> &GetAllDropShelfLines() const { return lines; }

    int MinRow = 0; // the lowest row at the start; shelves in it are drawn thicker

private:
    std::vector<ShelfLine *> lines;
};
