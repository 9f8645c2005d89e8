#include "tools/levels/Tuning.h"
#include "data/tables/ConfigTables.h"
#include "data/tables/DifficultyLevelConfig.h"
#include "data/tables/GoodModelInfo.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Text.h"
#include "tools/levels/AveragePlayer.h"
#include "tools/levels/Workshop.h"
#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace
{
constexpr float near = 5; // tolerance in percentage points; within it, the designer's values are kept

// The minimum and maximum number of kinds of a width.
struct Limits
{
    int least = 0, most = 0;
};

std::vector<Limits> LimitsOf(const Trial &trial, const LevelRecipe &recipe)
{
    std::vector<Limits> limits;
    for(std::size_t i = 0; i < recipe.counts.size(); ++i)
    {
        const auto count = [&](const auto &wanted) {
            return int(std::count_if(trial.rules.models.begin(), trial.rules.models.end(), [&](const GoodModelInfo *model) {
                return model->modeWidth == LevelRecipe::Widths[i] && trial.rules.Allow(*model, trial.levelInfo) && wanted(model->id);
            }));
        };
        const auto &special = trial.levelInfo.specialMode;
        // Outside the main road, the list only names the available models, and is rewritten from the tuned kinds.
        const int shown = trial.rules.allModels ? 0 : count([&](int id) { return std::ranges::count(special, id) > 0; });
        const int wishes = trial.levelInfo.targetEliminate.empty() ? 0 : shown; // each takes two triples
        limits.push_back(
            {std::max(shown, int(recipe.counts[i] > 0)), std::min(recipe.counts[i] / 3 - wishes, count([](int) { return true; }))});
    }
    return limits;
}

// Adds a kind to the width with the most goods per kind, or removes one where there are fewest.
bool Change(LevelRecipe &recipe, const std::vector<Limits> &limits, int by)
{
    int best = -1;
    float most = 0;
    for(int i = 0; i < int(recipe.kinds.size()); ++i)
    {
        const int kinds = recipe.kinds[i] + by;
        if(recipe.counts[i] == 0 || (by > 0 ? kinds > limits[i].most : kinds < limits[i].least))
            continue;
        if(const float each = by * float(recipe.counts[i]) / recipe.kinds[i]; best < 0 || each > most)
            best = i, most = each;
    }
    if(best >= 0)
        recipe.kinds[best] += by;
    return best >= 0;
}
}

std::vector<int> FindKinds(const Workshop &workshop, const LevelRecipe &recipe, int times)
{
    const std::vector<Limits> limits = LimitsOf(workshop.Prepare(recipe), recipe);
    const auto miss = [&](const LevelRecipe &tried) {
        return PlayOften(workshop.Prepare(tried), TapLikeAPlayer, times).PassRate() - recipe.passRate;
    };
    constexpr int triesWithoutGain = 3;
    constexpr float noise = 1; // far too easy maps are always won, whatever their kinds

    LevelRecipe best = recipe, next = recipe;
    const float first = miss(recipe);
    float least = std::abs(first);
    for(int worse = 0; least > near && worse < triesWithoutGain && Change(next, limits, first > 0 ? 1 : -1);)
        if(const float missed = std::abs(miss(next)); missed < least)
            best = next, least = missed, worse = 0;
        else
            worse += missed > least + noise;
    return best.kinds;
}

// Tries neighbouring difficulties first, in both directions, because a higher one is not always harder on a given map.
int FindDifficulty(const Workshop &workshop, const LevelRecipe &recipe, int times)
{
    std::vector<int> difficulties;
    for(const auto &[id, row] : *workshop.tables.DifficultyLevelConfigDic)
        difficulties.push_back(id);
    std::ranges::stable_sort(difficulties, {}, [&](int id) { return std::abs(id - recipe.difficulty); });

    LevelRecipe tried = recipe;
    int best = recipe.difficulty;
    float least = 100;
    for(auto next = difficulties.begin(); next != difficulties.end() && least > near; ++next)
    {
        tried.difficulty = *next;
        const float missed = std::abs(PlayOften(workshop.PrepareAdapting(tried), TapLikeAPlayer, times).PassRate() - recipe.passRate);
        if(missed < least)
            best = *next, least = missed;
    }
    return best;
}

void WriteCell(const std::string &recipeFile, int id, const std::string &column, const std::string &value)
{
    Bytes bytes;
    if(!ReadFile(recipeFile, bytes))
        throw std::runtime_error(recipeFile + ": cannot be read");
    std::vector<std::string> lines = Split(std::string(bytes.begin(), bytes.end()), '\n');
    const std::vector<std::string> names = Split(lines[0], ',');
    const std::size_t at = std::find(names.begin(), names.end(), column) - names.begin();
    std::string text;
    for(std::size_t i = 0; i < lines.size(); ++i)
    {
        if(lines[i].starts_with(std::to_string(id) + ","))
        {
            std::vector<std::string> cells = Split(lines[i], ','); // only the note in the last column may contain commas
            cells.at(at) = value;
            lines[i].clear();
            for(std::size_t k = 0; k < cells.size(); ++k)
                lines[i] += (k ? "," : "") + cells[k];
        }
        text += lines[i] + (i + 1 < lines.size() ? "\n" : "");
    }
    if(!WriteFile(recipeFile, text.data(), text.size()))
        throw std::runtime_error(recipeFile + ": cannot be written");
}
