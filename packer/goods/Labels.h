#pragma once
#include "engine/graphics/Picture.h"
#include "packer/Json.h"
#include <map>

// The textures of labels, all of the same size. Equal textures are stored once. Their index is the texture number in the game.
class Labels
{
public:
    // Paints shapes in the given order. Lengths are in units: x from the centre line, y from the bottom. With `wrap`, half of the centre is
    // repeated at each end.
    int Paint(const Json &strokes, const Fields &part, float halfWidth, float height, bool wrap = false);

    struct Drawing // divided into as many textures as necessary
    {
        int first = 0, columns = 1, rows = 1;
    };
    void Draw(const std::string &name, const std::string &file, int columns, int rows);
    const Drawing &FindDrawing(const std::string &name, const Fields &user) const;

    std::vector<Picture> pictures;
    std::map<std::string, int> names; // indexes of drawings and of painted textures that materials refer to

private:
    int Keep(Picture picture);
    std::map<std::string, Drawing> drawings;
};
