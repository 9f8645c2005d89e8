#pragma once
#include "engine/graphics/Picture.h"
#include "packer/Json.h"

// The pictures that lie on surfaces, all of one size. Equal ones are kept once; the number of a picture is its texture in the game.
class Labels
{
public:
    // Shapes in the order in which they are painted. Lengths are units: x from the middle line, y from the foot.
    int Paint(const Json &strokes, const Fields &part, float halfWidth, float height);
    // A drawing cut into as many textures as it needs; the first one is its number.
    int Draw(const std::string &name, const std::string &file, int columns, int rows);

    std::vector<Picture> pictures;
    std::vector<std::string> names;

private:
    int Keep(Picture picture, const std::string &name);
};
