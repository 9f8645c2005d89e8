#pragma once
#include <string>
#include <vector>

class Random;

// A gem hidden under the map.
struct GemInfo
{
    int width = 0, height = 0; // in cells, after turning
    int posX = 0, posY = 0;    // its top-left cell
    int completCount = 0;      // cells dug so far
    bool isRotation = false;
    bool isComplete = false;  // the screen has shown it found
    std::string name{};       // the number of its picture
    std::vector<int> Areas{}; // its cell indexes, row by row

    bool IsDug() const { return completCount >= int(Areas.size()); }
    static void Members(auto &&member)
    {
        member("width", &GemInfo::width);
        member("height", &GemInfo::height);
        member("posX", &GemInfo::posX);
        member("posY", &GemInfo::posY);
        member("completCount", &GemInfo::completCount);
        member("isRotation", &GemInfo::isRotation);
        member("isComplete", &GemInfo::isComplete);
        member("name", &GemInfo::name);
        member("Areas", &GemInfo::Areas);
    }
};

// Turns each gem at random, sorts them by area, largest first, and places them at random without overlap. The search is bounded; it returns
// false if it finds no layout.
bool PlaceGems(std::vector<GemInfo> &gems, int columns, int rows, Random &random);
