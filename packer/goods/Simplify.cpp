#include "packer/goods/Simplify.h"
#include <meshoptimizer.h>

using scene::Vertex;

void PackedMesh::MergeEqualVertices()
{
    std::vector<std::uint32_t> remap(vertices.size());
    const std::size_t count =
        meshopt_generateVertexRemap(remap.data(), corners.data(), corners.size(), vertices.data(), vertices.size(), sizeof(Vertex));
    meshopt_remapIndexBuffer(corners.data(), corners.data(), corners.size(), remap.data());
    meshopt_remapVertexBuffer(vertices.data(), vertices.data(), vertices.size(), sizeof(Vertex), remap.data());
    vertices.resize(count);
}

void PackedMesh::Simplify(float error)
{
    std::vector<Vec3> places;
    for(const Vertex &vertex : vertices)
        places.emplace_back(vertex.position[0], vertex.position[1], vertex.position[2]);
    const float part = error / meshopt_simplifyScale(&places[0].x, places.size(), sizeof(Vec3));
    corners.resize(
        meshopt_simplify(corners.data(), corners.data(), corners.size(), &places[0].x, places.size(), sizeof(Vec3), 0, part, 0, nullptr));
}

void PackedMesh::OrderForCache()
{
    meshopt_optimizeVertexCache(corners.data(), corners.data(), corners.size(), vertices.size());
    vertices.resize(
        meshopt_optimizeVertexFetch(vertices.data(), corners.data(), corners.size(), vertices.data(), vertices.size(), sizeof(Vertex)));
}
