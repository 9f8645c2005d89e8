/*
 * Turns a camera's place, rotation and lens settings into matrices for drawing, and converts
 * between world positions and pixels. ToScreen and FromScreen both scale by HeightAt, so they undo
 * each other at equal depth, and Through builds its ray from two FromScreen results.
 */
#include "engine/scene/Camera.h"
#include <glm/ext/matrix_clip_space.hpp>
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>

namespace scene
{
Matrix Camera::View() const
{
    // The transpose of a rotation is its inverse, which takes world directions into the camera's
    // axes.
    const glm::mat3 turn = glm::transpose(glm::mat3_cast(WorldRotation()));
    Matrix view(turn);
    view[3] = Vec4(turn * -WorldPosition(), 1);
    return view;
}

// The scene's z axis points away from the player, that of OpenGL towards them. It is reversed only here.
Matrix Camera::Projection() const
{
    const float aspect = screen.x / screen.y;
    if(height > 0)
        return glm::orthoLH_NO(-height / 2 * aspect, height / 2 * aspect, -height / 2, height / 2, nearest, farthest);
    return glm::perspectiveLH_NO(glm::radians(fieldOfView), aspect, nearest, farthest);
}

float Camera::HeightAt(float depth) const { return height > 0 ? height : 2 * depth * std::tan(glm::radians(fieldOfView) / 2); }

Vec3 Camera::ToScreen(Vec3 place) const
{
    const Vec3 seen(View() * Vec4(place, 1));
    // Pixels per unit at this depth: with 60 degrees, depth 10 and 1920 rows, 11.55 units are
    // visible, so about 166.
    const float pixels = screen.y / HeightAt(seen.z);
    return Vec3(screen.x / 2 + seen.x * pixels, screen.y / 2 + seen.y * pixels, seen.z);
}

Vec3 Camera::FromScreen(Vec3 pixel) const
{
    const float units = HeightAt(pixel.z) / screen.y;
    return WorldPosition() + WorldRotation() * Vec3((pixel.x - screen.x / 2) * units, (pixel.y - screen.y / 2) * units, pixel.z);
}

Ray Camera::Through(Vec2 pixel) const
{
    const Vec3 from = FromScreen(Vec3(pixel.x, pixel.y, nearest));
    return {from, glm::normalize(FromScreen(Vec3(pixel.x, pixel.y, farthest)) - from)};
}
}
