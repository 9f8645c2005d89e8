/*
 * Reads the command line and then runs either the game or the level editor. For the game it
 * chooses a data folder, opens the window and builds the app, an optional embedded server, the
 * game and the optional developer tools, in that order, because the later ones use the earlier
 * ones. Without a display the game plays a demonstration in a folder of its own instead of waiting
 * for a player. The editor can hand a map over to a separate game process, after which this
 * program replaces itself with a fresh editor. Exceptions that reach main are reported there and
 * end the program with code 1.
 */
#include "Game.h"
#include "data/config/Deployment.h"
#include "engine/app/App.h"
#include "engine/app/DataFolder.h"
#include "engine/app/Hand.h"
#include "engine/app/Window.h"
#include "engine/base/Log.h"
#include "frame/PlayerSettingEnum.h"
#include "server/Server.h"
#include "tools/console/Cheat.h"
#include "tools/editor/GameEditorController.h"
#include "tools/editor/GrabScene.h"
#include "tools/play/AutoGame.h"
#include "tools/play/HomeCheats.h"
#include "tools/play/SelfPlay.h"
#include <CLI/CLI.hpp>
#include <cstdio>
#include <filesystem>
#include <optional>
#include <random>
#include <spawn.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace
{
// An empty server address asks for the embedded server unless offline is set, and an empty key
// file name stands for the key in the data folder. Level 0 means that none was chosen.
struct Options
{
    std::string data, server = GameConfig::NetUrl, serverKey = GameConfig::NetKeyFile, services, accessCode = CLIENT_TEST_MODE;
    bool offline = false, developer = false, editor = false, updates = false;
    int notch = 0, level = 0;
};

// Bundles the tools so that a single optional creates them together, and only for developers.
struct DeveloperTools
{
    DeveloperTools(App &app, const DataFolder &data) : console(app, CONTENT_DIR), grabKeys(app), autoGame(app, data.Path()), homeCheats(app)
    {
    }

    Cheat console;
    GrabKeys grabKeys;
    AutoGame autoGame;
    HomeCheats homeCheats;
};
}

static void Demonstrate(App &app, const Game &game, const std::string &pictures)
{
    std::puts("This machine has no display, so the game plays by itself.");
    // Hand advances the app frame by frame, and the sleep lets as much real time pass as each
    // frame stands for. Without it the frames would run ahead of the loading.
    for(Hand hand(app); !game.Started(); hand.Wait(Hand::frame)) // loading needs real time
        std::this_thread::sleep_for(std::chrono::duration<double>(Hand::frame));
    SelfPlay(app, pictures).WinLevels(3);
    std::printf("The screenshots are in %s\n", pictures.c_str());
}

// The last moment that the game has seen.
static long long LastTime(const Preferences &save, const WallClock &clock)
{
    // Settings are read as text and converted, with the setting's own fallback.
    const auto read = [&save](const PlayerSetting<std::int64_t> &setting) {
        return ToInteger(save.GetText(setting.key), setting.fallback);
    };
    const long long opened = read(PlayerSettingEnum::SystemOpenTime);
    // A negative opening time means that there is no earlier session to continue from, so the
    // device's clock is used. Otherwise an opening at 1000 with 50 elapsed gives 1050.
    return opened < 0 ? (long long)clock.Utc() : opened + read(PlayerSettingEnum::SystemElapsedTime);
}

// Starts the embedded server. Its state is stored in the player's data folder. Its clock stands until the game's own has started.
static std::unique_ptr<Server> StartServer(const DataFolder &data, unsigned seed, long long time)
{
    // A failure here must not stop the game. The null result tells the caller to go on without a
    // server and to report that to the game.
    try
    {
        auto server = std::make_unique<Server>(Server::Options{.state = data / "server.db",
                                                               .key = data / "server.key",
                                                               .content = CONTENT_DIR "/server.bundle",
                                                               .updates = data / "updates",
                                                               .seed = seed,
                                                               .time = time});
        Log::Info("Other games can join with --server {0} --server-key {1}", server->Url(), data / "server.key");
        return server;
    }
    catch(const std::exception &error)
    {
        Log::Error("the game goes on without its server: {0}", error.what());
        return nullptr;
    }
}

static void Play(const Options &options, Window &window, const DataFolder &data)
{
    // The log file is set before anything else is built, so that messages from the start of the
    // app and server reach it.
    Log::SetFile(data / "game.log");
    if(options.developer)
        Log::SetLevel(Log::Level::Debug);
    const SystemClock clock;
    App app(window, data / "player.db", clock);
    // Offline play wins over everything else, and a given address makes an own server needless.
    const bool needsOwnServer = !options.offline && options.server.empty();
    // Off screen the seed is fixed, so that demonstrations start from the same random state. The
    // server and the game share the seed.
    const unsigned seed = window.OffScreen() ? 1 : std::random_device()();
    // This has to follow the app, whose preferences supply the last known time, and precede the
    // game, which needs the server's address.
    const std::unique_ptr<Server> ownServer = needsOwnServer ? StartServer(data, seed, LastTime(app.preferences, clock)) : nullptr;
    std::function<void(std::int64_t)> setServerTime;
    // The callback holds a plain reference to the server. That works because the server is
    // declared before the game and is therefore destroyed after it.
    if(ownServer)
        setServerTime = [&server = *ownServer](std::int64_t now) { server.Follow(now); };
    // If the own server was needed but failed, the given address is empty as well, so the game
    // gets an empty one. The serverFailed option below distinguishes this from offline play.
    const std::string server = ownServer ? ownServer->Url() : options.offline ? "" : options.server;
    const Game game(app, {.content = CONTENT_DIR,
                          .data = data.Path(),
                          .server = server,
                          .serverKey = options.serverKey.empty() ? data / "server.key" : options.serverKey,
                          .serverFailed = needsOwnServer && !ownServer,
                          .setServerTime = setServerTime,
                          .updates = options.updates,
                          .services = options.services,
                          .language = Window::SystemLanguage(),
                          .notch = options.notch,
                          .seed = seed,
                          .stepped = window.OffScreen(),
                          .level = options.level,
                          .accessCode = options.developer ? options.accessCode : ""});
    // Declared after the game, so the tools are destroyed before it.
    std::optional<DeveloperTools> tools;
    if(options.developer)
        tools.emplace(app, data);
    if(window.OffScreen())
        Demonstrate(app, game, data / "pictures");
    else
        app.Run();
}

// Trying a level leaves the player's own data alone. So does the demonstration from level 1 that the game plays without a display.
static void Play(const Options &options)
{
    const DataFolder data = options.level ? DataFolder(options.data, "tried-levels") : DataFolder(options.data);
    Window window({.title = "Corner Shop"});
    // The usual case ends here. The lines below are reached only without a display.
    if(!window.OffScreen())
        return Play(options, window, data);
    // The last argument keeps an audio driver that the user has already set in the environment.
    setenv("SDL_AUDIODRIVER", "dummy", false);
    const std::string demonstration = data / "demonstration";
    // Each demonstration starts from an empty folder, so progress from an earlier one cannot
    // change it. A folder that does not exist is no error.
    std::filesystem::remove_all(demonstration);
    Play(options, window, DataFolder(demonstration));
}

// Carries the editor's outcome out of Edit, since its window, app and editor are destroyed when it
// returns.
struct EditorResult
{
    bool wantsGame;
    int map, level; // to return to, and to play; 0: none
};

// The editor runs without the game and never touches the player's data.
static EditorResult Edit(int map)
{
    Window window({.title = "Corner Shop level editor", .width = 1600, .height = 900});
    if(window.OffScreen())
        throw std::runtime_error("The level editor needs a display.");
    const SystemClock clock;
    App app(window, "", clock);
    GameEditor::GameEditorController editor(app, CONTENT_DIR, SOURCE_DIR "/content/levels");
    if(map)
        editor.Open(map);
    app.Run();
    // A map of 0 says that none is open. Passed back through --level, it makes the restarted
    // editor open no map.
    return {editor.WantsGame(), editor.OpenMap().value_or(0), editor.LevelToPlay()};
}

// A program with the options of this one, except that `added` says what it opens.
static std::vector<char *> Command(char *program, int count, char **arguments, std::initializer_list<char *> added)
{
    std::vector<char *> command = {program};
    // Only the joined form --level=N is dropped. With "--level 5" both words stay, but the added
    // --level=7 comes later, and this program's option takes the last value. The result holds
    // pointers, not copies, so the strings behind them must outlive it.
    std::copy_if(arguments + 1, arguments + count, std::back_inserter(command),
                 [](std::string_view argument) { return !argument.starts_with("--editor") && !argument.starts_with("--level="); });
    command.insert(command.end(), added);
    // posix_spawn and execvp find the end of the arguments by this null pointer.
    command.push_back(nullptr);
    return command;
}

// Runs ./play, which packs the saved maps, until the game is closed. Then this program starts again and shows the same map.
static void PlayAndReturn(int count, char **arguments, const EditorResult &result)
{
    // These strings are named, non-const variables because the commands point into their buffers
    // until the program is replaced.
    std::string script = SOURCE_DIR "/play", level = Format("--level={0}", result.level);
    std::string editor = "--editor", map = Format("--level={0}", result.map);
    const std::vector<char *> play = Command(script.data(), count, arguments, {level.data()}),
                              edit = Command(arguments[0], count, arguments, {editor.data(), map.data()});
    pid_t game = 0;
    int status = 0;
    // The steps run from left to right: a failed start skips the wait. A status other than 0
    // covers an error code as well as an end by a signal. In all these cases the message is shown
    // and the editor still restarts.
    if(posix_spawn(&game, play[0], nullptr, nullptr, play.data(), environ) || waitpid(game, &status, 0) != game || status)
        Window::ShowError("Corner Shop level editor", "The game could not be played. The terminal says why.");
    // On success execvp does not return, so the throw is reached only when the restart failed.
    execvp(edit[0], edit.data());
    throw std::runtime_error("The level editor cannot be started again.");
}

int main(int count, char **arguments)
{
    Options options;
    CLI::App commands("Corner Shop: sort the shelves, three equal goods vanish.", "game");
    commands.add_option("--data", options.data, "folder of the player's data")->type_name("DIR");
    commands.add_option("--server", options.server, "game server to use instead of the one inside the game")->type_name("URL");
    commands.add_option("--server-key", options.serverKey, "the key that this server shares with its games")->type_name("FILE");
    commands.add_flag("--offline", options.offline, "play without any server");
    commands.add_flag("--updates", options.updates, "take newer tables and bundles from the server");
    commands.add_option("--services", options.services, "how ads, store and social login answer: \"ads=yes store=ask login=fail\"")
        ->type_name("ANSWERS");
    commands.add_flag(
        "--dev", options.developer,
        "for developers: the debug console and a detailed log; the key U plays levels 50 to 100 and reports how hard they "
        "are; at home a field for the level to play, and the keys C and X (card guide), K (card debris), N (notice), T (hammers)");
    commands.add_flag("--editor", options.editor, "open the level editor instead of the game");
    commands
        .add_option("--level", options.level,
                    "try this level, with a player of its own who has just reached it; with --editor, open the map with this number")
        ->check(CLI::Range(0, 1'000'000))
        ->take_last()
        ->type_name("N");
    commands
        .add_option("--access-code", options.accessCode,
                    "typed as the name in the settings, and followed by five taps on the shop's title, it switches the test mode on: "
                    "the device's clock rules, a tap on a level's title wins it, and in a level the keys C and R use the hint and shuffle "
                    "the goods, and L keeps them from being tapped. Only with --dev; \"\" turns this off")
        ->capture_default_str()
        ->type_name("CODE");
    commands.add_option("--notch", options.notch, "pixels at the upper edge that the screen cannot show")
        ->check(CLI::Range(0, 500))
        ->type_name("PX");
    // The macro returns from main by itself after a wrong option or a request for help, before a
    // window or data folder is touched.
    CLI11_PARSE(commands, count, arguments);
    try
    {
        if(!options.editor)
            Play(options);
        else if(const EditorResult result = Edit(options.level); result.wantsGame)
            PlayAndReturn(count, arguments, result);
    }
    catch(const std::exception &error)
    {
        std::fprintf(stderr, "%s\n", error.what());
        // Without a terminal nobody would see the line on stderr, so the message also appears in a
        // box.
        if(!isatty(STDERR_FILENO)) // started by its icon
            Window::ShowError("Corner Shop", error.what());
        return 1;
    }
}
