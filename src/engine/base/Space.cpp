/*
 * Turns angles in degrees into one rotation; in the product, the rightmost factor applies first.
 */
#include "engine/base/Space.h"
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>

Quat FromEuler(Vec3 degrees)
{
    const Vec3 angle = glm::radians(degrees);
    return glm::angleAxis(angle.y, Vec3(0, 1, 0)) * glm::angleAxis(angle.x, Vec3(1, 0, 0)) * glm::angleAxis(angle.z, Vec3(0, 0, 1));
}
