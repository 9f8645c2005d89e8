#pragma once
#include "engine/scene/Data.h"
#include <memory>
#include <string_view>
#include <unordered_map>

class Bundle;
class Texture;

namespace scene
{
class Models;
class Node;
class Painter;

// A mesh of a library, which has its triangles.
struct Mesh
{
    const Models *library;
    MeshData part;
};

// The models of a bundle: goods, shelves, rooms. Triangles and textures are read from the bundle and uploaded when they are first drawn,
// because a level shows few of them. The library must outlive every node that it creates.
class Models
{
public:
    static std::shared_ptr<const Models> Load(const std::string &path); // logs and returns null if it cannot be read
    static std::shared_ptr<const Models> Read(std::shared_ptr<const Bundle> bundle, const std::string &name);
    ~Models();

    // Adds a copy of the model to the parent. Logs and returns null if there is no such model.
    Node *Create(std::string_view name, Node &parent) const;
    const ModelData *Find(std::string_view name) const;
    const std::vector<ModelData> &List() const { return data.models; }
    const Material *FindMaterial(std::string_view name) const;
    int FindTexture(std::string_view name) const; // -1: there is none

private:
    friend class Painter;
    Models() = default;
    Node &Build(const NodeData &from, Node &parent) const;

    // For the following draw calls. Each uploads what is missing.
    void Bind() const;
    int SetTriangles(int number) const; // after Bind; returns the number of their corners
    void NeedTexture(int number) const; // less than 0: none
    bool HasLabels(int number) const { return triangles[std::size_t(number)].labelled; }

    static constexpr unsigned vertexAttributes = 5;
    void UploadTriangles(int number) const;
    void UploadTexture(int number) const;

    std::shared_ptr<const Bundle> bundle;
    ModelsData data;
    std::vector<Mesh> meshes;
    std::unordered_map<std::string_view, const ModelData *> byName;
    struct Buffers
    {
        unsigned vertices = 0, corners = 0;
        int count = 0; // of corners
        bool labelled = false;
    };
    mutable std::vector<Buffers> triangles;
    mutable std::unique_ptr<Texture> textures;
    mutable std::vector<bool> uploaded; // textures
    mutable unsigned vertexArray = 0;
};
}
