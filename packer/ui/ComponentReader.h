#pragma once
#include "packer/ui/Matrix.h"
#include "packer/ui/Reader.h"

// Reads one component: its elements, pages and transitions. Each kind of element is read in a file of its own.
class ComponentReader
{
public:
    ComponentReader(Reader &reader, Drawings &drawings, Component &component) : reader(reader), drawings(drawings), component(component) {}
    void Read();

private:
    struct Frame // the reader's position in the component
    {
        int parent = -1;
        Vec2 offset;     // of the surrounding plain groups
        float scale = 1; // of the surrounding holders; pictures are drawn at the size at which they are shown
        std::string tie;
    };

    void ReadSelf();
    void ReadChildren(const Node &parent, const Frame &frame);
    void ReadElement(const Node &node, const Frame &frame);
    void ReadGroup(const Node &node, const Frame &frame);
    void ReadHolder(const Node &node, const Frame &frame, const Matrix &matrix);
    Rect Covered(int parent) const; // the area of the element's children

    // Add an element. `written` is its position in the description. Place also applies the node's transform and the frame's offset.
    int Add(const Node &node, const Frame &frame, gui::ElementData data, Vec2 written, const Component *type = nullptr);
    void Place(const Node &node, const Frame &frame, gui::ElementData data, Vec2 written, const Component *type = nullptr);

    // Pictures.cpp, Texts.cpp
    void ReadPicture(const Node &node, const Frame &frame);
    void ReadImage(const Node &node, const Frame &frame);
    void ReadText(const Node &node, const Frame &frame);

    // Shapes.cpp
    bool ReadShape(const Node &node, const Frame &frame); // false: it must be drawn as a picture
    void Draw(const std::vector<Node> &run, const Frame &frame);

    // Instances.cpp
    const Component &Type(const Node &node, const std::string &name);
    void ReadInstance(const Node &node, const Frame &frame);
    std::string ReadSelects(const Node &node) const;
    std::vector<gui::Value> ReadDifferences(const Node &node, const Component &type);
    void ReadOverrides(const Node &node, const Component &type, const std::string &path, std::vector<gui::Value> &overrides);
    void ReadList(const Node &node, const Frame &frame);
    void ReadRows(const Node &parent, std::vector<gui::RowData> &rows);

    // Pages.cpp
    void ReadController(const Node &node);
    void ReadVisibility(const Node &node, int element);
    void ReadPage(const Node &node);
    gui::Value ReadPageOf(const Node &node, const std::string &word, const Component *type) const;

    // Changes.cpp
    int Target(const Node &node) const; // the element that "on" names
    std::vector<gui::Value> ReadChanges(const Node &node, const Component &owner, int element);
    gui::Value ReadNewPicture(const Node &node, const gui::ElementData &data);

    // Transitions.cpp
    void ReadTransition(const Node &node);
    gui::CueData ReadCue(const Node &node) const;
    void ReadTween(const Node &node, gui::TransitionData &transition);
    std::vector<std::vector<gui::Value>> ReadTracks(const Node &node, int element, Vec2 shift);

    Reader &reader;
    Drawings &drawings;
    Component &component;
    int drawn = 0;
};

// ---- shared by these files ----

// The attributes that every visible element may have, alone or after others.
inline constexpr const char *common = "id display opacity transform data-page data-tie data-touch data-grey data-pivot";
inline std::string With(std::string_view names) { return std::string(names) + " " + common; }

// The attributes that pages and instances may change.
inline constexpr const char *changes = "x y dx dy w h scale rotate alpha visible touch grey value frame page n class fill font-size text";

// Those that hold a number. An element writes some of them as SVG does: opacity="0.5", display="none".
struct NumberAttribute
{
    const char *name;
    gui::Property property;
    const char *inElement = nullptr;
    bool isSwitch = false; // in an element it is on, unless it says "none"
};
inline constexpr NumberAttribute numberAttributes[] = {
    {"rotate", gui::Property::Rotation, "rot"},
    {"alpha", gui::Property::Alpha, "opacity"},
    {"visible", gui::Property::Visible, "display", true},
    {"touch", gui::Property::Touchable, "data-touch", true},
    {"grey", gui::Property::Grey, "data-grey", true},
    {"value", gui::Property::Value},
    {"frame", gui::Property::Frame},
};

std::string ClassName(const Node &node, const std::string &owner);
bool IsPlain(const Node &node); // has no attributes for the game
Rect Around(Rect a, Rect b);
int ControllerIndex(const Node &node, const Component &owner, const std::string &name);
std::vector<std::int32_t> ReadPages(const Node &node, const gui::ControllerData &controller, const std::string &names);
gui::Ease ReadEase(const Node &node);
gui::Value Tinted(gui::Property property, Color color);
gui::TextData ReadStyle(const Node &node, const Palette &palette, const gui::TextData &fallback);
void ReadTies(Component &component);

// A text with letters and without digits is translated automatically. One with digits is a sample that code replaces.
std::string KeyOf(const Node &node, const std::string &text);
gui::Value Wording(const Node &node, const std::string &text); // its key, or else the text itself
