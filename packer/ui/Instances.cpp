/*
 * Turns the nodes that show other components into element data: a single instance, or a list with
 * its rows. Both ways look the component up with Type and collect what differs from it as one flat
 * list of overrides, filled by ReadDifferences and the recursive ReadOverrides. ReadInstance and
 * ReadList then hand the finished element to Place. Whatever a node names, such as a component,
 * child or controller, is looked up while reading, so a wrong name is reported at the node that
 * has it.
 */
#include "engine/base/Text.h"
#include "packer/ui/ComponentReader.h"

using gui::ElementData;
using gui::Kind;
using gui::Property;
using gui::Value;

// What shows other components: instances and lists.

const Component &ComponentReader::Type(const Node &node, const std::string &name)
{
    // The name is looked up as seen from the package of the component being read. The result is
    // dereferenced below, so a null must end in Fail.
    const Component *type = reader.Find(component.package, name);
    if(!type)
        node.Fail(Format("there is no component \"{0}\"", name));
    return *type;
}

// Overrides are stored in pairs: the child's name, or "" for the instance itself; then its new value.
static void Override(std::vector<Value> &overrides, const std::string &child, const Value &value)
{
    // Both halves are pushed together, so the length stays even and TitleKey can step through the
    // list by two.
    overrides.push_back({.text = child});
    overrides.push_back(value);
}

// How an instance or a row differs from its component
std::vector<Value> ComponentReader::ReadDifferences(const Node &node, const Component &type)
{
    std::vector<Value> overrides;
    // Each word of data-at becomes an override of its own. The empty name addresses the instance
    // itself, not a child.
    for(const std::string &word : node.Words("data-at"))
        Override(overrides, "", ReadPageOf(node, word, &type));
    // Without data-is the node is the definition, and its children are the component's own content
    // rather than changes to it.
    if(node.Has("data-is"))
        ReadOverrides(node, type, "", overrides);
    return overrides;
}

// Walks the children of an instance and adds one pair for each changed value. The path is the
// prefix for children of nested instances: a change to "title" inside the instance "buy" is stored
// as "buy.title".
void ComponentReader::ReadOverrides(const Node &node, const Component &type, const std::string &path, std::vector<Value> &overrides)
{
    for(const Node &child : node.Children())
    {
        child.Allow(std::string(changes) +
                    " id opacity rot display transform style text-anchor k data-w data-h data-size data-at data-key data-touch data-grey");
        if(!child.Has("id"))
        {
            // A group without an id only holds things together, so its children are read with the
            // same type and path. Any other child needs an id, since nothing else tells which
            // child it changes.
            if(child.Tag() != "g")
                child.Fail(Format("an instance changes the children of its component by their id; {0} has {1}", type.Url(), type.Names()));
            ReadOverrides(child, type, path, overrides);
            continue;
        }
        const std::string name = child.Text("id");
        const int element = type.Find(name);
        if(element < 0)
            child.Fail(Format("{0} has no child \"{1}\"; there is {2}", type.Url(), name, type.Names()));
        // One child can have several changes, and each gets its own pair under the same name.
        for(const Value &value : ReadChanges(child, type, element))
            Override(overrides, path + name, value);
        // The children of a text are not looked up by id.
        if(child.Tag() != "text" && !child.Children().empty())
        {
            // If the child is itself an instance, the names below it belong to its component and
            // the path grows by "name.". Otherwise they still belong to this type and the path
            // stays: "icon" in the group "box" is "icon", not "box.icon".
            const Component *inner = type.extras[element].type;
            ReadOverrides(child, inner ? *inner : type, inner ? path + name + "." : path, overrides);
        }
    }
}

// ---- instances ----

// The page to which a check or radio button is bound
std::string ComponentReader::ReadSelects(const Node &node) const
{
    const std::string selects = node.Text("data-selects");
    if(selects.empty())
        return "";
    const std::size_t cut = selects.find('=');
    if(cut == std::string::npos)
        node.Fail(Format("data-selects=\"{0}\": expected \"Controller=page\"", selects));
    // The result is put together from the names that the controller itself has. If several pages
    // are given, only the first one counts.
    const gui::ControllerData &controller = component.data.controllers[ControllerIndex(node, component, selects.substr(0, cut))];
    return controller.name + "=" + controller.pages[ReadPages(node, controller, selects.substr(cut + 1)).front()];
}

// The key of the words on a button, unless they are a sample
static std::string TitleKey(const Component &type, const std::vector<Value> &overrides)
{
    // Starts with the key of the component's own title and lets later overrides win. A new key
    // replaces it, a plain text clears it and other properties leave it. Only the exact name
    // "title" counts, not "buy.title".
    const int title = type.Find("title");
    std::string key = title < 0 ? "" : type.data.elements[title].key;
    for(std::size_t i = 0; i + 1 < overrides.size(); i += 2)
        if(const Value &value = overrides[i + 1]; overrides[i].text == "title")
            key = value.property == Property::Key ? value.text : value.property == Property::Text ? "" : key;
    return key;
}

// A component that is defined here, or one that is shown once more.
void ComponentReader::ReadInstance(const Node &node, const Frame &frame)
{
    const bool defined = !node.Has("data-is");
    if(!defined)
        node.Allow(With("data-is data-size data-selects data-at data-key text-anchor"));
    else if(!node.Has("data-class") && !node.Has("id"))
        node.Fail("expected an id or data-class=\"Name\"");
    const Component &type = Type(node, defined ? ClassName(node, component.name) : node.Text("data-is"));

    ElementData data;
    data.kind = type.data.kind;
    data.source = type.Url();
    data.size = defined ? type.data.size : node.Pair("data-size", type.data.size);
    // data-pivot is in the units of the size, but the pivot is stored as a fraction of it: "50 20"
    // in a size of 200 by 40 becomes 0.25 0.5.
    data.pivot = defined || !node.Has("data-pivot") ? type.data.pivot : node.Pair("data-pivot", {}) / data.size;
    data.alpha = node.Number("opacity", 1);
    data.toggle = ReadSelects(node);
    data.overrides = ReadDifferences(node, type);
    // Words written straight into an instance are its title. They are added after the other
    // differences, so they win over a title changed by a child.
    if(const std::string words = defined ? "" : node.Own(); !words.empty())
    {
        if(type.Find("title") < 0)
            node.Fail(Format("{0} has no title to say \"{1}\"", type.Url(), words));
        Override(data.overrides, "title", Wording(node, words));
    }
    // Needs the complete overrides, including the words added just above.
    data.key = TitleKey(type, data.overrides);
    Place(node, frame, data, Matrix::Of(node).Translation(), &type);
}

// ---- lists ----

static gui::ListData ReadLook(const Node &node)
{
    using gui::Layout;
    gui::ListData list;
    list.layout = node.OneOf("data-layout", Layout::Column,
                             {{"column", Layout::Column},
                              {"row", Layout::Row},
                              {"grid", Layout::Grid},
                              {"grid-down", Layout::GridDown},
                              {"pages", Layout::Pages}});
    // Scrolling is stored as 1 for down, 2 for sideways and 3 for both. This is the direction of a
    // data-scroll without a value: down for columns and grids, sideways for the other layouts.
    const std::int8_t along = list.layout == Layout::Column || list.layout == Layout::Grid ? 1 : 2;
    list.scroll = node.OneOf<std::int8_t>("data-scroll", 0, {{"", along}, {"down", 1}, {"sideways", 2}, {"both", 3}});
    list.align = node.OneOf<std::int8_t>("data-align", -1, {{"start", -1}, {"center", 0}, {"end", 1}});
    list.virtualRows = node.Has("data-virtual");
    // A list that scrolls is clipped unless data-clip is "none", so the scroll direction has to be
    // known by now.
    list.clip = node.OneOf("data-clip", list.scroll > 0, {{"", true}, {"none", false}});
    list.snap = node.Has("data-snap");
    list.columns = int(node.Number("data-columns", 0));
    list.gap = node.Pair("data-gap", {});
    list.fixed = node.Has("data-fixed");
    if(node.Has("data-margin"))
    {
        const std::vector<float> margin = node.Numbers("data-margin");
        if(margin.size() != 4)
            node.Fail("data-margin: expected left, top, right and bottom");
        list.left = margin[0], list.top = margin[1], list.right = margin[2], list.bottom = margin[3];
    }
    return list;
}

// Adds the rows in the order of the document. Groups without an id are looked through, so their
// rows land in the same flat list.
void ComponentReader::ReadRows(const Node &parent, std::vector<gui::RowData> &rows)
{
    for(const Node &child : parent.Children())
        if(child.Has("data-class") || child.Has("data-is"))
        {
            const Component &type = Type(child, child.Text(child.Has("data-class") ? "data-class" : "data-is"));
            rows.push_back({type.Url(), ReadDifferences(child, type)});
        }
        else if(child.Tag() == "g" && !child.Has("id"))
            ReadRows(child, rows);
        else
            child.Fail("a list holds rows: <g data-class=\"Name\"> defines one, <g data-is=\"Name\"> is one more");
}

void ComponentReader::ReadList(const Node &node, const Frame &frame)
{
    node.Allow(With(
        "data-list data-size data-layout data-gap data-scroll data-virtual data-controller data-columns data-margin data-align data-snap "
        "data-fixed data-clip"));
    gui::ListData list = ReadLook(node);
    if(node.Has("data-controller"))
        list.pageController = component.data.controllers[ControllerIndex(node, component, node.Text("data-controller"))].name;
    ReadRows(node, list.rows);
    // The component for further rows is the one named by data-list, or else that of the first row.
    // With neither it stays empty.
    if(const std::string item = node.Text("data-list"); !item.empty())
        list.item = Type(node, item).Url();
    else if(!list.rows.empty())
        list.item = list.rows[0].item;

    ElementData data;
    data.kind = Kind::List;
    data.size = node.Pair("data-size", {});
    // Unlike an instance, a list has no component from which it could take a size.
    if(data.size == Vec2())
        node.Fail("expected data-size=\"width height\"");
    data.lists.push_back(std::move(list));
    Place(node, frame, data, Matrix::Of(node).Translation());
}
