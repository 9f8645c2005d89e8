#pragma once
#include "data/levels/MapData.h"
#include "data/tables/GameInfo.h"
#include "game/board/Dealing.h"
#include "tools/levels/LevelRecipe.h"
#include "tools/levels/LevelTestData.h"
#include <functional>

class ConfigTables;
class Level;

// Everything that it takes to play a map as its first player would.
struct Trial
{
    int level = 0; // the first one with this map, of any table
    GameInfo levelInfo;
    DealingRules rules;
    MapData map;
};

// Chooses the next good to tap; null gives up.
using LevelPlayer = std::function<Block *(const Level &, Random &)>;
Block *TapByPriority(const Level &level, Random &random); // automatic play of the game

// Recipes, and the levels that are made of them.
class Workshop
{
public:
    Workshop(const ConfigTables &tables, const std::string &recipeFile); // throws when the file cannot be read

    Trial Prepare(const LevelRecipe &recipe) const;         // draws the map anew, unless the editor has saved one
    Trial PrepareAdapting(const LevelRecipe &recipe) const; // the same, with kinds as its difficulty says

    std::vector<LevelRecipe> recipes;
    const ConfigTables &tables;

private:
    std::string editedFolder;
};

LevelTestData PlayOften(const Trial &trial, const LevelPlayer &player, int times); // with the same luck every time it is asked
