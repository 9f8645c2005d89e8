#pragma once
struct LevelRecipe;
struct MapData;

// Creates the map of a recipe, which is always the same for the same recipe. Throws an exception with the reason if the recipe asks for
// more than there is room for.
MapData DrawMap(const LevelRecipe &recipe);
