/*
 * Reads the XML node of one component into its gui::ComponentData, with extras as a parallel list
 * of what only the packer needs. Read sets the order: the component's own attributes, controllers,
 * the tree of elements, then size, pivot and mask, and at last ties, pages and transitions, which
 * find the elements in place. ReadChildren walks the tree, joins neighbouring decoration into one
 * drawing and hands other nodes to ReadElement. A Frame carries parent, offset, scale and tie
 * downwards, and Add appends the result.
 */
#include "packer/ui/ComponentReader.h"
#include "engine/base/Text.h"
#include <algorithm>

using gui::ElementData;
using gui::Kind;

// ---- the component itself ----

void ComponentReader::Read()
{
    ReadSelf();
    for(const Node &child : component.node.Children())
        if(child.Tag() == "controller")
            ReadController(child);
    ReadChildren(component.node, {});
    if(component.node.Tag() == "svg" && component.node.Text("data-touch") == "none") // wherever the component is used
        for(ElementData &element : component.data.elements)
            element.touchable = false;

    gui::ComponentData &data = component.data;
    // Neither viewBox nor data-size gave a size, so it reaches from the origin to the far edges of
    // the top-level elements: one at 10, 20 with size 100 x 50 gives 110 x 70. What lies left of
    // or above the origin adds nothing.
    if(data.size == Vec2())
    {
        const Rect box = Covered(-1);
        data.size = {std::max(0.f, box.Right()), std::max(0.f, box.Bottom())};
    }
    // The description gives the pivot in pixels and the data holds a fraction: "50 50" in 200 x
    // 100 becomes 0.25, 0.5. This needs the final size, and the minimum of 1 prevents a division
    // by zero.
    if(component.node.Has("data-pivot"))
        data.pivot = component.node.Pair("data-pivot", {}) / Vec2{std::max(1.f, data.size.x), std::max(1.f, data.size.y)};
    if(component.node.Has("data-mask"))
    {
        data.mask = component.Find(component.node.Text("data-mask"));
        if(data.mask < 0)
            component.node.Fail(Format("data-mask=\"{0}\": there is only {1}", component.node.Text("data-mask"), component.Names()));
    }
    ReadTies(component);
    for(const Node &child : component.node.Children())
        if(child.Tag() == "page")
            ReadPage(child);
        else if(child.Tag() == "transition")
            ReadTransition(child);
}

void ComponentReader::ReadSelf()
{
    const Node &node = component.node;
    gui::ComponentData &data = component.data;
    const bool isWholeDescription = node.Tag() == "svg";
    static constexpr const char *own =
        "data-kind data-size data-mask data-mask-reversed data-clip data-sound data-toggle data-value data-vertical";
    // An svg root is a description of its own and takes its size from the viewBox. Otherwise the
    // component is written inside another description and has no viewBox.
    if(isWholeDescription)
    {
        node.Allow(With(std::string("xmlns* width height viewBox font-family font-weight text-anchor data-colours data-names ") + own));
        const std::vector<float> box = node.Numbers("viewBox");
        if(box.size() != 4 || box[0] != 0 || box[1] != 0)
            node.Fail("expected viewBox=\"0 0 width height\"");
        data.size = {box[2], box[3]};
    }
    else
        node.Allow(With(std::string("data-class data-selects data-at text-anchor ") + own));
    data.name = component.name;
    data.kind =
        node.OneOf("data-kind", Kind::Component,
                   {{"component", Kind::Component}, {"button", Kind::Button}, {"label", Kind::Label}, {"progress", Kind::ProgressBar}});
    // data-size wins over the viewBox, which serves as the fallback here.
    data.size = node.Pair("data-size", data.size);
    data.maskReversed = node.Has("data-mask-reversed");
    data.clip = node.Has("data-clip");
    // On an svg root "none" makes the component not opaque, and Read also turns off touch for its
    // elements. On a nested component "none" leaves it opaque, while "through" gives false for
    // both.
    data.opaque = node.OneOf("data-touch", true, {{"none", !isWholeDescription}, {"through", false}});
    data.sound = node.Text("data-sound");
    if(!data.sound.empty() && data.sound != "-") // the usual one, none
        reader.NeedSound(node, data.sound);
    data.toggle = node.OneOf<std::string>("data-toggle", "", {{"check", "check"}, {"radio", "radio"}});
    data.vertical = node.Has("data-vertical");
    if(node.Has("data-value"))
    {
        const Vec2 value = node.Pair("data-value", {});
        data.value = value.x, data.maximum = value.y;
    }
    // Runs before Read comes to the controllers in the description, so "button" is the first one.
    // It also takes the member name m_button in the generated class, so a child of a button cannot
    // be called "button".
    if(data.kind == Kind::Button)
        data.controllers.push_back({"button", {"up", "down", "over", "selected", "disabled"}});
}

// ---- its elements ----

static bool IsOneOf(std::string_view tag, std::initializer_list<std::string_view> tags)
{
    return std::find(tags.begin(), tags.end(), tag) != tags.end();
}

// Decoration is drawn while packing. A group that is clipped or masked is always drawn as a whole.
static bool IsDrawn(const Node &node)
{
    if(IsOneOf(node.Tag(), {"path", "rect", "circle", "ellipse", "line", "polyline", "polygon", "use"}))
        return true;
    // A group with one of these attributes becomes an instance or a list, even if it is clipped or
    // masked, so this test must precede the next one.
    if(node.Tag() != "g" || node.Has("data-class") || node.Has("data-is") || node.Has("data-list") || node.Has("data-kind"))
        return false;
    const std::vector<Node> children = node.Children();
    if(node.Has("clip-path") || node.Has("mask"))
        return true;
    // One child with a name, a tie, a page or a text inside is enough to make the whole group more
    // than decoration. An empty group does not count as drawn either.
    return !children.empty() && std::all_of(children.begin(), children.end(), [](const Node &child) {
        return !child.Has("id") && !child.Has("data-tie") && !child.Has("data-page") && IsDrawn(child);
    });
}

// Differs from IsDrawn: a rect with an id is drawn but not plain, so ReadChildren gives it an
// element of its own instead of adding it to a run.
bool IsPlain(const Node &node)
{
    for(const pugi::xml_attribute attribute : node.xml.attributes())
        if(const std::string_view name = attribute.name(); name == "id" || name == "display" || name.starts_with("data-"))
            return false;
    return true;
}

// Keeps the order of painting: a run is drawn before the element that interrupts it. For path,
// path, text, rect this gives one drawing of both paths, the text, then a drawing of the rect.
// Draw is also called with an empty run, as between two texts.
void ComponentReader::ReadChildren(const Node &parent, const Frame &frame)
{
    std::vector<Node> run; // decoration that is drawn together
    const auto finish = [&] {
        Draw(run, frame);
        run.clear();
    };
    for(const Node &child : parent.Children())
    {
        const std::string_view tag = child.Tag();
        if(IsOneOf(tag, {"defs", "style", "title", "desc"}) || (tag == "image" && !child.Has("id")))
            continue;
        if(IsOneOf(tag, {"controller", "page", "transition"}))
        {
            // Read looks for these among the component's direct children, so deeper ones would be
            // skipped silently without this check.
            if(parent.xml != component.node.xml)
                child.Fail("this belongs directly into a component");
            continue;
        }
        if(IsDrawn(child) && IsPlain(child))
        {
            run.push_back(child);
            continue;
        }
        finish();
        ReadElement(child, frame);
    }
    finish();
}

void ComponentReader::ReadElement(const Node &node, const Frame &frame)
{
    // Comes before the test for "g", so a named group that holds nothing but shapes becomes a
    // shape or one picture and not a holder with children.
    if(IsDrawn(node))
    {
        if(!ReadShape(node, frame))
            Draw({node}, frame);
    }
    else if(node.Tag() == "g")
        ReadGroup(node, frame);
    else if(node.Tag() == "kit")
        ReadPicture(node, frame);
    else if(node.Tag() == "image")
        ReadImage(node, frame);
    else if(node.Tag() == "text")
        ReadText(node, frame);
    else
        node.Fail("unknown element; known are g, kit, text, image, shapes, controller, page, transition");
}

// Overwrites name, parent, touchable and grey in the given data. elements and extras must grow
// together, because the returned index is used for both.
int ComponentReader::Add(const Node &node, const Frame &frame, ElementData data, Vec2 written, const Component *type)
{
    data.name = node.Text("id");
    if(const int other = component.Find(data.name); other >= 0)
        node.Fail(Format("there is such a name already: {0}", component.extras[other].node.Place()));
    data.parent = frame.parent;
    data.touchable = node.OneOf("data-touch", true, {{"none", false}, {"through", true}});
    data.grey = node.Has("data-grey");
    component.data.elements.push_back(std::move(data));
    component.extras.push_back({type, written, node.Text("data-tie", frame.tie), node});
    const int element = int(component.data.elements.size()) - 1;
    ReadVisibility(node, element);
    return element;
}

void ComponentReader::Place(const Node &node, const Frame &frame, ElementData data, Vec2 written, const Component *type)
{
    Matrix::Of(node).Apply(data);
    data.position += frame.offset;
    Add(node, frame, std::move(data), written, type);
}

// ---- groups ----

void ComponentReader::ReadGroup(const Node &node, const Frame &frame)
{
    if(node.Has("data-list"))
        return ReadList(node, frame);
    if(node.Has("data-is") || node.Has("data-class") || node.Has("data-kind"))
        return ReadInstance(node, frame);

    node.Allow(With("fill stroke stroke-width stroke-linecap stroke-linejoin color text-anchor font-size data-size"));
    const Matrix matrix = Matrix::Of(node);
    // With one of these the group must exist at run time as an element. Otherwise it dissolves:
    // its children join the surrounding parent, and a group moved by 10, 20 inside an offset of 5,
    // 5 passes on 15, 25.
    const bool holds = node.Has("id") || node.Has("opacity") || node.Has("display") || node.Has("data-page") || node.Has("data-pivot") ||
                       node.Has("data-grey") || node.Has("data-touch") || !matrix.OnlyMoves();
    if(holds)
        return ReadHolder(node, frame, matrix);
    Frame inner = frame;
    inner.offset += matrix.Translation();
    inner.tie = node.Text("data-tie", frame.tie);
    ReadChildren(node, inner);
}

// A group that the game shows, moves or fades as one.
void ComponentReader::ReadHolder(const Node &node, const Frame &frame, const Matrix &matrix)
{
    ElementData data;
    data.alpha = node.Number("opacity", 1);
    // The holder is added before its children, which need its index as their parent. They start
    // with no offset, as their positions are relative to the holder, and with no tie, as the
    // holder has taken it.
    const int element = Add(node, frame, data, matrix.Translation());
    ReadChildren(node, {element, {}, frame.scale * matrix.Scale(), {}});

    const Rect box = Covered(element);
    // Taken after ReadChildren, because adding elements can move the vector's contents and would
    // leave an earlier reference dangling.
    ElementData &holder = component.data.elements[element];
    holder.size = node.Pair("data-size", {std::max(1.f, box.Right()), std::max(1.f, box.Bottom())});
    holder.pivot = node.Pair("data-pivot", box.Center()) / holder.size;
    matrix.Apply(holder);
    holder.position += frame.offset;
}

// Joins the boxes of the direct children, scaled about their pivots; rotation takes no part. Along
// one axis, position 10, size 100, pivot 0.5 and scale 0.5 give an arm of 50, so the box starts at
// 10 + 50 - 25 = 35 and is 50 long. The absolute scale keeps mirrored elements from getting a
// negative size.
Rect ComponentReader::Covered(int parent) const
{
    Rect box;
    bool any = false;
    for(const ElementData &element : component.data.elements)
        if(element.parent == parent)
        {
            const Vec2 arm = element.pivot * element.size, scale = {std::abs(element.scale.x), std::abs(element.scale.y)};
            const Vec2 from = element.position + arm - arm * scale, size = element.size * scale;
            const Rect covered = {from.x, from.y, size.x, size.y};
            // The first box replaces the default one; joining them would always draw the origin
            // into the result.
            box = any ? Around(box, covered) : covered;
            any = true;
        }
    return box;
}
