#pragma once
#include "data/tables/LevelInfo.h"

// The settings of the level being played. CloneAs<GameInfo>(row) copies them from a row of any level table; columns that the table lacks
// keep their defaults.
struct GameInfo : LevelInfo
{
};
