/*
 * Drives the app and the game off screen, frame by frame. Pass moves the device clock and then the
 * app by the same Hand::frame, so both see equal time, and Start repeats this until the game has
 * started or the limit is reached.
 */
#pragma once
#include "Game.h"
#include "engine/app/App.h"
#include "engine/app/Hand.h"
#include "engine/app/Window.h"
#include "frame/ui/UIManager.h"
#include "tests/Drawing.h"
#include "tests/TemporaryFolder.h"

// The whole game off screen, with time that passes when the test says so.
struct TestGame
{
    explicit TestGame(const std::string &content = CONTENT_DIR, const std::string &server = "", const std::string &serverKey = "")
        : app(OffScreen(), "", device),
          game(app, {.content = content, .data = data.path, .server = server, .serverKey = serverKey, .stepped = true})
    {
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

    // The order matters: app takes device, and game takes data and app, so each must be built
    // before its user and destroyed after it.
    TemporaryFolder data;
    SettableClock device;
    App app;
    Game game;
};
