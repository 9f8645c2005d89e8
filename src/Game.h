#pragma once
#include "engine/base/Task.h"
#include "frame/ActivityType.h"
#include <cstdint>
#include <functional>
#include <memory>
#include <string>

class App;

// Creates all components of the game in dependency order and starts them.
class Game
{
public:
    struct Options
    {
        std::string content;           // folder of the packed content
        std::string data;              // folder of the player's data
        std::string server, serverKey; // server address and path of the shared key; empty: offline
        bool serverFailed = false;     // the game's own server could not start; the player is told
        // Tells the game's own server the game's time, each frame. The computer's date, which the player may change, then moves neither,
        // except after a reboot.
        std::function<void(std::int64_t)> setServerTime{};
        bool updates = false;                           // download newer tables and bundles from the server
        std::string services;                           // how ads, store and social login answer; see platform/device/Simulation.h
        std::string language{};                         // of the system, such as "de"; empty: GameConfig::DefaultLanguage
        int notch = 0;                                  // height of the notch in pixels
        std::uint64_t seed = 1;                         // equal seeds deal equal goods
        bool stepped = false;                           // frames are stepped manually, so files are read synchronously
        int level = 0;                                  // moves the player to this level and opens it at once; 0: starts as usual
        std::string accessCode;                         // typed as the player's name, it unlocks the test mode; empty: no test mode
        std::function<bool(ActivityType)> activities{}; // lets a test leave activities out; empty: the game has all
    };

    Game(App &app, const Options &options);
    ~Game();
    Game(const Game &) = delete;

    bool Started() const; // true once loading has finished

private:
    struct Parts;
    std::unique_ptr<Parts> parts;
};
