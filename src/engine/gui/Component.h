#pragma once
#include "engine/gui/Object.h"
#include <cassert>
#include <vector>

namespace gui
{
class Controller;
class Transition;
class Parts;

// An object that holds others, with pages (controllers) and transitions of its own. Windows, rows and buttons are components; each is
// built from a description, and may have a class of its own whose fields name what lies in it. Without a description it is a holder:
// several objects that move as one.
class Component : public Object
{
public:
    Component();
    explicit Component(Parts &parts);
    ~Component() override;

    // "Package/Name"; nothing, and a line in the log, when the package is not loaded or has no such component.
    static std::unique_ptr<Component> Create(std::string_view url);

    Object &AddChild(std::unique_ptr<Object> child, int index = -1); // -1 or too large: on top
    Object &AddChild(Object &child, int index = -1);                 // takes it from where it is now
    void Adopt(Object &child, int index = -1);                       // the same, and its pivot stays where it is on the screen
    template <class T> T &AddNew(std::unique_ptr<T> child) { return static_cast<T &>(AddChild(std::move(child))); }
    void RemoveChildren();
    int ChildCount() const;
    Object &ChildAt(int index) const;
    int IndexOf(const Object &child) const; // -1: it is not one
    void SetIndexOf(Object &child, int index);

    // By name, also inside holders ("Panel") and further down ("LevelCom.Title"). Nothing when there is none of that kind.
    Object *Find(std::string_view path) const;
    template <class T> T *Find(std::string_view path) const { return dynamic_cast<T *>(Find(path)); }
    Controller *FindController(std::string_view name) const;
    Transition *FindTransition(std::string_view name) const;

    const std::string &Url() const;                     // "": a holder
    void Settle(const ElementData &data);               // takes the place it has in another component, and what that says of it
    void SetOpaque(bool value);                         // its whole rectangle takes touches, not only what lies in it
    void SetClip(bool value);                           // nothing is seen outside its rectangle
    void SetMask(Object *child, bool reversed = false); // the others are seen through its shape only, or everywhere else; null: no mask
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

// What a component's own class binds its fields to: everything its description names, built already.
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
    std::shared_ptr<const void> package; // keeps the data
    std::vector<Object *> children;      // by element
    std::vector<Controller *> controllers;
    std::vector<Transition *> transitions;
    std::vector<std::unique_ptr<Object>> roots; // those that lie in the component itself, taken over by it
};
}
