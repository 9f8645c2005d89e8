#pragma once
#include "engine/scene/Data.h"

// A mesh as the game loads it. Every three corners are a triangle.
struct PackedMesh
{
    std::vector<scene::Vertex> vertices{};
    std::vector<std::uint32_t> corners{};

    void MergeEqualVertices();
    void OrderForCache(); // sorts triangles and vertices for the graphics card's cache, and drops unused vertices

    // Removes vertices that change the surface by less than "error", in the unit of the packed positions. Normals are ignored, so a large
    // flat face beside a rounded edge would be shaded as if it were bent.
    void Simplify(float error);

    void RemoveHidden(float angle); // keeps what can be seen from the front, or from up to that many degrees beside it
};
