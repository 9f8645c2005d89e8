/*
 * Reads the recipe tables of a folder into one sorted list, and changes single cells in those
 * tables. When reading, a drawing found for a recipe replaces the size and boxes that its row
 * gave. Writing works on the raw text instead of parsed recipes, so the other cells keep their
 * spelling.
 */
#include "tools/levels/RecipeFiles.h"
#include "data/tables/Csv.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Text.h"
#include <algorithm>
#include <filesystem>
#include <stdexcept>

namespace fs = std::filesystem;

static std::string Read(const fs::path &file)
{
    Bytes bytes;
    if(!ReadFile(file.string(), bytes))
        throw std::runtime_error(file.string() + ": cannot be read");
    return std::string(bytes.begin(), bytes.end());
}

static std::vector<fs::path> Tables(const std::string &folder)
{
    std::vector<fs::path> files;
    // The dot in the prefix admits LevelRecipes.csv and its parts, but not a name like
    // LevelRecipesOld.csv. Subfolders are not searched.
    for(const fs::path &file : fs::directory_iterator(folder))
        if(file.extension() == ".csv" && file.filename().string().starts_with("LevelRecipes."))
            files.push_back(file);
    // Directory order is unspecified; sorting keeps the order of the findings the same on each
    // system.
    std::ranges::sort(files);
    return files;
}

// The drawing decides the size of the map and the number of boxes, which hold three goods each if the recipe does not say more. Lines that
// start with # are comments. What editors on Windows add (a mark at the start, a second character at line ends) is skipped.
static void TakeDrawing(LevelRecipe &recipe, const fs::path &file)
{
    std::string text = Read(file);
    std::erase(text, '\r');
    // Inserting at the front turns the drawing over: its last line becomes drawn[0], the lowest
    // row.
    for(const std::string &line : Split(text.substr(text.starts_with("\ufeff") ? 3 : 0), '\n'))
        if(!line.empty() && line[0] != '#')
            recipe.drawn.insert(recipe.drawn.begin(), line);
    if(recipe.drawn.empty())
        throw std::runtime_error(file.string() + ": there is no shelf");
    // With `above` = 2, seven lines give five rows.
    recipe.rows = int(recipe.drawn.size()) - recipe.above;
    recipe.columns = int(recipe.drawn[0].size());
    recipe.boxes = 0;
    for(const std::string &row : recipe.drawn)
        recipe.boxes += int(std::ranges::count(row, 'B')) / 6;
    // Two boxes raise a boxGoods of 4 to 6, but leave 8 as it is. Without boxes it becomes 0.
    recipe.boxGoods = recipe.boxes ? std::max(recipe.boxGoods, 3 * recipe.boxes) : 0;
}

std::vector<LevelRecipe> ReadRecipes(const std::string &folder, std::vector<std::string> &findings)
{
    std::vector<LevelRecipe> recipes;
    for(const fs::path &file : Tables(folder))
        std::ranges::move(Csv::Read<LevelRecipe>(file.filename().string(), Read(file), findings), std::back_inserter(recipes));
    std::ranges::sort(recipes, {}, &LevelRecipe::id);
    for(LevelRecipe &recipe : recipes)
        if(const fs::path drawing = fs::path(folder) / "drawn" / (std::to_string(recipe.id) + ".txt"); fs::exists(drawing))
            TakeDrawing(recipe, drawing);
    return recipes;
}

// Only the note in the last column may contain commas.
static bool ChangeCell(std::string &text, int id, const std::string &column, const std::string &value)
{
    std::vector<std::string> lines = Split(text, '\n');
    const std::vector<std::string> names = Split(lines[0], ',');
    const std::size_t at = std::ranges::find(names, column) - names.begin();
    // The comma belongs to the search, otherwise 12 would also find the row of 123.
    const auto row = std::ranges::find_if(lines, [&](const std::string &line) { return line.starts_with(std::to_string(id) + ","); });
    if(row == lines.end())
        return false;
    std::vector<std::string> cells = Split(*row, ',');
    cells.at(at) = value;
    row->clear();
    // Commas in the note split it into extra cells at the end, which this puts together again
    // unchanged.
    for(std::size_t k = 0; k < cells.size(); ++k)
        *row += (k ? "," : "") + cells[k];
    text.clear();
    for(std::size_t i = 0; i < lines.size(); ++i)
        text += lines[i] + (i + 1 < lines.size() ? "\n" : "");
    return true;
}

void WriteCell(const std::string &folder, int id, const std::string &column, const std::string &value)
{
    // A table without the row is not written. The loop goes on after a match, so a number listed
    // in two tables changes in both, and one listed nowhere passes silently.
    for(const fs::path &file : Tables(folder))
        if(std::string text = Read(file); ChangeCell(text, id, column, value) && !WriteFile(file.string(), text.data(), text.size()))
            throw std::runtime_error(file.string() + ": cannot be written");
}
