#pragma once
#include "engine/scene/Data.h"
#include "packer/goods/Shapes.h"
#include "packer/goods/Simplify.h"
#include <array>
#include <string>
#include <vector>

// The packed meshes of all models.
class Meshes
{
public:
    // Adds a mesh and returns its number. `solids` is its shape seen from close up and from afar; `errors` is how far simplifying may move
    // the surface of each, in units.
    int Add(const std::array<Solid, 2> &solids, bool turned, std::array<float, 2> errors, const std::string &where);

    std::vector<scene::MeshData> meshes;
    std::vector<scene::Triangles> triangles; // meshes refer to these by number

private:
    int Store(PackedMesh mesh); // returns the number of its triangles
};
