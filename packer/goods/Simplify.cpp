/*
 * Reduces a packed mesh with meshoptimizer and a small software rasterizer. Simplify and
 * RemoveHidden shorten only the list of corners and leave unused vertices behind, which
 * OrderForCache then drops. FindSeen draws the mesh for RemoveHidden, which collects the visible
 * triangles from several directions.
 */
#include "packer/goods/Simplify.h"
#include <algorithm>
#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>
#include <meshoptimizer.h>

using scene::Vertex;

void PackedMesh::MergeEqualVertices()
{
    // The table maps old vertex numbers to new ones. Corners and vertices must both go through it,
    // or the triangles would point at the wrong vertices.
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
    // meshoptimizer expects the error relative to the size of the mesh: 20 on an extent of 2000
    // becomes 0.01. The target of 0 corners below leaves this error as the only limit. The mesh
    // needs at least one vertex.
    const float part = error / meshopt_simplifyScale(&places[0].x, places.size(), sizeof(Vec3));
    corners.resize(
        meshopt_simplify(corners.data(), corners.data(), corners.size(), &places[0].x, places.size(), sizeof(Vec3), 0, part, 0, nullptr));
}

// Draws the mesh into a square picture. Returns the triangle that is seen in each pixel, or -1.
static std::vector<int> FindSeen(const PackedMesh &mesh, const glm::mat3 &turn)
{
    constexpr int size = 320;
    std::vector<Vec3> places;
    for(const std::uint32_t corner : mesh.corners)
    {
        const auto &[x, y, z] = mesh.vertices[corner].position;
        places.emplace_back(x, y, z);
    }
    Vec3 low(INFINITY), high = -low;
    for(const Vec3 &place : places)
    {
        low = glm::min(low, place);
        high = glm::max(high, place);
    }
    // The diagonal of the bounding box becomes as long as the picture is wide, so the mesh fits in
    // at any rotation.
    for(Vec3 &place : places)
        place = turn * (place - (low + high) / 2.f) * (size / glm::distance(low, high)) + size / 2.f;

    std::vector<int> seen(size * size, -1);
    std::vector<float> depth(size * size, -INFINITY);
    for(std::size_t first = 0; first < places.size(); first += 3)
    {
        const Vec3 a = places[first], b = places[first + 1], c = places[first + 2];
        const glm::mat3 triangle(Vec3(a.x, a.y, 1), Vec3(b.x, b.y, 1), Vec3(c.x, c.y, 1));
        // Facing triangles have clockwise corners with y up. Zero is left out too, as a triangle
        // seen edge-on has no inverse.
        if(glm::determinant(triangle) >= 0) // turned away
            continue;
        const glm::mat3 toWeights = glm::inverse(triangle);
        const Vec3 from = glm::min(a, glm::min(b, c)), to = glm::max(a, glm::max(b, c));
        for(int y = int(from.y); y <= int(to.y); ++y)
            for(int x = int(from.x); x <= int(to.x); ++x)
            {
                const Vec3 weights = toWeights * Vec3(float(x) + 0.5f, float(y) + 0.5f, 1);
                const float near = glm::dot(weights, Vec3(a.z, b.z, c.z));
                const int at = y * size + x;
                // The weights are tested first: a coordinate of exactly 320 leads to a pixel
                // outside the picture, whose centre no triangle covers, so its depth is not read.
                // A larger z is nearer.
                if(std::min({weights.x, weights.y, weights.z}) < 0 || near <= depth[at])
                    continue;
                depth[at] = near;
                seen[at] = int(first / 3);
            }
    }
    return seen;
}

void PackedMesh::RemoveHidden(float angle)
{
    // Views are taken in 5 by 5 directions; an angle of 40 gives -40, -20, 0, 20 and 40 degrees
    // each way. A triangle that covers no pixel centre in any view is removed.
    std::vector<bool> visible(corners.size() / 3);
    for(const float across : {-1.f, -0.5f, 0.f, 0.5f, 1.f})
        for(const float up : {-1.f, -0.5f, 0.f, 0.5f, 1.f})
            for(const int triangle : FindSeen(*this, glm::mat3_cast(Quat(glm::radians(angle * Vec3(up, across, 0))))))
                if(triangle >= 0)
                    visible[triangle] = true;
    std::vector<std::uint32_t> left;
    for(std::size_t i = 0; i < corners.size(); ++i)
        if(visible[i / 3])
            left.push_back(corners[i]);
    corners = std::move(left);
}

void PackedMesh::OrderForCache()
{
    // Triangles are sorted first, because the vertices are then stored in the order in which the
    // triangles use them.
    meshopt_optimizeVertexCache(corners.data(), corners.data(), corners.size(), vertices.size());
    vertices.resize(
        meshopt_optimizeVertexFetch(vertices.data(), corners.data(), corners.size(), vertices.data(), vertices.size(), sizeof(Vertex)));
}
