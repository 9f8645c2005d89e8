#pragma once
#include "data/levels/MapData.h"
#include "data/tables/GameInfo.h"
#include "game/board/Dealing.h"
#include "tools/levels/LevelRecipe.h"
#include "tools/levels/LevelTestData.h"
#include <functional>

class ConfigTables;
class Level;

// Everything that is needed to play a map as in the first level that uses it.
struct Trial
{
    int level = 0; // the first level with this map, in any table
    GameInfo levelInfo;
    DealingRules rules{};
    MapData map{};
};

// Chooses the next good to tap, or gives up by returning null.
using LevelPlayer = std::function<Block *(const Level &, Random &)>;
Block *TapByPriority(const Level &level, Random &random); // the game's automatic play

// Builds and plays the levels of the recipes.
class Workshop
{
public:
    Workshop(const ConfigTables &tables, const std::string &folder); // of the recipes; throws when one is invalid

    const LevelRecipe &RecipeOf(int map) const; // throws when there is none

    Trial Prepare(const LevelRecipe &recipe) const;         // creates the map again, unless the level editor has saved one
    Trial PrepareAdapting(const LevelRecipe &recipe) const; // the same, with the kinds of the recipe's difficulty

    std::vector<LevelRecipe> recipes;
    const ConfigTables &tables;

private:
    std::string editedFolder;
};

LevelTestData PlayOften(const Trial &trial, const LevelPlayer &player, int times); // uses the same random numbers on every call
