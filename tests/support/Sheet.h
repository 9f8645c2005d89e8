#pragma once
#include "engine/graphics/Picture.h"
#include <algorithm>

// Puts pictures of one size beside each other, five in a row.
inline Picture Sheet(const std::vector<Picture> &pictures)
{
    const int count = int(pictures.size()), columns = std::min(5, count);
    const int width = pictures.at(0).width, height = pictures[0].height;
    Picture sheet(width * columns, height * ((count + columns - 1) / columns));
    for(int i = 0; i < count; ++i)
        for(int y = 0; y < height; ++y)
            std::copy_n(pictures[i].At(0, y), width * 4, sheet.At(i % columns * width, i / columns * height + y));
    return sheet;
}
