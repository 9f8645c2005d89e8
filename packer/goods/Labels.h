#pragma once
#include "engine/graphics/Picture.h"
#include "packer/Json.h"
#include <map>

// The pictures that lie on surfaces, all of one size. Equal ones are kept once; the number of a picture is its texture in the game.
class Labels
{
public:
    // Shapes in the order in which they are painted. Lengths are units: x from the middle line, y from the foot.
    // "wrap" shows what is around the middle at both ends again, half of it each.
    int Paint(const Json &strokes, const Fields &part, float halfWidth, float height, bool wrap = false);

    struct Drawing // cut into as many textures as it needs
    {
        int first = 0, columns = 1, rows = 1;
    };
    void Draw(const std::string &name, const std::string &file, int columns, int rows);
    const Drawing &FindDrawing(const std::string &name, const Fields &user) const;

    std::vector<Picture> pictures;
    std::map<std::string, int> names; // of drawings and of painted ones that materials ask for

private:
    int Keep(Picture picture);
    std::map<std::string, Drawing> drawings;
};
