#pragma once
#include <vector>

class Workshop;
struct LevelRecipe;

// Changes what makes a level hard until players win as often as the recipe's pass rate says: an average player, or a careless one in the
// first ten levels and in those that give a present. First the difficulty, and the kinds for levels without one; then the number of goods.
LevelRecipe Tune(const Workshop &workshop, LevelRecipe recipe, int times);

// The number of kinds in the order of the recipe's widths, for players whose levels do not adapt.
std::vector<int> FindKinds(const Workshop &workshop, const LevelRecipe &recipe, int times);
