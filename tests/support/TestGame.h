#pragma once
#include "Game.h"
#include "engine/app/App.h"
#include "engine/app/Hand.h"
#include "engine/app/Window.h"
#include "engine/base/Text.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/ui/UIManager.h"
#include "game/guides/Guides.h"
#include "tests/support/BasicActivities.h"
#include "tests/support/Drawing.h"
#include "tests/support/TemporaryFolder.h"
#include "ui/screens/home/PopupQueue.h"

// The whole game off screen, with time that passes when the test says so. SPEAK=18 shows it in another language, SCREEN=640x960 on another
// screen, NOTCH=60 with a notch.
struct TestGame
{
    struct Options
    {
        int level = 1;              // that the player has come to; 1: the game has never been played
        double now = 1'768'046'400; // January 10th 2026, noon: no festival, but all that goes on every day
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
    explicit TestGame(const Options &options)
        : device(At(options.now)), app(OffScreen(), options.folder.empty() ? "" : options.folder + "/player.db", device),
          game(Prepared(app, options), {.content = options.content,
                                        .data = options.folder.empty() ? data.path.string() : options.folder,
                                        .server = options.server,
                                        .serverKey = options.serverKey,
                                        .services = options.services,
                                        .notch = std::getenv("NOTCH") ? std::atoi(std::getenv("NOTCH")) : options.notch,
                                        .stepped = true,
                                        .accessCode = options.accessCode,
                                        .activities = ActivityFilter(options.activities, options.allActivities)})
    {
        GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::ReviewTipPropted, true); // nobody is asked for a rating
        for(int guide = 1; guide <= 18 && !options.withGuides; ++guide)
            Guides::MakeGuideTypeGuideOver(Guide(guide));
    }

    void Pass(double seconds)
    {
        for(double passed = 0; passed < seconds; passed += Hand::frame)
        {
            device.Pass(Hand::frame);
            app.Step(Hand::frame);
        }
    }
    bool Start(double atMost = 30) // to the home screen
    {
        for(double passed = 0; passed < atMost && !game.Started(); passed += Hand::frame)
            Pass(Hand::frame);
        return game.Started() && GameEntry::UIManager().GetShowingUI(UISortingOrder::MainMenu_UIView);
    }

    static SettableClock At(double utc)
    {
        SettableClock clock;
        clock.utc = utc;
        clock.sinceBoot += std::max(0., utc - Options().now); // a later run of the game is on a device that stayed on
        return clock;
    }
    static App &Prepared(App &app, const Options &options)
    {
        if(const char *language = std::getenv("SPEAK"))
            app.preferences.SetInteger("ClientLanguage", std::atoi(language));
        if(options.level > 1)
            app.preferences.SetText("LevelData", Format(R"({"levelIndex":{0},"showingLevelIndex":{0}})", options.level));
        if(options.groups)
            app.preferences.SetText("ClassifyData", Format(R"({"N1":{0}})", options.groups));
        PopupQueue::skippedSteps.clear();
        if(!options.withOffers)
            PopupQueue::skippedSteps = {PopupOrder::SignIn, PopupOrder::WatchAds, PopupOrder::TeamTip, PopupOrder::AdWelfare};
        return app;
    }

    TemporaryFolder data;
    SettableClock device;
    App app;
    Game game;
};
