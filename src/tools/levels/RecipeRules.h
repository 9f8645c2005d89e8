#pragma once

struct LevelRecipe;

// Throws an exception that names the first rule that the recipe breaks, such as mechanics that its board does not support or that cannot be
// combined.
void RequireDrawable(const LevelRecipe &recipe);
