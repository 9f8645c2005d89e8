#include "tools/levels/Tuning.h"
#include "data/tables/ConfigTables.h"
#include "data/tables/DifficultyLevelConfig.h"
#include "data/tables/GoodModelInfo.h"
#include "tools/levels/Judging.h"
#include "tools/levels/MapDrawing.h"
#include "tools/levels/Workshop.h"
#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace
{
constexpr float near = 4; // tolerance in percentage points; within it, the designer's values are kept

// Levels look poor with fewer kinds, so goods go first.
constexpr int poorest = 14;

// How much too easy the level is, in percentage points. Everybody should win the first levels, every rest and every present.
float Miss(const Trial &trial, const LevelRecipe &recipe, int times)
{
    const bool isForEverybody = recipe.role == "reward" || recipe.role == "breather" || recipe.id <= 10;
    return FirstTriesWon(trial, isForEverybody ? carelessPlayer : averagePlayer, times) - float(recipe.passRate);
}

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

// Adds or removes three goods of the width that has the most of them. They come and go behind the others.
bool ChangeGoods(LevelRecipe &recipe, int by)
{
    const auto most = std::ranges::max_element(recipe.counts);
    const std::size_t width = most - recipe.counts.begin();
    if(recipe.goods + by < 18)
        return false;
    *most += by;
    recipe.goods += by;
    recipe.kinds.at(width) = std::min(recipe.kinds.at(width), *most / 3);
    return true;
}

bool HasRoom(const LevelRecipe &recipe)
try
{
    DrawMap(recipe);
    return true;
}
catch(const std::exception &)
{
    return false;
}

// Harder levels are usually won less often, but not always, so this follows the misses and keeps the best.
int FindDifficulty(const Workshop &workshop, const LevelRecipe &recipe, int times, float &miss)
{
    const int hardest = int(workshop.tables.DifficultyLevelConfigDic->Size());
    std::map<int, float> misses;
    LevelRecipe tried = recipe;
    for(int next = std::clamp(recipe.difficulty, poorest, hardest); !misses.contains(next);)
    {
        tried.difficulty = next;
        miss = misses[next] = Miss(workshop.PrepareAdapting(tried), tried, times);
        if(std::abs(miss) <= near)
            return next;
        constexpr float pointsAStep = 8;
        const int step = std::clamp(int(std::lround(miss / pointsAStep)), -6, 6);
        next = std::clamp(next + (step ? step : miss > 0 ? 1 : -1), poorest, hardest);
        if(misses.contains(next)) // between the two
            next = std::clamp(tried.difficulty + (miss > 0 ? 1 : -1), poorest, hardest);
    }
    const auto best = std::ranges::min_element(misses, {}, [](const auto &one) { return std::abs(one.second); });
    miss = best->second;
    return best->first;
}
}

std::vector<int> FindKinds(const Workshop &workshop, const LevelRecipe &recipe, int times)
{
    const std::vector<Limits> limits = LimitsOf(workshop.Prepare(recipe), recipe);
    constexpr int triesWithoutGain = 3;
    constexpr float noise = 1; // far too easy maps are always won, whatever their kinds

    LevelRecipe best = recipe, next = recipe;
    const float first = Miss(workshop.Prepare(recipe), recipe, times);
    float least = std::abs(first);
    for(int worse = 0; least > near && worse < triesWithoutGain && Change(next, limits, first > 0 ? 1 : -1);)
        if(const float missed = std::abs(Miss(workshop.Prepare(next), next, times)); missed < least)
            best = next, least = missed, worse = 0;
        else
            worse += missed > least + noise;
    return best.kinds;
}

LevelRecipe Tune(const Workshop &workshop, LevelRecipe recipe, int times)
{
    constexpr int changesOfGoods = 6;
    while(!HasRoom(recipe) && ChangeGoods(recipe, -3)) // a new drawing may be smaller than the recipe expects
        continue;
    LevelRecipe best = recipe;
    float least = 1000;
    for(int change = 0; least > near && change <= changesOfGoods && HasRoom(recipe); ++change)
    {
        float miss = 0;
        if(recipe.difficulty)
            recipe.difficulty = FindDifficulty(workshop, recipe, times, miss);
        else
        {
            recipe.kinds = FindKinds(workshop, recipe, times);
            miss = Miss(workshop.Prepare(recipe), recipe, times);
        }
        if(std::abs(miss) < least)
            best = recipe, least = std::abs(miss);
        if(!ChangeGoods(recipe, miss > 0 ? 3 : -3))
            break;
    }
    if(best.difficulty)
        best.kinds = FindKinds(workshop, best, times / 2);
    return best;
}
