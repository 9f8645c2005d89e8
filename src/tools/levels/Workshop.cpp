/*
 * Joins a recipe with the tables into a Trial, and plays such trials with any LevelPlayer. Prepare
 * looks for the level that uses the map, gathers the rules for dealing goods and gets the map;
 * PrepareAdapting then adds the difficulty. A trial points to the good models in the tables, and
 * the workshop refers to the same tables, so these must outlive both.
 */
#include "tools/levels/Workshop.h"
#include "data/tables/ConfigTables.h"
#include "data/tables/DailyLevelInfo.h"
#include "data/tables/DungeonLevelInfo.h"
#include "data/tables/GoodModelInfo.h"
#include "data/tables/InstanceLevel.h"
#include "data/tables/Record.h"
#include "data/tables/UnlockModesInfo.h"
#include "engine/base/Random.h"
#include "game/play/GoodsSelection.h"
#include "game/play/Level.h"
#include "game/play/LevelListener.h"
#include "tools/levels/MapDataTools.h"
#include "tools/levels/MapDrawing.h"
#include "tools/levels/RecipeFiles.h"
#include <algorithm>
#include <filesystem>
#include <stdexcept>

Workshop::Workshop(const ConfigTables &tables, const std::string &folder)
    : tables(tables), editedFolder(std::filesystem::path(folder) / MapDataTools::editedFolder)
{
    std::vector<std::string> findings;
    recipes = ReadRecipes(folder, findings);
    // One bad recipe stops the whole workshop, and only the first finding is reported.
    if(!findings.empty())
        throw std::runtime_error(findings[0]);
}

// The reference points into recipes and holds only while that vector stays unchanged.
const LevelRecipe &Workshop::RecipeOf(int map) const
{
    const auto recipe = std::ranges::find(recipes, map, &LevelRecipe::id);
    if(recipe == recipes.end())
        throw std::runtime_error(Format("map {0}: there is no recipe", map));
    return *recipe;
}

// Takes the first row with this map and leaves the trial untouched if there is none. CloneAs gives
// the rows of different tables one type.
template <class Row> static bool TakeLevel(const ConfigTable<Row> &table, Trial &trial, int mapDataIndex)
{
    for(const auto &[id, row] : *table)
        if(row.mapDataIndex == mapDataIndex)
        {
            trial.level = id;
            trial.levelInfo = CloneAs<GameInfo>(row);
            return true;
        }
    return false;
}

Trial Workshop::Prepare(const LevelRecipe &recipe) const
{
    Trial trial;
    const bool isOnMainRoad = TakeLevel(tables.levelInfoDic, trial, recipe.id);
    // Stops at the first table that has the map, so a daily level counts only if the others lack
    // it.
    if(!isOnMainRoad && !TakeLevel(tables.dungeonLevelInfoDic, trial, recipe.id) && !TakeLevel(tables.InstanceLevelDic, trial, recipe.id) &&
       !TakeLevel(tables.dailyLevelInfoDic, trial, recipe.id))
        throw std::runtime_error(Format("map {0}: no level has it", recipe.id));
    for(const auto &[id, model] : *tables.goodModelInfoDic)
        trial.rules.models.push_back(&model);
    // On the main road, level 12 gets the rows with keys up to 11; elsewhere all rows count.
    for(const auto &[passed, row] : *tables.unlockModesInfoDic)
        if(!isOnMainRoad || passed < trial.level)
            trial.rules.unlocked.insert(trial.rules.unlocked.end(), row.unlockModes.begin(), row.unlockModes.end());
    trial.rules.allModels = trial.rules.shuffleSeries = !isOnMainRoad;
    trial.rules.isFirstLevel = isOnMainRoad && trial.level == 1;
    std::optional<MapData> edited = MapDataTools::LoadMapData(editedFolder, recipe.id);
    trial.map = edited ? std::move(*edited) : DrawMap(recipe);
    return trial;
}

Trial Workshop::PrepareAdapting(const LevelRecipe &recipe) const
{
    Trial trial = Prepare(recipe);
    // Difficulty 0 leaves the rules as Prepare made them.
    if(recipe.difficulty && !trial.rules.SetDifficulty(tables, recipe.difficulty))
        throw std::runtime_error(Format("map {0}: there is no difficulty {1}", recipe.id, recipe.difficulty));
    return trial;
}

Block *TapByPriority(const Level &level, Random &random) { return GoodsSelection(level, random).GetBlockByPriority(); }

LevelTestData PlayOften(const Trial &trial, const LevelPlayer &player, int times)
{
    LevelTestData data;
    LevelListener nobody;
    constexpr double secondsPerTap = 2, endless = 3600;
    // Without a time limit a run ends after 3600 seconds, which is 1800 turns.
    const double end = trial.levelInfo.gameTime > 0 ? trial.levelInfo.gameTime : endless;
    for(int run = 0; run < times; ++run)
    {
        // Run 3 of map 12 gets the seed 12000003. Maps share no seeds up to a million runs, and
        // the unsigned factor keeps large map numbers from overflowing an int.
        Random random(1'000'000ull * trial.levelInfo.mapDataIndex + run);
        Level level(trial.map, trial.levelInfo, trial.rules, {}, random, nobody);
        const int goods = level.GetCurrentAllBlockNum();
        for(double clock = 0; !level.isGameOver && clock < end; clock += secondsPerTap)
        {
            level.RunBelt(clock);
            if(Block *block = player(level, random))
                level.BlockClick(*block);
            else if(!level.belt) // a belt may still bring a useful good
                break;
        }
        // Adds the share of goods that were cleared: with 15 of 60 left, 0.75.
        data.Add(1 - float(level.GetCurrentAllBlockNum()) / goods);
    }
    return data;
}
