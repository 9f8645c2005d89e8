#pragma once
#include "engine/gui/Data.h"
#include <vector>

namespace gui
{
// Computes the places of a list's rows from their sizes. Rows stand in lines, and "along" is the direction in which the lines follow each
// other. A row that was never drawn counts with the size that its kind has in its description.
class RowPlaces
{
public:
    void Describe(const ListData &data, Vec2 view); // layout, gaps, margins; the size of the list
    void Resize(int count, Vec2 size);
    int Count() const { return int(sizes.size()); }
    void SetSize(int row, Vec2 size);
    void SetLength(int row, float length) { SetSize(row, vertical ? Vec2{SizeOf(row).x, length} : Vec2{length, SizeOf(row).y}); }
    Vec2 SizeOf(int row) const { return sizes[std::size_t(row)]; }

    Rect PlaceOf(int row) const;
    Vec2 Whole(int rows = -1) const; // with the margins
    int FirstAt(float along) const;  // the first row of the line there, or of the nearest one
    bool Vertical() const { return vertical; }
    int PerLine() const { return perLine; }

private:
    float Along(Vec2 v) const { return vertical ? v.y : v.x; }
    float Across(Vec2 v) const { return vertical ? v.x : v.y; }
    void Measure() const;

    ListData look;
    Vec2 view;
    bool vertical = true;
    int perLine = 1;
    std::vector<Vec2> sizes;
    mutable std::vector<float> starts; // the start of each line, and the end of the last
    mutable float widest = 0;          // of all lines
    mutable std::size_t known = 0;     // the number of lines whose start is up to date
};
}
