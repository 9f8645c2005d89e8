#pragma once
#include "engine/graphics/Picture.h"
#include "packer/ui/Source.h"
#include <map>
#include <optional>

// Pixels of an SVG document, and what it covers. The part is in the document's units.
Picture Rasterise(const std::string &svg, Rect part, int width, int height);
Rect Extents(const std::string &svg);

// A drawn picture of content/pictures.
struct Drawing
{
    std::string svg;
    Vec2 size;
    float left = 0, top = 0, right = 0, bottom = 0; // corners that keep their shape
    float largest = 0; // pixels of its longer side that are enough, as it is soft; 0: as many as it is shown with
    bool Sliced() const { return left + top + right + bottom > 0; }
};

// All of them by name: "coin" of kit/, "ui/help" of icons/ui/, and in every colour of the palette: "ribbon_blue".
class Drawings
{
public:
    explicit Drawings(const std::string &folder);
    const Drawing *Find(const std::string &name);
    std::vector<std::string> Names() const;
    std::string Expand(const Node &kit);                        // <kit .../> as plain SVG
    std::optional<Color> Line(const std::string &colour) const; // the palette's outline of that colour

private:
    std::string folder;
    std::map<std::string, std::vector<std::string>> palette; // top, middle, bottom, edge, line
    std::map<std::string, std::optional<Drawing>> known;
    int copies = 0;
};
