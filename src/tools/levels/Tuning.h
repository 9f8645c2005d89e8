#pragma once
#include <string>
#include <vector>

class Workshop;
struct LevelRecipe;

// The kinds of goods, in the order of the recipe, with which an average player wins about as often as the recipe asks.
std::vector<int> FindKinds(const Workshop &workshop, const LevelRecipe &recipe, int times);
int FindDifficulty(const Workshop &workshop, const LevelRecipe &recipe, int times); // the same for players whose levels adapt

// Puts a value into a recipe's row of the file and leaves everything else as it was written.
void WriteCell(const std::string &recipeFile, int id, const std::string &column, const std::string &value);
