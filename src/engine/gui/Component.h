#pragma once
#include "engine/gui/Object.h"
#include <cassert>
#include <vector>

namespace gui
{
class Controller;
class Transition;
class Parts;

// An object that contains others, with pages (controllers) and transitions of its own. Windows, rows and buttons are components. Each is
// built from a description and may have a generated class with a field for every named element. A component without a description is a
// holder: it only groups objects.
class Component : public Object
{
public:
    Component();
    explicit Component(Parts &parts);
    ~Component() override;

    // "Package/Name". Logs and returns null if the package is not loaded or has no such component.
    static std::unique_ptr<Component> Create(std::string_view url);

    Object &AddChild(std::unique_ptr<Object> child, int index = -1); // -1 or too large: on top
    Object &AddChild(Object &child, int index = -1);                 // moves it here from its current parent
    void Adopt(Object &child, int index = -1);                       // the same, but it stays at its place on the screen
    template <class T> T &AddNew(std::unique_ptr<T> child) { return static_cast<T &>(AddChild(std::move(child))); }
    void RemoveChildren();
    int ChildCount() const;
    Object &ChildAt(int index) const;
    int IndexOf(const Object &child) const; // -1 if it is not a child
    void SetIndexOf(Object &child, int index);

    // Finds a child by name, also inside holders, or by path ("LevelCom.Title"). Returns null if there is none of that type.
    Object *Find(std::string_view path) const;
    template <class T> T *Find(std::string_view path) const { return dynamic_cast<T *>(Find(path)); }
    Controller *FindController(std::string_view name) const;
    Transition *FindTransition(std::string_view name) const;

    const std::string &Url() const;       // "": a holder
    void Settle(const ElementData &data); // applies the position and overrides that another component's description has for it
    void SetOpaque(bool value);           // its whole rectangle takes touches, not only its children
    void SetClip(bool value);             // hides everything outside its rectangle
    void SetMask(Object *child, bool reversed = false); // shows the others only inside its shape, or only outside; null: no mask
    bool Apply(const Value &value) override;
    bool Get(Value &value) const override;

protected:
    void Draw(Canvas &canvas) override;
    void Resized(Vec2 before) override;
    bool Hit(Vec2 local) const override;
    bool HasParts() const override;
    void ShownChanged() override;
    void Disposing() override;

private:
    friend class Object;
    friend class Stage;
    friend class Pages;
    friend class Button;
    friend class Controller;
    friend class Transition;
    struct Inside;
    std::unique_ptr<Inside> inside;
};

// Passed to a component's generated class to bind its fields. All elements of the description have been built.
class Parts
{
public:
    template <class T> T &Child(int element) const
    {
        assert(dynamic_cast<T *>(children[element]));
        return static_cast<T &>(*children[element]);
    }
    Controller &GetController(int index) const { return *controllers[index]; }
    Transition &GetTransition(int index) const { return *transitions[index]; }

    const std::string url;
    const ComponentData &data;
    std::shared_ptr<const void> package; // keeps the data alive
    std::vector<Object *> children;      // by element
    std::vector<Controller *> controllers;
    std::vector<Transition *> transitions;
    std::vector<std::unique_ptr<Object>> roots; // the component's direct children, which it takes over
};
}
