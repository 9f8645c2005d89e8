/*
 * Reads elements that show a packed picture, or an empty place for one, into element data and
 * hands them to Place. ReadPicture also works out how finely its pictures must be printed: it
 * takes size and slicing from the first one, derives the scale from how large that one is shown,
 * and asks the reader for the URL of each. ReadImage requests no picture.
 */
#include "packer/ui/ComponentReader.h"
#include <algorithm>

using gui::ElementData;
using gui::Fill;
using gui::Kind;

static Fill ReadFill(const Node &node)
{
    return node.OneOf("data-fill", Fill::Fit,
                      {{"none", Fill::None},
                       {"fit", Fill::Fit},
                       {"width", Fill::FitWidth},
                       {"height", Fill::FitHeight},
                       {"cover", Fill::Cover},
                       {"stretch", Fill::Stretch},
                       {"panorama", Fill::Panorama}});
}

void ComponentReader::ReadPicture(const Node &node, const Frame &frame)
{
    node.Allow(With("n x y w h k rot flip data-kind data-rate data-fill data-additive"));
    const std::vector<std::string> names = node.Words("n");
    if(names.empty())
        node.Fail("expected n=\"picture\"");
    const Drawing *const drawing = &drawings.Need(node, names[0]);

    ElementData data;
    data.kind = node.OneOf("data-kind", node.Text("id") == "icon" ? Kind::Loader : Kind::Image,
                           {{"image", Kind::Image}, {"loader", Kind::Loader}, {"movie", Kind::MovieClip}});
    const float w = node.Number("w", drawing->size.x);
    // A missing height keeps the proportions: a 200 by 100 drawing with w=50 gets 25. A sliced
    // drawing keeps its own height instead, since it is made to be stretched.
    data.size = {w, node.Number("h", drawing->Sliced() ? drawing->size.y : w * drawing->size.y / drawing->size.x)};
    data.position = {node.Number("x", 0), node.Number("y", 0)};
    // Written in units from the picture's corner and stored as a fraction of its size: 50,25 in
    // 100 by 50 becomes 0.5,0.5.
    if(node.Has("data-pivot"))
        data.pivot = node.Pair("data-pivot", {}) / data.size;
    data.rotation = node.Number("rot", 0);
    data.flip = node.Has("flip");
    if(node.Has("data-fill"))
        data.fill = ReadFill(node);
    data.alpha = node.Number("opacity", 1);
    data.additive = node.Has("data-additive");

    const bool sideways = drawing->Sliced() && drawing->top + drawing->bottom == 0; // its ends always scale with the height
    const float tall = data.size.y / drawing->size.y;
    data.corner = sideways || node.Text("k") == "auto" ? 0 : node.Number("k", 1);
    // Unsliced pictures need pixels for the larger stretch: 100 by 100 shown at 200 by 50 gives
    // max(2, 0.5) = 2. Sliced ones go by the scale of their corners, which for k="auto" is the
    // height ratio, at most 1.
    const float scale = sideways             ? tall
                        : !drawing->Sliced() ? std::max(data.size.x / drawing->size.x, tall)
                        : data.corner > 0    ? data.corner
                                             : std::min(1.f, tall);
    std::vector<std::string> urls;
    for(const std::string &name : names)
        urls.push_back(reader.Need(component.package, node, name, scale * frame.scale));
    // A movie keeps the URLs in the order of n as one clip; the other kinds take a single picture.
    if(data.kind == Kind::MovieClip)
        data.clips.push_back({urls, node.Number("data-rate", 12)});
    else if(urls.size() > 1)
        node.Fail("several pictures: expected data-kind=\"movie\"");
    else
        data.source = urls[0];
    Place(node, frame, data, data.position);
}

// A place for a picture that the game sets. The picture in the description is only a sample.
void ComponentReader::ReadImage(const Node &node, const Frame &frame)
{
    // href is allowed but not read, so the source stays unset.
    node.Allow(With("href x y width height data-fill"));
    ElementData data;
    data.kind = Kind::Loader;
    data.position = {node.Number("x", 0), node.Number("y", 0)};
    data.size = {node.Number("width", 0), node.Number("height", 0)};
    if(node.Has("data-pivot"))
        data.pivot = node.Pair("data-pivot", {}) / data.size;
    data.alpha = node.Number("opacity", 1);
    data.fill = ReadFill(node);
    Place(node, frame, data, data.position);
}
