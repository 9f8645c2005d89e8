#pragma once
#include "tools/levels/LevelRecipe.h"

// Reads LevelRecipes.csv with its further parts (LevelRecipes.<part>.csv), and the layouts that were drawn by hand (drawn/<map>.txt).
// The recipes are in order of their numbers. Invalid rows and drawings are left out and described in `findings`.
std::vector<LevelRecipe> ReadRecipes(const std::string &folder, std::vector<std::string> &findings);

// Changes one value in a recipe's row and keeps everything else as it is.
void WriteCell(const std::string &folder, int id, const std::string &column, const std::string &value);
