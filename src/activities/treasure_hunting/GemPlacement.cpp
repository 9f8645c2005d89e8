/*
 * Finds random, non-overlapping positions for gems on a grid by backtracking. PlaceGems sorts the
 * gems, turns some of them and starts a fresh Search, up to 50 times. Each Search shares one taken
 * grid and one step budget across its recursion, and writes positions straight into the caller's
 * gems, so after a failure they hold leftovers of the last attempt.
 */
#include "activities/treasure_hunting/GemPlacement.h"
#include "engine/base/Random.h"
#include <algorithm>

namespace
{
// A depth-first search: a gem that finds no room makes the previous one try another position.
struct Search
{
    std::vector<GemInfo> &gems;
    int columns, rows;
    Random &random;
    std::vector<bool> taken = std::vector<bool>(std::size_t(columns * rows));
    int stepsLeft = 500;

    std::vector<int> CellsAt(const GemInfo &gem, int topLeft) const
    {
        // With 6 columns, a 2 by 2 gem at cell 8 covers 8, 9, 14 and 15.
        std::vector<int> cells;
        for(int row = 0; row < gem.height; ++row)
            for(int column = 0; column < gem.width; ++column)
                cells.push_back(topLeft + column + columns * row);
        return cells;
    }

    void Mark(const std::vector<int> &cells, bool isTaken)
    {
        for(const int cell : cells)
            taken[std::size_t(cell)] = isTaken;
    }

    bool PlaceFrom(std::size_t index)
    {
        if(index == gems.size())
            return true;
        GemInfo &gem = gems[index];
        std::vector<int> candidates;
        // The bounds keep the whole gem inside the grid; one that is too large gets no candidates
        // and fails at once.
        for(int y = 0; y + gem.height <= rows; ++y)
            for(int x = 0; x + gem.width <= columns; ++x)
                candidates.push_back(x + y * columns);
        random.Shuffle(candidates);
        for(const int topLeft : candidates)
        {
            gem.Areas = CellsAt(gem, topLeft);
            if(std::any_of(gem.Areas.begin(), gem.Areas.end(), [this](int cell) { return taken[std::size_t(cell)]; }))
                continue;
            // Only free positions cost a step. The budget is shared by all depths, so once it is
            // spent each caller fails at its next free candidate and the search unwinds quickly.
            if(--stepsLeft < 0)
                return false;
            gem.posX = topLeft % columns;
            gem.posY = topLeft / columns;
            Mark(gem.Areas, true);
            if(PlaceFrom(index + 1))
                return true;
            Mark(gem.Areas, false);
        }
        return false;
    }
};
}

bool PlaceGems(std::vector<GemInfo> &gems, int columns, int rows, Random &random)
{
    std::stable_sort(gems.begin(), gems.end(), [](const GemInfo &a, const GemInfo &b) { return a.width * a.height > b.width * b.height; });
    for(int attempt = 0; attempt < 50; ++attempt)
    {
        for(GemInfo &gem : gems)
            if(random.Range(0, 2))
            {
                std::swap(gem.width, gem.height);
                gem.isRotation = !gem.isRotation;
            }
        if(Search{gems, columns, rows, random}.PlaceFrom(0))
            return true;
    }
    return false;
}
