#pragma once
#include "packer/ui/Reader.h"

// A translation, rotation and scale as written in SVG.
struct Matrix
{
    float a = 1, b = 0, c = 0, d = 1, x = 0, y = 0;
    Vec2 operator()(Vec2 p) const { return {a * p.x + c * p.y + x, b * p.x + d * p.y + y}; }
    Matrix operator*(const Matrix &inner) const;
    bool OnlyMoves() const { return a == 1 && b == 0 && c == 0 && d == 1; }
    float Scale() const; // the larger one
    static Matrix Of(const Node &node);
};

// Reads one component: its elements, pages and transitions.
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
    void ReadController(const Node &node);
    void ReadChildren(const Node &parent, const Frame &frame);
    void ReadGroup(const Node &node, const Frame &frame);
    void ReadHolder(const Node &node, const Frame &frame, const Matrix &matrix);
    void ReadInstance(const Node &node, const Frame &frame);
    void ReadList(const Node &node, const Frame &frame);
    void ReadPicture(const Node &node, const Frame &frame);
    void ReadImage(const Node &node, const Frame &frame);
    void ReadText(const Node &node, const Frame &frame);
    bool ReadShape(const Node &node, const Frame &frame); // false: it must be drawn as a picture
    void Draw(const std::vector<Node> &run, const Frame &frame);

    int Add(const Node &node, const Frame &frame, gui::ElementData data, Component::Extra extra = {});
    void Turn(gui::ElementData &data, const Matrix &matrix) const;
    void ReadVisibility(const Node &node, int element);
    void ReadTies();
    Rect Covered(int parent) const; // the area of the element's children

    void ReadPage(const Node &node);
    void ReadTransition(const Node &node);
    void ReadTween(const Node &node, gui::TransitionData &transition);
    int Target(const Node &node) const; // the element that "on" names
    void ReadOverrides(const Node &node, const Component &type, const std::string &path, std::vector<gui::Value> &overrides);
    std::vector<gui::Value> ReadChanges(const Node &node, const Component &owner, int element);
    gui::Value ReadPageOf(const Node &node, const std::string &word, const Component *type) const;
    std::vector<std::int32_t> ReadPages(const Node &node, const gui::ControllerData &controller, const std::string &names) const;
    int ControllerIndex(const Node &node, const Component &owner, const std::string &name) const;

    gui::TextData ReadStyle(const Node &node, const gui::TextData &fallback) const;

    Reader &reader;
    Drawings &drawings;
    Component &component;
    int drawn = 0;
};

std::string ClassName(const Node &node, const std::string &owner);
std::string KeyOf(const Node &node, const std::string &text);
