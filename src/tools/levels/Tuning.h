#pragma once
#include <string>
#include <vector>

class Workshop;
struct LevelRecipe;

// Finds the numbers of kinds, in the order of the recipe, at which an average player reaches the recipe's pass rate.
std::vector<int> FindKinds(const Workshop &workshop, const LevelRecipe &recipe, int times);
int FindDifficulty(const Workshop &workshop, const LevelRecipe &recipe, int times); // the same for players with adaptive difficulty

// Changes one value in a recipe's row of the file and keeps everything else as it is.
void WriteCell(const std::string &recipeFile, int id, const std::string &column, const std::string &value);
