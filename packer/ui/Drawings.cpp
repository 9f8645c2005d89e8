/*
 * Finds the SVG drawings by name in the kit and icons folders, swaps the tones they are drawn in
 * for those of the game's palette, and renders SVG text to pixels with librsvg and cairo.
 * Drawings::Find loads a drawing once and keeps it in known; Need adds the error message, and
 * Expand turns a kit node into SVG text that can stand inside a larger drawing. Palette joins two
 * tables by colour name and position of the tone.
 */
#include "packer/ui/Drawings.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Text.h"
#include "packer/Cache.h"
#include "packer/ui/Table.h"
#include <algorithm>
#include <cmath>
#include <filesystem>
#include <librsvg/rsvg.h>
#include <regex>

namespace fs = std::filesystem;

// The handle is returned with g_object_unref as its deleter, so it is released even when a caller
// throws.
static std::shared_ptr<RsvgHandle> Open(const std::string &svg)
{
    GError *error = nullptr;
    RsvgHandle *handle = rsvg_handle_new_from_data(reinterpret_cast<const guint8 *>(svg.data()), svg.size(), &error);
    if(!handle)
    {
        // Copied into a string first, because g_clear_error frees the message.
        const std::string reason = error ? error->message : "unknown reason";
        g_clear_error(&error);
        throw Mistake("cannot be drawn: " + reason);
    }
    return {handle, g_object_unref};
}

Picture Rasterise(const std::string &svg, Rect part, int width, int height)
{
    const auto handle = Open(svg);
    cairo_surface_t *surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height);
    cairo_t *cairo = cairo_create(surface);
    // Maps the part's units to pixels: a part 50 wide drawn at a width of 100 is scaled by 2. The
    // part's width and height must not be zero.
    cairo_scale(cairo, width / part.width, height / part.height);
    const RsvgRectangle place = {0, 0, part.width, part.height};
    rsvg_handle_render_document(handle.get(), cairo, &place, nullptr);
    // Cairo may hold back drawing, so the surface has to be flushed before its memory is read
    // directly.
    cairo_surface_flush(surface);

    Picture picture(width, height);
    const unsigned char *pixels = cairo_image_surface_get_data(surface);
    // Rows can be padded at the end, so the next row is found through the stride and not through
    // width * 4.
    const int stride = cairo_image_surface_get_stride(surface);
    for(int y = 0; y < height; ++y)
        for(int x = 0; x < width; ++x)
        {
            // ARGB32 is a 32-bit value in the machine's byte order, which gives these positions on
            // little-endian processors. Its colours are premultiplied by alpha and are copied that
            // way.
            const unsigned char *from = pixels + std::ptrdiff_t(y) * stride + x * 4; // blue, green, red, alpha
            std::uint8_t *to = picture.At(x, y);
            to[0] = from[2], to[1] = from[1], to[2] = from[0], to[3] = from[3];
        }
    cairo_destroy(cairo);
    cairo_surface_destroy(surface);
    return picture;
}

Rect Extents(const std::string &svg)
{
    const RsvgRectangle screen = {0, 0, 1080, 1920};
    RsvgRectangle ink = {}, logical;
    rsvg_handle_get_geometry_for_layer(Open(svg).get(), nullptr, &screen, &ink, &logical, nullptr);
    // Rounds outwards to whole units so that no ink is cut off: ink from 3.4 to 10.2 gives x = 3
    // and a width of 11 - 3 = 8.
    const double x = std::floor(ink.x), y = std::floor(ink.y);
    return {float(x), float(y), float(std::ceil(ink.x + ink.width) - x), float(std::ceil(ink.y + ink.height) - y)};
}

// ---- colours ----

namespace
{
struct ColourRow
{
    std::string colour, top, middle, bottom, edge, line;
    static void Columns(auto &&column)
    {
        column("colour", &ColourRow::colour);
        column("top", &ColourRow::top);
        column("middle", &ColourRow::middle);
        column("bottom", &ColourRow::bottom);
        column("edge", &ColourRow::edge);
        column("line", &ColourRow::line);
    }
};
}

// Returns for each colour its tones in the fixed order top, middle, bottom, edge, line. Other
// methods address them by these positions, 0 to 4. Tones are stored in lower case because Recolour
// looks them up that way.
static std::map<std::string, std::vector<std::string>> ReadColours(const std::string &folder, const std::string &name)
{
    const std::string shown = "content/pictures/" + name;
    std::map<std::string, std::vector<std::string>> colours;
    for(const ColourRow &row : ReadTable<ColourRow>(folder + "/" + name, shown))
        for(const std::string &tone : {row.top, row.middle, row.bottom, row.edge, row.line})
        {
            if(tone.size() != 7 || tone[0] != '#' || tone.find_first_not_of("0123456789abcdefABCDEF", 1) != tone.npos)
                throw Mistake(Format("{0}: row {1}: a colour such as #3db021 is expected, not \"{2}\"", shown, row.colour, tone));
            colours[row.colour].push_back(ToLower(tone));
        }
    return colours;
}

// shown leads from a colour to the tones of the game, drawn leads back from a tone in the SVG
// files to its colour and position. If two colours share a drawn tone, the one later in the
// alphabet overwrites the other.
Palette::Palette(const std::string &folder) : shown(ReadColours(folder, "palette.csv"))
{
    for(const auto &[colour, tones] : ReadColours(folder, "drawn_tones.csv"))
        for(std::size_t tone = 0; tone < tones.size(); ++tone)
            if(tones[tone] != "#ffffff") // belongs to no colour
                drawn[tones[tone]] = {colour, tone};
}

// Replaces each known tone by the one at the same position of the shown colour. With own "green"
// and variant "blue", the middle tone of green becomes the middle tone of blue, while tones of
// other colours keep their colour. Text such as "#shadow" that matches no tone is left alone.
void Palette::Recolour(std::string &svg, const std::string &own, const std::string &variant) const
{
    static constexpr std::size_t length = 7; // of "#c6f56a"
    for(std::size_t at = 0; (at = svg.find('#', at)) != std::string::npos; ++at)
        if(const auto entry = drawn.find(ToLower(svg.substr(at, length))); entry != drawn.end())
        {
            const auto &[colour, tone] = entry->second;
            // Old and new tone are both 7 characters long, so the text does not shift, and the
            // search goes on behind the new "#" without replacing it again.
            if(const auto tones = shown.find(colour == own ? variant : colour); tones != shown.end())
                svg.replace(at, length, tones->second[tone]);
        }
}

std::optional<Color> Palette::Line(const std::string &colour) const
{
    const auto tones = shown.find(colour);
    if(tones == shown.end())
        return {};
    // ReadColours has checked for "#" and six hex digits, so stoul gets a valid number.
    return Color::Hex(std::stoul(tones->second[4].substr(1), nullptr, 16));
}

// ---- drawings ----

Drawings::Drawings(const std::string &folder) : palette(folder), folder(folder) {}

std::shared_ptr<const Source> Drawings::Read(const std::string &file, const std::string &shown) const
{
    return Source::Read(file, shown, [this](std::string &svg) { palette.Recolour(svg); });
}

// Goes through the whole tree. A font-family set on a surrounding element counts, but a style
// attribute is looked at on the text element alone.
void RefuseOtherFonts(const Node &node)
{
    if(node.Tag() == "text" && node.Inherited("font-family").find("Dosis") == std::string::npos &&
       node.Text("style").find("Dosis") == std::string::npos)
        node.Fail("only font-family=\"Dosis\" can be drawn; use it, or turn the text into a path");
    for(const Node &child : node.Children())
        RefuseOtherFonts(child);
}

const Drawing *Drawings::Find(const std::string &name)
{
    // The empty entry is made before the search, so a name that is not found is remembered too and
    // later calls return null without looking at the disk.
    const auto [at, fresh] = known.try_emplace(name);
    if(!fresh)
        return at->second ? &*at->second : nullptr;

    // "coin" stands for kit/coin.svg and "shop/coin" for icons/shop/coin.svg.
    const std::string file = folder + (name.find('/') == std::string::npos ? "/kit/" : "/icons/") + name + ".svg";
    if(!fs::exists(file))
    {
        // A variant: "ribbon_blue" is ribbon.svg with the tones of its data-colour replaced.
        const std::size_t cut = name.rfind('_');
        const std::string colour = cut == std::string::npos ? "" : name.substr(cut + 1);
        // Goes on when the ending is a colour of the palette, so for "ribbon_left" without a file
        // of its own the search ends here. The base must also name its own colour, or there would
        // be no tones to exchange.
        const Drawing *base = palette.Has(colour) ? Find(name.substr(0, cut)) : nullptr;
        if(!base || !palette.Has(base->colour))
            return nullptr;
        Drawing drawing = *base;
        // Starts again from the text as it was drawn. In base->svg the tones are already replaced
        // and could no longer be found in the table. Size and corners are those of the base.
        drawing.svg = base->drawn;
        palette.Recolour(drawing.svg, base->colour, colour);
        return &*(known[name] = drawing);
    }

    std::string drawn;
    const auto source = Source::Read(file, "content/pictures" + file.substr(folder.size()), [&](std::string &svg) {
        // Keeps the text from before the recolouring, for variants that are made of this drawing
        // later.
        drawn = svg;
        palette.Recolour(svg);
    });
    const Node root(*source, source->xml.document_element());
    const std::vector<float> box = root.Numbers("viewBox"), corners = root.Numbers("data-slice");
    if(root.Tag() != "svg" || box.size() != 4 || box[0] != 0 || box[1] != 0 || box[2] <= 0 || box[3] <= 0)
        root.Fail("expected <svg viewBox=\"0 0 width height\">");
    RefuseOtherFonts(root);
    Drawing drawing{source->text, {box[2], box[3]}};
    drawing.drawn = drawn;
    drawing.colour = root.Text("data-colour");
    if(!corners.empty())
    {
        if(corners.size() != 4)
            root.Fail("data-slice: expected the left, top, right and bottom corner");
        drawing.left = corners[0], drawing.top = corners[1], drawing.right = corners[2], drawing.bottom = corners[3];
    }
    drawing.repeat = root.Number("data-repeat", 0);
    if(drawing.repeat > drawing.size.x || (drawing.repeat > 0 && drawing.left + drawing.right > 0))
        root.Fail("data-repeat: expected at most the picture's width, and no left or right corner");
    // data-soft without a value means 512.
    if(root.Has("data-soft"))
        drawing.largest = root.Text("data-soft").empty() ? 512 : root.Number("data-soft", 0);
    return &*(known[name] = drawing);
}

const Drawing &Drawings::Need(const Node &node, const std::string &name)
{
    if(const Drawing *drawing = Find(name))
        return *drawing;
    // Looks for the name in other formats just to give a more helpful message. Both ways end in
    // Fail, so the caller gets a valid reference or none at all.
    for(const char *place : {"/kit/", "/icons/"})
        for(const char *ending : {".png", ".jpg", ".webp"})
            if(fs::exists(folder + place + name + ending))
                node.Fail(Format("content/pictures{0}{1}{2} is no SVG file; save the drawing as SVG", place, name, ending));
    node.Fail(Format("no picture \"{0}\" in content/pictures", name));
}

std::vector<std::string> Drawings::Names() const
{
    std::vector<std::string> names;
    for(const fs::directory_entry &file : fs::directory_iterator(folder + "/kit"))
        if(IsSource(file, ".svg"))
            names.push_back(file.path().stem().string());
    // The names have the form that Find accepts: the path below icons without its ending, with
    // forward slashes on every platform. Variants do not appear, as they have no file.
    for(const fs::directory_entry &file : fs::recursive_directory_iterator(folder + "/icons"))
        if(IsSource(file, ".svg"))
            names.push_back(fs::relative(file.path(), folder + "/icons").replace_extension().generic_string());
    // Directory iteration has no defined order; sorting gives the same list on every machine.
    std::sort(names.begin(), names.end());
    return names;
}

std::string Drawings::Expand(const Node &kit)
{
    const Drawing *const drawing = &Need(kit, kit.Text("n"));
    const Vec2 size = drawing->size;
    const float x = kit.Number("x", 0), y = kit.Number("y", 0), w = kit.Number("w", size.x);
    // A sliced drawing keeps its own height. Others keep their proportions: 200 x 100 with w = 50
    // gets h = 25.
    const float h = kit.Number("h", drawing->Sliced() ? size.y : w * size.y / size.x);

    // Each copy gets its own ids
    const std::string prefix = Format("k{0}_", ++copies);
    // Cuts off the outer svg tags. The search for ">" begins at "<svg", so an XML declaration
    // above it does no harm.
    std::string body = drawing->svg.substr(drawing->svg.find('>', drawing->svg.find("<svg")) + 1);
    body = body.substr(0, body.rfind("</svg>"));
    // Definitions and both kinds of reference must get the prefix together, or a gradient would be
    // lost or taken from another copy.
    body = std::regex_replace(body, std::regex("(\\bid=\"|url\\(#|href=\"#)"), "$1" + prefix);

    std::string turn;
    if(kit.Has("rot"))
        turn = Format("rotate({0} {1} {2})", kit.Number("rot", 0), x + w / 2, y + h / 2);
    // Mirrors the picture within its own box: with x = 10 and w = 40 the shift is 60, so 10 goes
    // to 50 and 50 to 10. Transforms apply from right to left, so the mirroring happens before the
    // rotation.
    if(kit.Has("flip"))
        turn += Format("translate({0}) scale(-1 1)", 2 * x + w);
    std::string out = Format("<g transform=\"{0}\" opacity=\"{1}\">", turn, kit.Number("opacity", 1));
    // Shows the area from, stretched to the area to. The nested svg cuts off what lies outside its
    // viewBox. Pieces without area are skipped, such as a missing corner or a middle for which no
    // room is left.
    const auto part = [&](Rect from, Rect to, const std::string &what) {
        if(from.width > 0 && from.height > 0 && to.width > 0 && to.height > 0)
            out += Format(
                "<svg x=\"{0}\" y=\"{1}\" width=\"{2}\" height=\"{3}\" preserveAspectRatio=\"none\" viewBox=\"{4} {5} {6} {7}\">{8}</svg>",
                to.x, to.y, to.width, to.height, from.x, from.y, from.width, from.height, what);
    };
    if(!drawing->Sliced())
    {
        part({0, 0, size.x, size.y}, {x, y, w, h}, body);
        return out + "</g>";
    }
    // With top or bottom corners the node may set the scale of the corners. Without them the
    // picture has ends at the left and right alone, which grow with the height: 80 instead of 40
    // gives k = 2.
    const float k = drawing->top + drawing->bottom > 0 ? kit.Number("k", 1) : h / size.y;
    // Cuts the picture into three by three pieces; corners keep their scale and the middle
    // stretches. A width of 100 with corners of 20, shown at w = 300 and k = 1, is cut at 0, 20,
    // 80, 100 and placed at 0, 20, 280, 300.
    const float fromX[] = {0, drawing->left, size.x - drawing->right, size.x},
                fromY[] = {0, drawing->top, size.y - drawing->bottom, size.y};
    const float toX[] = {0, std::round(drawing->left * k), std::round(w - drawing->right * k), w}; // whole pixels, or seams show
    const float toY[] = {0, std::round(drawing->top * k), std::round(h - drawing->bottom * k), h};
    // The body is written once and used by up to nine pieces, which keeps the text short and its
    // ids unique.
    out += "<defs><g id=\"" + prefix + "all\">" + body + "</g></defs>";
    for(int j = 0; j < 3; ++j)
        for(int i = 0; i < 3; ++i)
            part({fromX[i], fromY[j], fromX[i + 1] - fromX[i], fromY[j + 1] - fromY[j]},
                 {x + toX[i], y + toY[j], toX[i + 1] - toX[i], toY[j + 1] - toY[j]}, "<use href=\"#" + prefix + "all\"/>");
    return out + "</g>";
}
