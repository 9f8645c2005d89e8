/*
 * Computes a shared direction for all vertices at one position and expresses it in each vertex's
 * tangent space. A first pass over the triangles sums the normals by position, and a second pass
 * over the vertices turns each sum into a result. The results are in the order of the vertices.
 */
#include "engine/scene/SmoothNormals.h"
#include "engine/base/Log.h"
#include <array>
#include <map>
#include <stdexcept>

namespace scene
{
static Vec3 NormalizedOrZero(Vec3 vector)
{
    const float length = glm::length(vector);
    return length > 0.00001f ? vector / length : Vec3(0);
}

std::vector<Vec3> SmoothNormals::SmoothNormal(const Geometry &mesh)
{
    if(mesh.normals.size() != mesh.positions.size() || mesh.tangents.size() != mesh.positions.size())
        throw std::invalid_argument("smoothing needs a normal and a tangent for each vertex");

    struct WeightedNormal
    {
        Vec3 normal = Vec3(0); // the weighted sum
        float weight = 0;
    };
    // Positions must match exactly to be joined. Vertices that differ by a rounding error are
    // smoothed separately.
    std::map<std::array<float, 3>, WeightedNormal> sums;
    const auto sumAt = [&](const Vec3 &position) -> WeightedNormal & { return sums[{position.x, position.y, position.z}]; };
    for(std::size_t first = 0; first + 2 < mesh.triangles.size(); first += 3)
    {
        const auto corner = [&](int i) { return mesh.positions.at(mesh.triangles[first + i]); };
        // This is twice the triangle's area, such as 12 for a right triangle with sides 3 and 4.
        // The factor cancels out when the sum is divided by the weight.
        const float weight = glm::length(glm::cross(corner(1) - corner(0), corner(2) - corner(0)));
        for(int i = 0; i < 3; ++i)
        {
            WeightedNormal &sum = sumAt(corner(i));
            // The index needs no check here, because corner has just used it with at() and there
            // are as many normals as positions.
            sum.normal += mesh.normals[mesh.triangles[first + i]] * weight;
            sum.weight += weight;
        }
    }

    std::vector<Vec3> smoothed;
    for(std::size_t i = 0; i < mesh.positions.size(); ++i)
    {
        const WeightedNormal &sum = sumAt(mesh.positions[i]);
        // A vertex that no triangle with an area uses has weight 0 and gets a zero vector.
        const Vec3 mean = sum.weight > 0 ? NormalizedOrZero(sum.normal / sum.weight) : Vec3(0);
        const Vec3 normal = mesh.normals[i], tangent(mesh.tangents[i]);
        const Vec3 bitangent = NormalizedOrZero(glm::cross(normal, tangent) * mesh.tangents[i].w);
        // With perpendicular unit axes, a mean equal to the vertex's own normal gives (0, 0, 1).
        smoothed.push_back(NormalizedOrZero(Vec3(glm::dot(tangent, mean), glm::dot(bitangent, mean), glm::dot(normal, mean))));
    }
    Log::Debug("平滑法线成功");
    return smoothed;
}
}
