#pragma once
#include "engine/base/Geometry.h"
#include "engine/base/Space.h"
#include <vector>

// Places for so many goods on concentric rings before the middle of the board, the innermost ring first. EffectConfig tunes them.
std::vector<Vec3> FindCirclePoints(std::size_t count, Vec2 mapSize);
