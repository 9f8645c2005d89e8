#pragma once
struct LevelRecipe;
struct MapData;

// Places boards, boxes and goods as the recipe asks. The same recipe always gives the same map. Throws, and says why, when it asks for
// more than there is room for.
MapData DrawMap(const LevelRecipe &recipe);
