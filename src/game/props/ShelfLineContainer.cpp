/*
 * Answers questions about the hanging shelves by linear searches through a list of pointers.
 * MinRow is computed once, after the shelves have been added, and keeps its value when shelves are
 * removed later, whereas MaxRow searches the present list.
 */
#include "game/props/ShelfLineContainer.h"
#include <algorithm>

void ShelfLineContainer::InitShelfLineComplated() { MinRow = lines.empty() ? 0 : std::ranges::min(lines, {}, &ShelfLine::y)->y; }
void ShelfLineContainer::InitShelfColor() { std::ranges::for_each(lines, &ShelfLine::InitColor); }
int ShelfLineContainer::MaxRow() const { return std::ranges::max(lines, {}, &ShelfLine::y)->y; }
bool ShelfLineContainer::Contains(const ShelfLine &line) const { return std::ranges::find(lines, &line) != lines.end(); }
bool ShelfLineContainer::HasRow(int row) const { return std::ranges::find(lines, row, &ShelfLine::y) != lines.end(); }

std::vector<ShelfLine *> ShelfLineContainer::GetRow(int row) const
{
    std::vector<ShelfLine *> found;
    std::ranges::copy_if(lines, std::back_inserter(found), [row](const ShelfLine *line) { return line->y == row; });
    return found;
}
