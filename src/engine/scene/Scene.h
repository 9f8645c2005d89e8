#pragma once
#include "engine/scene/Camera.h"
#include <memory>
#include <optional>
#include <vector>

namespace scene
{
class Painter;

struct Hit
{
    Node *node;
    float distance;
    Vec3 point;
};

// A cupboard dims what stands in it: its inner space and the distance of its shelves, in the world. No width: there is none.
struct Cupboard
{
    float left = 0, width = 0, floor = 0, depth = 0; // its front is at z = 0
    float shelves = 8;                               // from one to the next, the first on the floor
};

// A world of nodes, and what is seen of it: a level, or a good that turns in a window.
class Scene
{
public:
    Scene();
    ~Scene();

    Node root;
    Cupboard cupboard;
    bool dry = false; // collects, but draws nothing: for measuring without a graphics card

    void Step(float seconds); // advances the effects

    // Plays an effect and removes its node at the end.
    Node &Play(std::string_view effect, Vec3 place);

    // Draws over the current target, and restores the graphics state that a canvas expects.
    void Draw(const Camera &camera);
    int DrawCalls() const { return drawCalls; } // of the last Draw

    // Boxes of active nodes on any of these layers, a bit for each.
    std::optional<Hit> Cast(const Ray &ray, std::uint32_t layers = ~0u, float length = 200);
    std::vector<Hit> CastAll(const Ray &ray, std::uint32_t layers = ~0u, float length = 200); // the nearest first

private:
    std::shared_ptr<Painter> painter; // from the first picture on
    int drawCalls = 0;
    std::vector<Weak<Node>> playing; // nodes that leave with their effect
};
}
