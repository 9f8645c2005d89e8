#include "engine/base/Space.h"
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>

Quat FromEuler(Vec3 degrees)
{
    const Vec3 angle = glm::radians(degrees);
    return glm::angleAxis(angle.y, Vec3(0, 1, 0)) * glm::angleAxis(angle.x, Vec3(1, 0, 0)) * glm::angleAxis(angle.z, Vec3(0, 0, 1));
}

Vec3 ToEuler(Quat rotation)
{
    const glm::mat3 m = glm::mat3_cast(rotation);
    const float sine = glm::clamp(-m[2][1], -1.f, 1.f);
    Vec3 angle(std::asin(sine), 0, 0);
    if(std::abs(sine) < 0.99999f)
    {
        angle.y = std::atan2(m[2][0], m[2][2]);
        angle.z = std::atan2(m[0][1], m[1][1]);
    }
    else // straight up or down: the turns about y and z are the same
        angle.y = std::atan2(-m[0][2], m[0][0]);
    angle = glm::degrees(angle);
    return glm::mod(angle, Vec3(360));
}
