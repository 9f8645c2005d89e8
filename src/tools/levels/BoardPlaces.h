#pragma once
#include <vector>

struct LevelRecipe;

// Where a board stands: columns from the left, rows of boards from the bottom.
struct BoardPlace
{
    int x, row, width, layers; // layers of goods, unless it carries a box or a knot
    bool hasBox = false;
    bool isKnot = false; // it holds three stacks with the same three kinds of goods
};

// The boards of a recipe, those with boxes first, then from the lowest row up. They come from its drawn layout if it has one. Throws an
// exception that says what is wrong with the drawing.
std::vector<BoardPlace> PlacesOf(const LevelRecipe &recipe);
