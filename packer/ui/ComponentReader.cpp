#include "packer/ui/ComponentReader.h"
#include "engine/base/Text.h"
#include <algorithm>
#include <cmath>
#include <numbers>

using gui::ElementData;
using gui::Kind;
using gui::Property;
using gui::Value;

static constexpr Vec2 screen = {1080, 1920};
static constexpr const char *common =
    "id display opacity transform data-page data-tie data-touch data-grey data-pivot"; // allowed on every visible element

static std::string With(std::string_view names) { return std::string(names) + " " + common; }

// A text with letters and without digits is translated automatically. One with digits is a sample that code replaces.
std::string KeyOf(const Node &node, const std::string &text)
{
    if(node.Has("data-key"))
        return node.Text("data-key");
    int letters = 0, depth = 0;
    for(const char c : text)
    {
        depth += (c == '{') - (c == '}');
        if(depth == 0 && c >= '0' && c <= '9')
            return "";
        letters += depth == 0 && (std::isalpha(static_cast<unsigned char>(c)) || (c & 0x80));
    }
    return letters > 1 ? text : "";
}

// ---- places ----

Matrix Matrix::operator*(const Matrix &m) const
{
    const Vec2 at = (*this)({m.x, m.y});
    return {a * m.a + c * m.b, b * m.a + d * m.b, a * m.c + c * m.d, b * m.c + d * m.d, at.x, at.y};
}

float Matrix::Scale() const { return std::max(std::hypot(a, b), std::hypot(c, d)); }

Matrix Matrix::Of(const Node &node)
{
    Matrix matrix;
    std::string text = node.Text("transform");
    while(text.find_first_not_of(" ,") != std::string::npos)
    {
        const std::size_t open = text.find('('), close = text.find(')');
        const std::vector<std::string> name = SplitWords(text.substr(0, open));
        if(open == std::string::npos || close == std::string::npos || close < open || name.size() != 1)
            node.Fail(Format("transform=\"{0}\": expected such as \"translate(90 560) scale(1.2) rotate(12)\"", node.Text("transform")));
        std::string list = text.substr(open + 1, close - open - 1);
        std::replace(list.begin(), list.end(), ',', ' ');
        std::vector<float> n;
        for(const std::string &word : SplitWords(list))
            n.push_back(float(ToNumber(word)));
        if(name[0] == "translate" && (n.size() == 1 || n.size() == 2))
            matrix = matrix * Matrix{1, 0, 0, 1, n[0], n.size() == 2 ? n[1] : 0};
        else if(name[0] == "scale" && (n.size() == 1 || n.size() == 2))
            matrix = matrix * Matrix{n[0], 0, 0, n.back()};
        else if(name[0] == "rotate" && (n.size() == 1 || n.size() == 3))
        {
            const float angle = n[0] * std::numbers::pi_v<float> / 180, s = std::sin(angle), c = std::cos(angle);
            const Vec2 about = n.size() == 3 ? Vec2{n[1], n[2]} : Vec2{};
            matrix = matrix * Matrix{1, 0, 0, 1, about.x, about.y} * Matrix{c, s, -s, c} * Matrix{1, 0, 0, 1, -about.x, -about.y};
        }
        else
            node.Fail(Format("transform=\"{0}\": expected translate, scale or rotate", node.Text("transform")));
        text = text.substr(close + 1);
    }
    return matrix;
}

// The toolkit turns and scales about the pivot.
void ComponentReader::Turn(ElementData &data, const Matrix &matrix) const
{
    const Vec2 arm = data.pivot * data.size;
    data.position = matrix(data.position + arm) - arm;
    if(matrix.OnlyMoves())
        return;
    const float x = std::hypot(matrix.a, matrix.b), y = std::hypot(matrix.c, matrix.d);
    const bool mirrored = matrix.a * matrix.d < matrix.b * matrix.c;
    data.scale = data.scale * Vec2{mirrored ? -x : x, y};
    data.rotation += std::atan2(mirrored ? -matrix.b : matrix.b, mirrored ? -matrix.a : matrix.a) * 180 / std::numbers::pi_v<float>;
}

Rect ComponentReader::Covered(int parent) const
{
    Rect box;
    bool any = false;
    for(const ElementData &element : component.data.elements)
        if(element.parent == parent)
        {
            const Vec2 arm = element.pivot * element.size, scale = {std::abs(element.scale.x), std::abs(element.scale.y)};
            const Vec2 from = element.position + arm - arm * scale, to = from + element.size * scale;
            if(!any)
                box = {from.x, from.y, to.x - from.x, to.y - from.y};
            else
            {
                const Vec2 least = {std::min(box.x, from.x), std::min(box.y, from.y)},
                           most = {std::max(box.Right(), to.x), std::max(box.Bottom(), to.y)};
                box = {least.x, least.y, most.x - least.x, most.y - least.y};
            }
            any = true;
        }
    return box;
}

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
    if(data.size == Vec2())
    {
        const Rect box = Covered(-1);
        data.size = {std::max(0.f, box.Right()), std::max(0.f, box.Bottom())};
    }
    if(component.node.Has("data-pivot"))
        data.pivot = component.node.Pair("data-pivot", {}) / Vec2{std::max(1.f, data.size.x), std::max(1.f, data.size.y)};
    if(component.node.Has("data-mask"))
    {
        data.mask = component.Find(component.node.Text("data-mask"));
        if(data.mask < 0)
            component.node.Fail(Format("data-mask=\"{0}\": there is only {1}", component.node.Text("data-mask"), component.Names()));
    }
    ReadTies();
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
    data.size = node.Pair("data-size", data.size);
    data.maskReversed = node.Has("data-mask-reversed");
    data.clip = node.Has("data-clip");
    data.opaque = node.OneOf("data-touch", true, {{"none", !isWholeDescription}, {"through", false}});
    data.sound = node.Text("data-sound");
    data.toggle = node.OneOf<std::string>("data-toggle", "", {{"check", "check"}, {"radio", "radio"}});
    data.vertical = node.Has("data-vertical");
    if(node.Has("data-value"))
    {
        const Vec2 value = node.Pair("data-value", {});
        data.value = value.x, data.maximum = value.y;
    }
    if(data.kind == Kind::Button)
        data.controllers.push_back({"button", {"up", "down", "over", "selected", "disabled"}});
}

void ComponentReader::ReadController(const Node &node)
{
    node.Allow("name pages selected");
    gui::ControllerData controller{node.Text("name"), node.Words("pages")};
    if(controller.name.empty() || controller.pages.empty())
        node.Fail("expected <controller name=\"State\" pages=\"off on\"/>");
    std::vector<gui::ControllerData> &list = component.data.controllers;
    if(controller.name == "button" && !list.empty() && list[0].name == "button")
    {
        list[0] = controller;
        return;
    }
    if(std::any_of(list.begin(), list.end(), [&](const auto &other) { return other.name == controller.name; }))
        node.Fail("there is such a controller already");
    if(node.Has("selected"))
        controller.selected = ReadPages(node, controller, node.Text("selected")).front();
    list.push_back(std::move(controller));
}

// ---- elements ----

int ComponentReader::Add(const Node &node, const Frame &frame, ElementData data, Component::Extra extra)
{
    data.name = node.Text("id");
    if(const int other = component.Find(data.name); other >= 0)
        node.Fail(Format("there is such a name already: {0}", component.extras[other].node.Place()));
    data.parent = frame.parent;
    data.touchable = node.OneOf("data-touch", true, {{"none", false}, {"through", true}});
    data.grey = node.Has("data-grey");
    extra.node = node;
    extra.tie = node.Text("data-tie", frame.tie);
    component.data.elements.push_back(std::move(data));
    component.extras.push_back(std::move(extra));
    const int element = int(component.data.elements.size()) - 1;
    ReadVisibility(node, element);
    return element;
}

// Attributes written at one place belong together: a single page name with display="none" hides the element until code shows it.
void ComponentReader::ReadVisibility(const Node &node, int element)
{
    ElementData &data = component.data.elements[element];
    if(node.OneOf("display", false, {{"none", true}, {"inline", false}}))
        data.visible = false;
    for(const std::string &word : node.Words("data-page"))
    {
        const std::size_t cut = word.find('=');
        if(cut == std::string::npos)
        {
            data.visible = false;
            continue;
        }
        const bool all_but = cut > 0 && word[cut - 1] == '!';
        const int controller = ControllerIndex(node, component, word.substr(0, cut - all_but));
        std::vector<std::int32_t> pages = ReadPages(node, component.data.controllers[controller], word.substr(cut + 1));
        if(all_but)
        {
            std::vector<std::int32_t> others;
            for(int page = 0; page < int(component.data.controllers[controller].pages.size()); ++page)
                if(std::find(pages.begin(), pages.end(), page) == pages.end())
                    others.push_back(page);
            pages = others;
        }
        component.data.rules.push_back({controller, pages, element, {Property::Visible, 1}});
    }
    if(!data.visible && data.name.empty())
        node.Fail("nobody can ever show this: give it an id, or a page of a controller");
}

static bool IsShape(const Node &node)
{
    static constexpr std::string_view shapes[] = {"path", "rect", "circle", "ellipse", "line", "polyline", "polygon", "use"};
    return std::find(std::begin(shapes), std::end(shapes), node.Tag()) != std::end(shapes);
}

// Decoration is drawn while packing. A group that is clipped or masked is always drawn as a whole.
static bool IsDrawn(const Node &node)
{
    if(IsShape(node))
        return true;
    if(node.Tag() != "g" || node.Has("data-class") || node.Has("data-is") || node.Has("data-list") || node.Has("data-kind"))
        return false;
    const std::vector<Node> children = node.Children();
    if(node.Has("clip-path") || node.Has("mask"))
        return true;
    return !children.empty() && std::all_of(children.begin(), children.end(), [](const Node &child) {
        return !child.Has("id") && !child.Has("data-tie") && !child.Has("data-page") && IsDrawn(child);
    });
}

static bool IsPlain(const Node &node) // has no attributes for the game
{
    for(const pugi::xml_attribute attribute : node.xml.attributes())
        if(const std::string_view name = attribute.name(); name == "id" || name == "display" || name.starts_with("data-"))
            return false;
    return true;
}

void ComponentReader::ReadChildren(const Node &parent, const Frame &frame)
{
    std::vector<Node> run;
    const auto finish = [&] {
        Draw(run, frame);
        run.clear();
    };
    for(const Node &child : parent.Children())
    {
        const std::string_view tag = child.Tag();
        if(tag == "defs" || tag == "style" || tag == "title" || tag == "desc" || (tag == "image" && !child.Has("id")))
            continue;
        if(tag == "controller" || tag == "page" || tag == "transition")
        {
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
        if(IsDrawn(child))
        {
            if(!ReadShape(child, frame))
                Draw({child}, frame);
        }
        else if(tag == "g")
            ReadGroup(child, frame);
        else if(tag == "kit")
            ReadPicture(child, frame);
        else if(tag == "image")
            ReadImage(child, frame);
        else if(tag == "text")
            ReadText(child, frame);
        else
            child.Fail("unknown element; known are g, kit, text, image, shapes, controller, page, transition");
    }
    finish();
}

void ComponentReader::ReadGroup(const Node &node, const Frame &frame)
{
    if(node.Has("data-list"))
        return ReadList(node, frame);
    if(node.Has("data-is") || node.Has("data-class") || node.Has("data-kind"))
        return ReadInstance(node, frame);

    node.Allow(With("fill stroke stroke-width stroke-linecap stroke-linejoin color text-anchor font-size data-size"));
    const Matrix matrix = Matrix::Of(node);
    const bool holds = node.Has("id") || node.Has("opacity") || node.Has("display") || node.Has("data-page") || node.Has("data-pivot") ||
                       node.Has("data-grey") || node.Has("data-touch") || !matrix.OnlyMoves();
    if(holds)
        return ReadHolder(node, frame, matrix);
    Frame inner = frame;
    inner.offset += {matrix.x, matrix.y};
    inner.tie = node.Text("data-tie", frame.tie);
    ReadChildren(node, inner);
}

void ComponentReader::ReadHolder(const Node &node, const Frame &frame, const Matrix &matrix)
{
    ElementData data;
    data.alpha = node.Number("opacity", 1);
    const int element = Add(node, frame, data, {nullptr, {matrix.x, matrix.y}, {}, {}});
    ReadChildren(node, {element, {}, frame.scale * matrix.Scale(), {}});

    const Rect box = Covered(element);
    ElementData &holder = component.data.elements[element];
    holder.size = node.Pair("data-size", {std::max(1.f, box.Right()), std::max(1.f, box.Bottom())});
    holder.pivot = node.Pair("data-pivot", box.Center()) / holder.size;
    Turn(holder, matrix);
    holder.position += frame.offset;
}

void ComponentReader::ReadInstance(const Node &node, const Frame &frame)
{
    const bool defined = !node.Has("data-is"); // in this place
    if(!defined)
        node.Allow(With("data-is data-size data-selects data-at data-key text-anchor"));
    const std::string name = defined ? ClassName(node, component.name) : node.Text("data-is");
    if(defined && !node.Has("data-class") && !node.Has("id"))
        node.Fail("expected an id or data-class=\"Name\"");
    const Component *type = reader.Find(component.package, name);
    if(!type)
        node.Fail(Format("there is no component \"{0}\"", name));

    ElementData data;
    data.kind = type->data.kind;
    data.source = type->Url();
    data.size = defined ? type->data.size : node.Pair("data-size", type->data.size);
    data.pivot = type->data.pivot;
    if(!defined && node.Has("data-pivot"))
        data.pivot = node.Pair("data-pivot", {}) / data.size;
    data.alpha = node.Number("opacity", 1);
    data.toggle = node.Text("data-selects");
    if(!data.toggle.empty())
    {
        const std::size_t cut = data.toggle.find('=');
        if(cut == std::string::npos)
            node.Fail(Format("data-selects=\"{0}\": expected \"Controller=page\"", data.toggle));
        const gui::ControllerData &controller = component.data.controllers[ControllerIndex(node, component, data.toggle.substr(0, cut))];
        data.toggle = controller.name + "=" + controller.pages[ReadPages(node, controller, data.toggle.substr(cut + 1)).front()];
    }
    for(const std::string &word : node.Words("data-at"))
    {
        data.overrides.push_back({});
        data.overrides.push_back(ReadPageOf(node, word, type));
    }
    if(!defined)
        ReadOverrides(node, *type, "", data.overrides);
    if(const std::string words = defined ? "" : node.Own(); !words.empty())
    {
        if(type->Find("title") < 0)
            node.Fail(Format("{0} has no title to say \"{1}\"", type->Url(), words));
        const std::string key = KeyOf(node, words);
        data.overrides.push_back({Property::Position, 0, 0, 0, 0, "title"});
        data.overrides.push_back({key.empty() ? Property::Text : Property::Key, 0, 0, 0, 0, key.empty() ? words : key});
    }

    const int title = type->Find("title");
    if(title >= 0)
        data.key = type->data.elements[title].key;
    for(std::size_t i = 0; i + 1 < data.overrides.size(); i += 2)
        if(data.overrides[i].text == "title" &&
           (data.overrides[i + 1].property == Property::Key || data.overrides[i + 1].property == Property::Text))
            data.key = data.overrides[i + 1].property == Property::Key ? data.overrides[i + 1].text : "";
    const Matrix matrix = Matrix::Of(node);
    Turn(data, matrix);
    data.position += frame.offset;
    Add(node, frame, data, {type, {matrix.x, matrix.y}, {}, {}});
}

void ComponentReader::ReadList(const Node &node, const Frame &frame)
{
    node.Allow(With(
        "data-list data-size data-layout data-gap data-scroll data-virtual data-controller data-columns data-margin data-align data-snap "
        "data-fixed data-clip"));
    gui::ListData list;
    list.layout = node.OneOf<std::int8_t>("data-layout", 0, {{"column", 0}, {"row", 1}, {"grid", 2}, {"grid-down", 3}, {"pages", 4}});
    const std::int8_t along = list.layout == 1 || list.layout == 3 || list.layout == 4 ? 2 : 1;
    list.scroll = node.OneOf<std::int8_t>("data-scroll", 0, {{"", along}, {"down", 1}, {"sideways", 2}, {"both", 3}});
    list.align = node.OneOf<std::int8_t>("data-align", -1, {{"start", -1}, {"center", 0}, {"end", 1}});
    list.virtualRows = node.Has("data-virtual");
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
    if(node.Has("data-controller"))
        list.pageController = component.data.controllers[ControllerIndex(node, component, node.Text("data-controller"))].name;

    const auto rows = [&](const auto &self, const Node &parent) -> void {
        for(const Node &child : parent.Children())
        {
            const bool defined = child.Has("data-class");
            if(!defined && !child.Has("data-is"))
            {
                if(child.Tag() != "g" || child.Has("id"))
                    child.Fail("a list holds rows: <g data-class=\"Name\"> defines one, <g data-is=\"Name\"> is one more");
                self(self, child);
                continue;
            }
            const std::string name = child.Text(defined ? "data-class" : "data-is");
            const Component *type = reader.Find(component.package, name);
            if(!type)
                child.Fail(Format("there is no component \"{0}\"", name));
            gui::RowData row{type->Url(), {}};
            for(const std::string &word : child.Words("data-at"))
            {
                row.overrides.push_back({});
                row.overrides.push_back(ReadPageOf(child, word, type));
            }
            if(!defined)
                ReadOverrides(child, *type, "", row.overrides);
            list.rows.push_back(std::move(row));
        }
    };
    rows(rows, node);
    list.item = node.Text("data-list");
    if(!list.item.empty())
    {
        const Component *type = reader.Find(component.package, list.item);
        if(!type)
            node.Fail(Format("there is no component \"{0}\"", list.item));
        list.item = type->Url();
    }
    else if(!list.rows.empty())
        list.item = list.rows[0].item;

    ElementData data;
    data.kind = Kind::List;
    data.size = node.Pair("data-size", {});
    if(data.size == Vec2())
        node.Fail("expected data-size=\"width height\"");
    data.lists.push_back(std::move(list));
    const Matrix matrix = Matrix::Of(node);
    Turn(data, matrix);
    data.position += frame.offset;
    Add(node, frame, data, {nullptr, {matrix.x, matrix.y}, {}, {}});
}

static std::int8_t ReadFill(const Node &node)
{
    return node.OneOf<std::int8_t>("data-fill", 1, {{"none", 0}, {"fit", 1}, {"width", 2}, {"height", 3}, {"cover", 4}, {"stretch", 5}});
}

void ComponentReader::ReadPicture(const Node &node, const Frame &frame)
{
    node.Allow(With("n x y w h k rot flip data-kind data-rate data-fill data-additive"));
    const std::vector<std::string> names = node.Words("n");
    if(names.empty())
        node.Fail("expected n=\"picture\"");
    const Drawing *drawing = drawings.Find(names[0]);
    if(!drawing)
        node.Fail("no such picture in content/pictures");

    ElementData data;
    data.kind = node.OneOf("data-kind", node.Text("id") == "icon" ? Kind::Loader : Kind::Image,
                           {{"image", Kind::Image}, {"loader", Kind::Loader}, {"movie", Kind::MovieClip}});
    const float w = node.Number("w", drawing->size.x);
    data.size = {w, node.Number("h", drawing->Sliced() ? drawing->size.y : w * drawing->size.y / drawing->size.x)};
    data.position = {node.Number("x", 0), node.Number("y", 0)};
    const Vec2 written = data.position;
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
    const float scale = sideways             ? tall
                        : !drawing->Sliced() ? std::max(data.size.x / drawing->size.x, tall)
                        : data.corner > 0    ? data.corner
                                             : std::min(1.f, tall);
    for(const std::string &name : names)
    {
        const std::string url = reader.Need(component.package, node, name, scale * frame.scale);
        if(data.kind == Kind::MovieClip)
        {
            data.clips.resize(1);
            data.clips[0].frames.push_back(url);
            data.clips[0].rate = node.Number("data-rate", 12);
        }
        else
            data.source = url;
    }
    if(data.kind != Kind::MovieClip && names.size() > 1)
        node.Fail("several pictures: expected data-kind=\"movie\"");
    Turn(data, Matrix::Of(node));
    data.position += frame.offset;
    Add(node, frame, data, {nullptr, written, {}, {}});
}

// A place for a picture that the game sets. The picture in the description is only a sample.
void ComponentReader::ReadImage(const Node &node, const Frame &frame)
{
    node.Allow(With("href x y width height data-fill"));
    ElementData data;
    data.kind = Kind::Loader;
    data.position = {node.Number("x", 0), node.Number("y", 0)};
    data.size = {node.Number("width", 0), node.Number("height", 0)};
    if(node.Has("data-pivot"))
        data.pivot = node.Pair("data-pivot", {}) / data.size;
    data.alpha = node.Number("opacity", 1);
    data.fill = ReadFill(node);
    const Vec2 written = data.position;
    Turn(data, Matrix::Of(node));
    data.position += frame.offset;
    Add(node, frame, data, {nullptr, written, {}, {}});
}

// ---- texts ----

gui::TextData ComponentReader::ReadStyle(const Node &node, const gui::TextData &fallback) const
{
    gui::TextData text = fallback;
    if(const std::string size = node.Inherited("font-size"); !size.empty())
        text.size = float(ToNumber(size, text.size));
    if(const std::string style = node.Text("class"); !style.empty())
    {
        text.color = {};
        text.outlineWidth = 0;
        text.font = style == "paper" ? "paper" : "";
        if(style == "paper")
            text.color = Color::Hex(0x7a3f16);
        else if(style == "own")
            text.color = Color::Hex(0x0a4d58);
        else if(style == "sticker")
        {
            text.color = Color::Hex(0x7a3f16);
            text.outline = Color::Hex(0xfffdf8);
            text.outlineWidth = 0.2f;
        }
        else if(const std::optional<Color> line = style == "dim" ? Color::Hex(0x2a1440) : drawings.palette.Line(style))
        {
            text.outline = *line;
            text.outlineWidth = 0.17f;
        }
        else
            node.Fail(Format("class=\"{0}\": expected paper, sticker, own, dim or a colour of the palette", style));
    }
    text.color = node.Paint("fill", text.color);
    if(const std::string style = node.Text("style"); !style.empty())
    {
        if(!style.starts_with("fill:#") || style.size() != 12)
            node.Fail("style: expected fill:#ffcc00");
        text.color = Color::Hex(std::stoul(style.substr(6), nullptr, 16));
    }
    return text;
}

void ComponentReader::ReadText(const Node &node, const Frame &frame)
{
    node.Allow(With("x y font-size class fill style text-anchor data-w data-h data-key data-kind data-font data-gap data-align data-prompt "
                    "data-limit data-wrap"));
    const std::string words = node.Words();
    ElementData data;
    data.kind = node.OneOf("data-kind", Kind::Text, {{"text", Kind::Text}, {"rich", Kind::RichText}, {"input", Kind::TextInput}});
    gui::TextData text = ReadStyle(node, {});
    text.text = words;
    text.font = node.Text("data-font", text.font);
    text.letterGap = node.Number("data-gap", 0);
    text.prompt = node.Text("data-prompt");
    text.limit = int(node.Number("data-limit", 0));
    data.key = data.kind == Kind::TextInput ? "" : KeyOf(node, words);

    // The anchor point, and the lines in the description
    Vec2 at = {node.Number("x", 0), node.Number("y", 0)};
    int lines = 1;
    const std::vector<Node> spans = node.Children();
    if(!spans.empty())
    {
        const bool own = !node.Own().empty(); // the first line is written directly in the text element
        at.x = spans[0].Number("x", at.x);
        if(!own)
            at.y = spans[0].Number("y", at.y) + spans[0].Number("dy", 0);
        float last = at.y;
        for(std::size_t i = !own; i < spans.size(); ++i)
            last = spans[i].Has("y") ? spans[i].Number("y", 0) : last + spans[i].Number("dy", 0);
        lines = int(spans.size()) + own;
        if(lines > 1)
            text.lineGap = std::round((last - at.y) / float(lines - 1) - 1.12f * text.size);
    }
    const float pitch = 1.12f * text.size + text.lineGap;
    const float width = node.Number("data-w", std::max(1.4f * 0.62f * text.size * float(CountCharacters(words)) / float(lines), text.size));
    const float height = node.Number("data-h", float(lines - 1) * pitch + 1.3f * text.size);
    text.wrap = lines > 1 || node.Has("data-h") || node.Has("data-wrap");
    const std::string anchor = node.Inherited("text-anchor");
    text.align = anchor == "middle" ? 0 : anchor == "end" ? 1 : -1;
    const float middle = at.y - 0.35f * text.size + float(lines - 1) * pitch / 2;
    data.size = {width, height};
    data.position = {at.x - width * float(text.align + 1) / 2, middle - height / 2};
    if(node.Has("data-align"))
    {
        text.valign = node.OneOf<std::int8_t>("data-align", 0, {{"top", -1}, {"middle", 0}, {"bottom", 1}});
        data.position.y = text.valign < 0   ? at.y - 0.91f * text.size
                          : text.valign > 0 ? at.y + 0.21f * text.size - height
                                            : data.position.y;
    }
    data.alpha = node.Number("opacity", 1);
    data.texts.push_back(std::move(text));
    Turn(data, Matrix::Of(node));
    data.position += frame.offset;
    Add(node, frame, data, {nullptr, at, {}, {}});
}

// ---- shapes ----

// Simple shapes with a name become graphs, which code can move, recolour or fill. "M540 300" alone is a position.
bool ComponentReader::ReadShape(const Node &node, const Frame &frame)
{
    ElementData data;
    data.kind = Kind::Graph;
    gui::GraphData graph;
    const std::string_view tag = node.Tag();
    if(tag == "path" && node.Has("id"))
    {
        const std::string d = node.Text("d");
        if(d.find_first_of("HhVvLlCcQqSsAaTtZz") != std::string::npos || !d.starts_with("M"))
            return false;
        std::string numbers = d.substr(1);
        std::replace(numbers.begin(), numbers.end(), ',', ' ');
        const std::vector<std::string> words = SplitWords(numbers);
        if(words.size() != 2)
            node.Fail(Format("d=\"{0}\": expected a place such as \"M540 300\", or a shape", d));
        data.position = {float(ToNumber(words[0])), float(ToNumber(words[1]))};
        data.size = node.Pair("data-size", {});
        node.Allow(With("d data-size"));
    }
    else if((tag == "rect" || tag == "circle" || tag == "ellipse") && node.Text("fill").find("url") == std::string::npos &&
            node.Text("stroke").find("url") == std::string::npos)
    {
        node.Allow(With("x y width height cx cy r rx ry fill stroke stroke-width"));
        graph.shape = tag == "rect" ? 1 : 2;
        const float r = node.Number("r", 0);
        const Vec2 radius = {node.Number("rx", r), node.Number("ry", r)};
        if(tag == "rect")
        {
            data.position = {node.Number("x", 0), node.Number("y", 0)};
            data.size = {node.Number("width", 0), node.Number("height", 0)};
            graph.corner = radius.x;
        }
        else
        {
            data.position = Vec2{node.Number("cx", 0), node.Number("cy", 0)} - radius;
            data.size = radius * 2;
        }
        graph.fill = node.Paint("fill", {0, 0, 0, 1});
        graph.line = node.Paint("stroke", {0, 0, 0, 0});
        graph.lineWidth = graph.line.a > 0 ? node.Number("stroke-width", 1) : 0;
        const float opacity = node.Number("opacity", 1);
        graph.fill.a *= opacity, graph.line.a *= opacity;
    }
    else
        return false;
    data.graphs.push_back(graph);
    const Vec2 written = data.position;
    Turn(data, Matrix::Of(node));
    data.position += frame.offset;
    Add(node, frame, data, {nullptr, written, {}, {}});
    return true;
}

// Draws several children together, as plain SVG with the attributes that they inherit.
static std::string PlainXml(const Node &node, Drawings &drawings)
{
    if(node.Tag() == "kit")
        return drawings.Expand(node);
    if(node.Tag() == "text" || (node.Tag() == "g" && node.Has("data-is")))
        node.Fail("this lies in a group that is cut out or masked, which becomes a single picture; move it out");
    std::string out = "<" + std::string(node.Tag());
    for(const pugi::xml_attribute attribute : node.xml.attributes())
        if(const std::string_view name = attribute.name(); name != "id" && name != "display" && !name.starts_with("data-"))
            out += Format(" {0}=\"{1}\"", name, attribute.value());
    out += ">";
    for(const Node &child : node.Children())
        out += PlainXml(child, drawings);
    return out + "</" + std::string(node.Tag()) + ">";
}

static bool Touch(Rect a, Rect b) { return a.x < b.Right() && b.x < a.Right() && a.y < b.Bottom() && b.y < a.Bottom(); }

static Rect Around(Rect a, Rect b)
{
    const float x = std::min(a.x, b.x), y = std::min(a.y, b.y);
    return {x, y, std::max(a.Right(), b.Right()) - x, std::max(a.Bottom(), b.Bottom()) - y};
}

void ComponentReader::Draw(const std::vector<Node> &run, const Frame &frame)
{
    if(run.empty())
        return;
    const Node &first = run[0];
    for(const pugi::xml_attribute attribute : first.xml.attributes()) // the others are SVG's
        if(const std::string_view name = attribute.name();
           name.starts_with("data-") && name != "data-detail" && With("").find(name) == std::string::npos)
            first.Fail(Format("unknown attribute \"{0}\"; known here: {1} data-detail", name, common));
    const float scale = frame.scale * first.Number("data-detail", 1); // soft pictures look the same with fewer pixels
    std::string around = "<g";
    for(const char *name : {"fill", "stroke", "stroke-width", "stroke-linecap", "stroke-linejoin", "color"})
        if(const std::string value = Node(*first.source, first.xml.parent()).Inherited(name); !value.empty())
            around += Format(" {0}=\"{1}\"", name, value);
    around += ">";
    std::string defs;
    for(const pugi::xml_node node : first.source->xml.document_element().children("defs"))
        defs += Node(*first.source, node).Xml();

    struct Piece
    {
        std::map<int, std::string> shapes; // in their order
        Rect box;
    };
    const auto whole = [&](const std::string &xml, Rect box) {
        const bool shared = xml.find("url(#") != std::string::npos || xml.find("href") != std::string::npos;
        const std::string view =
            box.width > 0 ? Format(" width=\"{2}\" height=\"{3}\" viewBox=\"{0} {1} {2} {3}\"", box.x, box.y, box.width, box.height) : "";
        return "<svg xmlns=\"http://www.w3.org/2000/svg\"" + view + ">" + (shared ? defs : "") + around + xml + "</g></svg>";
    };
    std::vector<Piece> pieces;
    const auto add = [&](const auto &self, const Node &node) -> void {
        if(node.Tag() == "g" && !node.xml.first_attribute())
        {
            for(const Node &child : node.Children())
                self(self, child);
            return;
        }
        const std::string xml = PlainXml(node, drawings);
        try
        {
            const Rect box = Extents(whole(xml, {}));
            if(box.width > 0 && box.height > 0)
                pieces.push_back({{{int(pieces.size()), xml}}, box});
        }
        catch(const Mistake &mistake)
        {
            node.Fail(mistake.what());
        }
    };
    for(const Node &node : run)
        add(add, node);

    // Shapes that are far apart become several pictures, so that no page is filled with empty space. Those that touch stay together, in
    // their order.
    Rect all = pieces.empty() ? Rect() : pieces[0].box;
    for(const Piece &piece : pieces)
        all = Around(all, piece.box);
    const bool apart = all.width * all.height > 256 * 256 && IsPlain(first);
    for(std::size_t i = 0; i < pieces.size(); ++i)
        for(std::size_t j = i + 1; j < pieces.size(); ++j)
            if(!apart || Touch(pieces[i].box, pieces[j].box))
            {
                pieces[i].shapes.merge(pieces[j].shapes);
                pieces[i].box = Around(pieces[i].box, pieces[j].box);
                pieces.erase(pieces.begin() + std::ptrdiff_t(j));
                j = i; // the larger area may touch others
            }

    for(const Piece &piece : pieces)
    {
        std::string xml;
        for(const auto &[order, shape] : piece.shapes)
            xml += shape;
        ElementData data;
        data.kind = Kind::Image;
        data.position = piece.box.Corner();
        data.size = piece.box.Size();
        if(first.Has("data-pivot"))
            data.pivot = (first.Pair("data-pivot", {}) - data.position) / data.size;
        const std::string name = Format("{0}#{1}", component.name, ++drawn);
        data.source = component.package + "/" + reader.SheetOf(component.package).Add(name, whole(xml, piece.box), piece.box, scale);
        const Vec2 written = data.position;
        data.position += frame.offset;
        if(run.size() == 1 && !IsPlain(first) && pieces.size() == 1)
            Add(first, frame, data, {nullptr, written, {}, {}});
        else
        {
            component.data.elements.push_back(data);
            component.data.elements.back().parent = frame.parent;
            component.extras.push_back({nullptr, written, frame.tie, first});
        }
    }
}

// ---- ties ----

// Uses the description's value or, without one, derives it from the position: elements that reach from edge to edge stretch. On a screen
// all others keep their distance from the middle; in a component only centred ones do.
static std::int8_t Tie(float from, float to, float length, bool onScreen, bool text)
{
    if(from <= 0.5f && to >= length - 0.5f)
        return 3;
    if(onScreen)
        return 2;
    if(std::abs(from + to - length) > 4)
        return 0;
    return text ? 3 : 2;
}

void ComponentReader::ReadTies()
{
    for(std::size_t i = 0; i < component.data.elements.size(); ++i)
    {
        ElementData &element = component.data.elements[i];
        const Vec2 size = element.parent < 0 ? component.data.size : component.data.elements[element.parent].size;
        const bool across = element.parent < 0 && size.x == screen.x,
                   down = element.parent < 0 && size.y == screen.y; // as large as a screen
        const bool text = !element.texts.empty();
        element.tie.horizontal = Tie(element.position.x, element.position.x + element.size.x, size.x, across, text);
        element.tie.vertical = Tie(element.position.y, element.position.y + element.size.y, size.y, down, false);
        if(across && element.size.x == element.size.y) // round pictures such as rays keep their shape
            element.tie.horizontal = element.tie.vertical = 2;
        int sides = 0;
        for(const std::string &word : SplitWords(component.extras[i].tie))
        {
            static constexpr std::string_view words[] = {"left", "right", "top", "bottom", "center", "middle", "scale-x", "scale-y"};
            const auto at = std::find(std::begin(words), std::end(words), word);
            if(at == std::end(words))
                component.extras[i].node.Fail(Format(
                    "data-tie=\"{0}\": expected left, right, top, bottom, center, middle, scale-x or scale-y", component.extras[i].tie));
            sides |= 1 << (at - std::begin(words));
        }
        if(sides & 0b01010011)
            element.tie.horizontal = sides & 64 ? 4 : sides & 16 ? 2 : (sides & 3) == 3 ? 3 : sides & 2 ? 1 : 0;
        if(sides & 0b10101100)
            element.tie.vertical = sides & 128 ? (text ? 5 : 4) : sides & 32 ? 2 : (sides & 12) == 12 ? 3 : sides & 8 ? 1 : 0;
    }
}
