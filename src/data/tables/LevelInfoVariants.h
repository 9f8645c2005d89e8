#pragma once
#include "data/tables/ConfigTables.h"
#include <array>

// The tables of main levels for the test groups, from LevelInfo, the base table, to LevelInfo10.
inline std::array<const ConfigTable<LevelInfo> *, 10> LevelInfoVariants(const ConfigTables &tables)
{
    return {&tables.levelInfoDic,  &tables.levelInfo2Dic, &tables.levelInfo3Dic, &tables.levelInfo4Dic, &tables.levelInfo5Dic,
            &tables.levelInfo6Dic, &tables.levelInfo7Dic, &tables.levelInfo8Dic, &tables.levelInfo9Dic, &tables.levelInfo10Dic};
}
