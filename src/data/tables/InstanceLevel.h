#pragma once
#include "data/tables/DungeonLevelInfo.h"

// A level of the instance map; its table has the same columns.
struct InstanceLevel : DungeonLevelInfo
{
};
