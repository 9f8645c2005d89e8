/*
 * Turns the attributes of a node into a list of property values that change an existing element.
 * Target finds the element by its name, and ReadChanges lets one function after another append to
 * the same list, each for the attributes it understands. What the node does not mention yields no
 * value, so the element keeps what it had. A negative element number stands for the component
 * itself.
 */
#include "engine/base/Text.h"
#include "packer/ui/ComponentReader.h"

using gui::ElementData;
using gui::Kind;
using gui::Property;
using gui::Value;

// Reads new values of an element's properties, for pages and instances.

int ComponentReader::Target(const Node &node) const
{
    // No name at all means the component itself and returns a negative number; a name that is not
    // found is a mistake.
    const std::string name = node.Text("on");
    const int element = component.Find(name);
    if(element < 0 && !name.empty())
        node.Fail(Format("{0} has no child \"{1}\"; there is {2}", component.Url(), name, component.Names()));
    return element;
}

Value Tinted(Property property, Color color) { return {property, color.r, color.g, color.b, color.a}; }

// The position is written like that of the element itself, and stored relative to it.
static void ReadMove(const Node &node, Vec2 written, std::vector<Value> &values)
{
    // dx and dy are relative already, while transform, x and y are positions from which the
    // written one is subtracted. For an element written at x 100, x="120" with dx="5" gives a
    // shift of 20 + 5 = 25. A shift of zero adds no value.
    Vec2 move = {node.Number("dx", 0), node.Number("dy", 0)};
    const Matrix matrix = Matrix::Of(node);
    if(!matrix.OnlyMoves())
        node.Fail("only translate is understood here; use scale=\"\" and rotate=\"\"");
    if(node.Has("transform"))
        move += matrix.Translation() - written;
    if(node.Has("x"))
        move.x += node.Number("x", 0) - written.x;
    if(node.Has("y"))
        move.y += node.Number("y", 0) - written.y;
    if(move != Vec2())
        values.push_back({Property::Shift, move.x, move.y});
}

// A picture without corners keeps its proportions if only its width is given.
static void ReadSize(const Node &node, const ElementData &data, std::vector<Value> &values)
{
    // data-size gives both measures and goes before w, h and data-w.
    if(node.Has("data-size"))
    {
        const Vec2 size = node.Pair("data-size", {});
        values.push_back({Property::Size, size.x, size.y});
    }
    else if(node.Has("w") || node.Has("h") || node.Has("data-w"))
    {
        const float w = node.Number("w", node.Number("data-w", data.size.x));
        // True whenever the height does not follow the width, which includes an h of its own.
        // Otherwise a picture of 200 by 100 with w="50" becomes 100 * 50 / 200 = 25 high. A width
        // of zero keeps the old height, as it cannot be a divisor.
        const bool sliced = data.source.empty() || data.corner != 1 || node.Has("h");
        const float h = node.Number("h", sliced || data.size.x == 0 ? data.size.y : data.size.y * w / data.size.x);
        values.push_back({Property::Size, w, h});
    }
}

static void ReadNumbers(const Node &node, std::vector<Value> &values)
{
    if(node.Has("scale"))
    {
        const Vec2 scale = node.Pair("scale", {});
        values.push_back({Property::Scale, scale.x, scale.y});
    }
    // The attribute's own name goes before the one used in an element. A switch becomes 0 for
    // "none" and 1 for anything else.
    for(const NumberAttribute &attribute : numberAttributes)
        if(node.Has(attribute.name))
            values.push_back({attribute.property, node.Number(attribute.name, 0)});
        else if(attribute.inElement && node.Has(attribute.inElement))
            values.push_back({attribute.property,
                              attribute.isSwitch ? float(node.Text(attribute.inElement) != "none") : node.Number(attribute.inElement, 0)});
}

Value ComponentReader::ReadNewPicture(const Node &node, const ElementData &data)
{
    if(data.kind != Kind::Image && data.kind != Kind::Loader && data.kind != Kind::Label && data.kind != Kind::Button)
        node.Fail("n: this shows no picture");
    const std::string name = node.Text("n");
    const Drawing *drawing = drawings.Find(name);
    const float width = node.Number("w", data.size.x);
    // How large the drawing is shown: one that is 128 wide in a space of 64 gets 0.5. A sliced or
    // unknown drawing, or a width of zero, leaves it at 1.
    const float scale = drawing && !drawing->Sliced() && width > 0 ? width / drawing->size.x : 1;
    return {.property = Property::Picture, .text = name.empty() ? "" : reader.Need(component.package, node, name, scale)};
}

static void ReadColours(const Node &node, const ElementData &data, const Palette &palette, std::vector<Value> &values)
{
    if(!data.texts.empty() && (node.Has("class") || node.Has("fill") || node.Has("style")))
    {
        // The new style starts from the present one, so whatever the node leaves out stays equal
        // and only real differences become values. An element without texts has no such style and
        // takes its fill directly.
        const gui::TextData &before = data.texts[0], style = ReadStyle(node, palette, before);
        if(style.color != before.color)
            values.push_back(Tinted(Property::Color, style.color));
        if(style.outline != before.outline)
            values.push_back(Tinted(Property::Outline, style.outline));
    }
    else if(node.Has("fill"))
        values.push_back(Tinted(Property::Color, node.Paint("fill", {})));
}

static void ReadWords(const Node &node, const ElementData &data, std::vector<Value> &values)
{
    const std::string words = node.Has("text") ? node.Text("text") : node.Tag() == "text" ? node.Words() : node.Own();
    // An empty text attribute counts as a change to no words, whereas a node without words leaves
    // the text alone.
    if(words.empty() && !node.Has("text"))
        return;
    if(data.texts.empty() && data.kind != Kind::Label && data.kind != Kind::Button)
        node.Fail(Format("\"{0}\": this shows no text", words));
    values.push_back(Wording(node, words));
}

std::vector<Value> ComponentReader::ReadChanges(const Node &node, const Component &owner, int element)
{
    // The component itself has no element data to compare with, so default values take its place.
    // It is static because data refers to it.
    static const ElementData self;
    const ElementData &data = element < 0 ? self : owner.data.elements[element];
    // Pages are looked up in the component that has them: the owner, or the type of the element.
    const Component *type = element < 0 ? &owner : owner.extras[element].type;
    std::vector<Value> values;
    ReadMove(node, element < 0 ? Vec2() : owner.extras[element].written, values);
    ReadSize(node, data, values);
    ReadNumbers(node, values);
    // Both attributes may hold several words, and each word becomes a value of its own.
    for(const char *name : {"page", "data-at"})
        for(const std::string &word : node.Words(name))
            values.push_back(ReadPageOf(node, word, type));
    if(node.Has("n"))
        values.push_back(ReadNewPicture(node, data));
    ReadColours(node, data, drawings.palette, values);
    if(node.Has("font-size"))
        values.push_back({Property::FontSize, node.Number("font-size", 0)});
    ReadWords(node, data, values);
    return values;
}
