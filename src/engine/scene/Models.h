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

// A mesh of a library. Its triangles are in the library's buffers.
struct Mesh
{
    const Models *library;
    MeshData part;
};

// The models of a bundle: goods, shelves, rooms. Their meshes and textures are uploaded when the first of them is drawn. The library must
// outlive every node that it creates.
class Models
{
public:
    static std::shared_ptr<const Models> Load(const std::string &path); // logs and returns null if it cannot be read
    static std::shared_ptr<const Models> Read(const Bundle &bundle, const std::string &name);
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
    void Bind() const;                         // uploads what is missing
    void SetVertices(std::int32_t base) const; // for the following draw calls; after Bind
    static constexpr unsigned vertexAttributes = 5;
    void UploadMeshes() const;
    void UploadTextures(int size) const;

    mutable ModelsData data; // triangles only until they are uploaded
    std::vector<Mesh> meshes;
    std::unordered_map<std::string_view, const ModelData *> byName;
    mutable std::vector<std::vector<unsigned char>> packedTextures; // until they are uploaded at full size
    mutable std::unique_ptr<Texture> textures;
    mutable unsigned vertexArray = 0, buffers[2] = {};
};
}
