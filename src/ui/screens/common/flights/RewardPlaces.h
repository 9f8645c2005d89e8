#pragma once
#include "engine/base/Geometry.h"
#include <vector>

// Positions for `count` rewards around (0, 0), in centred rows of nearly equal length with the longer rows on top.
inline std::vector<Vec2> RewardPlaces(int count, Vec2 pitch, int inARowAtMost)
{
    std::vector<Vec2> places;
    const int rows = (count + inARowAtMost - 1) / inARowAtMost;
    for(int row = 0; row < rows; ++row)
    {
        const int inRow = count / rows + (row < count % rows);
        for(int i = 0; i < inRow; ++i)
            places.push_back(Vec2{float(i) - float(inRow - 1) / 2, float(row) - float(rows - 1) / 2} * pitch);
    }
    return places;
}
