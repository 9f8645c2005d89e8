#pragma once

struct LevelRecipe;

// Throws a text with the name of the first rule that a recipe breaks: it asks for mechanics that cannot stand on its board, or together.
void RequireDrawable(const LevelRecipe &recipe);
