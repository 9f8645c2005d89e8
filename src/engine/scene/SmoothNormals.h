#pragma once
#include "engine/base/Space.h"
#include <vector>

// Reserved: nothing in the game uses this. Bakes normals for outline shaders, which push all vertices at one position outwards in the same
// direction.
namespace scene::SmoothNormals
{
struct Geometry
{
    std::vector<int> triangles; // three vertex indices each
    std::vector<Vec3> positions, normals;
    std::vector<Vec4> tangents; // w is the handedness
};

// For each vertex, the area-weighted mean of the normals at its position, in the vertex's tangent space. Throws std::invalid_argument
// unless every vertex has a normal and a tangent.
std::vector<Vec3> SmoothNormal(const Geometry &mesh);
}
