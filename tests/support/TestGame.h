#pragma once
#include "Game.h"
#include "engine/app/App.h"
#include "engine/app/Hand.h"
#include "engine/app/Window.h"
#include "engine/base/Text.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/ui/UIManager.h"
#include "tests/support/TemporaryFolder.h"
#include <set>

// The whole game off screen, with time that passes when the test says so. SPEAK=18 shows it in another language, SCREEN=640x960 on another
// screen, NOTCH=60 with a notch.
struct TestGame
{
    static constexpr double defaultNow = 1'768'046'400; // January 10th 2026, noon: no festival, but all daily activities

    struct Options
    {
        int level = 1;           // that the player has come to; 1: the game has never been played
        double now = defaultNow; // UTC
        std::string content = CONTENT_DIR;
        std::string server, serverKey;
        std::string services;    // simulated: "store=yes ads=yes"
        std::string folder;      // of a player who has played before; else a new one, gone with the test
        bool withGuides = false; // without them whole levels are free from their start
        bool withOffers = false; // the daily gift, video coins, ad welfare and the club tip open by themselves
        int notch = 0;           // pixels
        int groups = 0;          // of testers, as a server has told them once
        std::string accessCode;
        std::set<ActivityType> activities; // that the game has besides BasicActivities, with their pop-ups
        bool allActivities = false;
    };

    TestGame() : TestGame(Options()) {}
    explicit TestGame(const Options &options);
    ~TestGame();

    void Pass(double seconds);
    bool Start(double atMost = 30); // to the home screen

    TemporaryFolder data;
    SettableClock device;
    App app;
    Game game;
};
