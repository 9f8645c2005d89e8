/*
 * Turns the shapes of a description into elements: ReadShape makes graphs, which the game draws
 * itself, and Draw turns a run of shapes into pictures. Draw measures the shapes with Extents,
 * joins pieces whose boxes overlap, and has Paper write one SVG document for each joined piece,
 * which goes to the component's sheet. ReadShape passes its frame to Place, while Draw applies the
 * frame's scale and offset itself.
 */
#include "engine/base/Text.h"
#include "packer/ui/ComponentReader.h"
#include <algorithm>

using gui::ElementData;
using gui::Kind;

// ---- shapes that the game draws ----

// "M540 300" alone is a position.
static bool IsPosition(const Node &node)
{
    // "M1 2 M3 4" passes here too; ReadPosition then refuses it for having four words.
    const std::string d = node.Text("d");
    return node.Tag() == "path" && node.Has("id") && d.starts_with("M") && d.find_first_of("HhVvLlCcQqSsAaTtZz") == std::string::npos;
}

static Vec2 ReadPosition(const Node &node)
{
    std::string numbers = node.Text("d").substr(1);
    std::replace(numbers.begin(), numbers.end(), ',', ' ');
    const std::vector<std::string> words = SplitWords(numbers);
    if(words.size() != 2)
        node.Fail(Format("d=\"{0}\": expected a place such as \"M540 300\", or a shape", node.Text("d")));
    return {float(ToNumber(words[0])), float(ToNumber(words[1]))};
}

static bool IsGraph(const Node &node)
{
    const std::string_view tag = node.Tag();
    // A fill or stroke that refers to a gradient or pattern is no plain colour, so ReadShape
    // returns false for it.
    return (tag == "rect" || tag == "circle" || tag == "ellipse") && node.Text("fill").find("url") == std::string::npos &&
           node.Text("stroke").find("url") == std::string::npos;
}

static void ReadGraph(const Node &node, ElementData &data, gui::GraphData &graph)
{
    // r is the default for both radii, which serves circles. With r=10 at 50,50 the box starts at
    // 40,40 and is 20 wide.
    const float r = node.Number("r", 0);
    const Vec2 radius = {node.Number("rx", r), node.Number("ry", r)};
    if(node.Tag() == "rect")
    {
        graph.shape = gui::Shape::Rectangle;
        graph.corner = radius.x;
        data.position = {node.Number("x", 0), node.Number("y", 0)};
        data.size = {node.Number("width", 0), node.Number("height", 0)};
    }
    else
    {
        graph.shape = gui::Shape::Ellipse;
        data.position = Vec2{node.Number("cx", 0), node.Number("cy", 0)} - radius;
        data.size = radius * 2;
    }
    graph.fill = node.Paint("fill", {0, 0, 0, 1});
    graph.line = node.Paint("stroke", {0, 0, 0, 0});
    // Decided before the opacity is multiplied in, so it depends on the stroke's own alpha:
    // without a stroke, stroke-width has no effect.
    graph.lineWidth = graph.line.a > 0 ? node.Number("stroke-width", 1) : 0;
    const float opacity = node.Number("opacity", 1);
    graph.fill.a *= opacity, graph.line.a *= opacity;
}

// Simple shapes with a name become graphs, which code can move, recolour or fill.
bool ComponentReader::ReadShape(const Node &node, const Frame &frame)
{
    ElementData data;
    data.kind = Kind::Graph;
    gui::GraphData graph;
    if(IsPosition(node))
    {
        node.Allow(With("d data-size"));
        data.position = ReadPosition(node);
        data.size = node.Pair("data-size", {});
    }
    else if(IsGraph(node))
    {
        node.Allow(With("x y width height cx cy r rx ry fill stroke stroke-width"));
        ReadGraph(node, data, graph);
    }
    else
        return false;
    data.graphs.push_back(graph);
    Place(node, frame, data, data.position);
    return true;
}

// ---- decoration, which becomes pictures ----

// An element as plain SVG, without the attributes for the game.
static std::string PlainXml(const Node &node, Drawings &drawings)
{
    if(node.Tag() == "kit")
        return drawings.Expand(node);
    if(node.Tag() == "text" || (node.Tag() == "g" && node.Has("data-is")))
        node.Fail("this lies in a group that is cut out or masked, which becomes a single picture; move it out");
    std::string out = "<" + std::string(node.Tag());
    // display goes too: an element that starts hidden still needs its picture, and ReadVisibility
    // takes care of the hiding.
    for(const pugi::xml_attribute attribute : node.xml.attributes())
        if(const std::string_view name = attribute.name(); name != "id" && name != "display" && !name.starts_with("data-"))
            out += Format(" {0}=\"{1}\"", name, attribute.value());
    out += ">";
    for(const Node &child : node.Children())
        out += PlainXml(child, drawings);
    return out + "</" + std::string(node.Tag()) + ">";
}

namespace
{
// Makes SVG documents of single shapes, with what they inherit and refer to.
class Paper
{
public:
    explicit Paper(const Node &shape)
    {
        // Inherited values are read from the parent, because the shape's own attributes are
        // already in its XML.
        const Node parent(*shape.source, shape.xml.parent());
        for(const char *name : {"fill", "stroke", "stroke-width", "stroke-linecap", "stroke-linejoin", "color"})
            if(const std::string value = parent.Inherited(name); !value.empty())
                inherited += Format(" {0}=\"{1}\"", name, value);
        for(const pugi::xml_node node : shape.source->xml.document_element().children("defs"))
            defs += Node(*shape.source, node).Xml();
    }
    std::string Svg(const std::string &xml, Rect box = {}) const
    {
        // Definitions are added when the XML refers to something. Otherwise they are left out, so
        // that equal shapes from different descriptions can give equal text, by which Sheet::Add
        // recognises them. Without a box the document has no view and serves for measuring.
        const bool shared = xml.find("url(#") != std::string::npos || xml.find("href") != std::string::npos;
        const std::string view =
            box.width > 0 ? Format(" width=\"{2}\" height=\"{3}\" viewBox=\"{0} {1} {2} {3}\"", box.x, box.y, box.width, box.height) : "";
        return "<svg xmlns=\"http://www.w3.org/2000/svg\"" + view + ">" + (shared ? defs : "") + "<g" + inherited + ">" + xml +
               "</g></svg>";
    }

private:
    std::string inherited, defs;
};

struct Piece // of a picture
{
    // Keyed by drawing order, since later shapes cover earlier ones; merging two maps keeps that
    // order.
    std::map<int, std::string> shapes; // in their order
    Rect box;
};
}

static void AddPieces(const Node &node, const Paper &paper, Drawings &drawings, std::vector<Piece> &pieces)
{
    // A group without attributes changes nothing in its children, so they can be separate pieces.
    // One with attributes, such as an opacity or a transform, stays whole.
    if(node.Tag() == "g" && !node.xml.first_attribute())
    {
        for(const Node &child : node.Children())
            AddPieces(child, paper, drawings, pieces);
        return;
    }
    const std::string xml = PlainXml(node, drawings);
    try
    {
        const Rect box = Extents(paper.Svg(xml));
        // Shapes without an area are dropped. The key is the number of pieces so far, so keys are
        // unique and rise in drawing order.
        if(box.width > 0 && box.height > 0)
            pieces.push_back({{{int(pieces.size()), xml}}, box});
    }
    catch(const Mistake &mistake)
    {
        node.Fail(mistake.what());
    }
}

// Sharing an edge is not enough: a box that ends at x=10 and one that starts there stay apart.
static bool Touch(Rect a, Rect b) { return a.x < b.Right() && b.x < a.Right() && a.y < b.Bottom() && b.y < a.Bottom(); }

Rect Around(Rect a, Rect b)
{
    const float x = std::min(a.x, b.x), y = std::min(a.y, b.y);
    return {x, y, std::max(a.Right(), b.Right()) - x, std::max(a.Bottom(), b.Bottom()) - y};
}

// Joins the pieces that touch, or all of them, and keeps the order of their shapes.
static void Join(std::vector<Piece> &pieces, bool all)
{
    for(std::size_t i = 0; i < pieces.size(); ++i)
        for(std::size_t j = i + 1; j < pieces.size(); ++j)
            if(all || Touch(pieces[i].box, pieces[j].box))
            {
                pieces[i].shapes.merge(pieces[j].shapes);
                pieces[i].box = Around(pieces[i].box, pieces[j].box);
                pieces.erase(pieces.begin() + std::ptrdiff_t(j));
                // The loop's ++j then starts again at i + 1, which also tests pieces that did not
                // touch before.
                j = i; // the larger area may touch others
            }
}

static void CheckAttributes(const Node &node) // those without "data-" are SVG's
{
    for(const pugi::xml_attribute attribute : node.xml.attributes())
        if(const std::string_view name = attribute.name();
           name.starts_with("data-") && name != "data-detail" && std::string_view(common).find(name) == std::string::npos)
            node.Fail(Format("unknown attribute \"{0}\"; known here: {1} data-detail", name, common));
}

// Shapes that are far apart become several pictures, so that no page is filled with empty space.
void ComponentReader::Draw(const std::vector<Node> &run, const Frame &frame)
{
    if(run.empty())
        return;
    const Node &first = run[0];
    CheckAttributes(first);
    const float scale = frame.scale * first.Number("data-detail", 1); // soft pictures look the same with fewer pixels
    const Paper paper(first);
    std::vector<Piece> pieces;
    for(const Node &node : run)
        AddPieces(node, paper, drawings, pieces);
    // Starting from the first box, not an empty one, keeps the origin out of the area.
    Rect all = pieces.empty() ? Rect() : pieces[0].box;
    for(const Piece &piece : pieces)
        all = Around(all, piece.box);
    // An area of 200 by 300 is 60,000, below 65,536, and becomes one picture; 600 by 200 is split
    // where boxes do not overlap. If the first shape is not plain, the run goes through Add below
    // and must form a single element.
    Join(pieces, all.width * all.height <= 256 * 256 || !IsPlain(first));

    for(const Piece &piece : pieces)
    {
        std::string xml;
        for(const auto &[order, shape] : piece.shapes)
            xml += shape;
        ElementData data;
        data.kind = Kind::Image;
        data.parent = frame.parent;
        data.position = piece.box.Corner();
        data.size = piece.box.Size();
        // Here the pivot is written in the coordinates of the description: 150,100 in a box at
        // 100,80 of 100 by 40 becomes 0.5,0.5.
        if(first.Has("data-pivot"))
            data.pivot = (first.Pair("data-pivot", {}) - data.position) / data.size;
        // The '#' tells the sheet's GroupOf that this is a drawing of the component. The sheet may
        // return the name of an equal drawing instead, so the source is built from its answer.
        const std::string name = Format("{0}#{1}", component.name, ++drawn);
        data.source = component.package + "/" + reader.SheetOf(component.package).Add(name, paper.Svg(xml, piece.box), piece.box, scale);
        const Vec2 written = data.position;
        data.position += frame.offset;
        if(!IsPlain(first))
            Add(first, frame, data, written);
        else
        {
            // elements and extras run in step: one index means the same element in both, so they
            // must grow together.
            component.data.elements.push_back(data);
            component.extras.push_back({nullptr, written, frame.tie, first});
        }
    }
}
