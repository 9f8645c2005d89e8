/*
 * Ties each table to its stored file and supplies the function that fills it with rows. A table's
 * constructor enters it in the shared list `all` and sets `load`. A call of `load` then picks the
 * file, reads its text into rows keyed by their first column, and stores the finished map in the
 * table. The table constructors are used here because this is where the row types are complete.
 */
#include "data/tables/ConfigTables.h"
#include "data/tables/ADController.h"
#include "data/tables/ADGroup.h"
#include "data/tables/ActivityOpenInfo.h"
#include "data/tables/ActivityUnlockInfo.h"
#include "data/tables/Activity_BPLvlInfo.h"
#include "data/tables/Activity_BPMainInfo.h"
#include "data/tables/Activity_CollectInfo.h"
#include "data/tables/Activity_CrossRiverConfig.h"
#include "data/tables/Activity_ETLayerAD.h"
#include "data/tables/Activity_EndlessTreasureInfo.h"
#include "data/tables/Activity_EndlessTreasureLayer.h"
#include "data/tables/Activity_EndlessTreasureTheme.h"
#include "data/tables/Activity_InstanceAdmInfo.h"
#include "data/tables/Activity_InstanceLvlInfo.h"
#include "data/tables/Activity_InstanceMInfo.h"
#include "data/tables/Activity_LevelChestInfo.h"
#include "data/tables/Activity_NewTreasureInfo.h"
#include "data/tables/Activity_NewTreasureLayer.h"
#include "data/tables/Activity_NewTreasureTheme.h"
#include "data/tables/Activity_SignInInfo.h"
#include "data/tables/Activity_StarChestInfo.h"
#include "data/tables/Activity_StreakClimbInfo.h"
#include "data/tables/Activity_StreakClimbMInfo.h"
#include "data/tables/Activity_StreakRankConfigInfo.h"
#include "data/tables/Activity_StreakRankInfo.h"
#include "data/tables/Activity_TurnTableInfo.h"
#include "data/tables/Activity_UIPositionInfo.h"
#include "data/tables/AdRewardConfig.h"
#include "data/tables/BGCollectionInfo.h"
#include "data/tables/BoxRegionDifficultyModConfig.h"
#include "data/tables/BreakIceInfo.h"
#include "data/tables/CardCcollectGroupInfo.h"
#include "data/tables/CardCcollectInfo.h"
#include "data/tables/CountryRegionInfo.h"
#include "data/tables/DailyActivityReward.h"
#include "data/tables/DailyLevelInfo.h"
#include "data/tables/DayOfWeekInfo.h"
#include "data/tables/DifficultyLevelConfig.h"
#include "data/tables/DungeonInfo.h"
#include "data/tables/DungeonLevelInfo.h"
#include "data/tables/FestivalBundleInfo.h"
#include "data/tables/FestivalInfo.h"
#include "data/tables/ForcedUpdateInfo.h"
#include "data/tables/GameConfigInfo.h"
#include "data/tables/GemInfos.h"
#include "data/tables/GoodModelInfo.h"
#include "data/tables/InPurchaseConfig.h"
#include "data/tables/InstanceLevel.h"
#include "data/tables/LanguageInfo.h"
#include "data/tables/LevelAdaptInfo.h"
#include "data/tables/LevelInfo.h"
#include "data/tables/LimitGiftInfo.h"
#include "data/tables/ModeRaceAward.h"
#include "data/tables/ModelCollectionInfo.h"
#include "data/tables/PropInfo.h"
#include "data/tables/RaceAward.h"
#include "data/tables/RandomPlayerName.h"
#include "data/tables/Record.h"
#include "data/tables/ResidentGiftInfo.h"
#include "data/tables/RewardADConfig.h"
#include "data/tables/RewardADController.h"
#include "data/tables/RewardSetInfo.h"
#include "data/tables/ShelfRegionDifficultyModConfig.h"
#include "data/tables/ShopRevealInfo.h"
#include "data/tables/SoundInfo.h"
#include "data/tables/StoredTable.h"
#include "data/tables/TreasureHuntingInfo.h"
#include "data/tables/UnlockModesInfo.h"
#include "engine/base/Log.h"
#include <stdexcept>

void NoSuchRow(const std::string &table, const std::string &id) { throw std::out_of_range(Format("{0}: no row {1}", table, id)); }

// The stored name is built from the member `name`, so that member has to be initialised before
// `file`. "LevelInfo2" with the suffix "(ASS)" gives the file "LevelInfo2(ASS)_Json".
template <class Row, class Key>
ConfigTable<Row, Key>::ConfigTable(ConfigTables &tables, const char *name, const char *suffix, ConfigTable *standsInFor)
    : tables(tables), name(name), file(this->name + suffix + "_Json"), base(standsInFor)
{
    tables.all.push_back({name, file, &InfoOf<Row>(), base != nullptr});
    load = [](const ConfigTable &table) -> const Shared & {
        // Only a table with a base can switch files, and only by one step: a base of the base is
        // not looked at. The rows read from the base's file still land in this table, not in the
        // base.
        const ConfigTable &source = table.base && !table.tables.files.Has("Jsons", table.file) ? *table.base : table;
        const auto fresh = std::make_shared<Rows>();
        // If the callback is given more than one text, Clear keeps the rows of an earlier one from
        // mixing with those of the last.
        table.tables.files.Read("Jsons", source.file, [&](const std::string &text) {
            fresh->Clear();
            Row row;
            // One Row object is reused. The inner callback moves it into the map and leaves a
            // default Row in its place, so no value or list entry carries over to the next row.
            StoredTable::Read(text, InfoOf<Row>(), &row, [&] {
                const Key key = InfoOf<Row>().columns[0].template In<Key>(&row);
                // A repeated id is logged but does not stop the load; the later row replaces the
                // earlier one. The message names the table whose file was read, which may be the
                // base.
                if(fresh->Contains(key))
                    Log::Error("{0}表里有重复的id：{1}", "XlsxInfo." + source.name + "_Json", key);
                (*fresh)[key] = std::exchange(row, Row());
            });
        });
        // Assigned only after the read has ended, so an exception on the way leaves the table's
        // former rows in place.
        return table.rows = fresh;
    };
}

ConfigTables::ConfigTables(std::string folder) : files(std::move(folder)) {}
ConfigTables::~ConfigTables() = default;

// Only writes the log entry; handing out an empty table is up to the caller.
void LogUnreadableTable(const std::string &table, const std::exception &error)
{
    Log::Error("{0} is treated as empty: {1}", table, error.what());
}
