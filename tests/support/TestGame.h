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

enum class PopupOrder;

// The whole game off screen, with a clock that the test controls. SPEAK=18 selects another language, SCREEN=640x960 another screen size,
// and NOTCH=60 adds a notch. FILM=0.1 saves ten pictures a second in pictures/film-*.png, for as long as the test calls Pass.
struct TestGame
{
    static constexpr double defaultNow = 1'768'046'400; // January 10th 2026, noon: no festival, but all daily activities

    struct Options
    {
        int level = 1;           // the player's level; 1: the game has never been played
        int opens = 0;           // as Game::Options::level
        double now = defaultNow; // UTC
        std::string content = CONTENT_DIR;
        std::string server{}, serverKey{};
        bool serverFailed = false;
        std::function<void(std::int64_t)> setServerTime{};        // as Game::Options::setServerTime
        std::function<void(const std::string &folder)> updates{}; // ServerPlayTest: publishes an update, which the game may use
        std::string services{};                                   // simulated answers: "store=yes ads=yes"
        std::string folder{};                                     // save folder of an existing player; if empty, a temporary one is used
        bool withGuides = false;                                  // without guides, levels can be played freely from the start
        std::set<PopupOrder> popups{}; // pop-up steps of BasicActivities, or of no activity, that open by themselves
        bool allPopups = false;
        int notch = 0;  // pixels
        int groups = 0; // the player's test groups, as the server would assign them
        std::string accessCode{};
        std::set<ActivityType> activities{}; // activities in addition to BasicActivities, with their pop-ups
        bool allActivities = false;
    };

    TestGame() : TestGame(Options()) {}
    explicit TestGame(const Options &options);
    ~TestGame();

    void Pass(double seconds);
    bool Start(double atMost = 30); // continues to the home screen

    TemporaryFolder data;
    SettableClock device;
    App app;
    Game game;
};
