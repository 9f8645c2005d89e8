#pragma once
#include "engine/scene/KeptPicture.h"
#include "engine/scene/Models.h"
#include "engine/scene/Scene.h"
#include <array>
#include <span>

class KeptFrame;
class Shader;

namespace scene
{
// Draws scenes. Nodes that show the same mesh in the same manner go to the graphics card together, with a few numbers for each.
class Painter
{
public:
    static std::shared_ptr<Painter> Shared(); // one for all scenes, as long as one needs it
    Painter();
    ~Painter();

    int Draw(const Node &root, const Camera &camera, const Cupboard &cupboard, bool dry); // the number of draw calls

private:
    struct Instance // as the shaders read it
    {
        Vec4 rows[3]; // of the world matrix
        Vec4 color, base, tiling;
        Vec4 surface; // shininess, fill, thickness, ground
        Vec4 more;    // texture, mask, depth, reach
    };
    static constexpr unsigned instanceAttributes = sizeof(Instance) / sizeof(Vec4);
    struct Item
    {
        const Models *library;
        int triangles;
        Material::Look look;
        bool clear;
        int order;
        float distance;
        bool mirrored = false; // its triangles run the other way round
        Instance instance{};
        PixelArea area{};                // that it can touch
        float nearest = 0, farthest = 0; // distances from the camera
    };
    struct Batch // a draw call
    {
        const Item *item; // the first of them
        std::size_t first;
        int count;
    };

    struct Surroundings // that all items share
    {
        Matrix toClip;
        Vec3 eye;
        Cupboard cupboard;
    };

    class View;

    void Collect(const Node &node, const View &view);
    void Add(const Node &node, const Material &material, const View &view);
    void Sort();
    void DrawChanges(const Surroundings &around, KeptFrame &frame);
    static bool CoversAny(const Item &item, const std::vector<Item> &moving);
    void MakeBatches(const PixelArea &area); // of the sorted items in it
    void MakeSheets(const View &view);
    void Prepare();
    static void EnableInstances();
    static void SetInstances(std::size_t first); // of the next draw call
    void Submit(const Surroundings &around);     // the batches
    void DrawEffects(const Camera &camera);
    void Use(std::size_t shader, const Surroundings &around);

    std::array<std::unique_ptr<Shader>, 6> shaders; // by look, then the one for plain surfaces
    KeptPicture kept;                               // of what rests in the window's scene
    std::vector<Item> items;
    std::vector<const Item *> sorted;
    std::vector<const Node *> effects;
    std::vector<std::span<const Node *const>> sheets; // of effects
    std::vector<Batch> batches;
    std::vector<Instance> instances;
    unsigned instanceBuffer = 0;
};
}
