#pragma once
#include <glm/ext/matrix_float4x4.hpp>
#include <glm/ext/quaternion_float.hpp>
#include <glm/ext/vector_float3.hpp>
#include <glm/ext/vector_float4.hpp>

// Geometry of the 3D scene: x to the right, y up, z away from the player. A positive turn about y takes z towards x, a positive one
// about x looks down. Everything starts as zero or as no turn.
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Quat = glm::quat;
using Matrix = glm::mat4;

Quat FromEuler(Vec3 degrees); // about z first, then x, then y
