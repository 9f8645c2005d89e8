#include "data/tables/ActivityUnlockInfo.h"
#include "data/tables/ConfigTables.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "game/board/LevelCheckUtils.h"
#include "tools/levels/AveragePlayer.h"
#include "tools/levels/GoodsGeneration.h"
#include "tools/levels/LevelValidator.h"
#include "tools/levels/MapDataTools.h"
#include "tools/levels/Tuning.h"
#include "tools/levels/Workshop.h"
#include <CLI/CLI.hpp>
#include <cmath>
#include <cstdio>

// The developers' command-line tool for levels: draws, checks, plays and tunes the levels of the recipes, and generates and converts files
// of the level editor.
namespace
{
struct Options
{
    std::string recipes{}, tables{}, report{}, file{};
    std::vector<int> maps{};
    int times = 1000, seed = 1;
    bool full = false;
    std::vector<int> goods = std::vector<int>(5), kinds = std::vector<int>(5);
    int boxGoods = 0, maxGap = 0;
    int dailyUnlockLevel = -1, levelTable = 1;
};

template <class Work> void ForEachRecipe(const Options &options, Work work)
{
    const ConfigTables tables(options.tables);
    const Workshop workshop(tables, options.recipes);
    for(const LevelRecipe &recipe : workshop.recipes)
        if(options.maps.empty() || std::find(options.maps.begin(), options.maps.end(), recipe.id) != options.maps.end())
            work(workshop, recipe);
}

void Print(const MapData &map, bool full) { std::puts((full ? MapData_Json::ToFullText(map) : MapData_Json::ToMapData_Json(map)).c_str()); }

void Draw(const Options &options)
{
    ForEachRecipe(options, [&](const Workshop &workshop, const LevelRecipe &recipe) { Print(workshop.Prepare(recipe).map, options.full); });
}

void Check(const Options &options)
{
    ForEachRecipe(options, [](const Workshop &workshop, const LevelRecipe &recipe) {
        const Trial trial = workshop.Prepare(recipe);
        for(const auto &[rule, text] : LevelCheckUtils::Check(trial.map))
            std::printf("map %d: %s: %s\n", recipe.id, rule->name, text.c_str());
        LevelCheckUtils::RequirePlayable(trial.map, trial.levelInfo, trial.rules);
    });
}

// The report contains the automatic runs. The screen output compares both players with the recipes.
void Play(const Options &options)
{
    std::string report = LevelTestData::Head(1);
    int differing = 0;
    float worst = 0;
    std::puts(" map  average player  with the difficulty (recipe)  automatic play (recipe)");
    ForEachRecipe(options, [&](const Workshop &workshop, const LevelRecipe &recipe) {
        const Trial trial = workshop.Prepare(recipe);
        const LevelTestData automatic = PlayOften(trial, TapByPriority, options.times);
        const float pass = PlayOften(trial, TapLikeAPlayer, options.times).PassRate(), byItself = automatic.PassRate();
        const float adapting =
            recipe.difficulty ? PlayOften(workshop.PrepareAdapting(recipe), TapLikeAPlayer, options.times).PassRate() : pass;
        const float missed =
            std::max({std::abs(pass - recipe.passRate), std::abs(adapting - recipe.passRate), std::abs(byItself - recipe.autoRate)});
        differing += missed > 10;
        worst = std::max(worst, missed);
        std::printf("%4d  %14.1f  %19.1f    (%3d)  %14.1f    (%3d)%s\n", recipe.id, pass, adapting, recipe.passRate, byItself,
                    recipe.autoRate, missed > 10 ? "  differs" : "");
        report += automatic.ToLine(trial.level, recipe.id);
    });
    std::printf("%d maps differ by more than 10 points; the most is %.1f\n", differing, worst);
    if(!options.report.empty() && !WriteFile(options.report, report.data(), report.size()))
        throw std::runtime_error(options.report + ": cannot be written");
}

void WriteAutoRate(const Options &options, const Workshop &workshop, const LevelRecipe &recipe)
{
    const float automatic = PlayOften(workshop.Prepare(recipe), TapByPriority, options.times).PassRate();
    WriteCell(options.recipes, recipe.id, "autoRate", std::to_string(int(std::lround(automatic))));
}

void Measure(const Options &options)
{
    ForEachRecipe(options, [&](const Workshop &workshop, const LevelRecipe &recipe) { WriteAutoRate(options, workshop, recipe); });
}

int LevelsBeforeDaily(const ConfigTables &tables)
{
    for(const auto &[id, row] : *tables.activityUnlockInfoDic)
        if(row.name == "DailyChallenge")
            return row.level - 1;
    return 0;
}

void Validate(const Options &options)
{
    const ConfigTables tables(options.tables);
    LevelValidator validator(tables, options.file, options.levelTable);
    validator.CheckModeNum();
    validator.CheckDailyModeNum(options.dailyUnlockLevel < 0 ? LevelsBeforeDaily(tables) : options.dailyUnlockLevel);
    validator.CheckDungeonModeNum();
    validator.CheckCollectModeNum();
    Log::SetLevel(Log::Level::Info);
    validator.CheckWidthLevel();
    std::printf("%d findings; the four reports are in %s\n", validator.Findings(), options.file.c_str());
    if(validator.Findings())
        throw CLI::RuntimeError(1);
}

void Tune(const Options &options)
{
    ForEachRecipe(options, [&](const Workshop &workshop, const LevelRecipe &recipe) {
        LevelRecipe tuned = recipe;
        tuned.kinds = FindKinds(workshop, recipe, options.times);
        std::string kinds;
        for(const int count : tuned.kinds)
            kinds += (kinds.empty() ? "" : "|") + std::to_string(count);
        if(tuned.kinds != recipe.kinds)
            std::printf("map %d: kinds %s\n", recipe.id, kinds.c_str());
        WriteCell(options.recipes, recipe.id, "kinds", kinds);
        if(recipe.difficulty)
            WriteCell(options.recipes, recipe.id, "difficulty", std::to_string(FindDifficulty(workshop, tuned, options.times)));
        WriteAutoRate(options, workshop, tuned);
    });
}

void Fill(const Options &options)
{
    Bytes text;
    if(!ReadFile(options.file, text))
        throw std::runtime_error(options.file + ": cannot be read");
    MapData map = MapData_Json::CreateFromJson({reinterpret_cast<const char *>(text.data()), text.size()});
    GoodsRequest request{.boxGoods = options.boxGoods, .maxGap = options.maxGap};
    std::copy(options.goods.begin(), options.goods.end(), request.goods.begin());
    std::copy(options.kinds.begin(), options.kinds.end(), request.kinds.begin());
    Random random(options.seed);
    AutoGenerateMap(map, request, random);
    Print(map, options.full);
}
}

int main(int count, char **arguments)
{
    Options options{.recipes = SOURCE_DIR "/content/levels/LevelRecipes.csv", .tables = CONTENT_DIR};
    CLI::App app("Creates, checks, plays and tunes levels");
    app.require_subcommand(1);
    app.add_option("--recipes", options.recipes, "file with the recipes");

    const auto command = [&](const char *name, const char *what, void (*run)(const Options &)) {
        CLI::App *one = app.add_subcommand(name, what);
        one->callback([&options, run] { run(options); });
        return one;
    };
    const auto forMaps = [&](CLI::App *one) {
        one->add_option("maps", options.maps, "numbers of the maps, all if none is named");
        return one;
    };
    const auto withRuns = [&](CLI::App *one) {
        one->add_option("-n", options.times, "games of each map")->check(CLI::Range(1, 1'000'000));
        return one;
    };
    forMaps(command("draw", "prints the layout that a recipe gives", Draw))->add_flag("--full", options.full, "with full names");
    forMaps(command("check", "lists the rules that maps break", Check));
    withRuns(forMaps(command("play", "plays maps and compares the pass rates with the recipes", Play)))
        ->add_option("--report", options.report, "writes a table of the automatic runs");
    withRuns(forMaps(command("tune", "changes kinds and difficulty in the recipes until players reach the recipe's pass rate", Tune)));
    withRuns(forMaps(command("measure", "writes the pass rate of automatic play into the recipes, and changes nothing else", Measure)));

    CLI::App *validate = command("validate", "checks the packed levels and the tables of goods, and writes four reports", Validate);
    validate->add_option("folder", options.file, "where the reports go")->required();
    validate
        ->add_option("--daily-level", options.dailyUnlockLevel,
                     "levels that a player of the daily levels has passed; by default the fewest possible")
        ->check(CLI::Range(0, 1'000'000));
    validate->add_option("--level-table", options.levelTable, "the variant of LevelInfo to check; 1 is the base table")
        ->check(CLI::Range(1, LevelValidator::levelTables));

    CLI::App *fill = command("fill", "fills the shelves and boxes of a layout with goods, and prints it", Fill);
    fill->add_option("file", options.file, "the decrypted layout")->required();
    fill->add_option("--goods", options.goods, "how many goods 2, 3, 4, 5 and 6 wide")->expected(5)->check(CLI::Range(0, 1000));
    fill->add_option("--kinds", options.kinds, "how many kinds of each width")->expected(5)->check(CLI::Range(0, 1000));
    fill->add_option("--box-goods", options.boxGoods, "goods in each box")->check(CLI::Range(0, 1000));
    fill->add_option("--gap", options.maxGap, "free columns between goods at most")->check(CLI::Range(0, 1000));
    fill->add_option("--seed", options.seed, "seed of the random layout");
    fill->add_flag("--full", options.full, "with full names");

    CLI::App *convert = command("convert", "rewrites the decrypted files of a folder with short or full names",
                                [](const Options &o) { MapDataTools::Convert(o.file, !o.full); });
    convert->add_option("folder", options.file)->required();
    convert->add_flag("--full", options.full, "with full names instead of short ones");

    Log::SetLevel(Log::Level::Error);
    try
    {
        app.parse(count, arguments);
    }
    catch(const CLI::ParseError &error)
    {
        return app.exit(error);
    }
    catch(const std::exception &error)
    {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    return 0;
}
