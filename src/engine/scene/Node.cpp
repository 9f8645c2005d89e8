/*
 * Keeps a tree of nodes, in which a parent owns its children, and converts between local and world
 * transforms. A change marks the node and its descendants as stale; World() recomputes a stale
 * matrix when asked, parents first. WorldFrame() follows rotation and mirroring apart from the
 * matrix, because a matrix with uneven scales does not give a pure rotation back.
 */
#include "engine/scene/Node.h"
#include "engine/graphics/Effect.h"
#include <algorithm>
#include <cassert>
#include <glm/geometric.hpp>
#include <glm/gtc/matrix_inverse.hpp>
#include <glm/gtc/quaternion.hpp>

namespace scene
{
// The same rotation in a mirrored space.
static Quat Mirrored(const Quat &turn, const Vec3 &sign)
{
    // With sign (-1, 1, 1), y and z change their sign and x stays: a quarter turn around y becomes
    // one the other way.
    return Quat(turn.w, turn.x * sign.y * sign.z, turn.y * sign.x * sign.z, turn.z * sign.x * sign.y);
}

// A node with a scale of 0 has no inverse, so all points are mapped to its origin.
static Matrix Inverse(const Matrix &world)
{
    return glm::determinant(glm::mat3(world)) != 0 ? glm::affineInverse(world) : Matrix(glm::mat3(0));
}

// Measures each world column along the matching rotation axis, so a mirrored axis gives a negative
// scale.
static Vec3 ScaleAlong(const Quat &rotation, const Matrix &world)
{
    const glm::mat3 axes = glm::mat3_cast(rotation);
    return Vec3(glm::dot(axes[0], Vec3(world[0])), glm::dot(axes[1], Vec3(world[1])), glm::dot(axes[2], Vec3(world[2])));
}

Node::Node(std::string name) : name(std::move(name)) {}
Node::~Node() { Forget(); }

Node &Node::Add(std::string name) { return Add(std::make_unique<Node>(std::move(name))); }

Node &Node::Add(std::unique_ptr<Node> node)
{
    assert(!node->parent);
    node->parent = this;
    node->Moved();
    children.push_back(std::move(node));
    return *children.back();
}

std::unique_ptr<Node> Node::Detach()
{
    assert(parent); // the root cannot be destroyed
    auto &brothers = parent->children;
    const auto place = std::find_if(brothers.begin(), brothers.end(), [this](const auto &node) { return node.get() == this; });
    std::unique_ptr<Node> self = std::move(*place);
    brothers.erase(place);
    parent = nullptr;
    return self;
}

void Node::SetParent(Node &to)
{
    // A node put below itself or a descendant would form a ring that is cut off from the tree.
    for([[maybe_unused]] const Node *above = &to; above; above = above->parent)
        assert(above != this);
    to.Add(Detach());
}

void Node::SetParentInPlace(Node &to)
{
    const Matrix before = World();
    const Quat turn = WorldRotation();
    SetParent(to);
    const Matrix inside = Inverse(to.World()) * before;
    // The node is stale since SetParent(), so position and scale may be written directly, as long
    // as nothing asks for its World() in between.
    position = Vec3(inside[3]);
    SetWorldRotation(turn);
    scale = ScaleAlong(rotation, inside);
}

// The returned pointer is dropped, so the node no longer exists when this returns.
void Node::Destroy() { Detach(); }
void Node::DestroyChildren() { children.clear(); }

Node *Node::Find(std::string_view path) const
{
    const std::size_t end = path.find('/');
    const std::string_view first = path.substr(0, end);
    const auto found = std::find_if(children.begin(), children.end(), [&](const auto &node) { return node->name == first; });
    if(found == children.end())
        return nullptr;
    // For "A/B", the first child named A is searched for B; a second A is not tried.
    return end == path.npos ? found->get() : (*found)->Find(path.substr(end + 1));
}

void Node::Moved()
{
    // The descendants of a stale node are stale too, because World() refreshes parents first, so
    // the walk can end here.
    if(stale)
        return;
    stale = true;
    for(const auto &child : children)
        child->Moved();
}

void Node::SetPosition(Vec3 value)
{
    position = value;
    Moved();
}

void Node::SetRotation(Quat value)
{
    rotation = glm::normalize(value);
    Moved();
}

void Node::SetScale(Vec3 value)
{
    scale = value;
    Moved();
}

const Matrix &Node::World() const
{
    if(stale)
    {
        const glm::mat3 axes = glm::mat3_cast(rotation);
        world = Matrix(Vec4(axes[0] * scale.x, 0), Vec4(axes[1] * scale.y, 0), Vec4(axes[2] * scale.z, 0), Vec4(position, 1));
        if(parent)
            world = parent->World() * world;
        stale = false;
    }
    return world;
}

Node::Frame Node::WorldFrame() const
{
    const Vec3 own(scale.x < 0 ? -1 : 1, scale.y < 0 ? -1 : 1, scale.z < 0 ? -1 : 1);
    if(!parent)
        return {rotation, own};
    const Frame above = parent->WorldFrame();
    // With rotations R and signs S, R1 S1 R2 S2 = R1 (S1 R2 S1) S1 S2, and the bracket is
    // Mirrored().
    return {above.rotation * Mirrored(rotation, above.sign), above.sign * own};
}

Quat Node::WorldRotation() const { return WorldFrame().rotation; }
Vec3 Node::WorldScale() const { return ScaleAlong(WorldRotation(), World()); }
Vec3 Node::FromWorld(Vec3 place) const { return Vec3(Inverse(World()) * Vec4(place, 1)); }
void Node::SetWorldPosition(Vec3 value) { SetPosition(parent ? parent->FromWorld(value) : value); }

void Node::SetWorldRotation(Quat value)
{
    if(parent)
    {
        const Frame above = parent->WorldFrame();
        // Mirrored() undoes itself, so the same call reverses the step in WorldFrame().
        value = Mirrored(glm::inverse(above.rotation) * value, above.sign);
    }
    SetRotation(value);
}
}
