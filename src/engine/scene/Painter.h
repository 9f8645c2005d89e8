#pragma once
#include "engine/scene/Models.h"
#include "engine/scene/Scene.h"
#include <array>
#include <span>

class RenderTarget;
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
        Vec4 more;    // texture, mask, depth
    };
    static constexpr unsigned instanceAttributes = sizeof(Instance) / sizeof(Vec4);
    struct Item
    {
        const Models *library;
        MeshData::Range mesh;
        Material::Look look;
        bool clear;
        int order;
        float distance;
        bool mirrored = false; // its triangles run the other way round
        Instance instance{};
        bool inBackdrop = false; // its pixels are copied from the backdrop

        bool IsScenery() const;
        bool LooksLike(const Item &other) const;
    };
    struct Batch // a draw call
    {
        const Item *item; // the first of them
        std::size_t first;
        int count;
    };

    // Cupboard and room fill the screen and rarely move. A software driver shades them once into this picture. Later frames still draw
    // their triangles, for the depth, but only copy the colour.
    struct Backdrop
    {
        std::unique_ptr<RenderTarget> picture{};
        std::vector<Item> painted{};
        std::vector<Item> earlier{}; // the scenery at the last check
        int framesToCheck = 0;
        Matrix view;
        Vec2 screen;
        float shelves = 0;
    };
    class View;

    void Collect(const Node &node, const View &view);
    void Add(const Node &node, const Material &material, const View &view);
    void UseBackdrop(const Camera &camera, const Cupboard &cupboard);
    void PaintBackdrop(std::vector<Item> still, const Camera &camera, const Cupboard &cupboard);
    void MakeBatches(const std::vector<Item> &list);
    void MakeSheets(const View &view);
    void Prepare();
    static void EnableInstances();
    static void SetInstances(std::size_t first); // of the next draw call
    void Submit(const Camera &camera, const Cupboard &cupboard);
    void DrawEffects(const Camera &camera);
    void Use(const Item &item, const Camera &camera, const Cupboard &cupboard);

    std::array<std::unique_ptr<Shader>, 5> shaders; // by look
    std::unique_ptr<Shader> copyShader;
    Backdrop backdrop;
    std::vector<Item> items;
    std::vector<const Item *> sorted;
    std::vector<const Node *> effects;
    std::vector<std::span<const Node *const>> sheets; // of effects
    std::vector<Batch> batches;
    std::vector<Instance> instances;
    unsigned instanceBuffer = 0;
};
}
