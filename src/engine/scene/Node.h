#pragma once
#include "engine/base/Space.h"
#include "engine/base/Weak.h"
#include "engine/scene/Material.h"
#include <any>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class Effect;

namespace scene
{
struct Mesh;

// A node of the scene, with an optional mesh or effect. Its parent owns it; moving, hiding or destroying a node includes its children.
// Scales may be negative and differ between the axes. World transforms are computed on demand.
class Node : public Trackable
{
public:
    explicit Node(std::string name = "");
    virtual ~Node();
    Node(const Node &) = delete;
    Node &operator=(const Node &) = delete;

    std::string name;
    std::any data; // for the code that uses the node

    Node &Add(std::string name);
    Node &Add(std::unique_ptr<Node> node);
    template <class T> T &AddNew(std::unique_ptr<T> node) { return static_cast<T &>(Add(std::move(node))); }
    void SetParent(Node &parent);        // keeps its local place
    void SetParentInPlace(Node &parent); // stays where it is in the world
    void Destroy();                      // at once, with its children
    void DestroyChildren();

    Node *Parent() const { return parent; }
    int ChildCount() const { return int(children.size()); }
    Node &Child(int index) const { return *children.at(index); }
    Node *Find(std::string_view path) const; // "MyCanvas/Progress": searches the direct children for each name

    // A node is drawn and hit only if it and all its parents are active.
    void SetActive(bool value) { active = value; }
    bool Active() const { return active; }

    const Vec3 &Position() const { return position; }
    const Quat &Rotation() const { return rotation; }
    const Vec3 &Scale() const { return scale; }
    void SetPosition(Vec3 value);
    void SetRotation(Quat value);
    void SetRotation(Vec3 degrees) { SetRotation(FromEuler(degrees)); }
    void SetScale(Vec3 value);
    void SetScale(float value) { SetScale(Vec3(value)); }

    const Matrix &World() const;
    Vec3 WorldPosition() const { return Vec3(World()[3]); }
    Quat WorldRotation() const;
    Vec3 WorldScale() const; // along its own axes, mirrored ones negative
    void SetWorldPosition(Vec3 value);
    void SetWorldRotation(Quat value);
    Vec3 ToWorld(Vec3 local) const { return Vec3(World() * Vec4(local, 1)); }
    Vec3 FromWorld(Vec3 place) const;

    // What is drawn
    const Mesh *mesh = nullptr;
    bool visible = true; // the mesh, not the children
    Material material;
    std::vector<Material> covers; // the mesh is drawn again with each of them

    // Plays at the node, faces the camera, and is as large on the screen as in the UI.
    std::unique_ptr<Effect> effect;

    // What a ray can hit: a box in the node's own space
    struct Box
    {
        Vec3 center, size = Vec3(1);
    };
    std::optional<Box> box;
    int layer = 0; // 0 to 31, so that a ray can ask for some layers only; children have their own

private:
    struct Frame // a rotation, and the axes that are mirrored before it
    {
        Quat rotation;
        Vec3 sign = Vec3(1);
    };
    Frame WorldFrame() const;
    void Moved();
    std::unique_ptr<Node> Detach();

    Node *parent = nullptr;
    std::vector<std::unique_ptr<Node>> children;
    Vec3 position;
    Quat rotation;
    Vec3 scale = Vec3(1);
    bool active = true;
    mutable bool stale = true; // also for the world transforms of all descendants
    mutable Matrix world;
};
}
