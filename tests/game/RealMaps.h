/*
 * Loads the packed tables once and offers the good models as dealing rules, one settings row for
 * each map index, and the maps themselves, which Load reads on demand.
 */
#pragma once
#include "data/levels/MapData.h"
#include "data/tables/ConfigTables.h"
#include "data/tables/DailyLevelInfo.h"
#include "data/tables/DungeonLevelInfo.h"
#include "data/tables/GameInfo.h"
#include "data/tables/GoodModelInfo.h"
#include "data/tables/InstanceLevel.h"
#include "data/tables/Record.h"
#include "game/board/Dealing.h"
#include <map>

// The levels of the game as they are packed.
struct RealMaps
{
    RealMaps()
    {
        // The rules point into tables, which therefore must outlive them.
        for(const auto &[id, model] : *tables.goodModelInfoDic)
            rules.models.push_back(&model);
        rules.allModels = true;
        // The order decides: emplace keeps an existing entry, so a map shared by levelInfoDic and
        // a later table keeps the row from levelInfoDic.
        Add(tables.levelInfoDic);
        Add(tables.dungeonLevelInfoDic);
        Add(tables.InstanceLevelDic);
        Add(tables.dailyLevelInfoDic);
    }
    template <class Row> void Add(const ConfigTable<Row> &table)
    {
        for(const auto &[id, row] : *table)
            levels.emplace(row.mapDataIndex, CloneAs<GameInfo>(row));
    }
    MapData Load(int index) const { return MapData_Json::LoadLogicMapDataByIndex(tables.files, index); }

    ConfigTables tables{CONTENT_DIR};
    DealingRules rules;
    std::map<int, GameInfo> levels; // the first one of each map
};
