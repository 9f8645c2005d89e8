#pragma once
#include "engine/base/Geometry.h"
#include "engine/base/Space.h"
#include <vector>

// Returns positions on concentric rings in front of the middle of the board, starting with the innermost ring. EffectConfig has the
// settings.
std::vector<Vec3> FindCirclePoints(std::size_t count, Vec2 mapSize);
