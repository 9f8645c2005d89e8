/*
 * Keeps a tree of nodes running: it advances their effects, draws them through the shared painter
 * and finds the boxes that a ray enters. Stepping and ray casts walk the tree from the root and
 * skip an inactive node with everything below it. Nodes made by Play are also listed by weak
 * reference, and Step removes them once their effect has ended.
 */
#include "engine/scene/Scene.h"
#include "engine/graphics/Effect.h"
#include "engine/scene/Painter.h"
#include <algorithm>
#include <glm/common.hpp>
#include <glm/gtc/matrix_inverse.hpp>

namespace scene
{
Scene::Scene() = default;
Scene::~Scene() = default;

void Scene::Draw(const Camera &camera)
{
    if(!painter)
        painter = Painter::Shared();
    drawCalls = painter->Draw(root, camera, cupboard, dry);
}

static void StepEffects(Node &node, float seconds)
{
    if(!node.Active())
        return;
    if(node.effect)
        node.effect->Step(seconds);
    for(int i = 0; i < node.ChildCount(); ++i)
        StepEffects(node.Child(i), seconds);
}

void Scene::Step(float seconds)
{
    StepEffects(root, seconds);
    // Runs after the walk, so that no node is destroyed while its parent's children are being
    // visited. If a node has already gone, only its entry is dropped.
    std::erase_if(playing, [](const Weak<Node> &node) {
        if(node && node->effect && !node->effect->Over())
            return false;
        if(node)
            node->Destroy();
        return true;
    });
}

Node &Scene::Play(std::string_view effect, Vec3 place)
{
    Node &node = root.Add(std::string(effect));
    node.SetPosition(place);
    node.effect = std::make_unique<Effect>(effect);
    playing.emplace_back(node);
    return node;
}

// The distance at which the ray enters the node's box. Empty if it misses the box or starts inside it.
static std::optional<float> Enter(const Ray &ray, const Node &node)
{
    const Matrix &world = node.World();
    // A node scaled to 0 along an axis has no inverse matrix, so a ray can't hit it.
    if(glm::determinant(glm::mat3(world)) == 0)
        return {};
    const Matrix inside = glm::affineInverse(world);
    // The direction is not normalized again, which keeps distances in the ray's own measure. With
    // a scale of 2, a box of size 1 and a start 5 units before its center, the local start is -2.5
    // and the step 0.5, so it enters at (-0.5 + 2.5) / 0.5 = 4.
    const Vec3 from = Vec3(inside * Vec4(ray.origin, 1)) - node.box->center, along = Vec3(inside * Vec4(ray.direction, 0));
    const Vec3 half = glm::abs(node.box->size) / 2.f;
    float enter = 0, leave = INFINITY;
    for(int axis = 0; axis < 3; ++axis)
    {
        // A ray parallel to these two sides never crosses them. It either runs between them or
        // misses the box, and dividing by 0 must be avoided.
        if(along[axis] == 0)
        {
            if(std::abs(from[axis]) > half[axis])
                return {};
            continue;
        }
        const float a = (-half[axis] - from[axis]) / along[axis], b = (half[axis] - from[axis]) / along[axis];
        enter = std::max(enter, std::min(a, b));
        leave = std::min(leave, std::max(a, b));
    }
    // `enter` is still 0 if the ray starts inside the box or the box lies behind it. If it exceeds
    // `leave`, the ray has left one pair of sides before reaching another.
    if(enter <= 0 || enter > leave)
        return {};
    return enter;
}

static void Collect(Node &node, const Ray &ray, std::uint32_t layers, float length, std::vector<Hit> &hits)
{
    if(!node.Active())
        return;
    if(node.box && (layers >> node.layer & 1))
        if(const auto distance = Enter(ray, node); distance && *distance <= length)
            hits.push_back({&node, *distance, ray.origin + ray.direction * *distance});
    for(int i = 0; i < node.ChildCount(); ++i)
        Collect(node.Child(i), ray, layers, length, hits);
}

std::vector<Hit> Scene::CastAll(const Ray &ray, std::uint32_t layers, float length)
{
    std::vector<Hit> hits;
    Collect(root, ray, layers, length, hits);
    // Stable, so that at equal distances a parent stays before its children.
    std::stable_sort(hits.begin(), hits.end(), [](const Hit &a, const Hit &b) { return a.distance < b.distance; });
    return hits;
}

std::optional<Hit> Scene::Cast(const Ray &ray, std::uint32_t layers, float length)
{
    const std::vector<Hit> hits = CastAll(ray, layers, length);
    return hits.empty() ? std::nullopt : std::optional(hits.front());
}
}
