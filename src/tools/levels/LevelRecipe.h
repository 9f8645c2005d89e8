#pragma once
#include <string>
#include <vector>

// A designer's requirements for a level: a row of content/levels/LevelRecipes.csv, whose README explains the columns.
struct LevelRecipe
{
    static constexpr int Widths[] = {3, 4, 5, 6}; // of goods, in the order of counts and kinds

    int id = 0;                    // number of the map, and seed of its random layout
    std::string wave, role, board; // board: shelf, drop or belt
    int rows = 0, above = 0, columns = 29, layers = 1;
    std::vector<int> perRow; // shelves per row, from the lowest row up; repeated for further rows
    int goods = 0;
    std::vector<int> counts, kinds;
    int difficulty = 0;          // sets the kinds instead, for players with adaptive difficulty; 0: not used
    int boxes = 0, boxGoods = 0; // goods in all boxes together
    int ice = 0, bombs = 0, bombCount = 0;
    std::vector<int> locks; // for each locked shelf
    int links = 0, curtains = 0, trayLocks = 0, targets = 0, gold = 0;
    int hard = 0;
    float time = 0;
    int passRate = 0, autoRate = 0; // target percentage of first tries that are won by an average player, and by automatic play
    std::string note;

    int PerRow(int row) const { return perRow[row % perRow.size()]; }
    int BoardsInSight() const
    {
        int boards = 0;
        for(int row = 0; row < rows; ++row)
            boards += PerRow(row);
        return boards;
    }

    static void Columns(auto &&column)
    {
        column("id", &LevelRecipe::id);
        column("wave", &LevelRecipe::wave);
        column("role", &LevelRecipe::role);
        column("board", &LevelRecipe::board);
        column("rows", &LevelRecipe::rows);
        column("above", &LevelRecipe::above);
        column("perRow", &LevelRecipe::perRow);
        column("columns", &LevelRecipe::columns);
        column("layers", &LevelRecipe::layers);
        column("goods", &LevelRecipe::goods);
        column("counts", &LevelRecipe::counts);
        column("kinds", &LevelRecipe::kinds);
        column("difficulty", &LevelRecipe::difficulty);
        column("boxes", &LevelRecipe::boxes);
        column("boxGoods", &LevelRecipe::boxGoods);
        column("ice", &LevelRecipe::ice);
        column("bombs", &LevelRecipe::bombs);
        column("bombCount", &LevelRecipe::bombCount);
        column("locks", &LevelRecipe::locks);
        column("links", &LevelRecipe::links);
        column("curtains", &LevelRecipe::curtains);
        column("trayLocks", &LevelRecipe::trayLocks);
        column("targets", &LevelRecipe::targets);
        column("gold", &LevelRecipe::gold);
        column("hard", &LevelRecipe::hard);
        column("time", &LevelRecipe::time);
        column("passRate", &LevelRecipe::passRate);
        column("autoRate", &LevelRecipe::autoRate);
        column("note", &LevelRecipe::note);
    }
};
