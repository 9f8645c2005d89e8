#include "engine/scene/Models.h"
#include "engine/assets/Bundle.h"
#include "engine/assets/Records.h"
#include "engine/base/Log.h"
#include "engine/graphics/Picture.h"
#include "engine/graphics/Quality.h"
#include "engine/graphics/Texture.h"
#include "engine/scene/Node.h"
#include <algorithm>
#include <epoxy/gl.h>

namespace scene
{
std::shared_ptr<const Models> Models::Load(const std::string &path)
{
    const auto bundle = Bundle::Load(path);
    return bundle ? Read(*bundle, path) : nullptr;
}

std::shared_ptr<const Models> Models::Read(const Bundle &bundle, const std::string &path)
{
    const std::shared_ptr<Models> models(new Models);
    const auto file = bundle.Find("models");
    if(!file || !records::Read(*file, modelsVersion, models->data))
    {
        Log::Error("{0}: holds no models, or those of another version", path);
        return nullptr;
    }
    for(int i = 0; i < models->data.textures; ++i)
        if(const auto texture = bundle.Find(std::to_string(i)))
            models->packedTextures.push_back(*texture);
    for(const MeshData &mesh : models->data.meshes)
        models->meshes.push_back({models.get(), mesh});
    for(const ModelData &model : models->data.models)
        models->byName.emplace(model.node.name, &model);
    return models;
}

Models::~Models()
{
    if(!vertexArray)
        return;
    glDeleteVertexArrays(1, &vertexArray);
    glDeleteBuffers(2, buffers);
}

const ModelData *Models::Find(std::string_view name) const
{
    const auto at = byName.find(name);
    return at == byName.end() ? nullptr : at->second;
}

const Material *Models::FindMaterial(std::string_view name) const
{
    const auto at = std::find_if(data.materials.begin(), data.materials.end(), [&](const auto &material) { return material.name == name; });
    return at == data.materials.end() ? nullptr : &at->material;
}

int Models::FindTexture(std::string_view name) const
{
    const auto &names = data.textureNames;
    const auto at = std::find_if(names.begin(), names.end(), [&](const TextureName &texture) { return texture.name == name; });
    return at == names.end() ? -1 : at->number;
}

Node *Models::Create(std::string_view name, Node &parent) const
{
    if(const ModelData *model = Find(name))
        return &Build(model->node, parent);
    Log::Error("There is no model \"{0}\"", name);
    return nullptr;
}

Node &Models::Build(const NodeData &from, Node &parent) const
{
    Node &node = parent.Add(from.name);
    node.SetPosition(from.position);
    node.SetRotation(from.rotation);
    node.SetScale(from.scale);
    node.SetActive(from.active);
    node.layer = from.layer;
    node.material = from.material;
    if(from.mesh >= 0)
        node.mesh = &meshes.at(from.mesh);
    if(!from.boxes.empty())
        node.box = Node::Box{from.boxes[0].center, from.boxes[0].size};
    for(const NodeData &child : from.children)
        Build(child, node);
    return node;
}

void Models::Bind() const
{
    if(const int size = Quality::HalfSize() ? textureSize / 2 : textureSize; !textures || textures->width < size)
        UploadTextures(size);
    if(!vertexArray)
        UploadMeshes();
    textures->Bind(0);
    glBindVertexArray(vertexArray);
}

void Models::UploadTextures(int size) const
{
    textures = std::make_unique<Texture>(size, size, Texture::Options{.mipmaps = true, .layers = int(packedTextures.size())});
    for(std::size_t i = 0; i < packedTextures.size(); ++i)
        if(Picture picture; picture.Unpack(packedTextures[i]) && picture.width == textureSize && picture.height == textureSize)
            textures->UpdateWithMipmaps(std::move(Picture::WithSmaller(std::move(picture), size < textureSize).back()), int(i));
    if(size == textureSize)
        packedTextures.clear();
}

void Models::UploadMeshes() const
{
    glGenVertexArrays(1, &vertexArray);
    glBindVertexArray(vertexArray);
    glGenBuffers(2, buffers);
    glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
    glBufferData(GL_ARRAY_BUFFER, data.vertices.size() * sizeof(Vertex), data.vertices.data(), GL_STATIC_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(data.corners.size() * sizeof data.corners[0]), data.corners.data(), GL_STATIC_DRAW);
    data.vertices = decltype(data.vertices)(); // clear() would keep the memory
    data.corners = decltype(data.corners)();
    for(unsigned place = 0; place < vertexAttributes; ++place)
        glEnableVertexAttribArray(place);
}

void Models::SetVertices(std::int32_t base) const
{
    glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
    const auto member = [&](unsigned place, int count, GLenum type, bool share, std::size_t offset) {
        glVertexAttribPointer(place, count, type, share, sizeof(Vertex),
                              reinterpret_cast<void *>(std::size_t(base) * sizeof(Vertex) + offset));
    };
    member(0, 3, GL_SHORT, true, offsetof(Vertex, position));
    member(1, 4, GL_INT_2_10_10_10_REV, true, offsetof(Vertex, normal));
    member(2, 4, GL_UNSIGNED_BYTE, true, offsetof(Vertex, color));
    member(3, 2, GL_UNSIGNED_SHORT, true, offsetof(Vertex, paint));
    member(4, 1, GL_SHORT, false, offsetof(Vertex, label));
}
}
