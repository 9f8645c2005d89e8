/*
 * Turns a recipe into a list of board places, measured in whole columns. A drawing, if there is
 * one, is read run by run; otherwise rows of equally wide boards are worked out from the numbers
 * of the recipe. Either way the places with boxes lead the list, and the others follow row by row.
 * A faulty drawing ends in an exception that names the map, the row and the column.
 */
#include "tools/levels/BoardPlaces.h"
#include "engine/base/Text.h"
#include "tools/levels/LevelRecipe.h"
#include <algorithm>
#include <stdexcept>

// A box keeps one free column on either side: the first covers columns 1 to 6, the second 9 to 14.
static constexpr int boxWidth = 6, boxRoom = 8, narrowest = 3; // columns

// Boxes take the left end of the lowest row.
static std::vector<BoardPlace> Regular(const LevelRecipe &recipe)
{
    std::vector<BoardPlace> places;
    for(int i = 0; i < recipe.boxes; ++i)
        places.push_back({i * boxRoom + 1, 0, boxWidth, 0, true});
    for(int row = 0; row < recipe.rows + recipe.above; ++row)
    {
        // Integer division leaves spare columns, half of which become the left margin. With 29
        // columns, four boards and gap 1, each is (29 - 3) / 4 = 6 wide and the margin is (29 - 24
        // - 3) / 2 = 1.
        const int perRow = recipe.perRow[row % recipe.perRow.size()], gap = std::max(1, recipe.gap),
                  length = recipe.lengths.empty() ? recipe.columns : recipe.lengths[row % recipe.lengths.size()],
                  each = (length - (perRow - 1) * gap) / perRow, margin = (recipe.columns - perRow * each - (perRow - 1) * gap) / 2;
        for(int i = 0; i < perRow; ++i)
        {
            // Only the lowest row gives way to boxes. With two boxes, a board on columns 10 to 18
            // is cut to start at 16 and survives with a width of 3.
            const int left = margin + i * (each + gap), from = row ? left : std::max(left, recipe.boxes * boxRoom);
            if(left + each - from >= narrowest) // else the boxes stand in its place
                places.push_back({from, row, left + each - from, recipe.layers});
        }
    }
    return places;
}

// A run of equal characters is a board: = with the layers of the recipe, a digit with its own number of layers, B with a box,
// K a knot.
static std::vector<BoardPlace> Drawn(const LevelRecipe &recipe)
{
    // Rows are stored from the lowest up but reported from the top, so index 0 of five rows is
    // called row 5.
    const auto refuse = [&](int row, int column, const std::string &why) {
        throw std::runtime_error(
            Format("map {0}: drawing, row {1} from the top, column {2}: {3}", recipe.id, int(recipe.drawn.size()) - row, column + 1, why));
    };
    std::vector<BoardPlace> places;
    for(int row = 0; row < int(recipe.drawn.size()); ++row)
    {
        const std::string &line = recipe.drawn[row];
        if(int(line.size()) != recipe.columns)
            refuse(row, 0, "all rows must be equally long; write . where there is no shelf");
        for(int x = 0, end = 0; x < int(line.size()); x = end)
        {
            const char kind = line[x];
            // If the run reaches the end of the line, the search returns npos, which min replaces
            // with the length.
            end = int(std::min(line.find_first_not_of(kind, x), line.size()));
            if(kind == '.')
                continue;
            if(kind != '=' && kind != 'B' && kind != 'K' && (kind < '1' || kind > '4'))
                refuse(row, x, "only = 1 2 3 4 B K and . have a meaning");
            if(end < int(line.size()) && line[end] != '.')
                refuse(row, end, "two shelves need a . between them");
            if(kind == 'B' ? end - x != boxWidth : end - x < narrowest)
                refuse(row, x, kind == 'B' ? "a box is BBBBBB" : "a shelf needs three columns or more");
            // Widths 6, 8 and 9 pass, 7 does not.
            if(kind == 'K' && (end - x) % 3 && (end - x) % 2)
                refuse(row, x, "a knot has room for two or three equally wide goods");
            places.push_back({x, row, end - x, kind >= '1' && kind <= '4' ? kind - '0' : recipe.layers, kind == 'B', kind == 'K'});
        }
    }
    // The partition has to be stable to keep the order from the lowest row up within both groups.
    std::stable_partition(places.begin(), places.end(), [](const BoardPlace &place) { return place.hasBox; });
    return places;
}

std::vector<BoardPlace> PlacesOf(const LevelRecipe &recipe) { return recipe.drawn.empty() ? Regular(recipe) : Drawn(recipe); }
