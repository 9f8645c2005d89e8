#pragma once
#include "data/tables/LevelInfo.h"

// The settings of the level that is being played: CloneAs<GameInfo>(row) takes them from a row of any level table. What that table does
// not know stays empty.
struct GameInfo : LevelInfo
{
};
