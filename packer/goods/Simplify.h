#pragma once
#include "engine/scene/Data.h"

// A mesh as the game loads it. Every three corners are a triangle.
struct PackedMesh
{
    std::vector<scene::Vertex> vertices;
    std::vector<std::uint32_t> corners;

    void MergeEqualVertices();
    void OrderForCache(); // of a graphics card; drops unused vertices

    // Removes vertices whose absence moves the surface by less than "error", in the unit of the packed positions. Normals are not
    // considered: a large flat face beside a rounded edge would be shaded as if it were bent.
    void Simplify(float error);
};
