/*
 * Computes the places of rows from their sizes, and does so late. Describe, Resize and SetSize
 * only store values and lower `known`, while PlaceOf, Whole and FirstAt first call Measure, which
 * continues from the first line that is out of date. A change near the end of a long list
 * therefore leaves the lines before it alone.
 */
#include "engine/gui/RowPlaces.h"
#include <algorithm>

namespace gui
{
void RowPlaces::Describe(const ListData &data, Vec2 size)
{
    look = data;
    view = size;
    vertical = data.layout == Layout::Column || data.layout == Layout::Grid;
    perLine = 1;
    if(data.layout == Layout::Grid || data.layout == Layout::GridDown)
    {
        // The first row stands for all. With a room of 320, a gap of 10 and rows of 100, (320 + 10
        // + 0.5) / 110 gives 3 in a line. One gap is added because the last row needs none, and
        // the 0.5 forgives rounding.
        const Vec2 room = {view.x - data.left - data.right, view.y - data.top - data.bottom},
                   row = sizes.empty() ? Vec2{1, 1} : sizes.front();
        perLine = data.columns > 0 ? data.columns
                                   : std::max(1, int((Across(room) + Across(data.gap) + 0.5f) / std::max(1.f, Across(row + data.gap))));
    }
    known = 0;
}

void RowPlaces::Resize(int count, Vec2 size)
{
    sizes.resize(std::size_t(count), size);
    // The number in a line may depend on the first row, so it is computed again. Describe gets a
    // copy, because it assigns to `look`.
    Describe(ListData(look), view);
}

void RowPlaces::SetSize(int row, Vec2 size)
{
    if(sizes[std::size_t(row)] == size)
        return;
    const bool thinner = Across(size) < Across(sizes[std::size_t(row)]); // the widest row may have changed
    sizes[std::size_t(row)] = size;
    known = thinner ? 0 : std::min(known, std::size_t(row / perLine) + 1);
}

void RowPlaces::Measure() const
{
    // Rounded up: 7 rows with 3 in a line make 3 lines and 4 starts.
    const std::size_t lines = (sizes.size() + std::size_t(perLine) - 1) / std::size_t(perLine);
    starts.resize(lines + 1);
    if(known > lines)
        return;
    if(known == 0)
    {
        starts[0] = vertical ? look.top : look.left;
        widest = 0;
    }
    for(std::size_t line = std::max<std::size_t>(known, 1); line <= lines; ++line)
    {
        // Starting at minus one gap leaves n - 1 gaps between n rows.
        float size = 0, width = -Across(look.gap);
        const std::size_t first = (line - 1) * std::size_t(perLine), end = std::min(first + std::size_t(perLine), sizes.size());
        for(std::size_t row = first; row < end; ++row)
        {
            size = std::max(size, Along(sizes[row]));
            width += Across(sizes[row] + look.gap);
        }
        widest = std::max(widest, width);
        starts[line] = starts[line - 1] + size + Along(look.gap);
    }
    known = lines + 1;
}

Vec2 RowPlaces::Whole(int count) const
{
    Measure();
    const int rows = count < 0 ? Count() : std::min(count, Count()), lines = (rows + perLine - 1) / perLine;
    // Each start includes the gap after the line before, so the last gap is taken off. An empty
    // list has none.
    const float along = starts[std::size_t(lines)] - (lines ? Along(look.gap) : 0);
    return vertical ? Vec2{look.left + widest + look.right, along + look.bottom}
                    : Vec2{along + look.right, look.top + widest + look.bottom};
}

// Rows that do not fill the list are aligned to its start, middle or end.
Rect RowPlaces::PlaceOf(int row) const
{
    Measure();
    const int line = row / perLine, first = line * perLine, end = std::min(first + perLine, Count());
    float along = starts[std::size_t(line)], across = vertical ? look.left : look.top, length = -Across(look.gap);
    for(int i = first; i < end; ++i)
    {
        if(i < row)
            across += Across(sizes[std::size_t(i)] + look.gap);
        length += Across(sizes[std::size_t(i)] + look.gap);
    }
    // -1, 0 and 1 become 0, 0.5 and 1 of the free space. In a grid each line moves across by
    // itself, otherwise all rows move along together.
    const float part = float(look.align + 1) / 2;
    if(perLine > 1)
        across += std::max(0.f, Across(view) - (vertical ? look.left + look.right : look.top + look.bottom) - length) * part;
    else
    {
        const float end = starts.back() - Along(look.gap) + (vertical ? look.bottom : look.right);
        along += std::max(0.f, Along(view) - end) * part;
    }
    const Vec2 size = sizes[std::size_t(row)];
    return vertical ? Rect{across, along, size.x, size.y} : Rect{along, across, size.x, size.y};
}

int RowPlaces::FirstAt(float along) const
{
    Measure();
    const auto after = std::upper_bound(starts.begin(), starts.end() - 1, along);
    return int(std::max<std::ptrdiff_t>(0, after - starts.begin() - 1)) * perLine;
}
}
