/*
 * Turns the command line into one Options object and runs the function of the chosen subcommand
 * while the arguments are being parsed. Most commands for recipes pass a piece of work to
 * ForEachRecipe, or to ForEachRecipeInParallel for the long calculations; both load the tables,
 * build a Workshop and select the wanted recipes. Failures travel as exceptions up to main, which
 * turns them into a message and an exit code.
 */
#include "data/tables/ActivityUnlockInfo.h"
#include "data/tables/ConfigTables.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Contains.h"
#include "engine/base/Log.h"
#include "engine/base/Parse.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "game/board/LevelCheckUtils.h"
#include "net/protocol/UpdateArchive.h"
#include "tools/levels/GoodsGeneration.h"
#include "tools/levels/Judging.h"
#include "tools/levels/LevelValidator.h"
#include "tools/levels/MapDataTools.h"
#include "tools/levels/RecipeFiles.h"
#include "tools/levels/Tuning.h"
#include "tools/levels/Workshop.h"
#include <CLI/CLI.hpp>
#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <mutex>
#include <numeric>
#include <thread>

namespace fs = std::filesystem;

// The developers' command-line tool for levels: draws, checks, plays and tunes the levels of the recipes, and generates and converts files
// of the level editor.
namespace
{
// Shared by all subcommands, so the same field can mean different things: file is the report to
// write, the layout to fill, or the folder for validate, publish and convert.
struct Options
{
    std::string recipes{}, tables{}, report{}, file{};
    std::vector<std::string> maps{};
    int times = 1000, seed = 1, threads = 3;
    bool full = false, writes = false;
    // One number for each width from 2 to 6, in this order.
    std::vector<int> goods = std::vector<int>(5), kinds = std::vector<int>(5);
    int boxGoods = 0, maxGap = 0;
    // A negative dailyUnlockLevel means that none was given, and Validate then looks it up in the
    // tables.
    int dailyUnlockLevel = -1, levelTable = 1;
};

// range: "24" or "61-70"
bool IsIn(const std::string &range, const LevelRecipe &recipe)
{
    // In "61-70" the dash is at 2, which gives "61" and "70". Without a dash, substr takes the
    // whole text and both ends are the same number.
    const std::size_t dash = range.find('-');
    const auto first = Parse<int>(range.substr(0, dash)), last = dash == range.npos ? first : Parse<int>(range.substr(dash + 1));
    // Both ends belong to the range. One that cannot be parsed, or a range like 70-61, matches
    // nothing, and WantedRecipes then reports it.
    return first && last && recipe.id >= *first && recipe.id <= *last;
}

// Throws if there is none for one of the numbers or ranges.
std::vector<const LevelRecipe *> WantedRecipes(const Options &options, const Workshop &workshop)
{
    // Runs before any work starts, so a mistyped number costs no time. A range passes if at least
    // one recipe lies in it; gaps are accepted.
    for(const std::string &range : options.maps)
        if(std::ranges::none_of(workshop.recipes, [&](const LevelRecipe &recipe) { return IsIn(range, recipe); }))
            throw std::runtime_error(Format("map {0}: {1} has no recipe for it", range, options.recipes));
    std::vector<const LevelRecipe *> wanted;
    // Keeps the order of the recipes, not that of the command line, and takes a recipe once even
    // if two ranges overlap. The pointers lead into the workshop, which must outlive them.
    for(const LevelRecipe &recipe : workshop.recipes)
        if(options.maps.empty() || std::ranges::any_of(options.maps, [&](const std::string &range) { return IsIn(range, recipe); }))
            wanted.push_back(&recipe);
    return wanted;
}

// Works on one recipe after the other, so the work may print directly. An exception ends the loop,
// and the remaining recipes are not visited.
template <class Work> void ForEachRecipe(const Options &options, Work work)
{
    const ConfigTables tables(options.tables);
    const Workshop workshop(tables, options.recipes);
    for(const LevelRecipe *recipe : WantedRecipes(options, workshop))
        work(workshop, *recipe);
}

// Works on several recipes at a time and hands over their results in order.
template <class Work, class Use> void ForEachRecipeInParallel(const Options &options, Work work, Use use)
{
    const ConfigTables tables(options.tables);
    const Workshop workshop(tables, options.recipes);
    const std::vector<const LevelRecipe *> wanted = WantedRecipes(options, workshop);
    // The trials themselves are thrown away. RecipeOf comes first in the list and throws if map 1
    // has no recipe, so back() is not reached with an empty vector.
    for(const LevelRecipe *const recipe : {&workshop.RecipeOf(1), &workshop.recipes.back()}) // reads the tables before they are shared
        workshop.PrepareAdapting(*recipe);

    // Guards results and failure; next is atomic and needs no lock. All of these are declared
    // before the threads, so that on every way out the threads are joined before the things they
    // use are destroyed.
    std::mutex mutex;
    std::condition_variable done;
    std::map<std::size_t, decltype(work(workshop, workshop.recipes[0]))> results;
    std::exception_ptr failure;
    std::atomic<std::size_t> next = 0;
    std::vector<std::jthread> threads;
    for(int i = 0; i < options.threads; ++i)
        threads.emplace_back([&] {
            // The increment gives each index to one thread only. A thread ends when its index is
            // past the last recipe.
            for(std::size_t at; (at = next++) < wanted.size();)
                try
                {
                    // Runs without the lock, or the threads would work one after the other.
                    auto result = work(workshop, *wanted[at]);
                    const std::lock_guard lock(mutex);
                    results.emplace(at, std::move(result));
                    // One notification is enough, since only the calling thread waits.
                    done.notify_one();
                }
                catch(...)
                {
                    const std::lock_guard lock(mutex);
                    // An exception that left the thread's function would terminate the program, so
                    // it is kept for the caller. If several threads fail, the last one to get the
                    // lock is remembered.
                    failure = std::current_exception();
                    // The other threads finish the recipe they are working on and then find
                    // nothing more to do.
                    next = wanted.size();
                    done.notify_one();
                }
        });
    for(std::size_t at = 0; at < wanted.size(); ++at)
    {
        std::unique_lock lock(mutex);
        // If recipe 2 is ready before recipe 0, its result stays in the map until its turn.
        // Waiting for the result alone would never end after a failure, because the failed recipe
        // delivers none.
        done.wait(lock, [&] { return failure || results.contains(at); });
        if(failure)
            break;
        const auto result = std::move(results.extract(at).mapped());
        // Lets the threads hand over further results while this one is being printed or written.
        lock.unlock();
        use(*wanted[at], result);
    }
    // Joins the threads, so failure can be read without the lock afterwards.
    threads.clear();
    if(failure)
        std::rethrow_exception(failure);
}

void Print(const MapData &map, bool full) { std::puts((full ? MapData_Json::ToFullText(map) : MapData_Json::ToMapData_Json(map)).c_str()); }

// Prints the map that Prepare chooses, so a layout saved by the level editor appears instead of
// the recipe's own drawing.
void Draw(const Options &options)
{
    ForEachRecipe(options, [&](const Workshop &workshop, const LevelRecipe &recipe) { Print(workshop.Prepare(recipe).map, options.full); });
}

void Check(const Options &options)
{
    ForEachRecipe(options, [](const Workshop &workshop, const LevelRecipe &recipe) {
        const Trial trial = workshop.Prepare(recipe);
        // These findings are only printed and leave the exit code alone. RequirePlayable has no
        // result that is looked at here, so it can stop the command only by throwing.
        for(const auto &[rule, text] : LevelCheckUtils::Check(trial.map))
            std::printf("map %d: %s: %s\n", recipe.id, rule->name, text.c_str());
        LevelCheckUtils::RequirePlayable(trial.map, trial.levelInfo, trial.rules);
    });
}

// The rates that the road is judged by (content/tables/checks/road.py) lie beside the recipes. Levels that are not named keep theirs.
void Play(const Options &options)
{
    const std::string file = options.recipes + "/LevelRates.csv";
    std::map<int, std::string> lines;
    // The old file is read only if it will be written again. The number at the start of a line is
    // its key; the heading and empty lines give 0 and are skipped.
    if(Bytes text; options.writes && ReadFile(file, text))
        for(const std::string &line : Split(std::string(text.begin(), text.end()), '\n'))
            if(std::atoi(line.c_str()))
                lines[std::atoi(line.c_str())] = line;
    // The columns must stay in the order of the snprintf below.
    const char *const head = "id,careless,average,careful,seconds,hopeless,lost,front,width";
    std::puts(head);
    ForEachRecipeInParallel(
        options,
        [&](const Workshop &workshop, const LevelRecipe &recipe) { return Judge(workshop.PrepareAdapting(recipe), options.times); },
        [&](const LevelRecipe &recipe, const LevelRates &rates) {
            // A longer line would be cut off, not written past the end.
            char line[100];
            std::snprintf(line, sizeof line, "%d,%.0f,%.0f,%.0f,%d,%.0f,%d,%d,%.1f", recipe.id, rates.careless, rates.average,
                          rates.careful, rates.seconds, rates.hopeless, rates.lost, rates.front, rates.width);
            std::puts(line);
            // Replaces the old line of this map. No lock is needed, since the results are handed
            // over on the calling thread.
            lines[recipe.id] = line;
        });
    // The map sorts by number, so the file is in order even if only some maps were played.
    std::string text = std::string(head) + '\n';
    for(const auto &[id, line] : lines)
        text += line + '\n';
    // Written after the last recipe, so a failure on the way leaves the old file as it was.
    if(options.writes && !WriteFile(file, text.data(), text.size()))
        throw std::runtime_error(file + ": cannot be written");
}

// Share of the games in which the tray held four goods at most, five, six, and seven, which loses.
void PrintTrays(const Options &options)
{
    std::puts("map player     <5   5   6   7");
    ForEachRecipe(options, [&](const Workshop &workshop, const LevelRecipe &recipe) {
        const Trial trial = workshop.PrepareAdapting(recipe);
        for(const PlayerModel &player : playerModels)
        {
            // Element n is the number of games whose fullest tray held n goods.
            const auto games = FullestTrays(trial, player, options.times);
            // Both ends are included. The division rounds down: 347 of 1000 games give 34, so a
            // row can add up to less than 100. At most a million games are allowed, which keeps
            // the product within an int.
            const auto share = [&](int from, int to) {
                return 100 * std::accumulate(games.begin() + from, games.begin() + to + 1, 0) / options.times;
            };
            std::printf("%3d %-9s %3d %3d %3d %3d\n", recipe.id, player.name, share(0, 4), share(5, 5), share(6, 6), share(7, 7));
        }
    });
}

// The report of automatic play, which chooses goods as the game's own hints do.
void Report(const Options &options)
{
    std::string report = LevelTestData::Head(1);
    ForEachRecipe(options, [&](const Workshop &workshop, const LevelRecipe &recipe) {
        // Not PrepareAdapting: the recipe's difficulty plays no part in this report.
        const Trial trial = workshop.Prepare(recipe);
        report += PlayOften(trial, TapByPriority, options.times).ToLine(trial.level, recipe.id);
    });
    // The report is collected in memory and written at the end, so an exception during play leaves
    // an older file alone.
    if(!WriteFile(options.file, report.data(), report.size()))
        throw std::runtime_error(options.file + ": cannot be written");
}

// If the daily challenge opens at level 20, a player has passed at least 19. Without such a row,
// the answer is 0.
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
    // Main allows only errors in the log. The width check alone runs with the more talkative
    // level, so the order of these calls decides what is shown.
    Log::SetLevel(Log::Level::Info);
    validator.CheckWidthLevel();
    std::printf("%d findings; the four reports are in %s\n", validator.Findings(), options.file.c_str());
    // CLI::RuntimeError is a ParseError, so main passes it to app.exit, which returns 1 without a
    // further message. Scripts can thus notice findings.
    if(validator.Findings())
        throw CLI::RuntimeError(1);
}

// The numbers 4, 6 and 0 become "4|6|0", and an empty list gives an empty text.
std::string Join(const std::vector<int> &numbers)
{
    std::string text;
    for(const int number : numbers)
        text += (text.empty() ? "" : "|") + std::to_string(number);
    return text;
}

void TuneRecipes(const Options &options)
{
    // Only the tuning runs in parallel. The cells are written on the calling thread, one recipe
    // after the other, so no two threads change the recipe files.
    ForEachRecipeInParallel(
        options, [&](const Workshop &workshop, const LevelRecipe &recipe) { return Tune(workshop, recipe, options.times); },
        [&](const LevelRecipe &recipe, const LevelRecipe &tuned) {
            // Counts and goods have to be written together, because RequireDrawable refuses a
            // recipe whose counts do not add up to its goods.
            std::map<std::string, std::string> cells = {
                {"kinds", Join(tuned.kinds)}, {"counts", Join(tuned.counts)}, {"goods", std::to_string(tuned.goods)}};
            // A recipe without difficulty is tuned by its kinds alone, so that cell is not
            // touched.
            if(recipe.difficulty)
                cells["difficulty"] = std::to_string(tuned.difficulty);
            for(const auto &[column, value] : cells)
                WriteCell(options.recipes, recipe.id, column, value);
            std::printf("map %d: difficulty %d, kinds %s, goods %s\n", recipe.id, tuned.difficulty, Join(tuned.kinds).c_str(),
                        Join(tuned.counts).c_str());
        });
}

// Packs what has changed since the last build, or an update would hold last week's prices. An installed copy has no sources and keeps what
// it has.
void PackChanges(const fs::path &build)
{
    if(fs::exists(build) && !fs::exists(SOURCE_DIR "/content"))
        return;
    std::error_code error;
    // The folder of the running program must be the one that gets published. With an error code,
    // equivalent returns false for a missing folder instead of throwing, so that case ends in the
    // same message.
    if(!fs::equivalent(fs::read_symlink("/proc/self/exe").parent_path(), build, error)) // the project was copied or moved
        throw std::runtime_error("This program would publish the content of " + build.string() +
                                 ". To build it for this folder: ./play, then ninja -C build tools");
    const std::string command = "ninja --quiet -C '" + build.string() + "' content";
    // The shell collects all output and shows it only on failure. The exit 1 is needed because
    // echo would otherwise make the command succeed.
    if(std::system(("said=$(" + command + " 2>&1) || { echo \"$said\"; exit 1; }").c_str()) != 0) // only what went wrong is of interest
        throw std::runtime_error("Nothing is published, because this has failed: " + command);
}

// Writes the tables, levels and bundles of this build as an update that a server offers to its games.
void Publish(const Options &options)
{
    // The tables lie one level below the build folder: build/content leads to build.
    PackChanges(fs::path(options.tables).parent_path());
    std::map<std::string, std::string> files;
    // The contents of these go into the archive as single files; the other bundles are copied
    // whole.
    const std::vector<std::string> packed = {"tables.bundle", "levels.bundle", "calendar.bundle"};
    for(const std::string &name : packed)
        if(const auto bundle = Bundle::Load(options.tables + "/" + name))
            for(const auto &[path, bytes] : bundle->Files())
                files[path.substr(path.find('/') + 1)] = std::string(bytes.begin(), bytes.end());
    const fs::path folder = options.file, bundles = folder / "bundles", fresh = folder / "bundles.new", old = folder / "bundles.old";
    // Removes what an interrupted run may have left, so that no outdated bundle gets in.
    fs::remove_all(fresh);
    fs::create_directories(fresh);
    // The server's own bundle stays out of what is offered to games.
    for(const auto &entry : fs::directory_iterator(options.tables))
        if(const std::string name = entry.path().filename();
           name.ends_with(".bundle") && name != "server.bundle" && !Contains(packed, name))
            fs::copy_file(entry.path(), fresh / name);
    // A folder cannot be renamed onto one that has files in it, so an earlier leftover has to go
    // first.
    fs::remove_all(old);
    if(fs::exists(bundles)) // a server may be offering them
        fs::rename(bundles, old);
    // The copying is finished by now, and a rename puts the complete folder in place at once.
    fs::rename(fresh, bundles);
    fs::remove_all(old);

    // The time makes the number another one than any before, also if an older copy of the folder has taken its place.
    Bytes before;
    // The result is not checked, because a new folder has no version file yet.
    ReadFile(folder / "version", before);
    const std::string archive = WriteUpdateArchive(files);
    // Usually the clock wins. If the old version is 500 and the clock shows 500 or less, the new
    // one is 501, so the number rises even when the clock was set back.
    const std::string version = ToText(std::max<long long>(ToInteger(std::string(before.begin(), before.end())) + 1, std::time(nullptr)));
    // The archive comes first, and a failure there skips the version. The new number therefore
    // appears only when its archive is complete.
    if(!WriteFile(folder / "tables.tar.gz", archive.data(), archive.size()) ||
       !WriteFile(folder / "version", version.data(), version.size()))
        throw std::runtime_error(options.file + ": cannot be written");
    std::printf("%s: version %s, %d tables and levels\n", fs::absolute(folder).c_str(), version.c_str(), int(files.size()));
}

void Fill(const Options &options)
{
    Bytes text;
    if(!ReadFile(options.file, text))
        throw std::runtime_error(options.file + ": cannot be read");
    MapData map = MapData_Json::CreateFromJson({reinterpret_cast<const char *>(text.data()), text.size()});
    GoodsRequest request{.boxGoods = options.boxGoods, .maxGap = options.maxGap};
    // The copy does not check the length; the options make sure of it, with five zeros by default
    // and exactly five numbers if given.
    std::copy(options.goods.begin(), options.goods.end(), request.goods.begin());
    std::copy(options.kinds.begin(), options.kinds.end(), request.kinds.begin());
    // Running the command again with the same seed starts from the same random numbers; another
    // seed gives another arrangement.
    Random random(options.seed);
    AutoGenerateMap(map, request, random);
    Print(map, options.full);
}
}

int main(int count, char **arguments)
{
    Options options{.recipes = SOURCE_DIR "/content/levels", .tables = CONTENT_DIR};
    CLI::App app("Creates, checks, plays and tunes levels");
    // Exactly one subcommand, so a call without any is an error.
    app.require_subcommand(1);
    // Belongs to the program and not to a subcommand, so it has to stand before the subcommand's
    // name.
    app.add_option("--recipes", options.recipes, "folder of the recipes");

    // The callback runs inside app.parse, when the options are filled and checked. It copies run,
    // because that parameter is gone by then, and refers to options, which live until main ends.
    const auto command = [&](const char *name, const char *what, void (*run)(const Options &)) {
        CLI::App *one = app.add_subcommand(name, what);
        one->callback([&options, run] { run(options); });
        return one;
    };
    // Returns the command it was given, as withRuns does, so that the helpers can be nested and
    // further options added to the result.
    const auto forMaps = [&](CLI::App *one) {
        one->add_option("maps", options.maps, "numbers of the maps, or ranges like 61-70; all if none is named");
        return one;
    };
    const auto withRuns = [&](CLI::App *one) {
        // At least one game, because PrintTrays divides by this number, and at most a million,
        // because PlayOften keeps that many seeds for each map.
        one->add_option("-n", options.times, "games of each map")->check(CLI::Range(1, 1'000'000));
        // With no thread at all, ForEachRecipeInParallel would wait forever for its first result.
        one->add_option("-j", options.threads, "maps at a time")->check(CLI::Range(1, 64));
        return one;
    };
    forMaps(command("draw", "prints the layout that a recipe gives", Draw))->add_flag("--full", options.full, "with full names");
    forMaps(command("check", "lists the rules that maps break", Check));
    withRuns(forMaps(command("play", "prints how often a careless, an average and a careful player win maps", Play)))
        ->add_flag("--write", options.writes, "also writes the rates beside the recipes");
    withRuns(forMaps(command("trays", "prints how full the tray gets, for each of the three players", PrintTrays)));
    withRuns(forMaps(command("tune", "changes kinds, difficulty and goods until players reach the recipes' pass rates", TuneRecipes)));
    withRuns(forMaps(command("report", "writes a table of automatic runs", Report)))->add_option("--file", options.file)->required();

    CLI::App *validate = command("validate", "checks the packed levels and the tables of goods, and writes four reports", Validate);
    validate->add_option("folder", options.file, "where the reports go")->required();
    validate
        ->add_option("--daily-level", options.dailyUnlockLevel,
                     "levels that a player of the daily levels has passed; by default the fewest possible")
        ->check(CLI::Range(0, 1'000'000));
    validate->add_option("--level-table", options.levelTable, "the variant of LevelInfo to check; 1 is the base table")
        ->check(CLI::Range(1, LevelValidator::levelTables));

    command(
        "publish",
        "packs what has changed in content/, and writes all tables, levels and bundles as an update into the folder that a server offers",
        Publish)
        ->add_option("folder", options.file)
        ->required();

    CLI::App *fill = command("fill", "fills the shelves and boxes of a layout with goods, and prints it", Fill);
    fill->add_option("file", options.file, "the decrypted layout")->required();
    fill->add_option("--goods", options.goods, "how many goods 2, 3, 4, 5 and 6 wide")->expected(5)->check(CLI::Range(0, 1000));
    fill->add_option("--kinds", options.kinds, "how many kinds of each width")->expected(5)->check(CLI::Range(0, 1000));
    fill->add_option("--box-goods", options.boxGoods, "goods in each box")->check(CLI::Range(0, 1000));
    fill->add_option("--gap", options.maxGap, "free columns between goods at most")->check(CLI::Range(0, 1000));
    fill->add_option("--seed", options.seed, "seed of the random layout");
    fill->add_flag("--full", options.full, "with full names");

    // The second argument of Convert asks for short names, hence the negation.
    CLI::App *convert = command("convert", "rewrites the decrypted files of a folder with short or full names",
                                [](const Options &o) { MapDataTools::Convert(o.file, !o.full); });
    convert->add_option("folder", options.file)->required();
    convert->add_flag("--full", options.full, "with full names instead of short ones");

    Log::SetLevel(Log::Level::Error);
    try
    {
        // Also runs the chosen command, so the handlers below catch its exceptions too.
        app.parse(count, arguments);
    }
    catch(const CLI::ParseError &error)
    {
        // A request for help arrives here as well; app.exit prints the text and returns 0 for it.
        return app.exit(error);
    }
    catch(const std::exception &error)
    {
        // Errors go to stderr, so that a table or layout sent to a file stays free of them.
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    return 0;
}
