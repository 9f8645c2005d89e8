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
    float repeat = 0;                               // width of the pattern that a wider frame repeats; 0: it is stretched
    float largest = 0;                   // for soft pictures: a longer side of this many pixels is enough; 0: as many as it is shown with
    std::string drawn = {}, colour = {}; // the SVG as the file has it, and its data-colour
    bool Sliced() const { return left + top + right + bottom > 0; }
};

// Texts in a picture have the game's own font. Others would look different on each computer that builds the game.
void RefuseOtherFonts(const Node &node);

// The colours of palette.csv. Drawings are made in the tones of drawn_tones.csv and shown in those of palette.csv, so one edited row of the
// palette recolours everything.
class Palette
{
public:
    explicit Palette(const std::string &folder);
    bool Has(const std::string &colour) const { return shown.contains(colour); }
    // Replaces the drawn tones in a drawing, and those of the colour `own` by the colour `variant`, if given.
    void Recolour(std::string &svg, const std::string &own = {}, const std::string &variant = {}) const;
    std::optional<Color> Line(const std::string &colour) const; // the outline of that colour

private:
    using Tones = std::vector<std::string>; // top, middle, bottom, edge, line
    std::map<std::string, Tones> shown;
    std::map<std::string, std::pair<std::string, std::size_t>> drawn; // colour and tone of each drawn hex value
};

// All pictures by name: "coin" of kit/, "ui/help" of icons/ui/, and variants for each colour of the palette, such as "ribbon_blue".
class Drawings
{
public:
    explicit Drawings(const std::string &folder);
    const Drawing *Find(const std::string &name);                   // null: there is none
    const Drawing &Need(const Node &node, const std::string &name); // of the element that shows it, and that is named if there is none
    std::vector<std::string> Names() const;
    std::string Expand(const Node &kit);                                                         // <kit .../> as plain SVG
    std::shared_ptr<const Source> Read(const std::string &file, const std::string &shown) const; // in the palette's colours

    const Palette palette;

private:
    std::string folder;
    std::map<std::string, std::optional<Drawing>> known;
    int copies = 0;
};
