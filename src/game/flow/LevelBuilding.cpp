/*
 * Turns a map and the level's row into a running Level. GameController calls AdaptDifficulty
 * first, which may change the map and the row's difficulty, and then Build, which gathers the
 * dealing rules from the tables, the player's progress and the chosen boosters. Build also records
 * whether dynamic difficulty took effect.
 */
#include "game/flow/LevelBuilding.h"
#include "activities/album/CollectionData.h"
#include "activities/core/Roles.h"
#include "data/config/ConfigManager.h"
#include "data/levels/MapData.h"
#include "data/player/ClassifyData.h"
#include "data/player/DataManager.h"
#include "data/player/GameConfigData.h"
#include "data/player/LevelData.h"
#include "data/tables/GoodModelInfo.h"
#include "engine/base/Log.h"
#include "game/flow/GoodModels.h"
#include "game/view/LevelScene.h"
#include "game/view/RunningLevel.h"

void LevelBuilding::AdaptDifficulty(RunningLevel &game, MapData &map)
{
    try
    {
        GameEntry::DataManager().LevelData.ModDynamicDifficultyLevel(map, game.levelInfo);
    }
    catch(...) // use the difficulty of the level's row
    {
        // The error stops here on purpose: if it reached Prepare, the level would count as faulty
        // and an earlier one would be tried.
        Log::Exception("dynamic difficulty", std::current_exception());
    }
}

static DealingRules MakeRules(const RunningLevel &game, bool usesDynamicDifficulty)
{
    const ConfigManager &config = GameEntry::ConfigManager();
    const DataManager &data = GameEntry::DataManager();
    const GameMode mode = game.entry.mode;
    // The player's progress, which can differ from the id of the level being played.
    const int playerLevel = data.LevelData.levelIndex;
    DealingRules rules;
    // Only goods whose model can be shown are dealt. The rules keep pointers into the table, so
    // its rows must stay in place while the rules are used.
    for(const auto &[id, model] : *config.goodModelInfoDic)
        if(GameEntry::GoodModels().FindGood(id))
            rules.models.push_back(&model);
        else
            Log::Warning("{0} is not dealt, because it has no model", model.modeName);
    rules.unlocked = data.Get<CollectionData>().GetUnlockModelIds();
    rules.allModels = mode == GameMode::dungeon || mode == GameMode::instance;
    rules.shuffleSeries = mode != GameMode::normal;
    if(const auto race = ActivityBase::Ask<ModeRaceRole>().GetRaceSeries(); race && mode == GameMode::normal)
    {
        rules.raceSeries = race->series;
        // Rolled only for a main level during a race; otherwise the level's random sequence is not
        // advanced here.
        rules.raceSeriesFirst = game.random.Chance(race->probability);
    }
    rules.isFirstLevel = playerLevel == 1 && mode == GameMode::normal;
    // SetDifficulty is tried only if dynamic difficulty is wanted. Its failure is logged and does
    // not prevent the level from being dealt.
    if(usesDynamicDifficulty && !rules.SetDifficulty(config, game.levelInfo.DynamicDifficult))
        Log::Error("动态难度设置出错，改用旧的关卡生成逻辑");
    rules.magnets = game.entry.magnetPropState > 0 ? 3 : 0;
    // On these levels a guide points at a magnet, so all of them are placed where the player can see them.
    if(playerLevel == data.GameConfigData.AutoMagnetLevel || playerLevel == data.GameConfigData.AutoAddTimeLevel)
    {
        rules.magnetRowsFrom = 8;
        rules.magnetRowsTo = 40;
    }
    return rules;
}

void LevelBuilding::Build(RunningLevel &game, MapData map, bool usesDynamicDifficulty)
{
    DataManager &data = GameEntry::DataManager();
    const ClassifyData &groups = data.ClassifyData;
    // The map is moved into the level and cannot be used afterwards. game.picture must already
    // exist.
    game.level = std::make_unique<Level>(std::move(map), game.levelInfo, MakeRules(game, usesDynamicDifficulty),
                                         LevelGroups{groups.IsN(28), groups.IsN(29), groups.IsN(30)}, game.random, *game.picture);
    // An empty log is taken to mean that dynamic difficulty had no part in the dealing, and -1
    // notes this in the game's copy of the row.
    if(game.level->regionLog.empty())
        game.levelInfo.DynamicDifficult = -1;
    else
        data.LevelData.levelAdapterDebugInfo +=
            Format("\n新的动态难度等级: {0}\n{1}", game.levelInfo.DynamicDifficult, game.level->regionLog);
}
