/*
 * Turns pairs of solids, one for near and one for far, into compact meshes. Meshes::Add mirrors
 * and measures them, has PackPoint convert each point to small integers relative to the size of
 * the mesh, and merges and simplifies the result. Store then puts the triangles into the shared
 * list and returns their index, which is what a MeshData holds, so that list must keep its order.
 */
#include "packer/goods/Meshes.h"
#include "packer/goods/Simplify.h"
#include <glm/glm.hpp>
#include <numeric>
#include <stdexcept>

using namespace scene;

// The position must lie within -1 to 1 and is not clamped, unlike the colour, gloss and paint.
static Vertex PackPoint(const Solid::Point &point, Vec3 at, Vec3 normal)
{
    const auto part = [](float value, float most) { return std::uint32_t(glm::clamp(value, 0.f, 1.f) * most + 0.5f); };
    Vertex vertex;
    for(int axis = 0; axis < 3; ++axis)
    {
        vertex.position[axis] = std::int16_t(std::lround(at[axis] * 32767));
        // Ten bits per axis, with negative values as two's complement: -1 becomes -511, which is
        // stored as 513.
        vertex.normal |= (std::uint32_t(std::lround(normal[axis] * 511)) & 1023) << axis * 10;
    }
    vertex.color = {std::uint8_t(part(point.color.r, 255)), std::uint8_t(part(point.color.g, 255)), std::uint8_t(part(point.color.b, 255)),
                    std::uint8_t(part(point.gloss, 255))};
    vertex.paint = {std::uint16_t(part(point.u, 65535)), std::uint16_t(part(point.v, 65535))};
    vertex.label = point.label;
    return vertex;
}

// The corners of the triangles that can face the player, who looks at rooms and shelves only from the front.
static std::vector<std::uint32_t> FrontOf(const Solid &solid)
{
    // Compared with the z of the triangle's normal, so triangles turned up to about 114 degrees
    // from the front are kept. One without an area has no valid normal, fails the comparison and
    // is dropped.
    constexpr float mostTurnedAway = -0.4f;
    std::vector<std::uint32_t> corners;
    for(auto corner = solid.corners.begin(); corner != solid.corners.end(); corner += 3)
    {
        const Vec3 a = solid.points[corner[0]].at, b = solid.points[corner[1]].at, c = solid.points[corner[2]].at;
        if(glm::normalize(glm::cross(b - a, c - a)).z > mostTurnedAway)
            corners.insert(corners.end(), corner, corner + 3);
    }
    return corners;
}

int Meshes::Store(PackedMesh mesh)
{
    mesh.OrderForCache();
    Triangles &stored = triangles.emplace_back();
    stored.vertices = mesh.vertices;
    // Stores the differences between neighbours: 5, 6, 8 becomes 5, 1, 2. Adding them up gives the
    // corners back.
    std::adjacent_difference(mesh.corners.begin(), mesh.corners.end(), std::back_inserter(stored.corners));
    return int(triangles.size()) - 1;
}

// The scene's z axis points the other way, so everything is mirrored. Turned models, which the game rotates by 180 degrees, are
// mirrored sideways instead, so that their front faces the player and their labels are readable.
int Meshes::Add(const std::array<Solid, 2> &solids, bool turned, std::array<float, 2> errors, const std::string &where)
{
    const Vec3 mirror = turned ? Vec3(-1, 1, 1) : Vec3(1, 1, -1);
    MeshData mesh{.low = Vec3(INFINITY), .high = Vec3(-INFINITY)};
    for(const Solid &solid : solids)
        for(const Solid::Point &point : solid.points)
        {
            // An infinite or undefined value in any of the six numbers spoils the product, so one
            // test covers them all.
            if(!std::isfinite(glm::dot(point.at, point.normal)))
                throw std::runtime_error(where + " has a part without a size");
            mesh.low = glm::min(mesh.low, point.at * mirror);
            mesh.high = glm::max(mesh.high, point.at * mirror);
        }
    const Vec3 most = glm::max(glm::abs(mesh.low), glm::abs(mesh.high));
    // The largest coordinate in any direction, so that dividing by it brings every point into
    // PackPoint's range. With x from -4 to 3 and nothing larger, reach is 4 and an x of 3 is
    // stored as 24575.
    mesh.reach = std::max({most.x, most.y, most.z});
    const bool fillsRoom = mesh.reach > 15; // never seen from close up
    for(const Solid &solid : solids)
    {
        // Told by address, so the loop must go over references.
        const bool isNear = &solid == &solids[0];
        if(isNear && fillsRoom)
            continue;
        const float error = errors[isNear ? 0 : 1];
        PackedMesh packed{.corners = fillsRoom ? FrontOf(solid) : solid.corners};
        for(Solid::Point point : solid.points)
        {
            if(error > 0 && point.label < 0)
                point.u = point.v = 0; // unused; equal points could not be merged otherwise
            packed.vertices.push_back(PackPoint(point, point.at * mirror / mesh.reach, point.normal * mirror));
        }
        packed.MergeEqualVertices();
        // Converts the error to the steps of the packed positions: 0.01 at a reach of 2 is about
        // 164.
        if(error > 0)
            packed.Simplify(error / mesh.reach * 32767);
        // Checked after merging and simplifying, which may bring a large solid below the limit.
        // 65536 points can just be numbered with 16 bits.
        if(packed.vertices.size() > 65536)
            throw std::runtime_error(where + " has too many points");
        (isNear ? mesh.near : mesh.far) = Store(packed);
        if(isNear)
            continue;
        // The far version is already stored, as a copy, so only the front version loses triangles.
        // Models that are not turned use the far one for both.
        if(turned)
            packed.RemoveHidden(MeshData::frontAngle);
        mesh.front = turned ? Store(packed) : mesh.far;
    }
    // The near solid was skipped above, so the far triangles stand in for it.
    if(fillsRoom)
        mesh.near = mesh.far;
    meshes.push_back(mesh);
    return meshes.size() - 1;
}
