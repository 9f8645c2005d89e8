#pragma once
#include "engine/scene/Material.h"
#include <array>
#include <string>
#include <tuple>
#include <vector>

// The stored form of the models: written by the packer, read by the library.
namespace scene
{
constexpr std::uint32_t modelsVersion = 7; // raise it with every change here or in Material
constexpr int textureSize = 256;           // pixels a side of every texture
constexpr int textureMargin = 4;           // of drawings, shown only where two textures meet

// Layers of authored models, for ray casts.
namespace Layer
{
enum : std::int32_t
{
    UI = 5,
    Target = 8,
};
}

struct Vertex
{
    std::array<std::int16_t, 3> position = {}; // in parts of the mesh's reach
    std::int16_t label = -1;                   // a texture laid over the colour
    std::uint32_t normal = 0;                  // 10 bits each with a sign
    std::array<std::uint8_t, 4> color = {};    // the last one is the gloss
    std::array<std::uint16_t, 2> paint = {};   // place on the label
};

struct Triangles
{
    std::vector<Vertex> vertices;
    std::vector<std::uint16_t> corners; // each as its difference from the one before, which compresses better
    auto Fields() { return std::tie(vertices, corners); }
};

struct MeshData
{
    // Numbers of its triangles. far: fewer, for when it is small on the screen. front: those of far that can be seen from the front.
    std::int32_t near = 0, far = 0, front = 0;
    static constexpr float frontAngle = 40; // degrees beside the front from which nothing is missing
    Vec3 low{}, high{};
    float reach = 1; // the farthest that anything lies from its origin, along any axis
    auto Fields() { return std::tie(near, far, front, low, high, reach); }
};

struct BoxData
{
    Vec3 center, size = Vec3(1);
    auto Fields() { return std::tie(center, size); }
};

struct NodeData
{
    std::string name;
    std::int32_t mesh = -1, layer = 0;
    bool active = true;
    Vec3 position, rotation, scale = Vec3(1); // degrees
    Material material;
    std::vector<BoxData> boxes; // one or none
    std::vector<NodeData> children;
    auto Fields() { return std::tie(name, mesh, layer, active, position, rotation, scale, material, boxes, children); }
};

struct ModelData
{
    NodeData node;
    std::string title, series;          // of goods
    std::int32_t width = 0, height = 0; // columns and rows that it fills
    bool gold = false;                  // may turn up golden
    auto Fields() { return std::tie(node, title, series, width, height, gold); }
};

struct MaterialData
{
    std::string name;
    Material material;
    auto Fields() { return std::tie(name, material); }
};

struct TextureName
{
    std::string name;
    std::int32_t number = 0;
    auto Fields() { return std::tie(name, number); }
};

// The file "models" of a bundle. Beside it lie the triangles as "triangles 0", "triangles 1", ... and the textures as pictures "0", "1",
// ...
struct ModelsData
{
    std::vector<MeshData> meshes;
    std::vector<ModelData> models;
    std::vector<MaterialData> materials;
    std::int32_t triangles = 0, textures = 0; // how many there are
    std::vector<TextureName> textureNames;    // of those that materials may ask for
    auto Fields() { return std::tie(meshes, models, materials, triangles, textures, textureNames); }
};
}
