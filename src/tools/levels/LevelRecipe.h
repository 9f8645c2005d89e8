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
    // From the lowest row up, and repeated for further rows: boards side by side, and the columns that they take together (empty: all)
    std::vector<int> perRow, lengths;
    int gap = 0; // free columns between boards; 0: one
    int goods = 0;
    std::vector<int> counts, kinds;
    int difficulty = 0;          // sets the kinds instead, for players with adaptive difficulty; 0: not used
    int boxes = 0, boxGoods = 0; // goods in all boxes together
    int ice = 0, bombs = 0, bombCount = 0;
    std::vector<int> locks; // for each locked shelf
    int links = 0, curtains = 0, trayLocks = 0, targets = 0, gold = 0;
    int hard = 0;
    float time = 0;
    int passRate = 0; // percentage of first tries that players should win; the README says which player
    std::string note;

    std::vector<std::string> drawn; // rows of a layout that was drawn by hand, the lowest first; replaces perRow and boxes

    static void Columns(auto &&column)
    {
        column("id", &LevelRecipe::id);
        column("wave", &LevelRecipe::wave);
        column("role", &LevelRecipe::role);
        column("board", &LevelRecipe::board);
        column("rows", &LevelRecipe::rows);
        column("above", &LevelRecipe::above);
        column("perRow", &LevelRecipe::perRow);
        column("lengths", &LevelRecipe::lengths);
        column("gap", &LevelRecipe::gap);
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
        column("note", &LevelRecipe::note);
    }
};
