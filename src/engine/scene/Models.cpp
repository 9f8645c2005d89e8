/*
 * Reads a library of models from a bundle, copies them into node trees on request and uploads
 * their triangles and textures when drawing first needs them. Read prepares the tables, Create
 * builds nodes that point into them, and for drawing Bind must come before SetTriangles and
 * NeedTexture. The uploaded state is mutable, so a library that callers see as const still fills
 * itself while it is drawn.
 */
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
#include <numeric>
#include <utility>

namespace scene
{
std::shared_ptr<const Models> Models::Load(const std::string &path)
{
    auto bundle = Bundle::Load(path);
    return bundle ? Read(std::move(bundle), path) : nullptr;
}

std::shared_ptr<const Models> Models::Read(std::shared_ptr<const Bundle> bundle, const std::string &path)
{
    const std::shared_ptr<Models> models(new Models);
    const auto file = bundle->Find("models");
    if(!file || !records::Read(*file, modelsVersion, models->data))
    {
        Log::Error("{0}: holds no models, or those of another version", path);
        return nullptr;
    }
    models->bundle = std::move(bundle);
    // Only empty places are made here, one for each numbered file; a negative count from the file
    // becomes 0.
    models->triangles.resize(std::size_t(std::max(0, models->data.triangles)));
    models->uploaded.resize(std::size_t(std::max(0, models->data.textures)));
    // Each mesh points back to the library, and nodes later point to these elements, so the vector
    // must not grow after Read.
    for(const MeshData &mesh : models->data.meshes)
        models->meshes.push_back({models.get(), mesh});
    // The keys are views of the names inside data and the values point into its list, so neither
    // may change while the library lives. Of two models with the same name, the first is kept.
    for(const ModelData &model : models->data.models)
        models->byName.emplace(model.node.name, &model);
    return models;
}

Models::~Models()
{
    // Bind makes the vertex array before any triangles are uploaded, so without one there are no
    // buffers to delete. Places that were never uploaded hold 0, which OpenGL ignores.
    if(!vertexArray)
        return;
    glDeleteVertexArrays(1, &vertexArray);
    for(const Buffers &buffers : triangles)
        for(const unsigned buffer : {buffers.vertices, buffers.corners})
            glDeleteBuffers(1, &buffer);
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
    // A mesh of -1 leaves a node that only groups its children. A number beyond the list throws.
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
    // The textures are made at the first Bind, and again if the quality rises from half to full
    // size, 128 to 256 pixels. A fall in quality keeps the larger ones. A new array starts empty,
    // so all textures requested so far are uploaded again.
    if(const int size = Quality::HalfSize() ? textureSize / 2 : textureSize; !textures || textures->width < size)
    {
        textures = std::make_unique<Texture>(size, size, Texture::Options{.mipmaps = true, .repeat = true, .layers = int(uploaded.size())});
        for(std::size_t i = 0; i < uploaded.size(); ++i)
            if(uploaded[i])
                UploadTexture(int(i));
    }
    if(!vertexArray)
    {
        glGenVertexArrays(1, &vertexArray);
        glBindVertexArray(vertexArray);
        // The vertex array remembers which attributes are enabled, so this is needed only once.
        for(unsigned place = 0; place < vertexAttributes; ++place)
            glEnableVertexAttribArray(place);
    }
    textures->Bind(0);
    glBindVertexArray(vertexArray);
}

void Models::NeedTexture(int number) const
{
    if(number < 0 || uploaded.at(std::size_t(number)))
        return;
    // Marked before the upload and whatever its outcome, so a picture that cannot be used is not
    // unpacked again in every frame.
    uploaded[std::size_t(number)] = true;
    UploadTexture(number);
}

void Models::UploadTexture(int number) const
{
    // A picture that is absent, unreadable or not 256 by 256 pixels leaves its layer as it was.
    // With half-size textures the last picture of the reduced series is uploaded.
    const auto file = bundle->Find(std::to_string(number));
    if(Picture picture; file && picture.Unpack(*file) && picture.width == textureSize && picture.height == textureSize)
        textures->UpdateWithMipmaps(std::move(Picture::WithSmaller(std::move(picture), textures->width < textureSize).back()), number);
}

void Models::UploadTriangles(int number) const
{
    Triangles read;
    const std::string name = "triangles " + std::to_string(number);
    // If the file is absent, the code goes on with empty lists. The buffers still get names, so
    // the message comes once and later calls return 0 corners.
    if(const auto file = bundle->Find(name); !file || !records::Read(*file, modelsVersion, read))
        Log::Error("The models lack \"{0}\"", name);
    // Turns the differences back into corner numbers. The sums wrap at 65536, which is how steps
    // backwards are stored: 5, 1, 65534 becomes 5, 6, 4.
    std::partial_sum(read.corners.begin(), read.corners.end(), read.corners.begin());
    Buffers &buffers = triangles[std::size_t(number)];
    // Acts only where the label differs from that of the vertex before, which saves a call for
    // each vertex of a run. Starting from -1, a mesh without labels never enters and stays
    // unlabelled.
    for(int label = -1; const Vertex &vertex : read.vertices)
        if(vertex.label != std::exchange(label, vertex.label))
        {
            NeedTexture(vertex.label);
            buffers.labelled = true;
        }
    buffers.count = int(read.corners.size());
    glGenBuffers(1, &buffers.vertices);
    glBindBuffer(GL_ARRAY_BUFFER, buffers.vertices);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(read.vertices.size() * sizeof(Vertex)), read.vertices.data(), GL_STATIC_DRAW);
    glGenBuffers(1, &buffers.corners);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers.corners);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(read.corners.size() * sizeof read.corners[0]), read.corners.data(), GL_STATIC_DRAW);
}

int Models::SetTriangles(int number) const
{
    // The reference stays valid during the upload, which fills this same element, so the count
    // returned below is the new one.
    const Buffers &buffers = triangles.at(std::size_t(number));
    if(!buffers.vertices)
        UploadTriangles(number);
    // The vertex array stores the corner buffer, and each attribute pointer captures the vertex
    // buffer bound at that moment, so both are bound before the pointers are set.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers.corners);
    glBindBuffer(GL_ARRAY_BUFFER, buffers.vertices);
    const auto member = [&](unsigned place, int count, GLenum type, bool share, std::size_t offset) {
        glVertexAttribPointer(place, count, type, share, sizeof(Vertex), reinterpret_cast<void *>(offset));
    };
    // Normalized shorts arrive in the shader as -1 to 1, in parts of the mesh's reach: 16384 with
    // a reach of 2 means about 1 unit. The label below is not normalized, because it must arrive
    // as the whole number that it is.
    member(0, 3, GL_SHORT, true, offsetof(Vertex, position));
    member(1, 4, GL_INT_2_10_10_10_REV, true, offsetof(Vertex, normal));
    member(2, 4, GL_UNSIGNED_BYTE, true, offsetof(Vertex, color));
    member(3, 2, GL_UNSIGNED_SHORT, true, offsetof(Vertex, paint));
    member(4, 1, GL_SHORT, false, offsetof(Vertex, label));
    return buffers.count;
}
}
