#pragma once
#include "engine/base/Task.h"
#include "frame/ActivityType.h"
#include <cstdint>
#include <functional>
#include <memory>
#include <string>

class App;

// The game put together: makes all its components, each on those before it, and starts them.
class Game
{
public:
    struct Options
    {
        std::string content;           // folder of the packed content
        std::string data;              // folder of the player's data
        std::string server, serverKey; // address, and file of the key that it shares with its games; empty: the game is on its own
        bool updates = false;          // take newer tables and bundles from the server
        std::string services;          // how ads, store and social login answer; see platform/device/Simulation.h
        int notch = 0;                 // pixels at the upper edge that are not to be used
        std::uint64_t seed = 1;        // the same one deals the same goods
        bool stepped = false;          // its frames are made by hand: no file is read beside them
        std::string accessCode;        // developers type it as their name to reach the test mode; empty: there is none
        std::function<bool(ActivityType)> activities; // lets a test leave activities out; empty: the game has all
    };

    Game(App &app, const Options &options);
    ~Game();
    Game(const Game &) = delete;

    bool Started() const; // the player can play

private:
    struct Parts;
    std::unique_ptr<Parts> parts;
};
