#pragma once
#include "engine/graphics/Picture.h"
#include "packer/ui/Source.h"
#include <map>
#include <optional>

// The pixels of an SVG document, and the area that they cover. The area is in the document's units.
Picture Rasterise(const std::string &svg, Rect part, int width, int height);
Rect Extents(const std::string &svg);

// A drawn picture of content/pictures.
struct Drawing
{
    std::string svg;
    Vec2 size;
    float left = 0, top = 0, right = 0, bottom = 0; // corners that are not stretched
    float largest = 0; // for soft pictures: a longer side of this many pixels is enough; 0: as many as it is shown with
    bool Sliced() const { return left + top + right + bottom > 0; }
};

// All pictures by name: "coin" of kit/, "ui/help" of icons/ui/, and variants for each colour of the palette, such as "ribbon_blue".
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
