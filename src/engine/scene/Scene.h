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

// The inner space of a cupboard, in world units. Whatever stands in it is shaded by its shelves and walls. Width 0: no cupboard.
struct Cupboard
{
    float left = 0, width = 0, floor = 0, depth = 0; // its front is at z = 0
    float shelves = 8;                               // distance between two shelves, from the floor to the ceiling
    bool operator==(const Cupboard &) const = default;
};

// A world of nodes that can be drawn, such as a level, or a good that turns in a window.
class Scene
{
public:
    Scene();
    ~Scene();

    Node root;
    Cupboard cupboard;
    bool dry = false; // prepares everything but draws nothing, for measurements

    void Step(float seconds); // advances the effects

    // Plays an effect and removes its node at the end.
    Node &Play(std::string_view effect, Vec3 place);

    // Draws over the current target, and restores the graphics state that a canvas expects.
    void Draw(const Camera &camera);
    int DrawCalls() const { return drawCalls; } // of the last Draw

    // Find boxes of active nodes. `layers` has one bit for each layer.
    std::optional<Hit> Cast(const Ray &ray, std::uint32_t layers = ~0u, float length = 200);
    std::vector<Hit> CastAll(const Ray &ray, std::uint32_t layers = ~0u, float length = 200); // the nearest first

private:
    std::shared_ptr<Painter> painter; // null until the first Draw
    int drawCalls = 0;
    std::vector<Weak<Node>> playing; // nodes that are removed when their effect ends
};
}
